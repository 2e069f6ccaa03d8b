/*
 * Shows the time left in a session, worked out from the remaining time that the clock states and
 * the moment at which it was stated.
 */
import type { CSSProperties } from 'react'
import type { ExtrapolatedClock } from '../../../shared/liveTiming/state.ts'
import { formatClockTime } from '../../../shared/text.ts'
import { figures } from './timingStyle.ts'
import { withZone } from './trackTime.ts'

interface SessionCountdownProps {
  readonly extrapolatedClock: ExtrapolatedClock
  /** The playhead as a time at the track. */
  readonly currentTime: number | undefined
  readonly style?: CSSProperties
}

export function SessionCountdown({ extrapolatedClock, currentTime, style }: SessionCountdownProps) {
  const seconds = getRemainingSeconds(extrapolatedClock, currentTime)
  return seconds === undefined ? null : (
    <span role="timer" style={{ ...figures, ...style }}>
      {formatClockTime(seconds)}
    </span>
  )
}

export function getRemainingSeconds(
  { Utc, Remaining, Extrapolating }: ExtrapolatedClock,
  currentTime: number | undefined,
): number | undefined {
  // Folds the parts from the left: "01:30:00" runs through 1 and 90 to 5400 seconds.
  const stated = Remaining?.split(':').reduce((sum, part) => 60 * sum + Number(part), 0)
  if (stated === undefined) return undefined
  // A clock that stands still, or has no moment to count from, shows its stated time unchanged.
  const isRunning = Extrapolating && Utc && currentTime !== undefined
  const elapsed = isRunning ? (currentTime - Date.parse(withZone(Utc))) / 1000 : 0
  // With 5400 stated and 90.5 seconds gone, 5309.5 rounds up to 5310, so zero appears only once
  // the time is up. Text that can't be parsed gives undefined, and nothing is shown.
  return Number.isNaN(stated - elapsed) ? undefined : Math.ceil(Math.max(stated - elapsed, 0))
}
