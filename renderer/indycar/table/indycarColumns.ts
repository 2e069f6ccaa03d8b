/*
 * Defines the columns of the IndyCar timing table and the data that their cells read. For each
 * car, `readRow` gathers its result, its telemetry, the field's fastest times and the whole state,
 * and a column's reader picks the props of its cell from these. The readers decide which field is
 * used, what replaces a missing one and whether a time is the fastest, while the cells decide how
 * it looks. The columns are built once, as the module loads, and their order is also the one
 * offered to the layouts editor.
 */
import type { ComponentType } from 'react'
import { IndycarLiveTimingTableColumn as Id } from '../../../shared/config/tableColumns.ts'
import {
  type ErpOverallResults,
  type ErpTelemetry,
  IndycarResultMarker,
  type IndycarTimingState,
  TIME_UNITS_PER_SECOND,
} from '../../../shared/indycar/state.ts'
import { parseIndycarTyre } from '../../components/timing/IndycarTyreIcon.tsx'
import { BoldTextCell, PositionCell, TextCell } from '../../components/timing-window/table/Cell.tsx'
import {
  BrakeCell,
  PedalsCell,
  RpmCell,
  ThrottleCell,
} from '../../components/timing-window/table/carDataCells.tsx'
import {
  type ColumnHeading,
  defineColumn,
  type TimingTableColumnDefinition,
} from '../../components/timing-window/table/columnDefinition.ts'
import * as cells from './indycarCells.tsx'

type ExtrapolatedData = ReturnType<typeof getExtrapolatedData>
type Row = ReturnType<typeof readRow>
type IndycarColumn = TimingTableColumnDefinition<Id, Row>
type Result = Partial<ErpOverallResults>
/**
 * The literal numbers 1 to 4, so that a key such as `lap${lap}QualTime` is checked against the
 * fields of a result.
 */
type QualifyingLap = (typeof QUALIFYING_LAPS)[number]

/**
 * Has to stand above the list of columns, which maps over it as the module loads. The functions
 * that build columns may stand below, since function declarations are hoisted.
 */
const QUALIFYING_LAPS = [1, 2, 3, 4] as const
/**
 * Comes to 36,000,000, at 10,000 units to the second.
 */
const TIME_UNITS_PER_HOUR = 3600 * TIME_UNITS_PER_SECOND

// biome-ignore format: a heading and a cell for each column read best as a table
const COLUMNS: readonly IndycarColumn[] = [
  resultColumn([Id.LAST_LAP_TIME, 'Last lap', 'Last lap time', 'right'],
    cells.LapTimeCell, ({ lastLapTime = 0, bestLapTime, marker }, fastest) => ({
      value: lastLapTime,
      personalFastest: lastLapTime > 0 && lastLapTime === bestLapTime,
      overallFastest: lastLapTime === fastest.overallFastestLapTime,
      inPit: marker === IndycarResultMarker.IN_PIT,
    })),
  resultColumn([Id.DRIVER_NUMBER, 'Car #', 'Driver/Car number', 'left'],
    BoldTextCell, ({ carNumber }) => ({ text: carNumber })),
  resultColumn([Id.POSITION_DIFF, 'Diff', 'Positions gained/lost', 'right'],
    cells.PositionDiffCell, ({ overallRank, startPosition }) => ({ overallRank, startPosition })),
  resultColumn([Id.POSITION, '#', 'Position', 'right'],
    PositionCell, ({ rank }) => ({ position: rank })),
  resultColumn([Id.TEAM_NAME, 'Team', 'Team name', 'left'],
    TextCell, ({ team }) => ({ text: team })),
  resultColumn([Id.GAP_TO_LEADER, 'Gap', 'Gap to leader', 'right'],
    cells.IndycarGapText, ({ behindLeader }) => ({ value: behindLeader })),
  resultColumn([Id.INTERVAL, 'Interval', 'Interval to the car ahead', 'right'],
    cells.IndycarGapText, ({ gapPreceding }) => ({ value: gapPreceding })),
  resultColumn([Id.DRIVER_FULL_NAME, 'Driver name', "Driver's full name", 'wide'],
    TextCell, ({ firstName, lastName }) => ({ text: [firstName, lastName].filter(Boolean).join(' ') })),
  resultColumn([Id.DRIVER_FIRST_NAME, 'First name', "Driver's first name", 'left'],
    TextCell, ({ firstName = '' }) => ({ text: firstName })),
  resultColumn([Id.DRIVER_LAST_NAME, 'Last name', "Driver's last name", 'left'],
    TextCell, ({ lastName = '' }) => ({ text: lastName })),
  resultColumn([Id.BEST_LAP_TIME, 'Best lap', 'Personal best lap time', 'right'],
    cells.LapTimeCell, ({ lastLapTime = 0, bestLapTime }, fastest) => ({
      value: bestLapTime,
      personalFastest: lastLapTime > 0,
      overallFastest: lastLapTime > 0 && bestLapTime === fastest.overallFastestLapTime,
    })),
  resultColumn([Id.TIRE_AGE, 'Age', 'Laps since last pit stop', 'center'],
    BoldTextCell, ({ sincePitLaps }) => ({ text: sincePitLaps ?? '?' })),
  resultColumn([Id.TIRE_COMPOUND, 'Tyre', 'Current tyre compound', 'center'],
    cells.TyreCell, ({ tireType }) => ({ compound: parseIndycarTyre(tireType) })),
  resultColumn([Id.LAPS_DRIVEN, 'Laps', 'Total laps completed', 'center'],
    BoldTextCell, ({ laps }) => ({ text: laps ?? '?' })),
  telemetryColumn([Id.GEAR, 'Gear', 'Current gear for the car', 'center'],
    cells.GearCell, ({ gear = 0 }) => ({ gear })),
  telemetryColumn([Id.RPM, 'RPM', 'Current Engine RPM for the car', 'right'],
    RpmCell, ({ engineSpeed = 0 }) => ({ rpm: engineSpeed })),
  telemetryColumn([Id.SPEED, 'Speed', 'Current speed for the car', 'right'],
    cells.IndycarSpeed, ({ vehicleSpeed = 0 }) => ({ speed: vehicleSpeed })),
  telemetryColumn([Id.THROTTLE, 'Throttle', 'Current throttle (0-100%) for the car', 'center'],
    ThrottleCell, ({ throttle = 0 }) => ({ throttle })),
  telemetryColumn([Id.BRAKE, 'Brake', 'Current brake (on/off) for the car', 'center'],
    BrakeCell, ({ breakPercentage = 0 }) => ({ brake: breakPercentage })),
  telemetryColumn([Id.PEDALS, 'Pedals', 'Throttle/brake pedal positions', 'center'],
    PedalsCell, ({ throttle = 0, breakPercentage = 0 }) => ({ throttle, brake: breakPercentage })),
  telemetryColumn([Id.STEERING, 'Steering', 'Current steering angle for the car', 'center'],
    cells.SteeringBar, ({ steering = 0 }) => ({ value: Math.max(-1, Math.min(steering, 1)) })),
  resultColumn([Id.TOTAL_QUALIFYING_TIME, 'Total Q time', 'Total lap time of all qualifying laps', 'right'],
    cells.LapTimeCell, ({ totalQualTime }, fastest) => ({
      value: totalQualTime,
      overallFastest: totalQualTime === fastest.overallFastestTotalQualTime,
      showOverTenMinutes: true,
    })),
  ...QUALIFYING_LAPS.map(qualifyingTimeColumn),
  ...QUALIFYING_LAPS.map(qualifyingSpeedColumn),
  speedColumn([Id.LAST_AVERAGE_LAP_SPEED, 'Last lap speed', 'Last average lap speed', 'right'], 'lastSpeed'),
  speedColumn([Id.BEST_AVERAGE_LAP_SPEED, 'Best lap speed', 'Best average lap speed', 'right'], 'bestSpeed'),
  speedColumn([Id.TOTAL_AVERAGE_LAP_SPEED, 'Total Speed', 'Total average speed', 'right'], 'averageSpeed'),
  resultColumn([Id.AVERAGE_QUALIFYING_SPEED, 'Average Q speed', 'Average speed over all qualifying laps', 'right'],
    cells.IndycarSpeed, (result, _fastest, state) => {
      // Only laps with a time count, so that the distance fits a total over the laps driven so
      // far. Two laps of 400,000 units and a third of 0 give 2 laps: on a track of 2.5 miles, 5
      // miles in 800,000 units are 225 mph.
      const laps = QUALIFYING_LAPS.filter((lap) => (result[`lap${lap}QualTime`] ?? 0) > 0)
      return { speed: getAverageMph(state, laps.length, result.totalQualTime), precision: 4 }
    }),
  resultColumn([Id.OVERTAKE, 'OT', 'Overtake status and remaining time', 'right'],
    cells.OvertakeCell, ({ overtakeActive, overtakeRemain }) => ({ overtakeActive, overtakeRemain })),
  telemetryColumn([Id.HYBRID, 'Hybrid', 'Hybrid deployment or regeneration, and remaining charge', 'right'],
    cells.HybridCell, ({ regenActive, pctRemain, deployActive }) => ({ regenActive, pctRemain, deployActive })),
]

/** The other ids of the enumeration have no column and draw nothing. */
export const indycarTimingTableColumns: ReadonlyMap<string, IndycarColumn> = new Map(
  COLUMNS.map((one) => [one.column, one]),
)

/** What the layouts editor offers, in its order. */
export const indycarTimingTableColumnOrder: readonly Id[] = COLUMNS.map((one) => one.column)

/** The field's fastest times. One that nobody has set is infinite, and so equals no car's time. */
export function getExtrapolatedData(results: readonly ErpOverallResults[]) {
  // A missing or zero time fails `time > 0`, so it can't pass for the fastest: 0, 400,000 and
  // 395,000 give 395,000. The type admits only fields whose name ends in `Time`.
  const fastest = (field: keyof ErpOverallResults & `${string}Time`) =>
    Math.min(...results.map((result) => result[field]).filter((time) => time > 0))
  return {
    overallFastestLapTime: fastest('bestLapTime'),
    overallFastestTotalQualTime: fastest('totalQualTime'),
    overallFastestLap1QualTime: fastest('lap1QualTime'),
    overallFastestLap2QualTime: fastest('lap2QualTime'),
    overallFastestLap3QualTime: fastest('lap3QualTime'),
    overallFastestLap4QualTime: fastest('lap4QualTime'),
  }
}

/**
 * Gathers what the readers need for one car. The state goes along whole because the speeds worked
 * out from lap times need the length of the track.
 */
export function readRow(state: IndycarTimingState, carNumber: string, fastest: ExtrapolatedData) {
  // Car numbers are compared as text, since 6 and 06 are different cars. `find` takes the first
  // record that matches, so later ones of the same car have no effect.
  const isOfCar = (one: { readonly carNumber: string }) => one.carNumber === carNumber
  // A car without a result still has its number, and one without telemetry gets an empty record.
  // Readers therefore have to expect missing fields, but not a missing record.
  const result: Result = state.overallResults?.find(isOfCar) ?? { carNumber }
  const telemetry: Partial<ErpTelemetry> = state.telemetryMessages?.find(isOfCar) ?? {}
  return { result, telemetry, fastest, state }
}

/**
 * Makes a column that is fed from a car's result. `NoInfer` lets the cell alone settle `Props`, so
 * a reader that returns the wrong props is reported at the reader. A reader may compare a zero or
 * missing time with the fastest one: that is either positive or infinite, so neither equals it.
 */
function resultColumn<Props extends object>(
  heading: ColumnHeading<Id>,
  Cell: ComponentType<Props>,
  read: (result: Result, fastest: ExtrapolatedData, state: IndycarTimingState) => NoInfer<Props>,
): IndycarColumn {
  return defineColumn(heading, Cell, ({ result, fastest, state }: Row) =>
    read(result, fastest, state),
  )
}

/**
 * Makes a column that is fed from a car's telemetry. The reader gets nothing else, so a figure
 * that also depends on the field or the track has to go through `resultColumn`.
 */
function telemetryColumn<Props extends object>(
  heading: ColumnHeading<Id>,
  Cell: ComponentType<Props>,
  read: (telemetry: Partial<ErpTelemetry>) => NoInfer<Props>,
): IndycarColumn {
  return defineColumn(heading, Cell, ({ telemetry }: Row) => read(telemetry))
}

/**
 * Derives the id, the field and the fastest time from the lap number: lap 2 reads `lap2QualTime`
 * and is marked when it equals `overallFastestLap2QualTime`. Cars that share the fastest time are
 * all marked.
 */
function qualifyingTimeColumn(lap: QualifyingLap): IndycarColumn {
  return resultColumn(
    [Id[`LAP${lap}_QUALIFYING_TIME`], `L${lap} Q time`, `Lap ${lap} qualifying time`, 'right'],
    cells.LapTimeCell,
    (result, fastest) => {
      const value = result[`lap${lap}QualTime`]
      return { value, overallFastest: value === fastest[`overallFastestLap${lap}QualTime`] }
    },
  )
}

/**
 * Works the speed out from the lap time, as one lap over the length of the track: 2.5 miles in
 * 400,000 units are 225 mph.
 */
function qualifyingSpeedColumn(lap: QualifyingLap): IndycarColumn {
  const title = `Average speed for qualifying lap ${lap}`
  return resultColumn(
    [Id[`LAP${lap}_QUALIFYING_SPEED`], `L${lap} Q speed`, title, 'right'],
    cells.IndycarSpeed,
    (result, _fastest, state) => ({
      speed: getAverageMph(state, 1, result[`lap${lap}QualTime`]),
      precision: 3,
    }),
  )
}

/**
 * Makes a column for a speed that the feed sends as text. It is handed on as miles per hour, which
 * the cell converts if need be.
 */
function speedColumn(
  heading: ColumnHeading<Id>,
  field: keyof Result & `${string}Speed`,
): IndycarColumn {
  return resultColumn(heading, cells.IndycarSpeed, (result) => {
    // A missing or empty text parses to NaN, which becomes undefined so that the cell shows a
    // dash. The text '221.5' becomes 221.5.
    const speed = Number.parseFloat(result[field] ?? '')
    return { speed: Number.isFinite(speed) ? speed : undefined, precision: 3 }
  })
}

/**
 * Distance over hours, where `time` has to cover all of the `laps` together. If the track's length
 * or the time is missing or 0, the result is undefined and the cell shows a dash. This also keeps
 * a time of 0 from giving an infinite speed.
 */
function getAverageMph(state: IndycarTimingState, laps: number, time?: number): number | undefined {
  const miles = state.trackInformation?.[0]?.trackLength
  return miles && time ? (miles * laps) / (time / TIME_UNITS_PER_HOUR) : undefined
}
