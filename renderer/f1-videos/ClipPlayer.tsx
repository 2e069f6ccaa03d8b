/*
 * Plays a clip and keeps it going when its address is renewed or fails. The address in use is held
 * apart from the latest one in `src`, and only a failure makes the player move over. Each failure
 * first saves where the player stood, then either restarts with a newer address or shows a message
 * with a retry button.
 */
import { useRef, useState } from 'react'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { RetryButton } from '../players/dialogs/RetryButton.tsx'
import { isEngineError, isRecoverableError } from '../players/engine/engineErrors.ts'
import { watchFirstPicture } from '../players/engine/firstPicture.ts'
import { OpenVideoPlayer } from '../players/engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance } from '../players/engine/playerInstance.ts'
import { type Continuation, getContinuation } from '../players/engine/resumePoint.ts'

const PLAYER_DATA = { muted: false, volume: 100 }
const CLICKS = { doubleClickForFullscreen: true, singleClickForPlayAndPause: true }

interface ClipPlayerProps {
  /** The service signs it anew for each request. The old address plays on until it fails. */
  src: string
  /** Asks for a new `src`, since the old one may have expired. */
  reload: () => Promise<unknown>
}

/** Plays a video of the sport's website in the positioned box around it. */
export function ClipPlayer({ src, reload }: ClipPlayerProps) {
  const instanceRef = useRef<OpenPlayerInstance>(null)
  // Lags behind `src` on purpose: following each renewal would restart a clip that plays well.
  const [playedSrc, setPlayedSrc] = useState(src)
  const [continuation, setContinuation] = useState<Continuation>({ playerData: PLAYER_DATA })
  const [failure, setFailure] = useState<string>()

  // Setting state during rendering makes React render again at once, so no message flashes up when
  // a newer address is already there. It can't loop, since both addresses are equal afterwards.
  if (failure && src !== playedSrc) {
    setPlayedSrc(src)
    setFailure(undefined)
  }

  function fail(message: string): void {
    // Must be read now, while the instance still exists: showing the message removes the player.
    setContinuation(getContinuation(instanceRef.current, continuation))
    setFailure(message)
  }

  function report(error: unknown): void {
    // Recoverable engine errors are passed over here, so the player stays in place.
    if (!isEngineError(error)) fail('The player failed unexpectedly')
    else if (!isRecoverableError(error)) {
      fail(`Error code ${error.code} (category ${error.category})`)
    }
  }

  function onEngineCreated(instance: OpenPlayerInstance, signal: AbortSignal): void {
    watchFirstPicture(instance, signal, (isOverdue) => {
      if (isOverdue) fail("The video's host doesn't answer")
    })
  }

  // A retry clears the failure even if the address comes back unchanged. If `reload` rejects, the
  // message stays.
  if (failure) {
    return (
      <EmptyState
        title="This video can't be played"
        description={failure}
        action={<RetryButton onRetry={() => reload().then(() => setFailure(undefined))} />}
        containerProps={{
          role: 'alert',
          sx: { position: 'absolute', inset: 0, minHeight: 0, gap: 2, bgcolor: 'background.paper' },
        }}
      />
    )
  }
  return (
    <OpenVideoPlayer
      {...continuation}
      ref={instanceRef}
      isInline
      source={{ src: playedSrc }}
      uiConfig={CLICKS}
      recoversStreaming={false}
      onEngineCreated={onEngineCreated}
      onError={report}
    />
  )
}
