// What the header and the clock screen both say about where a session stands.

import type {
  ExtrapolatedClock,
  LapCount,
  SessionInfo,
  SessionStatus,
} from '../../shared/liveTiming/state.ts'
import { SessionCountdown } from '../components/timing/SessionCountdown.tsx'

export interface SessionProgress {
  readonly extrapolatedClock?: ExtrapolatedClock
  readonly lapCount?: LapCount
  readonly sessionInfo?: SessionInfo
  readonly sessionStatus?: SessionStatus
  /** The time at the track. */
  readonly currentTime?: number
}

const FINISHED_STATUSES: readonly unknown[] = ['Finished', 'Finalised', 'Ends']

export function Countdown({ extrapolatedClock, currentTime = 0 }: SessionProgress) {
  if (!extrapolatedClock) return null
  const clock = { Remaining: '00:00:00', ...extrapolatedClock }
  return (
    <SessionCountdown
      extrapolatedClock={clock}
      currentTime={currentTime}
      style={{ fontWeight: 'inherit' }}
    />
  )
}

/** Returns `undefined` when there is no lap to count. The running lap is one of those left. */
export function readLapCounter({ lapCount, sessionStatus }: SessionProgress) {
  const { CurrentLap = Number.NaN, TotalLaps = Number.NaN } = lapCount ?? {}
  const lapsLeft = TotalLaps - (CurrentLap - 1)
  if (!lapsLeft) return undefined
  const isFinished = FINISHED_STATUSES.includes(sessionStatus?.Status)
  return { text: `${CurrentLap}/${TotalLaps}`, lapsLeft, isFinished }
}
