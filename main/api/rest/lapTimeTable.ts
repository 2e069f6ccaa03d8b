/*
 * Turns the live timing state into one CSV text. The laps come from the time series and the
 * columns from the driver list, so a driver without times still fills six fields and the columns
 * stay aligned. For each time found, the tyre is worked out by walking that driver's stints up to
 * the lap.
 */
import type { F1LiveTimingState, Stint } from '../../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../../shared/liveTiming/stints.ts'
import { parseLapTime } from '../../../shared/liveTiming/timingValues.ts'

const DRIVER_HEADER = 'driverNumber,driverTla,lapTime,lapTimeNum,compound,age'
/** Higher numbers belong to the safety and medical cars. */
const MAX_DRIVER_NUMBER = 99

/** The session's lap times as CSV: a line for each lap, with six fields for each driver. */
export function formatLapTimeTable(state: F1LiveTimingState, includeHeader: boolean): string {
  // A key that isn't a number becomes NaN, fails the comparison and is left out as well.
  const timesByDriver = new Map(
    Object.entries(state.LapTimeSeries ?? {}).filter(([key]) => Number(key) <= MAX_DRIVER_NUMBER),
  )
  // An empty time counts here, so a lap that has nothing else still gets its line.
  const timedLaps = [...timesByDriver.values()]
    .flatMap((times) => Object.entries(times))
    .filter(([, entry]) => entry?.Value != null)
    .map(([lap]) => Number(lap))
  const drivers = Object.entries(state.DriverList ?? {}).sort(
    ([, a], [, b]) => Number(a.RacingNumber) - Number(b.RacingNumber),
  )

  // Several drivers share a lap, so the set removes the repeats. The sort needs its comparator,
  // because the default one compares text and would put 10 before 2.
  const lines = [...new Set(timedLaps)]
    .sort((a, b) => a - b)
    .map((lap) => {
      const fields = drivers.flatMap(([key, { Tla }]) => {
        const time = timesByDriver.get(key)?.[lap]?.Value
        // Only a missing time leaves the tyre fields blank. An empty one goes on, and its tyre is
        // still looked up.
        if (time == null) return [key, Tla, '', '', '', '']
        return [key, Tla, time, formatSeconds(time), ...findTyre(countedStintsOf(state, key), lap)]
      })
      return `${lap},${fields.join(',')}`
    })
    .join('\n')
  const header = ['lapNumber', ...drivers.map(() => DRIVER_HEADER)].join(',')
  return includeHeader ? `${header}\n${lines}` : lines
}

/** Rounded, since the sum of seconds and thousandths can come out as 61.010999999999996. */
function formatSeconds(lapTime: string): string {
  // An empty time is returned as it is and never parsed. "1:08.904" becomes "68.904", and "59.100"
  // becomes "59.1".
  return lapTime && String(Math.round(parseLapTime(lapTime) * 1000) / 1000)
}

/**
 * Finds the first stint whose end reaches the lap. StartLaps is the age the tyre already had, so
 * it is subtracted for the stint's length and added again for the age. With stints of 3 to 5 and 1
 * to 9, lap 10 passes the first (2 laps) and ends the second: 1 + 10 - 2 = 9. A lap beyond the
 * last stint gives UNKNOWN and 0.
 */
function findTyre(stints: readonly Stint[], lap: number): [compound?: string, age?: number] {
  let lapsBefore = 0
  for (const { Compound, StartLaps = 0, TotalLaps = 0 } of stints) {
    const length = TotalLaps - StartLaps
    if (lapsBefore + length >= lap) return [Compound, StartLaps + lap - lapsBefore]
    lapsBefore += length
  }
  return ['UNKNOWN', 0]
}
