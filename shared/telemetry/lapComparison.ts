import { clamp, modulo } from '../numbers.ts'
import type { LapAxis } from './lapAxis.ts'
import type { LapTrace } from './lapTrace.ts'
import { at, last, type Series, tabulate } from './series.ts'
import { type BySignal, isSteppedSignal, mapSignals } from './signals.ts'
import { valueBetween } from './traceSamples.ts'

const DEFAULT_BINS = 500
const ROUNDING_GUARD = 1e-9

/** A lap in equal steps of lap fraction: the first bin lies at 0 and the last at 1. */
export interface ResampledTrace {
  readonly driverNumber: string
  readonly lap: number
  readonly distance: Float64Array
  readonly elapsed: Float64Array
  readonly values: BySignal<Float64Array>
  /** The metres that the bins span. */
  readonly lapLength: number
  readonly lapTimeMs: number
}

export interface AxisReport {
  readonly source: LapAxis
  /** The metres of a whole lap. */
  readonly metres: number
  readonly coveredMetres: number
  readonly carDataHeldMs: number
  /** Only on the track axis. */
  readonly trackStartMetres?: number
}

/** Every difference is the comparison's value minus the reference's. */
export interface LapComparison {
  readonly reference: ResampledTrace
  readonly comparison: ResampledTrace
  readonly distance: Float64Array
  readonly delta: BySignal<Float64Array>
  /** In seconds. Outside the valid bins it repeats the nearest valid one. */
  readonly cumulativeTimeDelta: Float64Array
  readonly coverage: number
  readonly referenceCoverage: number
  readonly comparisonCoverage: number
  readonly referencePartial: boolean
  readonly comparisonPartial: boolean
  readonly referenceLapTimePublished: boolean
  readonly comparisonLapTimePublished: boolean
  readonly referenceAxis: AxisReport
  readonly comparisonAxis: AxisReport
  /** Both laps cover the bins from `firstValidBin` up to, but not including, `validBins`. */
  readonly validBins: number
  readonly firstValidBin: number
}

export interface OffCornerSummary {
  readonly bins: number
  readonly referenceTopSpeed: number
  readonly comparisonTopSpeed: number
  readonly topSpeedDelta: number
}

/** The laps must be on the same axis: see `settleChartAxis`. */
export function compareLaps(
  referenceTrace: LapTrace,
  comparisonTrace: LapTrace,
  bins = DEFAULT_BINS,
): LapComparison {
  const axisMetres = (referenceTrace.axisLength + comparisonTrace.axisLength) / 2
  const reference = resampleByDistance(referenceTrace, bins, axisMetres)
  const comparison = resampleByDistance(comparisonTrace, bins, axisMetres)
  const coverage = Math.min(referenceTrace.coverage, comparisonTrace.coverage)
  const validBins = Math.max(2, binsReached(coverage, bins))
  const laterStart = Math.max(at(referenceTrace.fraction, 0), at(comparisonTrace.fraction, 0))
  const firstValidBin = Math.min(binsBefore(laterStart, bins), validBins - 2)

  return {
    reference,
    comparison,
    distance: reference.distance,
    delta: mapSignals(reference.values, (series, key) =>
      comparison.values[key]?.map((value, bin) => value - at(series, bin)),
    ),
    cumulativeTimeDelta: tabulate(bins, (bin) => {
      const validBin = clamp(bin, firstValidBin, validBins - 1)
      return (at(comparison.elapsed, validBin) - at(reference.elapsed, validBin)) / 1000
    }),
    coverage,
    referenceCoverage: referenceTrace.coverage,
    comparisonCoverage: comparisonTrace.coverage,
    referencePartial: referenceTrace.partial,
    comparisonPartial: comparisonTrace.partial,
    referenceLapTimePublished: !!referenceTrace.lapTimePublished,
    comparisonLapTimePublished: !!comparisonTrace.lapTimePublished,
    referenceAxis: reportAxis(referenceTrace),
    comparisonAxis: reportAxis(comparisonTrace),
    validBins,
    firstValidBin,
  }
}

/** Bins before the trace's first sample repeat it, and so do bins after its last. */
export function resampleByDistance(
  trace: LapTrace,
  bins: number,
  axisMetres = trace.lapLength,
): ResampledTrace {
  const { driverNumber, lap, lapTimeMs, fraction } = trace
  const binFraction = (bin: number) => (bins === 1 ? 0 : bin / (bins - 1))
  const lastSegment = fraction.length - 2
  const segments = new Uint32Array(bins)
  const factors = new Float64Array(bins)
  let segment = 0
  for (let bin = 0; bin < bins; bin++) {
    const target = binFraction(bin)
    const isPastEnd = target >= last(fraction)
    while (segment < lastSegment && (isPastEnd || at(fraction, segment + 1) < target)) segment++
    const width = at(fraction, segment + 1) - at(fraction, segment)
    const factor = width > 0 ? (target - at(fraction, segment)) / width : 0
    segments[bin] = segment
    factors[bin] = isPastEnd ? 1 : Math.min(1, Math.max(0, factor))
  }

  const resample = (series: Series, isStepped = false) =>
    factors.map((factor, bin) => valueBetween(series, at(segments, bin), factor, isStepped))
  return {
    driverNumber,
    lap,
    distance: tabulate(bins, (bin) => binFraction(bin) * axisMetres),
    elapsed: resample(trace.elapsed),
    values: mapSignals(trace.values, (series, key) => resample(series, isSteppedSignal(key))),
    lapLength: axisMetres,
    lapTimeMs,
  }
}

/** How many bins lie at or before a lap fraction. */
export function binsReached(coverage: number, bins: number): number {
  if (!(bins > 0) || !Number.isFinite(coverage) || coverage < 0) return 0
  return Math.min(bins, Math.floor(coverage * (bins - 1) + ROUNDING_GUARD) + 1)
}

/** How many bins lie before a lap fraction. */
export function binsBefore(fraction: number, bins: number): number {
  if (!(bins > 1 && fraction > 0)) return 0
  return Math.min(bins, Math.max(0, Math.ceil(fraction * (bins - 1) - ROUNDING_GUARD)))
}

/** The top speeds outside the corners. A corner whose exit lies before its entry wraps round the line. */
export function summariseOffCorner(
  { reference, comparison, distance, firstValidBin, validBins }: LapComparison,
  corners: readonly { readonly entryIndex: number; readonly exitIndex: number }[],
): OffCornerSummary {
  const isCorner = new Uint8Array(distance.length)
  for (const { entryIndex, exitIndex } of corners) {
    const span = modulo(exitIndex - entryIndex, distance.length)
    for (let step = 0; step <= span; step++) isCorner[(entryIndex + step) % distance.length] = 1
  }

  let bins = 0
  let referenceTopSpeed = 0
  let comparisonTopSpeed = 0
  for (let bin = firstValidBin; bin < validBins; bin++) {
    if (isCorner[bin]) continue
    bins++
    referenceTopSpeed = Math.max(referenceTopSpeed, reference.values.speed?.[bin] ?? 0)
    comparisonTopSpeed = Math.max(comparisonTopSpeed, comparison.values.speed?.[bin] ?? 0)
  }
  return {
    bins,
    referenceTopSpeed,
    comparisonTopSpeed,
    topSpeedDelta: comparisonTopSpeed - referenceTopSpeed,
  }
}

function reportAxis(trace: LapTrace): AxisReport {
  const { distanceSource: source, carDataHeldMs, trackStartMetres } = trace
  return {
    source,
    metres: trace.axisLength,
    coveredMetres: trace.lapLength,
    carDataHeldMs,
    ...(source === 'track' && { trackStartMetres }),
  }
}
