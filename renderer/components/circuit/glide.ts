import type { MapPoint } from './mapLayout.ts'

export interface Placement extends MapPoint {
  /** The marker's diameter. */
  readonly size: number
}

/** A marker's straight way from where it was to its latest position. */
export interface Glide {
  readonly from: Placement
  readonly to: Placement
  /** On a monotonic clock. */
  readonly startedAtMs: number
  readonly durationMs: number
  /** The latest times between two positions, from which the duration follows. */
  readonly intervalsMs: readonly number[]
}

const MIN_INTERVAL_MS = 250
const MAX_INTERVAL_MS = 5000
const KEPT_INTERVALS = 5
const STEP_MS = 100

export function standAt(place: Placement, nowMs: number): Glide {
  return { from: place, to: place, startedAtMs: nowMs, durationMs: 0, intervalsMs: [] }
}

/** The glide lasts a little longer than the longest recent wait, so that the car never stands. */
export function glideTo(last: Glide, to: Placement, nowMs: number, expectedMs: number): Glide {
  const waitedMs = nowMs - last.startedAtMs
  const hasMoved = to.x !== last.to.x || to.y !== last.to.y
  const intervalsMs =
    hasMoved && waitedMs >= MIN_INTERVAL_MS && waitedMs <= MAX_INTERVAL_MS
      ? [...last.intervalsMs, waitedMs].slice(-KEPT_INTERVALS)
      : last.intervalsMs
  const longestMs = intervalsMs.length > 0 ? Math.max(...intervalsMs) : expectedMs

  const share = waitedMs < last.durationMs ? waitedMs / last.durationMs : 1
  const reached = (key: keyof Placement) => last.from[key] + (last.to[key] - last.from[key]) * share
  return {
    from: { x: reached('x'), y: reached('y'), size: reached('size') },
    to,
    startedAtMs: nowMs,
    durationMs: (Math.ceil(longestMs / STEP_MS) + 1) * STEP_MS,
    intervalsMs,
  }
}
