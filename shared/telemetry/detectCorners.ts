import { MAX_GEAR } from '../liveTiming/carChannels.ts'
import { modulo } from '../numbers.ts'
import type { ResampledTrace } from './lapComparison.ts'
import { at, last, type Series, tabulate } from './series.ts'
import { isBrakeOn } from './signals.ts'

/** A lap of fewer bins is too coarse to show corners. */
export const MIN_CORNER_BINS = 8

/** By apex speed in km/h, from `from` up to but not including `below`. */
export const CORNER_SPEED_BANDS = [
  { key: 'slow', label: 'Slow', from: 0, below: 120, colour: '#4a9de0' },
  { key: 'medium', label: 'Medium', from: 120, below: 225, colour: '#a678d8' },
  { key: 'fast', label: 'Fast', from: 225, below: Number.POSITIVE_INFINITY, colour: '#e8763a' },
] as const

export type CornerSpeedBand = (typeof CORNER_SPEED_BANDS)[number]
export type CornerSpeedBandKey = CornerSpeedBand['key']

/** A dip in one lap's speed. */
export interface DetectedCorner {
  /** Counts the lap's dips; it isn't the circuit's number for the turn. */
  readonly number: number
  readonly band: CornerSpeedBandKey
  readonly apexIndex: number
  readonly entryIndex: number
  /** Below `entryIndex` when the corner wraps round the end of the lap. */
  readonly exitIndex: number
  readonly widthMetres: number
  readonly apexDistance: number
  readonly entryDistance: number
  readonly exitDistance: number
  readonly apexFraction: number
  readonly apexSpeed: number
  readonly entrySpeed: number
  /** 0 when the lap has no gear signal. */
  readonly apexGear: number
  /** How many km/h the speed dips below the lower of the two peaks around it. */
  readonly prominence: number
  readonly brakingDistance: number
}

export interface CornerDetectionOptions {
  readonly minProminence?: number
  readonly minWidthMetres?: number
  readonly smoothingMetres?: number
  /** A corner's edges lie where the speed has regained this share of the dip. */
  readonly edgeFraction?: number
}

/** Reads a series as a ring, so that any whole number is a bin. */
type Ring = (bin: number) => number

export function speedBandOf(kph: number): CornerSpeedBand {
  return (
    CORNER_SPEED_BANDS.find(({ from, below }) => kph >= from && kph < below) ??
    CORNER_SPEED_BANDS[2]
  )
}

export function detectCorners(
  lap: ResampledTrace,
  options: CornerDetectionOptions = {},
): DetectedCorner[] {
  const {
    minProminence = 10,
    minWidthMetres = 50,
    smoothingMetres = 15,
    edgeFraction = 0.75,
  } = options
  const { speed, gear, brake } = lap.values
  if (!speed || speed.length < MIN_CORNER_BINS) return []

  const bins = speed.length
  const binMetres = lap.lapLength / (bins - 1)
  // The cap keeps the search short on a lap that has hardly any length.
  const halfBins = Math.min(bins, smoothingMetres / 2 / Math.max(binMetres, 1e-6))
  const halfWidth = Math.floor(halfBins)
  const raw = ringOf(speed)
  const smoothed = ringOf(movingAverage(raw, bins, halfWidth))
  // A lap that starts much slower than it ends, or faster, has a step at the line and not a corner.
  const seamBins = Math.abs(at(speed, 0) - last(speed)) >= minProminence ? halfWidth + 1 : 0

  const dips: { bin: number; prominence: number }[] = []
  for (let bin = seamBins; bin < bins - seamBins; bin++) {
    if (!(smoothed(bin) < smoothed(bin - 1) && smoothed(bin) <= smoothed(bin + 1))) continue
    const prominence =
      Math.min(rim(smoothed, bins, bin, -1), rim(smoothed, bins, bin, 1)) - smoothed(bin)
    if (prominence >= minProminence) dips.push({ bin, prominence })
  }

  const corners = dips.map(({ bin, prominence }, index) => {
    const apex = modulo(lowestNear(raw, bin, Math.max(1, Math.round(halfBins))), bins)
    const peakBefore = highestBin(smoothed, dips[index - 1]?.bin ?? bin - bins, bin)
    const peakAfter = highestBin(smoothed, bin, dips[index + 1]?.bin ?? bin + bins)
    const edgeSpeed = smoothed(bin) + edgeFraction * prominence
    let entry = bin
    let exit = bin
    while (entry > peakBefore && smoothed(entry) < edgeSpeed) entry--
    while (exit < peakAfter && smoothed(exit) < edgeSpeed) exit++

    const entryIndex = modulo(entry, bins)
    const exitIndex = modulo(exit, bins)
    return {
      band: speedBandOf(raw(apex)).key,
      apexIndex: apex,
      entryIndex,
      exitIndex,
      widthMetres: (exit - entry) * binMetres,
      apexDistance: at(lap.distance, apex),
      entryDistance: at(lap.distance, entryIndex),
      exitDistance: at(lap.distance, exitIndex),
      apexFraction: lap.lapLength > 0 ? at(lap.distance, apex) / lap.lapLength : 0,
      apexSpeed: raw(apex),
      entrySpeed: raw(entry),
      apexGear: gear ? lowestGear(ringSlice(gear, entry, exit)) : 0,
      prominence,
      brakingDistance: ringSlice(brake, entry, exit).filter(isBrakeOn).length * binMetres,
    }
  })
  return corners
    .filter(({ widthMetres }) => widthMetres >= minWidthMetres)
    .map((corner, index) => ({ number: index + 1, ...corner }))
}

/** Whether a corner lies wholly in the part of a comparison that both laps have driven from. */
export function cornerClearOfFloor(
  { entryIndex, exitIndex }: Pick<DetectedCorner, 'entryIndex' | 'exitIndex'>,
  firstValidBin: number,
): boolean {
  return firstValidBin <= 0 || (exitIndex >= entryIndex && entryIndex >= firstValidBin)
}

/** The values from one bin to another, both included, wrapping round the ends of the lap. */
export function ringSlice(series: Series | undefined, from: number, to: number): number[] {
  return series
    ? Array.from({ length: to - from + 1 }, (_, step) =>
        at(series, modulo(from + step, series.length)),
      )
    : []
}

/** Neutral doesn't count. */
export function lowestGear(gears: readonly number[]): number {
  return Math.min(MAX_GEAR, ...gears.filter((gear) => gear > 0))
}

function ringOf(series: Series): Ring {
  return (bin) => at(series, modulo(bin, series.length))
}

function movingAverage(ring: Ring, bins: number, halfWidth: number): Float64Array {
  return tabulate(bins, (bin) => {
    let sum = 0
    for (let step = -halfWidth; step <= halfWidth; step++) sum += ring(bin + step)
    return sum / (2 * halfWidth + 1)
  })
}

/** The highest value on the way from a dip to the first value below it. */
function rim(ring: Ring, bins: number, dip: number, direction: 1 | -1): number {
  const bottom = ring(dip)
  let highest = bottom
  for (let step = 1; step < bins; step++) {
    const value = ring(dip + direction * step)
    if (value < bottom) break
    highest = Math.max(highest, value)
  }
  return highest
}

function lowestNear(ring: Ring, centre: number, radius: number): number {
  let lowest = centre
  for (let bin = centre - radius; bin <= centre + radius; bin++) {
    if (ring(bin) < ring(lowest)) lowest = bin
  }
  return lowest
}

function highestBin(ring: Ring, from: number, to: number): number {
  let highest = from
  for (let bin = from + 1; bin <= to; bin++) {
    if (ring(bin) > ring(highest)) highest = bin
  }
  return highest
}
