/** A clock that seems more than a day off is a wrong measurement, not a wrong clock. */
export const MAX_PLAUSIBLE_OFFSET_MS = 86_400_000

/** The server may have read its clock anywhere in the round trip, so a long one says little. */
const MAX_USABLE_ROUND_TRIP_MS = 2000

/** One question to the time service. The first two are read from the system clock; all are epoch ms. */
export interface ClockSample {
  readonly requestedAt: number
  readonly receivedAt: number
  readonly serverTime: number
}

let clockOffsetMs = 0

/** Sets what this process adds to the system clock. An implausible value is ignored. */
export function setClockOffsetMs(offsetMs: number): void {
  if (isPlausible(offsetMs)) clockOffsetMs = offsetMs
}

/** Real time minus system time: negative when the system clock is fast. */
export function getClockOffsetMs(): number {
  return clockOffsetMs
}

/** Real time in epoch milliseconds, for everything that is compared with a service's clock. */
export function correctedNow(): number {
  return Date.now() + clockOffsetMs
}

export function roundTripMs({ requestedAt, receivedAt }: ClockSample): number {
  return receivedAt - requestedAt
}

/** Returns `undefined` for a sample that is too slow or implausible. */
export function offsetFromSample(sample: ClockSample): number | undefined {
  const tripMs = roundTripMs(sample)
  // The server read its clock about half a round trip before the answer got here.
  const offsetMs = sample.serverTime - (sample.requestedAt + tripMs / 2)
  const isUsable = tripMs >= 0 && tripMs <= MAX_USABLE_ROUND_TRIP_MS && isPlausible(offsetMs)
  return isUsable ? offsetMs : undefined
}

/** The quickest usable sample; of equally quick ones, the first. */
export function bestSample(samples: readonly ClockSample[]): ClockSample | undefined {
  return samples
    .filter((sample) => offsetFromSample(sample) !== undefined)
    .sort((a, b) => roundTripMs(a) - roundTripMs(b))[0]
}

export function bestOffset(samples: readonly ClockSample[]): number | undefined {
  const best = bestSample(samples)
  return best && offsetFromSample(best)
}

function isPlausible(offsetMs: number): boolean {
  return Number.isFinite(offsetMs) && Math.abs(offsetMs) <= MAX_PLAUSIBLE_OFFSET_MS
}
