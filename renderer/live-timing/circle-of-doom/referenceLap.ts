import { listEntries, listLength } from '../../../shared/liveTiming/feedList.ts'
import { encodeGapSeriesKey } from '../../../shared/liveTiming/gapSeriesKey.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { isUnusableSegmentStatus } from '../../../shared/liveTiming/timingCodes.ts'
import { parseLapTime } from '../../../shared/liveTiming/timingValues.ts'
import { mean, modulo } from '../../../shared/numbers.ts'
import { at, lerp, upperBound } from '../../../shared/telemetry/series.ts'
import { getDriversInOrder } from '../../components/timing/classification.ts'
import { TrackStatusCode } from '../../components/timing/TrackStatusBadge.tsx'

/** How the feed divides a lap: the number of mini-sectors in each sector. */
export type LapDivision = readonly number[]

/** The ring's scale. A phase is a share of this lap's time, from 0 at the line to 1 at the line. */
export interface ReferenceLap {
  readonly lapMs: number
  /** How many laps it is the mean of. With none, `lapMs` and `phases` are estimates. */
  readonly lapCount: number
  /** Where each mini-sector begins, followed by 1. */
  readonly phases: readonly number[]
}

const REFERENCE_LAPS = 5
const ESTIMATED_LAP_MS = 90_000
/** Outside a race, a lap this much slower than the driver's best is a cool-down lap. */
const SLOW_LAP_FACTOR = 1.07

/** Returns `undefined` until the feed has told the mini-sectors of all sectors. */
export function getLapDivision(state: F1LiveTimingState): LapDivision | undefined {
  for (const line of Object.values(state.TimingData?.Lines ?? {})) {
    const counts = listEntries(line.Sectors).map(({ Segments }) => listLength(Segments))
    if (counts.length > 0 && counts.every((count) => count > 0)) return counts
  }
  return undefined
}

/** The gap series' keys of one lap, in running order. */
export function getLapKeys(division: LapDivision, lap: number): string[] {
  return division.flatMap((count, sector) =>
    Array.from({ length: count }, (_, segment) => encodeGapSeriesKey(lap, sector + 1, segment + 1)),
  )
}

/** The mean of the leader's last five green laps. */
export function getReferenceLap(state: F1LiveTimingState, division: LapDivision): ReferenceLap {
  const laps = findGreenLaps(state, division)
  const lapMs = laps.length > 0 ? mean(laps.map((lap) => lap.lapMs)) : ESTIMATED_LAP_MS
  const durationsMs = getLapKeys(division, 1).map((_, index, { length }) => {
    // The feed skips a mini-sector now and then.
    const known = laps.flatMap(({ segmentsMs }) => segmentsMs[index] ?? []).filter((ms) => ms > 0)
    return known.length > 0 ? mean(known) : lapMs / length
  })

  let totalMs = 0
  const endsMs = durationsMs.map((durationMs) => (totalMs += durationMs))
  return { lapMs, lapCount: laps.length, phases: [0, ...endsMs.map((endMs) => endMs / totalMs)] }
}

/**
 * The phase at a distance along the circuit. `boundaries` are the distances at which the
 * mini-sectors begin, followed by the lap's length.
 */
export function phaseAtDistance(
  { phases }: ReferenceLap,
  boundaries: readonly number[],
  distance: number,
): number {
  const [start, end] = [at(boundaries, 0), at(boundaries, boundaries.length - 1)]
  const wrapped = start + modulo(distance - start, end - start)
  // A circuit that is divided otherwise than the feed only gives a share of the distance.
  if (boundaries.length !== phases.length) return (wrapped - start) / (end - start)
  const index = upperBound(boundaries, wrapped) - 1
  const share =
    (wrapped - at(boundaries, index)) / (at(boundaries, index + 1) - at(boundaries, index))
  return lerp(at(phases, index), at(phases, index + 1), share)
}

function findGreenLaps(state: F1LiveTimingState, division: LapDivision) {
  const [leader = ''] = getDriversInOrder(state)
  const timed = Object.entries(state.LapTimeSeries?.[leader] ?? {})
    .map(([lap, { Value }]) => ({ lap: Number(lap), lapMs: 1000 * parseLapTime(Value) }))
    .filter(({ lapMs }) => lapMs > 0)
  const isRace = state.SessionInfo?.Type === 'Race'
  const slowestMs = isRace
    ? Infinity
    : SLOW_LAP_FACTOR * Math.min(...timed.map(({ lapMs }) => lapMs))

  const green: { lapMs: number; segmentsMs: (number | undefined)[] }[] = []
  for (const { lap, lapMs } of timed.reverse()) {
    if (green.length === REFERENCE_LAPS) break
    if (lapMs > slowestMs || (isRace && lap === 1)) continue
    const buckets = getLapKeys(division, lap).map((key) => state.SegmentGapTimeSeries?.[key])
    const entries = buckets.map((bucket) => bucket?.Drivers?.[leader])
    // A lap from before the session was joined has a time, but nothing shows that it was green.
    if (entries.filter(Boolean).length < entries.length / 2) continue
    // A bucket has the status that its first car met, which is the leader's only in a race.
    const isFlagged =
      isRace &&
      buckets.some(
        (bucket) => bucket?.TrackStatus && bucket.TrackStatus !== TrackStatusCode.ALL_CLEAR,
      )
    if (isFlagged || entries.some((entry) => isUnusableSegmentStatus(entry?.Segment?.Status)))
      continue
    green.push({ lapMs, segmentsMs: entries.map((entry) => entry?.SegmentDelta) })
  }
  return green
}
