/*
 * Joins the engine's lap records with the live timing to give each car a list of lap options, and
 * answers lookups on laps. Two numberings meet here: `lap` is the engine's number and identifies
 * an option, while `displayLap` is the key into the timing topics. `toDisplayLap` converts from
 * the first to the second, so an engine lap has to pass through it before it is compared with
 * anything from the timing.
 */
import type { SeriesClock } from '../../../../shared/liveTiming/clock.ts'
import { getCurrentTime } from '../../../../shared/liveTiming/clock.ts'
import { neutralisationPeriods } from '../../../../shared/liveTiming/neutralisation.ts'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { parseLapTime } from '../../../../shared/liveTiming/timingValues.ts'
import type { SessionInfo } from '../../../../shared/liveTiming/topics/session.ts'
import { lapNeutralisation } from '../../../../shared/telemetry/lapNeutralisation.ts'
import type { DriverLaps, LapRecord } from '../../../../shared/telemetry/queries.ts'
import type { LapOption, PitLapKind } from '../lapVocabulary.ts'

/** One car's laps up to the playhead. */
export interface CarLaps {
  readonly driverNumber: string
  readonly completed: readonly LapRecord[]
  readonly open?: LapRecord
  /** The completed laps, then the open one. */
  readonly options: readonly LapOption[]
}

export type LapOptionTopics = Pick<
  F1LiveTimingState,
  'SessionInfo' | 'SessionData' | 'LapTimeSeries' | 'PitStopTimeCollection'
>

/** Joins the engine's laps with what the timing knows about them. */
export function buildCarLaps(
  drivers: readonly DriverLaps[],
  topics: LapOptionTopics,
  clock: SeriesClock | undefined,
): CarLaps[] {
  // Without a start time the status series can't be placed on the clock, so the laps are then
  // matched against no periods.
  const startTime = clock && getCurrentTime(clock) !== undefined ? clock.startTime : undefined
  const periods =
    startTime === undefined
      ? []
      : neutralisationPeriods(topics.SessionData?.StatusSeries, startTime)

  return drivers.map(({ driverNumber, laps: completed, open }) => {
    const records = open ? [...completed, open] : completed
    // One pit tag from the engine is enough to ignore the timing's stops for the whole car, so the
    // two sources never mix within its list.
    const stops = records.some(({ pit }) => pit)
      ? undefined
      : topics.PitStopTimeCollection?.PitStops?.[driverNumber]
    const inLaps = Object.values(stops ?? {}).map((stop) => stop.LapNumber)
    const options = records.map((record) => {
      const displayLap = toDisplayLap(record.lap, topics.SessionInfo)
      return {
        lap: record.lap,
        displayLap,
        lapTime: topics.LapTimeSeries?.[driverNumber]?.[displayLap]?.Value || undefined,
        neutralisation: lapNeutralisation(record, periods),
        pit: record.pit ?? findPitKind(displayLap, inLaps),
      }
    })
    return { driverNumber, completed, open, options }
  })
}

/** Outside races the feed's lap count is one ahead of the number under which it files a lap. */
export function toDisplayLap(lap: number, sessionInfo: SessionInfo | undefined): number {
  // Missing session info counts as outside a race too, so lap 1 becomes 0.
  return sessionInfo?.Type === 'Race' ? lap : lap - 1
}

/** Whether the timing has a time for the lap or, since some laps have none, for a later one. */
export function wasLapDriven(
  { LapTimeSeries, SessionInfo }: LapOptionTopics,
  driverNumber: string | undefined,
  lap: number | undefined,
): boolean {
  if (driverNumber === undefined || lap === undefined) return false
  const displayLap = toDisplayLap(lap, SessionInfo)
  // In qualifying, a time filed under 7 covers engine laps up to 8; lap 9 becomes 8 and isn't
  // covered.
  return Object.keys(LapTimeSeries?.[driverNumber] ?? {}).some(
    (timed) => Number(timed) >= displayLap,
  )
}

export function findLapOption(options: readonly LapOption[] | undefined, lap: number | undefined) {
  return options?.find((option) => option.lap === lap)
}

export function toPublishedMs(lapTime: string | undefined): number | undefined {
  // A missing time becomes 0, which the next line rejects together with NaN.
  const ms = lapTime ? parseLapTime(lapTime) * 1000 : 0
  return Number.isFinite(ms) && ms > 0 ? ms : undefined
}

function findPitKind(lap: number, inLaps: readonly (number | undefined)[]): PitLapKind | undefined {
  // Checked first, so with stops on laps 5 and 6, lap 6 is an in lap although it also follows one.
  if (inLaps.includes(lap)) return 'in'
  return inLaps.includes(lap - 1) ? 'out' : undefined
}
