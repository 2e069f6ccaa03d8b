import { mean, modulo } from '../numbers.ts'
import type { CircuitGeometry, CornerMarker } from './circuitCorners.ts'
import type { AxisReport } from './lapComparison.ts'
import type { LapTrace } from './lapTrace.ts'

export const MIN_FITTED_APEXES = 3
export const MAX_MEAN_MISS_METRES = 35
const MAX_WORST_MISS_METRES = 130

/** How the fractions of a lap's axis map onto those of the circuit's path. */
export interface CircuitAlignment {
  /** Added to a lap fraction, it gives the circuit's. */
  readonly offset: number
  /** The mean distance from an apex to the nearest turn. */
  readonly residualMetres: number
  /** How many times worse the best implausible offset fits. */
  readonly separation: number
  /** The share of laps whose own best offset lies near this one. */
  readonly agreement: number
  readonly laps: number
  readonly lapMetres: number
  /** The share of the lap's axis that one round of the circuit takes up; 1 if absent. */
  readonly scale?: number
}

/** A circuit's turns, and where the session's laps lie against them once that is known. */
export interface AlignedCircuit extends Pick<CircuitGeometry, 'markers' | 'lapMetres'> {
  readonly alignment?: CircuitAlignment
}

export interface LapAlignment {
  readonly alignment?: CircuitAlignment
  /** The lap was measured along the circuit's own path, so it needed no search. */
  readonly byTrack: boolean
}

export interface ApexFit {
  readonly meanMetres: number
  readonly worstMetres: number
  readonly apexes: number
}

export type AlignmentVerdict = 'fits' | 'unknown' | 'displaced'

type Axis = Pick<LapTrace, 'distanceSource' | 'axisLength'> | Pick<AxisReport, 'source' | 'metres'>

export function circuitFraction(
  lapFraction: number,
  { offset, scale = 1 }: CircuitAlignment,
): number {
  return modulo(lapFraction / scale + offset, 1)
}

export function lapFraction(
  circuitFraction: number,
  { offset, scale = 1 }: CircuitAlignment,
): number {
  return modulo(circuitFraction - offset, 1) * scale
}

/** A lap on the track axis places itself; any other takes the session's alignment. */
export function alignLapByTrack(
  axis: Axis | undefined,
  alignment: CircuitAlignment | undefined,
  lapMetres = alignment?.lapMetres,
): LapAlignment {
  if (!axis || lapMetres === undefined || !(lapMetres > 0)) return { alignment, byTrack: false }
  const [source, metres] =
    'source' in axis ? [axis.source, axis.metres] : [axis.distanceSource, axis.axisLength]
  if (source !== 'track') return { alignment, byTrack: false }

  const scale = Number.isFinite(metres) && metres > 0 ? lapMetres / metres : 1
  return {
    alignment: {
      offset: 0,
      residualMetres: 0,
      separation: Infinity,
      agreement: 1,
      laps: 1,
      lapMetres,
      scale,
    },
    byTrack: true,
  }
}

export function alignmentForAxis(
  axis: Axis | undefined,
  circuit: AlignedCircuit | undefined,
): LapAlignment {
  if (!circuit?.markers.length) return { byTrack: false }
  return alignLapByTrack(axis, circuit.alignment, circuit.lapMetres)
}

/** How far a lap's apexes lie from the nearest turns. */
export function apexFit(
  apexFractions: readonly number[],
  markers: readonly CornerMarker[],
  alignment: CircuitAlignment,
): ApexFit | undefined {
  if (apexFractions.length === 0 || markers.length === 0) return undefined
  const misses = apexFractions.map(
    (apex) => nearestMarkerGap(circuitFraction(apex, alignment), markers) * alignment.lapMetres,
  )
  return { meanMetres: mean(misses), worstMetres: Math.max(...misses), apexes: misses.length }
}

export function alignmentVerdict(
  { alignment, byTrack }: LapAlignment,
  fit: ApexFit | undefined,
): AlignmentVerdict {
  if (!alignment) return 'unknown'
  if (byTrack) return 'fits'
  if (!fit || fit.apexes < MIN_FITTED_APEXES) return 'unknown'
  return fit.meanMetres > MAX_MEAN_MISS_METRES || fit.worstMetres > MAX_WORST_MISS_METRES
    ? 'displaced'
    : 'fits'
}

/** The share of a lap from a circuit fraction to the nearest turn, the shorter way round. */
function nearestMarkerGap(fraction: number, markers: readonly CornerMarker[]): number {
  let nearest = Infinity
  for (const marker of markers) {
    const gap = Math.abs(fraction - marker.fraction)
    nearest = Math.min(nearest, gap, 1 - gap)
  }
  return nearest
}
