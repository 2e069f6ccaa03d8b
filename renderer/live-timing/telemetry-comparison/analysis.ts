import { notNull } from '../../../shared/notNull.ts'
import { clamp } from '../../../shared/numbers.ts'
import type { CircuitCorners } from '../../../shared/telemetry/cornerConsensus.ts'
import { cornerReadings } from '../../../shared/telemetry/cornerEfforts.ts'
import { cornerClearOfFloor, detectCorners } from '../../../shared/telemetry/detectCorners.ts'
import type { LapAlignment } from '../../../shared/telemetry/lapAlignment.ts'
import {
  alignmentForAxis,
  alignmentVerdict,
  apexFit,
} from '../../../shared/telemetry/lapAlignment.ts'
import type { LapComparison } from '../../../shared/telemetry/lapComparison.ts'
import { binsReached, summariseOffCorner } from '../../../shared/telemetry/lapComparison.ts'
import type { CornerRow } from './corners/cornerRows.ts'
import { compareCorners, matchTurnLabels, spansOf } from './corners/cornerRows.ts'
import type { BySide, ComparisonSide, Side } from './lapVocabulary.ts'
import { bySide, OTHER_SIDE, SIDES, sideLabel } from './lapVocabulary.ts'
import { rateComparisonConfidence } from './notes/confidence.ts'
import { pitLaneRange, touchesPitLane } from './pitLane.ts'

export interface AnalysedCorner extends CornerRow {
  /** The circuit's name for the turn. */
  readonly label?: string
  readonly pitLane: boolean
}

export type ComparisonAnalysis = ReturnType<typeof analyseComparison>

/** Everything that the view shows of two laps and that depends on neither theme, size nor units. */
export function analyseComparison(
  comparison: LapComparison,
  sides: BySide<ComparisonSide>,
  circuitCorners: CircuitCorners | undefined,
) {
  const { firstValidBin } = comparison
  const bins = comparison.distance.length
  const placed = bySide((side) => placeLap(comparison, side, circuitCorners))
  const { alignment, verdict } = placed.reference
  const markers = circuitCorners?.markers ?? []

  const axisLength = findAxisLength(comparison, placed.reference, circuitCorners)
  const { lapLength } = comparison.reference
  const distanceScale = lapLength > 0 ? axisLength / lapLength : 1
  const reach = bySide((side) => drawnBinCount(comparison[`${side}Coverage`], bins))
  const pitRanges = SIDES.map((side) => pitLaneRange(sides[side], comparison[side])).filter(notNull)

  const turns =
    alignment && verdict !== 'displaced'
      ? matchTurnLabels(placed.reference.apexes, markers, alignment)
      : []
  // The band that the field usually takes a turn in counts for more than this one lap's.
  const corners = placed.reference.corners.map((corner, at) => ({
    ...corner,
    band: turns[at]?.speed?.band ?? corner.band,
  }))
  const rows = compareCorners(comparison, corners, reach).map(
    (row, at): AnalysedCorner => ({
      ...row,
      label: turns[at]?.label,
      pitLane: spansOf(row.corner, bins).some(({ fromBin, toBin }) =>
        touchesPitLane(pitRanges, fromBin, toBin),
      ),
    }),
  )

  return {
    comparison,
    sides,
    circuit: circuitCorners,
    labels: bySide((side) => sideLabel(sides[side], sides[OTHER_SIDE[side]])),
    partial: bySide((side) => comparison[`${side}Partial`]),
    /** The reference lap's place on the circuit. */
    alignment,
    /** The metres that the charts' distance axis spans. */
    axisLength,
    distanceScale,
    /** Each bin's place on that axis. */
    distance:
      Math.abs(distanceScale - 1) < 1e-9
        ? comparison.distance
        : comparison.distance.map((metres) => metres * distanceScale),
    firstValidBin,
    /** How many bins each lap has reached. */
    drawn: { ...reach, both: Math.min(comparison.validBins, reach.reference, reach.comparison) },
    pitRanges,
    rows,
    straights: summariseOffCorner(comparison, corners),
    readings: cornerReadings(
      comparison.reference,
      circuitCorners,
      verdict,
      comparison.referenceCoverage,
      alignment,
      firstValidBin / Math.max(1, bins - 1),
    ),
    /** For a lap that doesn't line up with the circuit, the metres by which its worst corner is off. */
    displaced: bySide((side) =>
      placed[side].verdict === 'displaced' ? (placed[side].fit?.worstMetres ?? 0) : undefined,
    ),
    confidence: rateComparisonConfidence({
      comparison,
      circuitMetres: circuitCorners?.lapMetres,
      cornersPublished: markers.length > 0,
      cornersAligned: alignment !== undefined,
      lapPlaced: verdict !== 'displaced',
      cornerBandsMeasured: markers.some(({ speed }) => speed),
    }),
  }
}

/** The part of a series that a lap has data for, at least two bins. It shares the series' storage. */
export function trimToDrawn(series: Float64Array, drawn: number, firstValidBin: number) {
  const end = Math.min(drawn, series.length)
  return series.subarray(Math.min(firstValidBin, Math.max(0, end - 2)), end)
}

function drawnBinCount(coverage: number, bins: number): number {
  return Number.isFinite(coverage) ? clamp(binsReached(coverage, bins), 2, bins) : 0
}

function placeLap(comparison: LapComparison, side: Side, circuit: CircuitCorners | undefined) {
  const found = comparison[`${side}Partial`] ? [] : detectCorners(comparison[side])
  const corners = found.filter((corner) => cornerClearOfFloor(corner, comparison.firstValidBin))
  const apexes = corners.map(({ apexFraction }) => apexFraction)
  const placement = alignmentForAxis(comparison[`${side}Axis`], circuit)
  const fit =
    circuit && placement.alignment && !placement.byTrack
      ? apexFit(apexes, circuit.markers, placement.alignment)
      : undefined
  return { ...placement, corners, apexes, fit, verdict: alignmentVerdict(placement, fit) }
}

function findAxisLength(
  { reference, referenceAxis }: LapComparison,
  { alignment, byTrack }: LapAlignment,
  circuit: CircuitCorners | undefined,
): number {
  if (!alignment) return reference.lapLength
  if (byTrack && referenceAxis.metres > 0) return referenceAxis.metres
  return circuit?.lapMetres ?? reference.lapLength
}
