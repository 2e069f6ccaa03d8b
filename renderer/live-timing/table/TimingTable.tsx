/*
 * Turns the live timing state into rows for the car table that it renders. The columns, the order
 * of the drivers and the current frame of car data are settled first; then each driver's data are
 * read once with readRow, and every column takes its props from that one result.
 */
import type { F1LiveTimingTableColumn } from '../../../shared/config/tableColumns.ts'
import { getOverallFastestLapTime } from '../../../shared/liveTiming/driverTiming.ts'
import { sessionTypeFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import {
  getDriversInOrder,
  isHighlighted,
  isInEliminationZone,
  isOut,
} from '../../components/timing/classification.ts'
import {
  type CarRow,
  CarTable,
  useColumns,
} from '../../components/timing-window/table/CarTable.tsx'
import type { FieldProps } from '../fieldProps.ts'
import { useCarDataFrame } from '../hooks/useCarDataFrame.ts'
import { type ExtrapolatedData, f1TimingTableColumns, readRow } from './f1Columns.ts'

interface TimingTableProps extends FieldProps {
  readonly columns: readonly F1LiveTimingTableColumn[]
}

export function TimingTable(props: TimingTableProps) {
  const { state, clock, selection } = props
  const columns = useColumns(f1TimingTableColumns, props.columns)
  const drivers = getDriversInOrder(state, selection)
  const cars = useCarDataFrame(state.CarData, clock)?.frame.Cars

  const { Lines, SessionPart, NoEntries } = state.TimingData ?? {}
  // These values concern the whole session, so they are worked out once per render and shared by
  // all rows.
  const extrapolatedData: ExtrapolatedData = {
    overallFastestLapTime: getOverallFastestLapTime(state),
    sessionPart: SessionPart,
    sessionType: state.SessionInfo && sessionTypeFromSessionInfo(state.SessionInfo),
  }

  // The cells hold props, not elements, in the order of the columns, so that cells[i] belongs to
  // columns[i].
  const rows = drivers.map((driverNumber): CarRow => {
    const line = Lines?.[driverNumber]
    const row = readRow(state, driverNumber, extrapolatedData, cars?.[driverNumber])
    // Two things dim a row: the driver is out, or the caller lists the driver as slow. The line is
    // undefined when the timing data have none for this driver.
    return {
      key: driverNumber,
      cells: columns.map(({ getProps }) => getProps(row)),
      isSelected: isHighlighted(driverNumber, selection),
      isDimmed: isOut(line) || !!props.slowDrivers?.includes(driverNumber),
      isInDanger: isInEliminationZone(line, SessionPart, NoEntries),
    }
  })
  return (
    <CarTable columns={columns} rows={rows} room={props.room} onRowClick={props.onDriverClick} />
  )
}
