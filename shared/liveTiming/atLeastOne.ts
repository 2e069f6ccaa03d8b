/** Reads a threshold of the relay: `value` rounded down, or `fallback` if that is no number from 1 up. */
export function atLeastOne(value: unknown, fallback: number): number {
  const whole = Math.floor(Number(value))
  return Number.isFinite(whole) && whole >= 1 ? whole : fallback
}
