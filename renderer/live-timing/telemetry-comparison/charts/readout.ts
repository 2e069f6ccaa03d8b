/*
 * Builds the contents of the cursor card as plain data, with the figures already formatted. The
 * cursor's position becomes one bin index, from which the heading, the note and the rows are all
 * read. Each panel gives one row; the `delta` panel goes to `buildTimeRow`, because its figure
 * comes from the cumulative time delta instead of a signal of each lap. The `drawn` counts are
 * exclusive ends: a bin at or past a side's count has no data for that side.
 */
import type { Units } from '../../../../shared/config/enumerations.ts'
import { isBrakeOn } from '../../../../shared/telemetry/signals.ts'
import { convertSpeed } from '../../../../shared/units.ts'
import type { ComparisonAnalysis } from '../analysis.ts'
import {
  distanceUnitLabel,
  gearLabel,
  NO_DATA,
  roundTo,
  signedValue,
  toDisplayDistance,
  unitSuffix,
  valueDelta,
} from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { bySide } from '../lapVocabulary.ts'
import type { PanelSignal, TelemetryPanel, TelemetryPanelKey } from '../panels.ts'
import { touchesPitLane } from '../pitLane.ts'
import { panelUnit } from './geometry.ts'

export interface ReadoutRow {
  readonly key: TelemetryPanelKey
  readonly label: string
  readonly texts: BySide<string>
  readonly unit?: string
  /** Whether a side's figure is good or bad; absent when it is neither. */
  readonly good?: BySide<boolean>
  readonly delta?: { readonly value: string; readonly good?: boolean }
  /** The figure includes time in the pit lane. */
  readonly pitLane: boolean
}

/** What the card beside the cursor says. */
export interface Readout {
  readonly heading: number
  readonly headingUnit: string
  readonly subheading?: string
  readonly subheadingDetail?: string
  readonly note?: string
  readonly inPitLane: boolean
  readonly rows: readonly ReadoutRow[]
}

/** `fraction` is the cursor's share of the distance axis, from 0 to 1. */
export function buildReadout(
  analysis: ComparisonAnalysis,
  fraction: number,
  panels: readonly TelemetryPanel[],
  units: Units,
): Readout {
  const { distance, drawn, firstValidBin, readings, pitRanges } = analysis
  // With 501 bins, a fraction of 0.5 gives bin 250 and 1 gives 500, the last index.
  const bin = Math.round(fraction * (distance.length - 1))
  // One lap may end before the other. With 300 and 400 bins drawn, bin 350 still shows rows, with
  // the no-data text for the shorter lap; from bin 400 on the note replaces them.
  const isBeyondBoth = bin >= Math.max(firstValidBin, drawn.reference, drawn.comparison)
  // Both ends of a turn count as inside it, and where two turns touch, the first in the list wins.
  const turn = readings.find(
    ({ entryFraction, exitFraction }) => entryFraction <= fraction && fraction <= exitFraction,
  )
  return {
    heading: roundTo(toDisplayDistance(distance[bin] ?? 0, units)),
    headingUnit: unitSuffix(distanceUnitLabel(units)),
    subheading: turn && `Turn ${turn.marker.label}`,
    subheadingDetail: turn?.effort,
    note: isBeyondBoth ? "The lap hasn't reached here yet" : undefined,
    inPitLane: touchesPitLane(pitRanges, bin, bin),
    rows: isBeyondBoth ? [] : buildReadoutRows(analysis, bin, panels, units),
  }
}

function buildReadoutRows(
  analysis: ComparisonAnalysis,
  bin: number,
  panels: readonly TelemetryPanel[],
  units: Units,
): ReadoutRow[] {
  const { comparison, drawn, firstValidBin } = analysis
  return panels.map(({ key, label }) => {
    if (key === 'delta') return buildTimeRow(analysis, bin)

    const values = bySide((side) => {
      const hasData = bin >= firstValidBin && bin < drawn[side]
      const value = hasData ? comparison[side].values[key]?.[bin] : undefined
      // Speeds are converted before the change is worked out, so the change is in the unit shown.
      return key === 'speed' && value !== undefined ? convertSpeed(value, units) : value
    })
    const change =
      (key === 'speed' || key === 'throttle') &&
      values.reference !== undefined &&
      values.comparison !== undefined
        ? valueDelta(values.reference, values.comparison)
        : undefined
    // A change of zero leaves `good` undefined, not false, so it counts as neither a gain nor a
    // loss.
    return {
      key,
      label,
      texts: bySide((side) => formatSignal(key, values[side])),
      unit: key === 'brake' ? undefined : unitSuffix(panelUnit(key, units)),
      delta: change && { value: change.text, good: change.value ? change.value > 0 : undefined },
      pitLane: false,
    }
  })
}

function buildTimeRow(analysis: ComparisonAnalysis, bin: number): ReadoutRow {
  const { comparison, drawn, firstValidBin, confidence, pitRanges } = analysis
  const row = { key: 'delta', label: 'Time', unit: ' s' } as const
  // A gap needs both laps, so the limit here is `drawn.both` and not one side's own count.
  if (bin < firstValidBin || bin >= drawn.both) {
    return { ...row, texts: bySide(() => NO_DATA), pitLane: false }
  }

  const decimals = confidence.interiorTimeDecimals
  // Rounding comes first so that sign, verdict and text agree: with three decimals, 0.0004 becomes
  // 0 and neither side is marked good.
  const delta = roundTo(comparison.cumulativeTimeDelta[bin] ?? 0, decimals)
  // A positive delta means the comparison lap is behind. At 0.25 the reference gets -0.25 and is
  // good, the comparison 0.25 and is not.
  const behind = { reference: -delta, comparison: delta }
  return {
    ...row,
    texts: bySide((side) => signedValue(behind[side], decimals).text),
    good: delta === 0 ? undefined : bySide((side) => behind[side] < 0),
    // Time lost in the pit lane stays in the delta for the rest of the lap.
    pitLane: touchesPitLane(pitRanges, 0, bin),
  }
}

function formatSignal(signal: PanelSignal | 'brake', value: number | undefined): string {
  // A bin without data and a NaN sample look the same to the reader. This check must precede the
  // rounding, which would otherwise print NaN.
  if (value === undefined || Number.isNaN(value)) return NO_DATA
  if (signal === 'brake') return isBrakeOn(value) ? 'on' : 'off'
  return signal === 'gear' ? gearLabel(Math.round(value)) : String(roundTo(value))
}
