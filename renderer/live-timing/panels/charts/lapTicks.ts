const STEPS = [1, 2, 5, 10, 20, 50]

/** Round lap numbers up to `lastLap`: at most `maxCount` of them, where the steps allow. */
export function getLapTicks(lastLap: number, maxCount: number): number[] {
  const step = STEPS.find((size) => lastLap / size <= maxCount) ?? 100
  return Array.from({ length: Math.floor(lastLap / step) }, (_, index) => (index + 1) * step)
}
