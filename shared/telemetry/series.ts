import { bisect } from '../numbers.ts'

/** One number for each sample or bin of a lap. */
export type Series = ArrayLike<number>

/** A value outside the series is NaN, like one that is missing within it. */
export function at(series: Series, index: number): number {
  return series[index] ?? Number.NaN
}

export function last(series: Series): number {
  return at(series, series.length - 1)
}

export function isKnown(series: Series, index: number): boolean {
  return Number.isFinite(series[index])
}

/** The index of the last finite value, or -1. */
export function lastKnownIndex(series: Series): number {
  let index = series.length - 1
  while (index >= 0 && !isKnown(series, index)) index--
  return index
}

/** The first index of an ascending series whose value is at least `key`, or its length. */
export function lowerBound(series: Series, key: number, length = series.length): number {
  return bisect(length, (index) => at(series, index) < key)
}

/** The first index of an ascending series whose value is above `key`, or its length. */
export function upperBound(series: Series, key: number, length = series.length): number {
  return bisect(length, (index) => at(series, index) <= key)
}

export function tabulate(length: number, valueAt: (index: number) => number): Float64Array {
  const series = new Float64Array(length)
  for (let index = 0; index < length; index++) series[index] = valueAt(index)
  return series
}

export function lerp(from: number, to: number, factor: number): number {
  return from + (to - from) * factor
}

export function ascending(values: readonly number[]): number[] {
  return values.toSorted((a, b) => a - b)
}

/** The middle value; of an even count the upper of the two middle ones. */
export function upperMedian(values: readonly number[]): number {
  return at(ascending(values), Math.floor(values.length / 2))
}

/** The middle value; of an even count the lower of the two middle ones. */
export function lowerMedian(values: readonly number[]): number {
  return at(ascending(values), Math.floor((values.length - 1) / 2))
}
