import { correctedNow } from '../../../shared/clockOffset.ts'
import { errorMessage } from '../../../shared/errors.ts'
import type { WatchPartyState } from '../../../shared/maker/watchParty.ts'
import type { Remover } from '../../../shared/remover.ts'
import type { SdkPlayer } from '../classic/engine/SdkPlayer.ts'

export type GuestEngine = Pick<
  SdkPlayer,
  'isLive' | 'isPaused' | 'pause' | 'play' | 'getCurrentTime' | 'seek' | 'timeShift' | 'listen'
>

interface GuestListeners {
  /** The player has been paused or started because of the host. */
  onPauseChange(isPaused: boolean): void
  /** The player has moved, so the user's other players should follow it. */
  onSync(): void
}

const APPLY_INTERVAL_MS = 5000
const TOLERANCE_SECONDS = 0.5

/** Brings a guest's player to the host's state, at once and then every five seconds. */
export function followHost(
  engine: GuestEngine,
  state: WatchPartyState,
  { onPauseChange, onSync }: GuestListeners,
): Remover {
  let syncsAfterSeek = false
  const stopListening = engine.listen(() => ({
    onSeeked() {
      if (!syncsAfterSeek) return
      syncsAfterSeek = false
      onSync()
    },
  }))

  function apply(): void {
    const changesPause = state.isPaused !== engine.isPaused()
    if (changesPause) {
      if (state.isPaused) engine.pause()
      else engine.play().catch(logRefusedPlay)
      onPauseChange(state.isPaused)
    }

    const target = getHostPosition(state)
    const seeks =
      target !== undefined && Math.abs(engine.getCurrentTime() - target) > TOLERANCE_SECONDS
    if (seeks) goTo(engine, target)
    if (target !== undefined) syncsAfterSeek = true
    // Without a seek to wait for, the other players would never hear of the pause or its end.
    if (changesPause && !seeks) onSync()
  }

  apply()
  const timer = setInterval(apply, APPLY_INTERVAL_MS)
  return () => {
    clearInterval(timer)
    stopListening()
  }
}

function getHostPosition({ position, isPaused, suggestedDelaySeconds }: WatchPartyState) {
  if (!position) return undefined
  const elapsedSeconds = isPaused ? 0 : (correctedNow() - position.ts) / 1000
  return position.seconds + elapsedSeconds + suggestedDelaySeconds
}

/** The position of a live stream is a wall-clock time, which is the same in every window. */
function goTo(engine: GuestEngine, target: number): void {
  console.info('[watch-party] Syncing player current time', target)
  if (target <= 0) {
    engine.seek(0)
    engine.pause()
  } else if (engine.isLive()) engine.timeShift(target)
  else engine.seek(target)
}

function logRefusedPlay(error: unknown): void {
  console.warn(`[watch-party] Couldn't play: ${errorMessage(error)}`)
}
