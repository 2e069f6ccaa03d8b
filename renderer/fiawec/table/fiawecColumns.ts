/*
 * Defines what the columns of the timing table show and how they read it from a car. A definition
 * joins a heading, a cell component and a function that maps a participant to the cell's props;
 * the table finds definitions by id and calls that function for each car. The offered list feeds
 * both the lookup map and the editor's order, so a column added there appears in both. The helpers
 * at the end turn times, gaps and class leaders into props, and leave missing values for the cells
 * to handle.
 */
import type { ComponentType } from 'react'
import { FIAWECLiveTimingTableColumn as Id } from '../../../shared/config/tableColumns.ts'
import {
  FIAWECCarStatus,
  type FIAWECGap,
  type FIAWECParticipant,
  FIAWECSectorStatus,
} from '../../../shared/fiawec/state.ts'
import { BoldTextCell, PositionCell, TextCell } from '../../components/timing-window/table/Cell.tsx'
import {
  type ColumnHeading,
  defineColumn,
  type TimingTableColumnDefinition,
} from '../../components/timing-window/table/columnDefinition.ts'
import * as cells from './fiawecCells.tsx'

/**
 * The props of the cell don't appear in this type, so columns with different cells fit in one
 * list.
 */
type FIAWECColumn = TimingTableColumnDefinition<Id, FIAWECParticipant>

// biome-ignore format: a heading and a cell for each column read best as a table
const OFFERED_COLUMNS: readonly FIAWECColumn[] = [
  column([Id.LAST_LAP_TIME, 'Last lap', 'Last lap time', 'right'],
    cells.LastLapCell, ({ lastLap, status, isOut, hasSeenCheckeredFlag }) => ({
      ...markedTime(lastLap?.timeMilliseconds, lastLap?.state),
      inPit: status === FIAWECCarStatus.IN_PIT,
      pitOut: status === FIAWECCarStatus.PIT_OUT,
      stopped: status === FIAWECCarStatus.STOPPED,
      retired: isOut,
      finished: hasSeenCheckeredFlag,
    })),
  column([Id.DRIVER_NUMBER, 'Car #', 'Driver/Car number', 'left'],
    BoldTextCell, ({ number }) => ({ text: number })),
  column([Id.POSITION, '#', 'Position', 'right'],
    PositionCell, ({ position }) => ({ position: position ?? undefined })),
  column([Id.TEAM_NAME, 'Team', 'Team name', 'left'],
    TextCell, ({ team }) => ({ text: team.name ?? undefined })),
  column([Id.GAP_TO_LEADER, 'Gap', 'Gap to class leader', 'right'],
    cells.GapCell, (car) => leadsClass(car) ? { leaderText: 'LEADER' } : gapProps(car.firstParticipantGap)),
  column([Id.INTERVAL, 'Interval', 'Interval to the car ahead', 'right'],
    cells.GapCell, (car) => leadsClass(car) ? leaderLap(car) : gapProps(car.previousParticipantGap)),
  column([Id.DRIVER_TLA, 'TLA', "Driver's three-letter abbreviation", 'wide'],
    TextCell, ({ driver }) => ({ text: driver?.shortName ?? '' })),
  column([Id.DRIVER_FULL_NAME, 'Driver name', "Driver's full name", 'wide'],
    cells.DriverListCell, ({ driver, drivers }) => ({
      fullName: driver ? cells.fullNameOf(driver) : undefined, drivers, activeDriverId: driver?.id,
    })),
  column([Id.DRIVER_FIRST_NAME, 'First name', "Driver's first name", 'left'],
    TextCell, ({ driver }) => ({ text: driver?.firstName ?? '' })),
  column([Id.DRIVER_LAST_NAME, 'Last name', "Driver's last name", 'left'],
    TextCell, ({ driver }) => ({ text: driver?.lastName ?? '' })),
  column([Id.BEST_LAP_TIME, 'Best lap', 'Best lap time', 'right'],
    cells.TimeCell, ({ bestLap }) => markedTime(bestLap?.timeMilliseconds, bestLap?.state)),
  sectorColumn(Id.SECTOR_1_TIME, 1),
  sectorColumn(Id.SECTOR_2_TIME, 2),
  sectorColumn(Id.SECTOR_3_TIME, 3),
  column([Id.LAPS_DRIVEN, 'Laps', 'Total laps driven', 'right'],
    cells.CountCell, ({ completeLapsCount }) => ({ count: completeLapsCount ?? 0 })),
  column([Id.PIT_STOPS, 'Pit', 'Pit stops', 'right'],
    cells.CountCell, ({ pitStopCount }) => ({ count: pitStopCount })),
  column([Id.POSITION_IN_CATEGORY, 'PIC', 'Position in category', 'right'],
    PositionCell, ({ positionInCategory }) => ({ position: positionInCategory ?? undefined })),
  column([Id.CATEGORY_LABEL, 'Cat', 'Category', 'wide'],
    cells.CategoryCell, ({ category }) => ({ category: category.label || 'Unknown', hexColor: category.color })),
  column([Id.CAR_MANUFACTURER, 'Car', 'Car Manufacturer', 'wide'],
    TextCell, ({ car }) => ({ text: car.name ?? undefined })),
]

/** The editor doesn't offer it, but a layout that holds it shows it. */
const TOP_SPEED_COLUMN = column(
  [Id.TOP_SPEED, 'Speed', 'Top speed', 'right'],
  cells.SpeedCell,
  ({ bestTopSpeedKMH }) => ({ speed: bestTopSpeedKMH ?? 0 }),
)

/** The other ids of the enumeration have no column and draw nothing. */
export const fiawecTimingTableColumns: ReadonlyMap<string, FIAWECColumn> = new Map(
  [...OFFERED_COLUMNS, TOP_SPEED_COLUMN].map((one) => [one.column, one]),
)

/** What the layouts editor offers, in its order. */
export const fiawecTimingTableColumnOrder: readonly Id[] = OFFERED_COLUMNS.map((one) => one.column)

/**
 * These ids are all among the offered columns. An id without an entry in the map would take a
 * place in this list and draw nothing.
 */
export const defaultFiawecTimingTableColumns: readonly Id[] = [
  Id.POSITION,
  Id.DRIVER_FULL_NAME,
  Id.DRIVER_NUMBER,
  Id.BEST_LAP_TIME,
  Id.LAST_LAP_TIME,
  Id.INTERVAL,
  Id.GAP_TO_LEADER,
  Id.TEAM_NAME,
]

/**
 * `NoInfer` leaves the cell component as the only source of `Props`. The reader is then checked
 * against the props that the cell declares, instead of helping to decide what they are.
 */
function column<Props extends object>(
  heading: ColumnHeading<Id>,
  Cell: ComponentType<Props>,
  read: (car: FIAWECParticipant) => NoInfer<Props>,
): FIAWECColumn {
  return defineColumn(heading, Cell, read)
}

/**
 * `sector` counts from 1 and the array from 0: sector 3 is headed `S3` and reads index 2.
 */
function sectorColumn(id: Id, sector: number): FIAWECColumn {
  return column([id, `S${sector}`, `Sector ${sector} time`, 'right'], cells.TimeCell, (car) => {
    // With no entry at this index the value is undefined and both marks are false, so the cell
    // shows an unmarked dash.
    const entry = car.lastCompletedSectors[sector - 1]
    return markedTime(entry?.lapTime, entry?.state)
  })
}

/**
 * Laps and sectors share one status enumeration. The state is compared with two different members,
 * so at most one mark is true, and any other state or none leaves both false. The value passes
 * through unchanged, even 0 or null, and the time cell decides how to show it.
 */
function markedTime(value?: number | null, state?: FIAWECSectorStatus): cells.TimeCellProps {
  return {
    value,
    personalFastest: state === FIAWECSectorStatus.PERSONAL_BEST,
    overallFastest: state === FIAWECSectorStatus.OVERALL_BEST,
  }
}

/**
 * Goes by the position in the class, not the overall one: a car that is fifth overall but first in
 * its category leads. A missing position counts as not leading.
 */
function leadsClass(car: FIAWECParticipant): boolean {
  return car.positionInCategory === 1
}

/**
 * The check is on the type rather than on truthiness, so 0 laps give `LAP 0`. A missing count
 * leaves `leaderText` undefined, and the gap cell then falls through to its formatter with no
 * value.
 */
function leaderLap({ completeLapsCount: laps }: FIAWECParticipant) {
  return { leaderText: typeof laps === 'number' ? `LAP ${laps}` : undefined }
}

/**
 * Both parts go along, because the gap cell hands the time and the lap difference to one
 * formatter.
 */
function gapProps(gap: FIAWECGap) {
  return { value: gap.timeMilliseconds, lapDifference: gap.lapDifference }
}
