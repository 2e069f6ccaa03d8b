import { neutralisationPeriods } from '../../../../shared/liveTiming/neutralisation.ts'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../../../shared/liveTiming/stints.ts'
import { parseLapTime } from '../../../../shared/liveTiming/timingValues.ts'
import { type LapTyre, tyreAtLap } from '../../../components/timing/tyreAtLap.ts'

export interface TimedLap {
  readonly lap: number
  /** As the feed wrote it. */
  readonly text: string
  readonly seconds: number
  /** The feed time at which the lap ended. */
  readonly ts: number
  readonly sessionPart?: number
  readonly tyre?: LapTyre
  /** Why the lap says nothing about the car's pace. */
  readonly hindrance?: 'pit' | 'neutralised'
}

export const TIMED_LAP_TOPICS = [
  'LapTimeSeries',
  'PitStopTimeCollection',
  'TimingAppData',
  'TimingData',
  'DriverList',
  'SessionInfo',
] as const

/** Wide enough for a long run on full tanks in practice. */
const COOL_DOWN_FACTOR = 1.12

export function hasNoLapTimes(state: F1LiveTimingState): boolean {
  return Object.values(state.LapTimeSeries ?? {}).every((laps) => Object.keys(laps).length === 0)
}

/**
 * A driver's laps that have a time, in order. Neutralised laps are found only with the topic
 * `SessionData` and `startTime`, the wall-clock time of feed time 0.
 */
export function getTimedLaps(
  state: F1LiveTimingState,
  driverNumber: string,
  startTime?: number,
): TimedLap[] {
  const stints = countedStintsOf(state, driverNumber)
  const stops = Object.values(state.PitStopTimeCollection?.PitStops?.[driverNumber] ?? {})
  const periods =
    startTime === undefined ? [] : neutralisationPeriods(state.SessionData?.StatusSeries, startTime)

  return Object.entries(state.LapTimeSeries?.[driverNumber] ?? {}).flatMap(
    ([key, entry]): TimedLap | [] => {
      const { Value: text, ts, SessionPart: sessionPart } = entry
      const [lap, seconds] = [Number(key), parseLapTime(text)]
      if (!(lap >= 1 && seconds > 0)) return []

      const overlaps = (fromTs = Number.NaN, toTs = fromTs) =>
        fromTs < ts && toTs > ts - seconds * 1000
      const followsStop = stops.some((stop) => stop.LapNumber === lap - 1)
      const isPitLap =
        followsStop ||
        stops.some((stop) => stop.LapNumber === lap || overlaps(stop.InPitTime, stop.PitOutTime))
      const isNeutralised = periods.some((period) => overlaps(period.fromTs, period.toTs))
      const hindrance = isPitLap ? 'pit' : isNeutralised ? 'neutralised' : undefined
      return {
        lap,
        text,
        seconds,
        ts,
        sessionPart,
        hindrance,
        tyre: tyreAtLap(stints, lap, followsStop),
      }
    },
  )
}

/**
 * The seconds that the time axis spans: those of the unhindered laps, if there are any. Outside a
 * race, cool-down laps are left out too.
 */
export function getPaceRange(
  laps: readonly TimedLap[],
  isRace: boolean,
): [fastest: number, slowest: number] {
  const unhindered = laps.filter((lap) => !lap.hindrance)
  const times = (unhindered.length > 0 ? unhindered : laps).map((lap) => lap.seconds)
  if (times.length === 0) return [0, 0]
  const fastest = Math.min(...times)
  const limit = isRace ? Infinity : COOL_DOWN_FACTOR * fastest
  return [fastest, Math.max(...times.filter((seconds) => seconds <= limit))]
}
