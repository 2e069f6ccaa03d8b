import { useSyncExternalStore } from 'react'

const LOOK_INTERVAL_MS = 100

/** Something that changes with time, read often; the caller renders only when the reading changes. */
export function useClockReading<Reading extends string | number | undefined>(
  read: () => Reading,
): Reading {
  return useSyncExternalStore(lookOften, read)
}

function lookOften(look: () => void) {
  const timer = setInterval(look, LOOK_INTERVAL_MS)
  return () => clearInterval(timer)
}
