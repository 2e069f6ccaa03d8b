/** A recorded session can be sought from this long before its start. */
export const SEEKABLE_LEAD_MS = 600_000

export type FeedMode = 'live' | 'replay'

/** Where a series' playhead was at one moment and how it moves, so that readers can follow it alone. */
export interface SeriesClock {
  readonly mode: FeedMode
  readonly speed: number
  readonly paused: boolean
  /** When the clock was taken. */
  readonly systemTime: number
  /** The playhead at `systemTime`, in feed time. */
  readonly offset: number
  /** The wall-clock time of feed time 0; 0 when live, where feed time is wall-clock time. */
  readonly startTime: number
}

/** The older form of the clock, which the local API shows. Times are wall-clock times. */
export interface LiveTimingClock {
  readonly paused: boolean
  readonly speed: number
  /** The same as `systemTime`. */
  readonly startTime: number
  /** How far the playhead is past `liveTimingStartTime`. */
  readonly delay: number
  readonly systemTime: number
  /** The playhead at `systemTime`, as a time at the track. */
  readonly trackTime: number
  readonly liveTimingStartTime: number
}

/** The playhead at `now`, in feed time. */
export function getCurrentTs(clock: SeriesClock, now = Date.now()): number {
  return (clock.paused ? 0 : now - clock.systemTime) * clock.speed + clock.offset
}

/** The playhead now, as a time at the track; nothing for a replay that doesn't know its date. */
export function getCurrentTime(clock: SeriesClock): number | undefined {
  if (clock.mode === 'replay' && !clock.startTime) return undefined
  return clock.startTime + getCurrentTs(clock)
}

/** The time at the track that the older clock stands for at `now`. */
export function extrapolateLiveTimingTrackTime(clock: LiveTimingClock, now = Date.now()): number {
  return clock.trackTime + (clock.paused ? 0 : (now - clock.systemTime) * clock.speed)
}
