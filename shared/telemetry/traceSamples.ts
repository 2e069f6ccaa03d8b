import type { LapRecord } from './queries.ts'
import { at, lerp, lowerBound, type Series, upperBound } from './series.ts'
import { type BySignal, isSteppedSignal, mapSignals } from './signals.ts'

/** A lap's samples reach this far before its start and after its end. */
export const LAP_LEAD_MS = 7000
export const LAP_TRAIL_MS = 3000

export const KPH_PER_METRE_PER_SECOND = 3.6

/** One driver's samples over some time. A distance that isn't known is NaN. */
export interface TraceSamples {
  readonly ts: Series
  readonly values: BySignal<Series>
  /** Metres along the car's own path. */
  readonly distance?: Series
  /** Metres along the circuit's line. Every whole multiple of the lap length is the timing line. */
  readonly trackDistance?: Series
}

export type LapBounds = Pick<LapRecord, 'startTs' | 'endTs'>

/** The metres that the speed gives for the step from the sample before `index` to it. */
export function stepMetres(ts: Series, speed: Series, index: number): number {
  const meanKph = (at(speed, index - 1) + at(speed, index)) / 2
  return ((meanKph / KPH_PER_METRE_PER_SECOND) * (at(ts, index) - at(ts, index - 1))) / 1000
}

/** The metres from sample `from` to each sample up to `to`; the result starts with that 0. */
export function integrateDistance(
  ts: Series,
  speed: Series,
  from = 0,
  to = ts.length - 1,
): Float64Array {
  const metres = new Float64Array(Math.max(0, to - from + 1))
  for (let step = 1; step < metres.length; step++) {
    metres[step] = at(metres, step - 1) + stepMetres(ts, speed, from + step)
  }
  return metres
}

/** The value at `factor` of the way from the sample `index` to the next. */
export function valueBetween(
  series: Series,
  index: number,
  factor: number,
  isStepped = false,
): number {
  if (isStepped) return at(series, factor < 0.5 ? index : index + 1)
  return lerp(at(series, index), at(series, index + 1), factor)
}

/** Cuts samples to the bounds, with an interpolated sample on each bound that lies between two. */
export function interpolateLapEdges(
  { startTs, endTs }: LapBounds,
  samples: TraceSamples,
): TraceSamples {
  const { ts, values, distance, trackDistance } = samples
  const first = lowerBound(ts, startTs)
  const end = upperBound(ts, endTs)
  if (ts.length < 2 || end <= first || end - first === ts.length) return samples

  const hasStartEdge = first > 0 && at(ts, first) > startTs
  const hasEndEdge = end < ts.length && at(ts, end - 1) < endTs
  const lead = hasStartEdge ? 1 : 0
  const length = lead + end - first + (hasEndEdge ? 1 : 0)
  const factorAt = (time: number, before: number) =>
    (time - at(ts, before)) / (at(ts, before + 1) - at(ts, before))

  function cut(series: Series, isStepped = false): Float64Array {
    const result = new Float64Array(length)
    for (let index = first; index < end; index++) result[lead + index - first] = at(series, index)
    if (hasStartEdge)
      result[0] = valueBetween(series, first - 1, factorAt(startTs, first - 1), isStepped)
    if (hasEndEdge)
      result[length - 1] = valueBetween(series, end - 1, factorAt(endTs, end - 1), isStepped)
    return result
  }

  // The edges' times are set exactly, since interpolating them could round them off the bounds.
  const times = cut(ts)
  if (hasStartEdge) times[0] = startTs
  if (hasEndEdge) times[length - 1] = endTs
  return {
    ts: times,
    values: mapSignals(values, (series, key) => cut(series, isSteppedSignal(key))),
    distance: distance && cut(distance),
    trackDistance: trackDistance && cut(trackDistance),
  }
}
