import type { LapMark } from '../../../components/lap-grid/LapGridTime.tsx'
import type { Deletion } from '../stewards/trackLimits.ts'
import type { TimedLap } from './timedLaps.ts'

/**
 * Marks the laps that were the session's or the driver's best when they were set, and those that were
 * deleted. A deleted lap is no best, and each part of a qualifying starts afresh.
 */
export function markLaps(
  lapsByDriver: ReadonlyMap<string, readonly TimedLap[]>,
  deletions: readonly Deletion[],
): Map<TimedLap, LapMark> {
  const deleted = new Set(deletions.map(({ driverNumber, time }) => `${driverNumber} ${time}`))
  const inOrder = [...lapsByDriver]
    .flatMap(([driverNumber, laps]) => laps.map((lap) => ({ driverNumber, lap })))
    .sort((a, b) => a.lap.ts - b.lap.ts)

  const bests = new Map<string, number>()
  function improves(holder: string, { sessionPart, seconds }: TimedLap): boolean {
    const key = `${holder} ${sessionPart}`
    const isBetter = seconds < (bests.get(key) ?? Infinity)
    if (isBetter) bests.set(key, seconds)
    return isBetter
  }

  const marks = new Map<TimedLap, LapMark>()
  for (const { driverNumber, lap } of inOrder) {
    if (deleted.has(`${driverNumber} ${lap.text}`)) marks.set(lap, 'invalid')
    else if (improves(driverNumber, lap))
      marks.set(lap, improves('session', lap) ? 'overallBest' : 'personalBest')
  }
  return marks
}
