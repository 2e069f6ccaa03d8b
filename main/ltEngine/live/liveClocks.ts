import type { LiveTimingClock, SeriesClock } from '../../../shared/liveTiming/clock.ts'

const LEGACY_CLOCK_TOLERANCE_MS = 250

export interface LiveClocks {
  readonly clock: SeriesClock
  readonly legacyClock: LiveTimingClock
}

/** Readers of the older clock treat every new record as a jump, so theirs stays while it is still right. */
export function liveClocks(
  now: number,
  target: number,
  liveTimingStartTime: number,
  previous: LiveTimingClock | undefined,
): LiveClocks {
  const running = { paused: false, speed: 1, systemTime: now }
  const clock: SeriesClock = { ...running, mode: 'live', offset: target, startTime: 0 }

  if (previous?.liveTimingStartTime === liveTimingStartTime) {
    const driftMs = target - (previous.trackTime + now - previous.systemTime)
    if (Math.abs(driftMs) <= LEGACY_CLOCK_TOLERANCE_MS) return { clock, legacyClock: previous }
  }
  const delay = target - liveTimingStartTime
  const legacyClock = { ...running, startTime: now, delay, trackTime: target, liveTimingStartTime }
  return { clock, legacyClock }
}
