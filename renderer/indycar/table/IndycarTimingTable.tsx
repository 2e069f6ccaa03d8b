/*
 * Draws the field as a table with a row for each car, in order of rank. The ranking and the
 * field's fastest times are worked out once per list of results, while the rows are read afresh at
 * each render, because telemetry can change without the results. The layout's column ids choose
 * the columns, and each column turns a car's row into the props of its cell.
 */
import { useMemo } from 'react'
import type { IndycarTimingState } from '../../../shared/indycar/state.ts'
import { CarTable, useColumns } from '../../components/timing-window/table/CarTable.tsx'
import { useFieldRoom } from '../../components/timing-window/useFieldRoom.ts'
import { getExtrapolatedData, indycarTimingTableColumns, readRow } from './indycarColumns.ts'

interface IndycarTimingTableProps {
  readonly state: IndycarTimingState
  /** A layout's column ids. */
  readonly columns: readonly string[]
}

export function IndycarTimingTable({ state, ...layout }: IndycarTimingTableProps) {
  const columns = useColumns(indycarTimingTableColumns, layout.columns)
  const room = useFieldRoom(false)
  const { overallResults } = state
  // `toSorted` leaves the list in the state in its own order, which matters because `readRow`
  // searches that same list for a car's first record.
  const [ranked, extrapolatedData] = useMemo(() => {
    const results = overallResults ?? []
    return [results.toSorted((a, b) => a.rank - b.rank), getExtrapolatedData(results)] as const
  }, [overallResults])

  // Two rows can't share a key, and a car's cells read only its first record anyway.
  const rows = [...new Set(ranked.map(({ carNumber }) => carNumber))].map((carNumber) => {
    const row = readRow(state, carNumber, extrapolatedData)
    return { key: carNumber, cells: columns.map(({ getProps }) => getProps(row)) }
  })
  return <CarTable columns={columns} rows={rows} room={room} />
}
