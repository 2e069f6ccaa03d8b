/** A clock that seems more than a day off is a wrong measurement, not a wrong clock. */
export const MAX_PLAUSIBLE_OFFSET_MS = 86_400_000

let clockOffsetMs = 0

/** Sets what this process adds to the system clock. An implausible value is ignored. */
export function setClockOffsetMs(offsetMs: number): void {
  if (Number.isFinite(offsetMs) && Math.abs(offsetMs) <= MAX_PLAUSIBLE_OFFSET_MS) {
    clockOffsetMs = offsetMs
  }
}

/** Real time minus system time: negative when the system clock is fast. */
export function getClockOffsetMs(): number {
  return clockOffsetMs
}

/** Real time in epoch milliseconds, for everything that is compared with a service's clock. */
export function correctedNow(): number {
  return Date.now() + clockOffsetMs
}
