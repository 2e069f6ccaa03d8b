import { useState } from 'react'
import { DrmErrorDialog } from '../dialogs/DrmErrorDialog.tsx'
import { PlaybackErrorDialog } from '../dialogs/PlaybackErrorDialog.tsx'
import { TooManyStreamsDialog } from '../dialogs/TooManyStreamsDialog.tsx'
import {
  type EngineError,
  getRefusedResponse,
  isConcurrencyRefusal,
  isEngineError,
  isLicenseRefusal,
  type RefusedResponse,
} from '../engine/engineErrors.ts'
import { shaka } from '../engine/shaka.ts'
import { trackConcurrencyError, trackLicenseError, trackPlayerError } from './playerEvents.ts'
import type { PlayerContent } from './usePlayerContent.ts'

const { Category, Severity } = shaka.util.Error

/**
 * Gives the listeners for a player's failures and the dialogs that tell of them. `attempt` counts
 * the user's wishes for a new player.
 */
export function usePlayerErrors(content: PlayerContent) {
  const [concurrencyError, setConcurrencyError] = useState<RefusedResponse>()
  const [drmError, setDrmError] = useState<RefusedResponse | EngineError>()
  const [playerError, setPlayerError] = useState<unknown>()
  const [attempt, setAttempt] = useState(0)

  // No dialog waits for the data of its usage event.
  const listeners = {
    onConcurrencyError(response: RefusedResponse) {
      setConcurrencyError(response)
      trackConcurrencyError(content, response).catch(warnOfLostEvent)
    },
    onDRMLicenseError(response: RefusedResponse) {
      setDrmError(response)
      trackLicenseError(content, response).catch(warnOfLostEvent)
    },
    onError(error: unknown) {
      if (isDealtWith(error)) return
      if (isEngineError(error) && error.category === Category.DRM) {
        setDrmError((first) => first ?? error)
        return
      }
      setPlayerError(error)
      trackPlayerError(content, error)
    },
  }

  const dialogs = (
    <>
      <DrmErrorDialog drmLicenseError={drmError} />
      <TooManyStreamsDialog
        errorEvent={concurrencyError}
        onClose={() => setConcurrencyError(undefined)}
      />
      <PlaybackErrorDialog
        error={playerError}
        onRetry={() => setAttempt((count) => count + 1)}
        onClose={() => setPlayerError(undefined)}
      />
    </>
  )

  return { listeners, dialogs, attempt }
}

/** The player gets over it by itself, or one of the two refusals' dialogs tells of it. */
function isDealtWith(error: unknown): boolean {
  if (isEngineError(error) && error.severity === Severity.RECOVERABLE) return true
  const response = getRefusedResponse(error)
  return response !== undefined && (isConcurrencyRefusal(response) || isLicenseRefusal(response))
}

function warnOfLostEvent(error: unknown): void {
  console.warn("[player] Couldn't gather the data of a usage event", error)
}
