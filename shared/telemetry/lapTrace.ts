import { measureLapAtLine } from './lapAtLine.ts'
import {
  type ByLapAxis,
  LAP_AXES,
  type LapAxis,
  lapAxisAtOrBelow,
  lowerLapAxis,
} from './lapAxis.ts'
import type { LapRecord, LapTraceResult } from './queries.ts'
import { at, last, tabulate } from './series.ts'
import { type BySignal, mapSignals } from './signals.ts'
import type { TraceSamples } from './traceSamples.ts'
import { PIT_LEAD_MS } from './trackRepairs.ts'

export const FULL_LAP_COVERAGE = 0.995
/** A published time further than this share from the measured one belongs to another lap. */
export const MAX_PUBLISHED_LAP_TIME_DRIFT = 0.02

/** What placing a trace on an axis decides. */
interface AxisPlacement {
  readonly distanceSource: LapAxis
  /** Metres from the first sample. */
  readonly distance: Float64Array
  /** Each sample's share of a whole lap. */
  readonly fraction: Float64Array
  /** The metres covered. */
  readonly lapLength: number
  /** The metres of a whole lap on this axis. */
  readonly axisLength: number
  readonly coverage: number
}

/** One lap of one driver on one distance axis. */
export interface LapTrace extends AxisPlacement {
  readonly driverNumber: string
  readonly lap: number
  readonly bounds: LapRecord
  /** Where the lap was cut, which is on the timing line if that could be found. */
  readonly startTs: number
  readonly lapTimeMs: number
  /** Milliseconds since `startTs`. */
  readonly elapsed: Float64Array
  readonly values: BySignal<Float64Array>
  readonly partial: boolean
  /** The lap is complete, but some of the samples after its end are still to come. */
  readonly provisional?: boolean
  readonly distanceSettled: boolean
  readonly axisOffers: ByLapAxis<Float64Array>
  readonly carDataHeldMs: number
  readonly expectedLapLength?: number
  readonly expectedLapLengths?: ByLapAxis<number>
  readonly trackLapMetres?: number
  /** On the track axis, how far past the timing line the trace starts; otherwise 0. */
  readonly trackStartMetres: number
  readonly lapTimePublished?: boolean
}

export interface ChartAxes {
  readonly reference: LapTrace
  readonly comparison: LapTrace
  /** Passing this back in keeps the pair from climbing to a better axis. */
  readonly floor: LapAxis
}

/** Without `partial`, the lap's length decides whether it is complete. */
export function buildLapTraceFromSamples(
  driverNumber: string,
  bounds: LapRecord,
  samples: TraceSamples & Pick<LapTraceResult, 'expectedLapLengths' | 'provisional'>,
  expectedLapLength?: number,
  preferred?: LapAxis,
  partial?: boolean,
  trackLapMetres?: number,
): LapTrace | undefined {
  const { cut, measured } = measureLapAtLine(bounds, samples, trackLapMetres, !partial, preferred)
  if (!measured) return undefined

  const { ts, values } = cut.samples
  const { expectedLapLengths } = samples
  const covered = last(measured.distance)
  const wholeLap = positive(expectedLapLengths?.[measured.source] ?? expectedLapLength) ?? covered
  const isPartial = partial ?? !(wholeLap > 0 && covered / wholeLap >= FULL_LAP_COVERAGE)
  const unplaced = {
    driverNumber,
    lap: bounds.lap,
    bounds,
    startTs: cut.startTs,
    lapTimeMs: cut.endTs - cut.startTs,
    elapsed: tabulate(ts.length, (index) => at(ts, index) - cut.startTs),
    values: mapSignals(values, (series) => Float64Array.from(series)),
    partial: isPartial,
    ...(samples.provisional && !isPartial && { provisional: true }),
    distanceSettled: measured.settled,
    axisOffers: measured.offers,
    carDataHeldMs: measured.carDataHeldMs,
    expectedLapLength,
    expectedLapLengths,
    trackLapMetres,
    trackStartMetres: cut.trackStartMetres,
  }
  return placeOnAxis(unplaced, measured.source, measured.distance)
}

/** Brings two laps onto the best axis that both offer and that isn't above `floor`. */
export function settleChartAxis(
  reference: LapTrace,
  comparison: LapTrace,
  floor: LapAxis = 'track',
): ChartAxes {
  let a = traceOnAxis(reference, floor)
  let b = traceOnAxis(comparison, floor)
  for (let round = 0; round < LAP_AXES.length && a.distanceSource !== b.distanceSource; round++) {
    const ceiling = lowerLapAxis(a.distanceSource, b.distanceSource)
    a = traceOnAxis(reference, ceiling)
    b = traceOnAxis(comparison, ceiling)
  }
  if (a.distanceSource === 'track' && b.distanceSource === 'track') {
    const length = Math.max(
      ...[a, b].flatMap((trace) => [trace.axisLength, trace.trackStartMetres + trace.lapLength]),
    )
    a = stretchAxis(a, length)
    b = stretchAxis(b, length)
  }
  return { reference: a, comparison: b, floor: lowerLapAxis(a.distanceSource, b.distanceSource) }
}

/** Scales a finished lap's times to the timing feed's lap time. An in-lap's pit lane absorbs the difference. */
export function withPublishedLapTime(trace: LapTrace, publishedMs: number | undefined): LapTrace {
  const { lapTimeMs, bounds, startTs } = trace
  if (!publishedMs || trace.partial || !(lapTimeMs > 0)) return trace
  if (Math.abs(publishedMs / lapTimeMs - 1) > MAX_PUBLISHED_LAP_TIME_DRIFT) return trace

  const pitCutMs = bounds.pitInTs === undefined ? 0 : bounds.pitInTs - PIT_LEAD_MS - startTs
  const keptMs = pitCutMs > 0 && pitCutMs < Math.min(lapTimeMs, publishedMs) ? pitCutMs : 0
  const scale = (publishedMs - keptMs) / (lapTimeMs - keptMs)
  const elapsed = trace.elapsed.map((ms) => (ms <= keptMs ? ms : keptMs + (ms - keptMs) * scale))
  return { ...trace, elapsed, lapTimeMs: publishedMs, lapTimePublished: true }
}

function placeOnAxis(
  trace: Omit<LapTrace, keyof AxisPlacement>,
  source: LapAxis,
  distance: Float64Array,
  givenAxisLength?: number,
): LapTrace {
  const isOnTrack = source === 'track'
  const lapLength = last(distance)
  const axisLength =
    givenAxisLength ??
    (isOnTrack ? positive(trace.trackLapMetres) : undefined) ??
    positive(trace.expectedLapLengths?.[source] ?? trace.expectedLapLength) ??
    lapLength
  const trackStartMetres = isOnTrack ? trace.trackStartMetres : 0
  const fraction = distance.map((metres) =>
    axisLength > 0 ? (trackStartMetres + metres) / axisLength : 0,
  )
  const coverage = isOnTrack && !trace.partial ? 1 : Math.min(1, Math.max(0, last(fraction)))
  return {
    ...trace,
    distanceSource: source,
    distance,
    fraction,
    lapLength,
    axisLength,
    coverage,
    trackStartMetres,
  }
}

function traceOnAxis(trace: LapTrace, ceiling: LapAxis): LapTrace {
  if (lapAxisAtOrBelow(trace.distanceSource, ceiling)) return trace
  for (const axis of LAP_AXES) {
    const offer = trace.axisOffers[axis]
    if (offer && lapAxisAtOrBelow(axis, ceiling)) return placeOnAxis(trace, axis, offer)
  }
  return trace
}

function stretchAxis(trace: LapTrace, length: number): LapTrace {
  if (!(length > 0) || length === trace.axisLength) return trace
  return placeOnAxis(trace, trace.distanceSource, trace.distance, length)
}

function positive(metres: number | undefined): number | undefined {
  return metres !== undefined && metres > 0 ? metres : undefined
}
