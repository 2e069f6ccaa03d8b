import { useState } from 'react'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import {
  type EngineError,
  getRefusedResponse,
  isConcurrencyRefusal,
  isEngineError,
  isRecoverableError,
  type RefusedResponse,
} from '../engine/engineErrors.ts'
import type { ResumePoint } from '../engine/resumePoint.ts'
import { shaka } from '../engine/shaka.ts'
import { trackConcurrencyError, trackLicenseError, trackPlayerError } from './playerEvents.ts'
import type { PlayerContent } from './usePlayerContent.ts'

const DrmErrorDialog = codeGroup(() => import('../dialogs/DrmErrorDialog.tsx'))('DrmErrorDialog')
const PlaybackErrorDialog = codeGroup(() => import('../dialogs/PlaybackErrorDialog.tsx'))(
  'PlaybackErrorDialog',
)
const TooManyStreamsDialog = codeGroup(() => import('../dialogs/TooManyStreamsDialog.tsx'))(
  'TooManyStreamsDialog',
)

interface Restart {
  readonly attempt: number
  readonly resumeAt?: ResumePoint
  /** The source for which `resumeAt` holds. */
  readonly source?: unknown
}

const { Category } = shaka.util.Error

/**
 * Returns the listeners for a player's failures and the dialogs that report them. `attempt` grows
 * whenever the user asks for a new engine, and `resumeAt` is where that engine should start.
 */
export function usePlayerErrors(
  content: PlayerContent,
  engine: PlayerType,
  getResumePoint: () => ResumePoint | undefined,
) {
  const [concurrencyError, setConcurrencyError] = useState<RefusedResponse>()
  const [licenseError, setLicenseError] = useState<RefusedResponse>()
  const [drmError, setDrmError] = useState<EngineError>()
  const [playerError, setPlayerError] = useState<unknown>()
  const [restart, setRestart] = useState<Restart>({ attempt: 0 })
  const resumeAt = restart.source === content.source ? restart.resumeAt : undefined
  const isCommercial = engine === PlayerType.COMMERCIAL

  // No dialog waits for the data of its usage event.
  const listeners = {
    onConcurrencyError(response: RefusedResponse) {
      setConcurrencyError(response)
      trackConcurrencyError(content, engine, response).catch(warnOfLostEvent)
    },
    onDRMLicenseError(response: RefusedResponse) {
      setLicenseError(response)
      trackLicenseError(content, engine, response).catch(warnOfLostEvent)
    },
    onError(error: unknown) {
      if (isDealtWith(error)) return
      const isDrmError = isEngineError(error) && error.category === Category.DRM
      if (isDrmError) setDrmError((first) => (isCommercial ? error : (first ?? error)))
      else setPlayerError(error)
      if (isCommercial || !isDrmError)
        trackPlayerError(content, engine, error).catch(warnOfLostEvent)
    },
  }

  /** An attempt that fails before it shows anything passes on the point that it was given. */
  function tryAgain(): void {
    setRestart({
      attempt: restart.attempt + 1,
      resumeAt: getResumePoint() ?? resumeAt,
      source: content.source,
    })
  }

  function dismissConcurrencyError(): void {
    setConcurrencyError(undefined)
    tryAgain()
  }

  const dialogs = (
    <>
      {isCommercial && drmError && (
        <DrmErrorDialog errorEvent={drmError} drmLicenseError={licenseError} />
      )}
      {!isCommercial && (licenseError ?? drmError) && (
        <DrmErrorDialog drmLicenseError={licenseError ?? drmError} />
      )}
      {concurrencyError && (
        <TooManyStreamsDialog errorEvent={concurrencyError} onClose={dismissConcurrencyError} />
      )}
      {Boolean(playerError) && (
        <PlaybackErrorDialog
          error={playerError}
          onRetry={tryAgain}
          onClose={() => setPlayerError(undefined)}
        />
      )}
    </>
  )

  return { listeners, dialogs, attempt: restart.attempt, resumeAt }
}

/** The player gets over it by itself, or "Too many open streams" already reports it. */
function isDealtWith(error: unknown): boolean {
  if (isRecoverableError(error)) return true
  const response = getRefusedResponse(error)
  return response !== undefined && isConcurrencyRefusal(response)
}

function warnOfLostEvent(error: unknown): void {
  console.warn("[player] Couldn't gather the data of a usage event", error)
}
