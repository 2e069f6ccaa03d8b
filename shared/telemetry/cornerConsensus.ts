import type { CircuitGeometry, CornerEffort, CornerMarker } from './circuitCorners.ts'
import { type CornerReading, classifyCornerEfforts } from './cornerEfforts.ts'
import { detectCorners } from './detectCorners.ts'
import {
  type AlignedCircuit,
  alignLapByTrack,
  apexFit,
  type CircuitAlignment,
  MAX_MEAN_MISS_METRES,
  MIN_FITTED_APEXES,
} from './lapAlignment.ts'
import { type ResampledTrace, resampleByDistance } from './lapComparison.ts'
import type { LapTrace } from './lapTrace.ts'
import { upperMedian } from './series.ts'

const CONSENSUS_BINS = 600
const WEAK_MIN_LAPS = 6
const WEAK_AGREEMENT = 0.75

/** How most laps of the session take one turn. */
export interface CornerConsensus {
  readonly marker: CornerMarker
  readonly effort: CornerEffort
  /** The share of the laps that took the turn with that effort. */
  readonly agreement: number
  readonly laps: number
  readonly drivers: number
  readonly medianSpeed: number
  readonly medianGear: number
}

/** All that is known of a session's corners. */
export interface CircuitCorners extends CircuitGeometry {
  /** Absent until an alignment has been accepted. */
  readonly alignment?: CircuitAlignment
  readonly consensus: readonly CornerConsensus[]
}

export interface LoadedLap {
  readonly trace: LapTrace
  readonly resampled: ResampledTrace
  /** The lap fractions of its corners' apexes. */
  readonly apexes: readonly number[]
}

/** Prepares a lap for the alignment search and the consensus. Only a final trace will do. */
export function loadedLapOf(trace: LapTrace | undefined): LoadedLap | undefined {
  if (!trace || trace.partial || trace.provisional) return undefined
  const resampled = resampleByDistance(trace, CONSENSUS_BINS)
  return {
    trace,
    resampled,
    apexes: detectCorners(resampled).map(({ apexFraction }) => apexFraction),
  }
}

/** Without an alignment, only laps on the track axis have a say. */
export function buildCornerConsensus(
  laps: readonly LoadedLap[],
  circuit: AlignedCircuit,
): CornerConsensus[] {
  const readings = laps.flatMap((lap) => readLap(lap, circuit))
  return [...Map.groupBy(readings, ({ marker }) => marker.label).values()]
    .flatMap(consensusOf)
    .sort((a, b) => a.marker.fraction - b.marker.fraction)
}

export function isWeakConsensus({
  laps,
  agreement,
}: Pick<CornerConsensus, 'laps' | 'agreement'>): boolean {
  return laps >= WEAK_MIN_LAPS && agreement < WEAK_AGREEMENT
}

function readLap(
  { trace, resampled, apexes }: LoadedLap,
  circuit: AlignedCircuit,
): CornerReading[] {
  const { alignment, byTrack } = alignLapByTrack(trace, circuit.alignment, circuit.lapMetres)
  if (!alignment) return []
  if (!byTrack) {
    const fit = apexFit(apexes, circuit.markers, alignment)
    if (!fit || fit.apexes < MIN_FITTED_APEXES || fit.meanMetres > MAX_MEAN_MISS_METRES) return []
  }
  return classifyCornerEfforts(resampled, circuit.markers, alignment)
}

function consensusOf(readings: readonly CornerReading[]): CornerConsensus | [] {
  const [majority = []] = [...Map.groupBy(readings, ({ effort }) => effort).values()].sort(
    (a, b) => b.length - a.length,
  )
  if (!majority[0]) return []
  return {
    marker: majority[0].marker,
    effort: majority[0].effort,
    agreement: majority.length / readings.length,
    laps: readings.length,
    drivers: new Set(readings.map(({ driverNumber }) => driverNumber)).size,
    medianSpeed: upperMedian(readings.map(({ minSpeed }) => minSpeed)),
    medianGear: upperMedian(readings.map(({ minGear }) => minGear)),
  }
}
