/** Where the limits cross, `max` wins. NaN stays NaN. */
export function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max)
}

/** The remainder from 0 up to `divisor`, for negative values too. */
export function modulo(value: number, divisor: number): number {
  const remainder = value % divisor
  return remainder < 0 ? (remainder + divisor) % divisor : remainder
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0)
}

/** NaN for an empty list. */
export function mean(values: readonly number[]): number {
  return sum(values) / values.length
}

/** Bisects the indexes below `length` for the first at which `isBefore` no longer holds; `length` if there is none. */
export function bisect(length: number, isBefore: (index: number) => boolean): number {
  let low = 0
  let high = length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (isBefore(middle)) low = middle + 1
    else high = middle
  }
  return low
}
