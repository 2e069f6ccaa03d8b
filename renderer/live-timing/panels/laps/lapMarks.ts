import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { parseLapTime } from '../../../../shared/liveTiming/timingValues.ts'
import type { LapMark } from '../../../components/lap-grid/LapGridTime.tsx'
import type { Deletion } from '../stewards/trackLimits.ts'
import type { TimedLap } from './timedLaps.ts'

/** A lap this much slower than the fastest is taken for a warm-up or a cool-down lap. */
const SLOW_LAP_FACTOR = 1.07

/** Outside a race, a car's first lap is the one out of the garage, which has no time. */
const FIRST_TIMED_LAP = 2

/**
 * Marks the laps that were the session's or the driver's best when they were set, and those that were
 * deleted. Each part of a qualifying starts afresh, and its first lap isn't a best merely by being first.
 */
export function markLaps(
  lapsByDriver: ReadonlyMap<string, readonly TimedLap[]>,
  deletions: readonly Deletion[],
  state: F1LiveTimingState,
): Map<TimedLap, LapMark> {
  const { SessionInfo, TimingData } = state
  const isRace = SessionInfo?.Type === 'Race'
  const fastestByPart = new Map<number | undefined, number>()
  for (const { sessionPart, seconds } of [...lapsByDriver.values()].flat()) {
    fastestByPart.set(sessionPart, Math.min(seconds, fastestByPart.get(sessionPart) ?? Infinity))
  }
  const isAtPace = ({ seconds, sessionPart }: TimedLap) =>
    seconds <= SLOW_LAP_FACTOR * (fastestByPart.get(sessionPart) ?? 0)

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
    .flatMap(([driverNumber, laps]) => {
      const areSlowLapsCounted = isRace || isWholePractice(state, driverNumber, laps)
      return laps.map((lap) => ({
        driverNumber,
        lap,
        canBeBest: !lap.hindrance && (areSlowLapsCounted || isAtPace(lap)),
      }))
    })
    .sort((a, b) => a.lap.ts - b.lap.ts)
  const marks = new Map<TimedLap, LapMark>()
  for (const { driverNumber, lap, canBeBest } of inOrder) {
    const { seconds, sessionPart } = lap
    if (deletions.some((deletion) => isOf(deletion, driverNumber, lap, isRace))) {
      marks.set(lap, 'invalid')
    } else if (canBeBest && improves(driverNumber, seconds, sessionPart)) {
      const isOverallBest = improves('session', seconds, sessionPart)
      marks.set(lap, isOverallBest ? 'overallBest' : 'personalBest')
    }
  }
  return marks
}

/**
 * Whether a practice is known from the car's first laps on. To whoever joins it later, a slow lap can seem
 * to be a best, since neither the faster laps before it nor a wait in the garage within it are known.
 */
function isWholePractice(
  { SessionInfo, TimingData, PitStopTimeCollection }: F1LiveTimingState,
  driverNumber: string,
  [first]: readonly TimedLap[],
): boolean {
  if (SessionInfo?.Type !== 'Practice' || !first || first.lap > FIRST_TIMED_LAP) return false
  const hasStopped = !!TimingData?.Lines?.[driverNumber]?.NumberOfPitStops
  return !hasStopped || !!PitStopTimeCollection?.PitStops?.[driverNumber]?.[1]
}

function isOf(deletion: Deletion, driverNumber: string, lap: TimedLap, isRace: boolean): boolean {
  if (deletion.driverNumber !== driverNumber) return false
  if (deletion.time) return deletion.time === lap.text
  // Outside a race, race control counts the first lap out of the garage and the lap series doesn't.
  return deletion.lap === (isRace ? lap.lap : lap.lap + 1)
}
