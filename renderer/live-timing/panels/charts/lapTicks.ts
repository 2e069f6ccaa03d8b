const STEPS = [1, 2, 5, 10, 20, 50]

/** Round lap numbers along an axis: at most `maxCount` of them, where the steps allow. */
export function getLapTicks(firstLap: number, lastLap: number, maxCount: number): number[] {
  const step = STEPS.find((size) => (lastLap - firstLap) / size <= maxCount) ?? 100
  const ticks = Array.from({ length: Math.floor(lastLap / step) }, (_, index) => (index + 1) * step)
  return [firstLap, ...ticks.filter((lap) => lap > firstLap + step / 2)]
}

/** The text of an axis's first tick also says what the numbers are. */
export function formatLapTick(lap: number, index: number): string {
  if (index > 0) return String(lap)
  return lap === 0 ? 'Lap' : `Lap ${lap}`
}
