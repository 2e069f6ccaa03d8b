/*
 * Places turns and sectors along the charts' distance axis and chooses the turns' colours. Circuit
 * positions are fractions of a lap and need an alignment to become distances; without a circuit or
 * alignment, the markers fall back to the reference lap's corners and there are no sector
 * dividers. `buildGridLines` takes the finished markers and dividers, so it runs after both.
 */
import type { Palette } from '@mui/material/styles'
import type { CornerMarker } from '../../../../shared/telemetry/circuitCorners.ts'
import { isWeakConsensus } from '../../../../shared/telemetry/cornerConsensus.ts'
import { speedBandOf } from '../../../../shared/telemetry/detectCorners.ts'
import { lapFraction } from '../../../../shared/telemetry/lapAlignment.ts'
import { ensureContrast, TEXT_CONTRAST_RATIO } from '../../../main_window/kit/contrast.ts'
import type { ComparisonAnalysis } from '../analysis.ts'
import { bandOf, effortColour, stripBackground } from '../colors.ts'
import type { VerticalGridLine } from './PanelRow.tsx'

export interface StripMarker {
  readonly key: string
  readonly label?: string
  readonly distance: number
  readonly color: string
  readonly dashed?: boolean
}

export interface SectorDivider {
  readonly key: string
  readonly label: string
  readonly distance: number
}

/** The circuit's turns where the reference lap can be placed on it, else that lap's own corners. */
export function buildStripMarkers(analysis: ComparisonAnalysis, palette: Palette): StripMarker[] {
  const { circuit, alignment, axisLength, distanceScale } = analysis
  if (!circuit || !alignment) {
    // These markers carry no `label`, since the lap's own corner numbers needn't match the
    // circuit's.
    return analysis.rows.map(({ corner }) => ({
      key: String(corner.number),
      distance: corner.apexDistance * distanceScale,
      color: bandOf(corner.band).colour,
    }))
  }

  const grey = ensureContrast(palette.grey[500], palette.background.default, TEXT_CONTRAST_RATIO)
  return circuit.markers.map((marker) => ({
    key: marker.label,
    label: `T${marker.label}`,
    distance: lapFraction(marker.fraction, alignment) * axisLength,
    ...(styleOfTurn(marker, analysis, palette) ?? { color: grey }),
  }))
}

export function buildSectorDividers(analysis: ComparisonAnalysis): SectorDivider[] {
  const { circuit, alignment, axisLength } = analysis
  if (!circuit || !alignment) return []
  // An offset just under a whole lap is a small negative one.
  const offset = alignment.offset > 0.5 ? alignment.offset - 1 : alignment.offset
  // An offset of 0.98 has become -0.02, so a sector at 0.3 lies at 0.32 of the axis when the scale
  // is 1. With an offset of 0.02, a sector at 0 gives -0.02; the remainder keeps that sign, so it
  // is clamped to the start.
  return circuit.sectors.map(({ number, fraction }) => ({
    key: `s${number}`,
    label: `S${number}`,
    distance: Math.max(0, (fraction - offset) % 1) * (alignment.scale ?? 1) * axisLength,
  }))
}

/** Lines at the numbered turns, or else at round distances, and strong ones at the sectors. */
export function buildGridLines(
  { confidence, axisLength }: ComparisonAnalysis,
  markers: readonly StripMarker[],
  dividers: readonly SectorDivider[],
  ticks: readonly number[],
): VerticalGridLine[] {
  const isNumbered = ['circuit', 'displaced'].includes(confidence.cornerNumbering)
  const lines =
    isNumbered && markers.length > 0
      ? markers.map(({ key, distance }) => ({ key: `corner-${key}`, distance }))
      : ticks.map((distance) => ({ key: `distance-${distance}`, distance }))
  const sectors = dividers.map(({ key, distance }) => ({
    key: `sector-${key}`,
    distance,
    strong: true,
  }))
  // Both comparisons are strict, so the ticks at 0 and at the end of the axis, and a sector
  // clamped to 0, draw no line on the plot's edges.
  return [...lines, ...sectors].filter(({ distance }) => distance > 0 && distance < axisLength)
}

/** Returns `undefined` when nothing is known of how the turn is taken. */
function styleOfTurn(turn: CornerMarker, analysis: ComparisonAnalysis, palette: Palette) {
  // The caller replaces `undefined` with grey, so displaced turns keep their labels but claim no
  // effort or speed.
  if (analysis.confidence.cornerNumbering === 'displaced') return undefined
  const isOfTurn = ({ marker }: { marker: CornerMarker }) => marker.label === turn.label

  const consensus = analysis.circuit?.consensus ?? []
  // Once there is any consensus it is the only source. A turn missing from it stays grey instead
  // of mixing speed-band colours with effort colours on one strip.
  if (consensus.length > 0) {
    const entry = consensus.find(isOfTurn)
    if (!entry) return undefined
    const color = effortColour(entry.effort, stripBackground(palette))
    return { color, dashed: isWeakConsensus(entry) }
  }

  const reading = analysis.readings.find(isOfTurn)
  // The turn's own speed band wins over one derived from the reading's minimum speed. With
  // neither, `band` is undefined and so is the result.
  const band = turn.speed ? bandOf(turn.speed.band) : reading && speedBandOf(reading.minSpeed)
  return band && { color: band.colour, dashed: reading?.effort === 'flat' }
}
