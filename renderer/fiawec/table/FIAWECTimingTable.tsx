/*
 * Turns the session's participants into rows for the shared car table, with one cell per column of
 * the layout. Until the state holds a session, the table gets no rows. The selection is kept here
 * as a list of car ids, so it follows a car whose row moves.
 */
import { useCallback, useState } from 'react'
import { FIAWECCarStatus, type FIAWECLiveTimingState } from '../../../shared/fiawec/state.ts'
import { toggled } from '../../../shared/toggled.ts'
import { CarTable, useColumns } from '../../components/timing-window/table/CarTable.tsx'
import type { Room } from '../../components/timing-window/table/useTableFit.ts'
import { fiawecTimingTableColumns } from './fiawecColumns.ts'

interface FIAWECTimingTableProps {
  readonly state: Partial<FIAWECLiveTimingState>
  /** A layout's column ids. */
  readonly columns: readonly string[]
  readonly room: Room
}

export function FIAWECTimingTable({ state, room, ...layout }: FIAWECTimingTableProps) {
  const columns = useColumns(fiawecTimingTableColumns, layout.columns)
  const [selectedIds, setSelectedIds] = useState<readonly string[]>([])
  // The functional update reads no outside value, so the callback keeps its identity across
  // renders.
  const toggleCar = useCallback((id: string) => setSelectedIds((ids) => toggled(ids, id)), [])

  const rows = (state.session?.participants ?? []).map((car) => ({
    key: car.id,
    cells: columns.map(({ getProps }) => getProps(car)),
    isSelected: selectedIds.includes(car.id),
    isDimmed: car.isOut || car.status === FIAWECCarStatus.STOPPED,
  }))
  return <CarTable columns={columns} rows={rows} room={room} onRowClick={toggleCar} />
}
