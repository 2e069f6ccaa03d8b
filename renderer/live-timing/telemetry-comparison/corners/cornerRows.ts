import { modulo } from '../../../../shared/numbers.ts'
import type { CornerMarker } from '../../../../shared/telemetry/circuitCorners.ts'
import type { CornerSpeedBand, DetectedCorner } from '../../../../shared/telemetry/detectCorners.ts'
import {
  CORNER_SPEED_BANDS,
  cornerClearOfFloor,
} from '../../../../shared/telemetry/detectCorners.ts'
import type { CircuitAlignment } from '../../../../shared/telemetry/lapAlignment.ts'
import { circuitFraction } from '../../../../shared/telemetry/lapAlignment.ts'
import type { LapComparison } from '../../../../shared/telemetry/lapComparison.ts'
import type { BySide } from '../lapVocabulary.ts'
import { bySide } from '../lapVocabulary.ts'
import type { BinRange } from '../pitLane.ts'

/** One corner of the reference lap. A figure is absent when a lap hasn't been through all of it. */
export interface CornerRow {
  readonly corner: DetectedCorner
  readonly referenceApexSpeed?: number
  readonly comparisonApexSpeed?: number
  /** Seconds that the comparison lap lost in the corner. */
  readonly timeDelta?: number
}

export interface CornerBandSummary {
  readonly band: CornerSpeedBand
  readonly corners: number
  readonly referenceMean: number
  readonly comparisonMean: number
  readonly timeDelta: number
}

const TURN_WINDOW_METRES = 130

/** `reach` holds the number of bins that each lap has reached. */
export function compareCorners(
  comparison: LapComparison,
  corners: readonly DetectedCorner[],
  reach: BySide<number>,
): CornerRow[] {
  const deltaAt = (bin: number) => comparison.cumulativeTimeDelta[bin] ?? 0
  return corners.map((corner) => {
    const spans = spansOf(corner, comparison.distance.length)
    const isUsable = cornerClearOfFloor(corner, comparison.firstValidBin)
    const slowest = bySide((side) => {
      const { speed } = comparison[side].values
      if (!speed || !isUsable || spans.some(({ toBin }) => toBin >= reach[side])) return undefined
      return Math.min(
        ...spans.flatMap(({ fromBin, toBin }) => [...speed.subarray(fromBin, toBin + 1)]),
      )
    })
    const hasBoth = slowest.reference !== undefined && slowest.comparison !== undefined
    return {
      corner,
      referenceApexSpeed: slowest.reference,
      comparisonApexSpeed: slowest.comparison,
      timeDelta: hasBoth
        ? spans.reduce((sum, { fromBin, toBin }) => sum + deltaAt(toBin) - deltaAt(fromBin), 0)
        : undefined,
    }
  })
}

/** The bins of a corner: one stretch, or two when the corner spans the finish line. */
export function spansOf({ entryIndex, exitIndex }: DetectedCorner, bins: number): BinRange[] {
  if (exitIndex >= entryIndex) return [{ fromBin: entryIndex, toBin: exitIndex }]
  return [
    { fromBin: entryIndex, toBin: bins - 1 },
    { fromBin: 0, toBin: exitIndex },
  ]
}

/** For each apex, the circuit's turn that it is, if any. The nearest pairs are matched first. */
export function matchTurnLabels(
  apexFractions: readonly number[],
  markers: readonly CornerMarker[],
  alignment: CircuitAlignment,
): (CornerMarker | undefined)[] {
  const metresAhead = (from: number, to: number) => modulo(to - from, 1) * alignment.lapMetres
  const ring = markers.toSorted((a, b) => a.fraction - b.fraction)
  // A turn's window ends half-way to its neighbour.
  const windowOf = (gapMetres: number) =>
    Math.min(TURN_WINDOW_METRES, ring.length > 1 ? gapMetres / 2 : Infinity)

  const candidates = apexFractions.flatMap((apexFraction, apex) => {
    const position = circuitFraction(apexFraction, alignment)
    return ring.flatMap((marker, at) => {
      const [previous = marker, next = marker] = [ring.at(at - 1), ring[(at + 1) % ring.length]]
      const past = metresAhead(marker.fraction, position)
      const before = metresAhead(position, marker.fraction)
      const isInWindow =
        past <= before
          ? past <= windowOf(metresAhead(marker.fraction, next.fraction))
          : before <= windowOf(metresAhead(previous.fraction, marker.fraction))
      return isInWindow ? [{ apex, marker, metres: Math.min(past, before) }] : []
    })
  })

  const matched = apexFractions.map((): CornerMarker | undefined => undefined)
  for (const { apex, marker } of candidates.sort((a, b) => a.metres - b.metres)) {
    if (!matched.includes(marker)) matched[apex] ??= marker
  }
  return matched
}

/** One summary for each speed band in which both laps have been through a corner. */
export function summariseCornerBands(rows: readonly CornerRow[]): CornerBandSummary[] {
  return CORNER_SPEED_BANDS.flatMap((band) => {
    const own = rows.filter((row) => row.corner.band === band.key && row.timeDelta !== undefined)
    if (own.length === 0) return []
    const sumOf = (figure: Exclude<keyof CornerRow, 'corner'>) =>
      own.reduce((sum, row) => sum + (row[figure] ?? 0), 0)
    return {
      band,
      corners: own.length,
      referenceMean: sumOf('referenceApexSpeed') / own.length,
      comparisonMean: sumOf('comparisonApexSpeed') / own.length,
      timeDelta: sumOf('timeDelta'),
    }
  })
}
