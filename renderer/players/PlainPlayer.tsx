// What the pages share that play a bare source: they have no account, setup or sync behind them.

import { type ComponentProps, type PropsWithChildren, useState } from 'react'
import { PlayerDebugOverlay } from './debug/PlayerDebugOverlay.tsx'
import { PlaybackErrorDialog } from './dialogs/PlaybackErrorDialog.tsx'
import { StreamErrorDialog } from './dialogs/StreamErrorDialog.tsx'
import { isRecoverableError } from './engine/engineErrors.ts'
import { watchFirstPicture } from './engine/firstPicture.ts'
import { OpenVideoPlayer } from './engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance, PlayerInstanceRef } from './engine/playerInstance.ts'
import { type Continuation, getContinuation } from './engine/resumePoint.ts'
import type { LatencyTracker } from './latency/useLatencyTracker.ts'
import { OpenPlayerContextMenuBridge } from './menu/OpenPlayerContextMenuBridge.tsx'
import { PlayerContainer } from './PlayerContainer.tsx'
import { ReturnToLivePill } from './ReturnToLivePill.tsx'

interface PlainPlayerFrameProps extends PropsWithChildren {
  /**
   * The menu and the debug overlay reach the player through this ref, so the video among the
   * children must be given the same one.
   */
  playerInstanceRef: PlayerInstanceRef
  latencyTracker: LatencyTracker
  offersReturnToLive?: boolean
}

/**
 * The props that a page may pass through to the engine. The key, the error handler and the
 * starting state belong to `PlainVideo`.
 */
type EngineProps = 'source' | 'playerConfig' | 'onEngineCreated'

interface PlainVideoProps extends Pick<ComponentProps<typeof OpenVideoPlayer>, EngineProps> {
  playerInstanceRef: PlayerInstanceRef
  /** Runs before a new attempt, for a source whose address may have expired. */
  reload?: () => Promise<unknown>
}

/**
 * Shown when a stream has neither failed nor started, so there is no actual error to describe.
 */
const NO_PICTURE = { errorDescription: 'Error', message: "The stream hasn't started to play" }

export function PlainPlayerFrame(props: PlainPlayerFrameProps) {
  const { playerInstanceRef, latencyTracker } = props
  // Starts out idle and follows what the container reports. Only the return-to-live pill depends
  // on it.
  const [isIdle, setIsIdle] = useState(true)
  return (
    <PlayerContainer onIdleStateChange={setIsIdle}>
      <OpenPlayerContextMenuBridge playerInstanceRef={playerInstanceRef} />
      {props.offersReturnToLive && (
        <ReturnToLivePill idle={isIdle} latencyTracker={latencyTracker} />
      )}
      <PlayerDebugOverlay playerInstanceRef={playerInstanceRef} latencyTracker={latencyTracker} />
      {props.children}
    </PlayerContainer>
  )
}

/** The video, and the dialogs that report its failure and offer another attempt. */
export function PlainVideo({ playerInstanceRef, reload, ...engineProps }: PlainVideoProps) {
  const [error, setError] = useState<unknown>()
  const [isOverdue, setIsOverdue] = useState(false)
  const [attempt, setAttempt] = useState(0)
  // Empty for the first attempt, which therefore starts as the source dictates. Later attempts get
  // the state of the player before them.
  const [continuation, setContinuation] = useState<Continuation>({})

  // The watcher receives the setter itself, so it can raise the warning and also take it back when
  // a picture arrives late. The page's own callback is called from here because this handler
  // overrides it in the props below.
  function onEngineCreated(instance: OpenPlayerInstance, signal: AbortSignal): void {
    watchFirstPicture(instance, signal, setIsOverdue)
    engineProps.onEngineCreated?.(instance, signal)
  }

  // Recoverable errors are left out, so no dialog interrupts a stream that can carry on.
  function report(failure: unknown): void {
    if (!isRecoverableError(failure)) setError(failure)
  }

  // A retry saves the state, fetches a new address and then starts a new player, in that order. A
  // recording that stood at 62.5 seconds with volume 0.4 goes on from there, equally loud.
  async function tryAgain(): Promise<void> {
    // A new address ends this engine before the reload has settled.
    setContinuation(getContinuation(playerInstanceRef.current, continuation))
    await reload?.()
    // Without this, the warning about the old player would hang over the new attempt from the
    // start.
    setIsOverdue(false)
    // The number is the player's key, so raising it discards the failed player and mounts a new
    // one even if the source is unchanged.
    setAttempt(attempt + 1)
  }

  // The continuation is spread after the engine props and wins where both set the same one. An
  // actual error takes precedence over the overdue warning, so the two dialogs don't show
  // together.
  return (
    <>
      <OpenVideoPlayer
        key={attempt}
        {...engineProps}
        {...continuation}
        ref={playerInstanceRef}
        onEngineCreated={onEngineCreated}
        onError={report}
      />
      {isOverdue && !error && <StreamErrorDialog playbackData={NO_PICTURE} onRetry={tryAgain} />}
      <PlaybackErrorDialog error={error} onRetry={tryAgain} onClose={() => setError(undefined)} />
    </>
  )
}
