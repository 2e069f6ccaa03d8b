/*
 * Defines the columns of the F1 timing table, each pairing a heading and a cell component with a
 * function that picks the cell's props out of a row. `readRow` gathers what is known about one
 * driver into a flat object, and the reader of each column takes only the fields it shows. The
 * definitions are built once, when the module loads, and then exposed twice: as a map for lookup
 * by id and as a list of ids in table order. An id must appear in the table only once, since the
 * map would keep the last definition while the order would list both.
 */
import type { ComponentType } from 'react'
import { F1LiveTimingTableColumn as Id } from '../../../shared/config/tableColumns.ts'
import { readPedal } from '../../../shared/liveTiming/carChannels.ts'
import type { SessionType } from '../../../shared/liveTiming/sessionInfo.ts'
import type {
  CarDataEntry,
  F1LiveTimingState,
  SpeedTrap,
} from '../../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../../shared/liveTiming/stints.ts'
import { CarDataChannel, isTakenChequered } from '../../../shared/liveTiming/timingCodes.ts'
import type { TimingValuePillProps } from '../../components/timing/TimingValuePill.tsx'
import * as marks from '../../components/timing/timingMarks.ts'
import { isUsedSet } from '../../components/timing/tyreCompounds.ts'
import { BoldTextCell, PositionCell, TextCell } from '../../components/timing-window/table/Cell.tsx'
import * as carCells from '../../components/timing-window/table/carDataCells.tsx'
import {
  type ColumnHeading,
  defineColumn,
  type TimingTableColumnDefinition,
} from '../../components/timing-window/table/columnDefinition.ts'
import * as driverCells from './driverCells.tsx'
import * as timeCells from './timeCells.tsx'
import { TyreCell, TyreHistoryCell } from './tyreCells.tsx'

/** What holds for the whole field, worked out once for all rows. */
export interface ExtrapolatedData {
  /**
   * Goes to `readBestLap` next to the driver's own line, so the best lap column depends on the
   * whole field and not on its row alone.
   */
  readonly overallFastestLapTime?: string
  /**
   * Read by the gap and interval columns, which pass it on with the driver's line. It is undefined
   * when the caller has no part to give.
   */
  readonly sessionPart?: number
  /**
   * Handed to the interval pill as a prop; the other columns don't read it.
   */
  readonly sessionType?: SessionType
}

/**
 * Derived from `readRow`, so a field added there can be used by every column reader at once, and a
 * field removed there fails to compile wherever a reader still takes it.
 */
type Row = ReturnType<typeof readRow>
type F1Column = TimingTableColumnDefinition<Id, Row>
/**
 * A tuple of column id, short label, longer description and alignment, in that order. Besides
 * left, center and right, the last place also takes 'wide', as the full name and tyre history
 * columns do.
 */
type Heading = ColumnHeading<Id>

/**
 * Must stay above `COLUMNS`. The helper functions at the end are hoisted and can be called early,
 * but they read `PillCell` and `SpeedCell` while the table is being built, and a `const` read
 * before its own line has run throws a ReferenceError.
 */
const { LAP_WIDTH, PillCell, SECTOR_WIDTH, SpeedCell } = timeCells

// biome-ignore format: a heading and a cell for each column read best as a table
const COLUMNS: readonly F1Column[] = [
  pillColumn([Id.LAST_LAP_TIME, 'Last lap', 'Last lap time', 'right'],
    ({ line }) => ({ type: 'last-lap-time', minWidth: LAP_WIDTH, ...marks.readLastLap(line) })),
  column([Id.DRIVER_NUMBER, 'Car #', 'Driver/Car number', 'left'],
    BoldTextCell, ({ driverNumber }) => ({ text: driverNumber })),
  column([Id.DRIVER_TAG, 'Driver', "Position and driver's TLA (three letter acronym)", 'left'],
    driverCells.TableDriverTag, ({ line, driver }) => ({
      line: line?.Position, tla: driver?.Tla, teamColor: driver?.TeamColour, teamName: driver?.TeamName,
    })),
  column([Id.POSITION_DIFF, 'Diff', 'Positions gained/lost', 'right'],
    driverCells.PositionChangeCell, ({ line, appLine }) => ({ position: line?.Position, gridPosition: appLine?.GridPos })),
  column([Id.POSITION, '#', 'Position', 'right'],
    PositionCell, ({ line }) => ({ position: line?.Position })),
  column([Id.TEAM_NAME, 'Team', 'Team name', 'left'],
    TextCell, ({ driver }) => ({ text: driver?.TeamName })),
  column([Id.TEAM_ICON, 'Team', 'Team icon', 'center'],
    driverCells.TeamLogoCell, ({ driver }) => ({ driver })),
  pillColumn([Id.GAP_TO_LEADER, 'Gap', 'Gap to leader', 'right'],
    ({ line, sessionPart }) => ({ type: 'gap-to-leader', ...marks.readGap(line, sessionPart) })),
  pillColumn([Id.INTERVAL, 'Interval', 'Interval to the car ahead', 'right'],
    ({ line, sessionPart, sessionType }) => ({
      type: 'interval', minWidth: '8ch', sessionType, ...marks.readInterval(line, sessionPart),
    })),
  column([Id.DRIVER_TLA, 'TLA', "Driver's three letter abbreviation", 'center'],
    BoldTextCell, ({ driver }) => ({ text: driver?.Tla })),
  column([Id.DRIVER_FULL_NAME, 'Driver name', "Driver's full name", 'wide'],
    driverCells.FullNameCell, ({ driver }) => ({ driver })),
  column([Id.DRIVER_FIRST_NAME, 'First name', "Driver's first name", 'left'],
    TextCell, ({ driver }) => ({ text: driver?.FirstName })),
  column([Id.DRIVER_LAST_NAME, 'Last name', "Driver's last name", 'left'],
    TextCell, ({ driver }) => ({ text: driver?.LastName })),
  {
    ...column([Id.DRIVER_BROADCAST_NAME, 'Driver name', "Driver's broadcast name", 'wide'],
      TextCell, ({ driver }) => ({ text: driver?.BroadcastName })),
    titleProps: { placement: 'bottom-start' },
  },
  column([Id.DRIVER_NATIONALITY_FLAG, 'Nat.', "Driver's nationality", 'left'],
    driverCells.FlagCell, ({ driver }) => ({ countryCode: driver?.CountryCode })),
  pillColumn([Id.BEST_LAP_TIME, 'Best lap', 'Personal best lap time', 'right'],
    ({ line, overallFastestLapTime }) => ({
      type: 'best-lap-time', minWidth: LAP_WIDTH, ...marks.readBestLap(line, overallFastestLapTime),
    })),
  column([Id.THEORETICAL_BEST_LAP_TIME, 'Theo. Lap', 'Theoretical best lap time (all best sectors combined)', 'center'],
    timeCells.TheoreticalLapCell, ({ stats }) => ({ value: marks.getTheoreticalBestLap(stats) })),

  ...[Id.SECTOR_1_TIME, Id.SECTOR_2_TIME, Id.SECTOR_3_TIME].map((id, index) =>
    pillColumn([id, `Sector ${index + 1}`, `Sector ${index + 1} time`, 'right'],
      ({ line }) => ({ type: 'sector', minWidth: SECTOR_WIDTH, ...marks.readSectorTime(line?.Sectors?.[index]) }))),
  ...[Id.BEST_SECTOR_1_TIME, Id.BEST_SECTOR_2_TIME, Id.BEST_SECTOR_3_TIME].map((id, index) =>
    pillColumn([id, `Best S${index + 1}`, `Best Sector ${index + 1} time`, 'right'],
      ({ stats }) => ({ type: 'best-sector', minWidth: SECTOR_WIDTH, ...marks.readBest(stats?.BestSectors?.[index]) }))),
  ...[Id.SECTOR_1_MINI_SECTORS, Id.SECTOR_2_MINI_SECTORS, Id.SECTOR_3_MINI_SECTORS].map((id, index) =>
    column([id, `S${index + 1} µS`, `Sector ${index + 1} mini sectors`, 'center'],
      timeCells.MiniSectorCell, ({ line }) => ({ sector: line?.Sectors?.[index] }))),
  ...[Id.SECTOR_1_TIME_WITH_MINI_SECTORS, Id.SECTOR_2_TIME_WITH_MINI_SECTORS, Id.SECTOR_3_TIME_WITH_MINI_SECTORS].map((id, index) =>
    column([id, `Sector ${index + 1}`, `Sector ${index + 1} time with mini sectors`, 'right'],
      timeCells.SectorWithMiniSectorsCell, ({ line }) => ({ sector: line?.Sectors?.[index] }))),

  column([Id.TIRE_AGE, 'Age', 'Tyre age', 'center'],
    BoldTextCell, (row) => ({ text: currentStint(row)?.TotalLaps })),
  column([Id.TIRE_COMPOUND, 'Tyre', 'Tyre compound', 'center'],
    TyreCell, (row) => ({ compound: currentStint(row)?.Compound, used: isUsedSet(currentStint(row)) })),
  column([Id.LAPS_DRIVEN, 'Laps', 'Total laps completed', 'center'],
    BoldTextCell, ({ line }) => ({ text: line?.NumberOfLaps ?? '?' })),
  column([Id.PIT_STOPS, 'Pit', 'Pit stops', 'center'],
    BoldTextCell, ({ line, appLine, stints }) => ({
      text: appLine?.Stints ? marks.getPitStopCount(line, stints) : (line?.NumberOfPitStops ?? '?'),
    })),
  column([Id.TIRE_HISTORY, 'Tyre history', 'Last 6 stints', 'wide'],
    TyreHistoryCell, ({ stints }) => ({ stints, count: 6 })),
  column([Id.SMALL_TIRE_HISTORY, 'Tyre history', 'Last 3 stints', 'wide'],
    TyreHistoryCell, ({ stints }) => ({ stints, count: 3 })),

  speedColumn([Id.I1_SPEED, 'S1 Speed', 'Sector 1 speed', 'right'], 'I1'),
  speedColumn([Id.I2_SPEED, 'S2 Speed', 'Sector 2 speed', 'right'], 'I2'),
  speedColumn([Id.FL_SPEED, 'FL Speed', 'Finish line speed', 'right'], 'FL'),
  speedColumn([Id.ST_SPEED, 'ST Speed', 'Speed trap speed', 'right'], 'ST'),
  bestSpeedColumn([Id.BEST_I1_SPEED, 'Best S1 Speed', 'Best sector 1 speed', 'right'], 'I1'),
  bestSpeedColumn([Id.BEST_I2_SPEED, 'Best S2 Speed', 'Best sector 2 speed', 'right'], 'I2'),
  bestSpeedColumn([Id.BEST_FL_SPEED, 'Best FL Speed', 'Best finish line speed', 'right'], 'FL'),
  bestSpeedColumn([Id.BEST_ST_SPEED, 'Best ST Speed', 'Best speed trap speed', 'right'], 'ST'),

  column([Id.TAKEN_CHEQUERED, 'CHQ', 'If the driver has taken the chequered flag, a flag will be shown', 'center'],
    driverCells.ChequeredCell, ({ line }) => ({ takenChequered: isTakenChequered(line?.Status ?? 0) })),
  column([Id.DRS, 'DRS', 'DRS (Drag Reduction System) status', 'center'],
    carCells.DrsCell, ({ car }) => ({ drs: car?.Channels?.[CarDataChannel.DRS] })),
  column([Id.GEAR, 'Gear', 'Current gear for the car', 'center'],
    carCells.GearCell, ({ car }) => ({ gear: car?.Channels?.[CarDataChannel.Gear] })),
  column([Id.RPM, 'RPM', 'Current Engine RPM for the car', 'right'],
    carCells.RpmCell, ({ car }) => ({ rpm: car?.Channels?.[CarDataChannel.RPM] })),
  column([Id.SPEED, 'Speed', 'Current speed for the car', 'right'],
    carCells.CarSpeedCell, ({ car }) => ({ speed: car?.Channels?.[CarDataChannel.Speed] })),
  column([Id.THROTTLE, 'Throttle', 'Current throttle (0-100%) for the car', 'center'],
    carCells.ThrottleCell, ({ car }) => ({ throttle: readPedal(car, CarDataChannel.Throttle) })),
  column([Id.BRAKE, 'Brake', 'Current brake (on/off) for the car', 'center'],
    carCells.BrakeCell, ({ car }) => ({ brake: readPedal(car, CarDataChannel.Brake) })),
  column([Id.PEDALS, 'Pedals', 'Throttle/brake pedal positions', 'center'],
    carCells.PedalsCell, ({ car }) => ({
      throttle: readPedal(car, CarDataChannel.Throttle), brake: readPedal(car, CarDataChannel.Brake),
    })),
]

/** The championship's ids have no column; whoever meets an id without one skips it. */
export const f1TimingTableColumns: ReadonlyMap<string, F1Column> = new Map(
  COLUMNS.map((definition) => [definition.column, definition]),
)

/** The order in which columns are offered. */
export const f1TimingTableColumnOrder: readonly Id[] = COLUMNS.map(({ column }) => column)

/** For a layout that names no columns. */
export const defaultF1TimingTableColumns: readonly Id[] = [
  Id.DRIVER_TAG,
  Id.POSITION_DIFF,
  Id.DRIVER_NUMBER,
  Id.TEAM_ICON,
  Id.BEST_LAP_TIME,
  Id.LAST_LAP_TIME,
  Id.INTERVAL,
  Id.GAP_TO_LEADER,
  Id.SECTOR_1_MINI_SECTORS,
  Id.SECTOR_1_TIME,
  Id.SECTOR_2_MINI_SECTORS,
  Id.SECTOR_2_TIME,
  Id.SECTOR_3_MINI_SECTORS,
  Id.SECTOR_3_TIME,
  Id.TIRE_HISTORY,
]

/**
 * Collects everything the column readers may ask for about one driver. The optional chaining lets
 * a topic that hasn't arrived, or that doesn't list this driver, come out as undefined, so readers
 * have to use `?.` on `driver`, `line`, `stats`, `appLine` and `car`. Car data isn't looked up in
 * the state: the caller passes the entry, or leaves it out.
 */
export function readRow(
  state: F1LiveTimingState,
  driverNumber: string,
  extrapolatedData: ExtrapolatedData,
  car?: CarDataEntry,
) {
  // The shared values are spread first, so a field of the driver would win if the two ever had the
  // same name. `stints` comes from `countedStintsOf` and not straight from `appLine.Stints`; the
  // pit stops column checks the latter only to decide whether to count from stints or to fall back
  // on `NumberOfPitStops`, and then on '?'. Each call returns a new object, so two rows can't be
  // compared by identity.
  return {
    ...extrapolatedData,
    driverNumber,
    car,
    driver: state.DriverList?.[driverNumber],
    line: state.TimingData?.Lines?.[driverNumber],
    stats: state.TimingStats?.Lines?.[driverNumber],
    appLine: state.TimingAppData?.Lines?.[driverNumber],
    stints: countedStintsOf(state, driverNumber),
  }
}

/**
 * Builds a definition whose cell and reader are known to fit. `NoInfer` makes TypeScript take
 * `Props` from the cell alone and then check the reader against it. Without it the reader's result
 * would take part in the inference too, and a mismatch could be reported in a less helpful place
 * or slip through.
 */
function column<Props extends object>(
  heading: Heading,
  Cell: ComponentType<Props>,
  read: (row: Row) => NoInfer<Props>,
): F1Column {
  return defineColumn(heading, Cell, read)
}

/**
 * For columns whose cell is a `TimingValuePill`. The reader returns the pill's props as a whole,
 * including its `type`; leaving out `minWidth`, as the gap column does, makes `PillCell` reserve a
 * width on the cell instead.
 */
function pillColumn(heading: Heading, read: (row: Row) => TimingValuePillProps): F1Column {
  return column<TimingValuePillProps>(heading, PillCell, read)
}

/**
 * Shows the driver's speed at one trap from the timing line. For 'I1' it reads `line.Speeds.I1`;
 * if any step of that path is missing, `readTimingValue` gets undefined.
 */
function speedColumn(heading: Heading, trap: SpeedTrap): F1Column {
  return column(heading, SpeedCell, ({ line }) => marks.readTimingValue(line?.Speeds?.[trap]))
}

/**
 * Takes its value from the driver's statistics and not from the timing line, so it can be filled
 * while the matching speed column is empty, and the other way round.
 */
function bestSpeedColumn(heading: Heading, trap: SpeedTrap): F1Column {
  return column(heading, SpeedCell, ({ stats }) => marks.readBest(stats?.BestSpeeds?.[trap]))
}

/**
 * The list runs from oldest to newest, so the last entry is the set now on the car: with three
 * stints it is the one at index 2. An empty list gives undefined, which is why the tyre age and
 * compound readers use `?.` on the result.
 */
function currentStint({ stints }: Row) {
  return stints.at(-1)
}
