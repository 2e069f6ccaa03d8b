import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { parseLapTime } from '../../../../shared/liveTiming/timingValues.ts'
import type { LapMark } from '../../../components/lap-grid/LapGridTime.tsx'
import type { Deletion } from '../stewards/trackLimits.ts'
import type { TimedLap } from './timedLaps.ts'

/** A lap this much slower than the fastest is a warm-up or a cool-down lap. */
function getSlowLapFactor(sessionType: string | undefined): number {
  if (sessionType === 'Race') return Infinity
  // A practice may get much faster, and its early bests were bests all the same. Without any limit, though, whoever
  // joins late would see laps with a wait in the garage as bests.
  return sessionType === 'Practice' ? 1.25 : 1.07
}

/**
 * Marks the laps that were the session's or the driver's best when they were set, and those that were
 * deleted. Each part of a qualifying starts afresh, and its first lap isn't a best merely by being first.
 */
export function markLaps(
  lapsByDriver: ReadonlyMap<string, readonly TimedLap[]>,
  deletions: readonly Deletion[],
  { SessionInfo, TimingData }: F1LiveTimingState,
): Map<TimedLap, LapMark> {
  const isRace = SessionInfo?.Type === 'Race'
  const fastestByPart = new Map<number | undefined, number>()
  for (const { sessionPart, seconds } of [...lapsByDriver.values()].flat()) {
    fastestByPart.set(sessionPart, Math.min(seconds, fastestByPart.get(sessionPart) ?? Infinity))
  }
  const slowLapFactor = getSlowLapFactor(SessionInfo?.Type)
  const isAtPace = ({ hindrance, seconds, sessionPart }: TimedLap) =>
    !hindrance && seconds <= slowLapFactor * (fastestByPart.get(sessionPart) ?? Infinity)

  const bests = new Map<string, number>()
  function improves(holder: string, seconds: number, sessionPart?: number): boolean {
    const key = `${holder} ${sessionPart}`
    const isBetter = seconds < (bests.get(key) ?? Infinity)
    if (isBetter) bests.set(key, seconds)
    return isBetter
  }

  // Whoever joins late has no laps from before, but the feed still names the bests among them.
  for (const [driverNumber, laps] of lapsByDriver) {
    const text = TimingData?.Lines?.[driverNumber]?.BestLapTime?.Value
    if (!text || laps.some((lap) => lap.text === text)) continue
    improves(driverNumber, parseLapTime(text), TimingData?.SessionPart)
    improves('session', parseLapTime(text), TimingData?.SessionPart)
  }

  const inOrder = [...lapsByDriver]
    .flatMap(([driverNumber, laps]) => laps.map((lap) => ({ driverNumber, lap })))
    .sort((a, b) => a.lap.ts - b.lap.ts)
  const marks = new Map<TimedLap, LapMark>()
  for (const { driverNumber, lap } of inOrder) {
    const { seconds, sessionPart } = lap
    if (deletions.some((deletion) => isOf(deletion, driverNumber, lap, isRace))) {
      marks.set(lap, 'invalid')
    } else if (isAtPace(lap) && improves(driverNumber, seconds, sessionPart)) {
      const isOverallBest = improves('session', seconds, sessionPart)
      marks.set(lap, isOverallBest ? 'overallBest' : 'personalBest')
    }
  }
  return marks
}

function isOf(deletion: Deletion, driverNumber: string, lap: TimedLap, isRace: boolean): boolean {
  if (deletion.driverNumber !== driverNumber) return false
  if (deletion.time) return deletion.time === lap.text
  // Outside a race, race control counts the first lap out of the garage and the lap series doesn't.
  return deletion.lap === (isRace ? lap.lap : lap.lap + 1)
}
