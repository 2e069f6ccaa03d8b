import { F1RaceTraceProjectionType as Projection } from '../../../../shared/config/enumerations.ts'
import { decodeGapSeriesKey } from '../../../../shared/liveTiming/gapSeriesKey.ts'
import { NeutralisationKind } from '../../../../shared/liveTiming/neutralisation.ts'
import type { SegmentGapBucket, SegmentGapTimeSeries } from '../../../../shared/liveTiming/state.ts'
import { mean, sum } from '../../../../shared/numbers.ts'
import { TrackStatusCode } from '../../../components/timing/TrackStatusBadge.tsx'
import type { LinePoint } from './lineLayout.ts'

/** The end of one mini-sector of one lap. */
export interface Checkpoint {
  /** The laps done there: 2.5 is half way through the third. */
  readonly lap: number
  readonly bucket: SegmentGapBucket
}

export interface StatusBand {
  readonly kind: NeutralisationKind
  readonly fromLap: number
  readonly toLap: number
}

interface Passage {
  readonly driverNumber: string
  readonly ts: number
}

const KIND_BY_STATUS = new Map<string | undefined, NeutralisationKind>([
  [TrackStatusCode.SAFETY_CAR, NeutralisationKind.SAFETY_CAR],
  [TrackStatusCode.VSC_DEPLOYED, NeutralisationKind.VIRTUAL_SAFETY_CAR],
  [TrackStatusCode.VSC_ENDING, NeutralisationKind.VIRTUAL_SAFETY_CAR],
])

/** A car that loses more than this against the others in one mini-sector has been standing. */
const STANDSTILL_MS = 60_000
/** Larger gaps come from a stoppage or a long repair, and would flatten every other line. */
const MAX_SCALED_SECONDS = 180

// Only the newest buckets change from one state to the next; the others keep their identity.
const passagesByBucket = new WeakMap<SegmentGapBucket, readonly Passage[]>()

/** The mini-sectors in running order. `segmentCounts` tells the sectors' sizes before a lap is complete. */
export function getCheckpoints(
  series: SegmentGapTimeSeries | undefined,
  segmentCounts: readonly number[],
): Checkpoint[] {
  const entries = Object.entries(series ?? {}).map(([key, bucket]) => ({
    ...decodeGapSeriesKey(key),
    bucket,
  }))
  const counts = [...segmentCounts]
  for (const { sectorNumber, segmentNumber } of entries) {
    counts[sectorNumber - 1] = Math.max(counts[sectorNumber - 1] ?? 0, segmentNumber)
  }
  const countBefore = (sectorNumber: number) => sum(counts.slice(0, sectorNumber - 1))
  return entries
    .map(({ lapNumber, sectorNumber, segmentNumber, bucket }) => ({
      lap: lapNumber - 1 + (countBefore(sectorNumber) + segmentNumber) / sum(counts),
      bucket,
    }))
    .sort((a, b) => a.lap - b.lap)
}

/** For each car, the seconds that it is behind the projection's reference; negative when ahead. */
export function projectTrace(
  checkpoints: readonly Checkpoint[],
  projection: Projection,
  referenceDriver: string | undefined,
): Map<string, LinePoint[]> {
  const referenceTimes = getReferenceTimes(checkpoints, projection, referenceDriver)
  const lines = new Map<string, LinePoint[]>()
  for (const [index, { lap, bucket }] of checkpoints.entries()) {
    const referenceTs = referenceTimes[index]
    if (referenceTs === undefined) continue
    for (const { driverNumber, ts } of getPassages(bucket)) {
      const point = { lap, value: (ts - referenceTs) / 1000 }
      const points = lines.get(driverNumber)
      if (points) points.push(point)
      else lines.set(driverNumber, [point])
    }
  }
  return lines
}

/**
 * Replaces each value by the median of five. Mini-sectors that the feed reports late or out of order
 * then leave no spike, while the step of a pit stop stays sharp.
 */
export function withoutSpikes(points: readonly LinePoint[]): LinePoint[] {
  const values = points.map(({ value }) => value)
  return points.map((point, index) => {
    const reach = Math.min(2, index, points.length - 1 - index)
    const value = medianOf(values, index - reach, index + reach + 1)
    return value === point.value ? point : { lap: point.lap, value }
  })
}

/** The seconds at the top and at the bottom of the chart. The reference is always in view. */
export function getTraceRange(
  lines: Iterable<readonly LinePoint[]>,
): [top: number, bottom: number] {
  let [least, most] = [0, 1]
  for (const points of lines) {
    for (const { value } of points) {
      if (Math.abs(value) > MAX_SCALED_SECONDS) continue
      least = Math.min(least, value)
      most = Math.max(most, value)
    }
  }
  const margin = 0.03 * (most - least)
  return [least - margin, most + margin]
}

/** The stretches that the leader drove under a safety car or a virtual one. */
export function getStatusBands(checkpoints: readonly Checkpoint[]): StatusBand[] {
  const bands: StatusBand[] = []
  for (const [index, { lap, bucket }] of checkpoints.entries()) {
    const kind = KIND_BY_STATUS.get(bucket.TrackStatus)
    if (!kind) continue
    const fromLap = checkpoints[index - 1]?.lap ?? lap
    const last = bands.at(-1)
    if (last?.kind === kind && last.toLap === fromLap)
      bands[bands.length - 1] = { ...last, toLap: lap }
    else bands.push({ kind, fromLap, toLap: lap })
  }
  return bands
}

function getReferenceTimes(
  checkpoints: readonly Checkpoint[],
  projection: Projection,
  driverNumber = '',
): (number | undefined)[] {
  if (projection === Projection.DELTA_TO_AVG) return getAverageTimes(checkpoints)
  if (projection === Projection.DELTA_TO_DRIVER)
    return checkpoints.map(({ bucket }) => bucket.Drivers?.[driverNumber]?.ts)
  return checkpoints.map(({ bucket }) => {
    const times = getPassages(bucket).map(({ ts }) => ts)
    return times.length > 0 ? Math.min(...times) : undefined
  })
}

/**
 * When the average car passes each checkpoint. A plain mean would jump when a car retires, and bend
 * where only the leaders have been yet. So each car is counted with the delta that it had before.
 */
function getAverageTimes(checkpoints: readonly Checkpoint[]): (number | undefined)[] {
  const deltas = new Map<string, number>()
  let fullest = { size: 0, meanDelta: 0 }
  const times = checkpoints.map(({ bucket }) => {
    const passages = getPassages(bucket)
    if (passages.length === 0) return undefined
    const estimates: number[] = []
    for (const { driverNumber, ts } of passages) {
      const delta = deltas.get(driverNumber)
      if (delta !== undefined) estimates.push(ts - delta)
    }
    const averageTs = meanWithoutStandstills(
      estimates.length > 0 ? estimates : passages.map(({ ts }) => ts),
    )
    for (const { driverNumber, ts } of passages) deltas.set(driverNumber, ts - averageTs)
    if (passages.length > fullest.size) {
      fullest = { size: passages.length, meanDelta: mean(passages.map(({ ts }) => ts - averageTs)) }
    }
    return averageTs
  })
  // A feed that was joined during the race begins with the last cars only, and they aren't the average.
  return times.map((ts) => (ts === undefined ? undefined : ts + fullest.meanDelta))
}

function getPassages(bucket: SegmentGapBucket): readonly Passage[] {
  let passages = passagesByBucket.get(bucket)
  if (!passages) {
    passages = Object.entries(bucket.Drivers ?? {}).flatMap(([driverNumber, { ts }]) =>
      ts === undefined ? [] : { driverNumber, ts },
    )
    passagesByBucket.set(bucket, passages)
  }
  return passages
}

function meanWithoutStandstills(times: readonly number[]): number {
  if (Math.max(...times) - Math.min(...times) < STANDSTILL_MS) return mean(times)
  const middle = medianOf(times)
  return mean(times.filter((ts) => Math.abs(ts - middle) < STANDSTILL_MS))
}

/**
 * The lower median of a few values, from index `start` up to `end`. It counts instead of sorting a
 * copy, since it runs for each of a race's 25,000 points.
 */
function medianOf(values: readonly number[], start = 0, end = values.length): number {
  let median = Infinity
  for (let index = start; index < end; index++) {
    const candidate = values[index] ?? Infinity
    if (candidate >= median) continue
    let notAbove = 0
    for (let other = start; other < end; other++) {
      if ((values[other] ?? Infinity) <= candidate) notAbove++
    }
    if (2 * notAbove >= end - start) median = candidate
  }
  return median
}
