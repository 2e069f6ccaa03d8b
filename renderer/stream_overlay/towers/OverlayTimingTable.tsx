/*
 * Turns a live timing state into a table with a row for each car and a cell for each selected
 * column. `readRows` collects what the cells need from several topics and adds the values that
 * hold for the whole session. The row component then resolves the team colour, marks cars in the
 * elimination zone and dims those that are out. Each cell has its own error boundary, so one that
 * fails to draw leaves the rest of the table standing.
 */
import { alpha, styled } from '@mui/material/styles'
import { memo } from 'react'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../../shared/liveTiming/stints.ts'
import { parseLapTime } from '../../../shared/liveTiming/timingValues.ts'
import { getDriversInOrder, isOut } from '../../components/timing/classification.ts'
import { resolveTeamColor } from '../../components/timing/teamColor.ts'
import { DIMMED_OPACITY, figures } from '../../components/timing/timingStyle.ts'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type OverlayRow, overlayTowerCells } from './cells.tsx'
import { overlayTowerColumnHeaders, type SelectedColumn } from './columns.ts'
import { isInDanger, useRowAnimation } from './towerRows.ts'

interface OverlayTimingTableProps {
  /**
   * The memo compares it by identity, so a new state must be a new object; one changed in place
   * would not be drawn.
   */
  readonly state: F1LiveTimingState
  readonly columns: readonly SelectedColumn[]
}

interface OverlayTimingTableRowProps {
  /**
   * The team colour is missing here because it depends on the configuration, which is read by a
   * hook while the row renders.
   */
  readonly row: Omit<OverlayRow, 'teamColor'>
  readonly columns: readonly SelectedColumn[]
}

const Table = styled('table')(({ theme }) => ({
  width: '100%',
  borderSpacing: 0,
  borderRadius: theme.shape.borderRadius,
  overflow: 'hidden',
  backgroundColor: 'rgba(0, 0, 0, 0.6)',
  fontSize: 16,
  whiteSpace: 'nowrap',
  '& th, & td': { boxSizing: 'border-box', padding: theme.spacing(0.5, 1) },
  '& th': { backgroundColor: 'rgba(0, 0, 0, 0.8)', fontSize: 13, fontWeight: 500 },
  '& td': { ...figures, fontWeight: 'bold' },
  '& tbody tr': {
    userSelect: 'none',
    '&:nth-of-type(odd)': { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
    '&.danger': { backgroundColor: alpha(theme.palette.error.main, 0.2) },
    '&.danger:nth-of-type(odd)': { backgroundColor: alpha(theme.palette.error.main, 0.3) },
  },
}))

// Memoised, because the page around it follows the clock.
export const OverlayTimingTable = memo(function OverlayTimingTable({
  state,
  columns,
}: OverlayTimingTableProps) {
  return (
    <Table>
      <thead>
        <tr>
          {columns.map(({ column, key }) => (
            <th key={key} style={{ textAlign: overlayTowerColumnHeaders[column].align }}>
              {overlayTowerColumnHeaders[column].label}
            </th>
          ))}
        </tr>
      </thead>
      <tbody ref={useRowAnimation()}>
        {readRows(state).map((row) => (
          <OverlayTimingTableRow key={row.driverNumber} row={row} columns={columns} />
        ))}
      </tbody>
    </Table>
  )
})

function OverlayTimingTableRow({ row, columns }: OverlayTimingTableRowProps) {
  const { driverNumber, driver, timingData, sessionPart, noEntries } = row
  // A missing or empty colour in the feed becomes white.
  const teamColor = resolveTeamColor({
    teamName: driver.TeamName,
    liveTimingColor: driver.TeamColour || 'fff',
    colorCustomizations: useConfig().config.colorCustomizations,
  })
  // The feed sends the position as text. Without one this is NaN, which cannot pass for a real
  // place.
  const position = Number.parseInt(timingData.Position ?? '', 10)
  return (
    <tr
      data-driver={driverNumber}
      className={isInDanger(position, sessionPart, noEntries) ? 'danger' : undefined}
      style={{ opacity: isOut(timingData) ? DIMMED_OPACITY : 1 }}
    >
      {columns.map(({ column, key }) => {
        // The row is the reset key of the boundary around the content. `readRows` builds new row
        // objects for each state, so a failed cell is tried again with the next one.
        const { Content, align, minWidth } = overlayTowerCells[column]
        return (
          <td key={key} style={{ textAlign: align, minWidth }}>
            <ErrorBoundary fallback="⚠️" resetKeys={[row]}>
              <Content {...row} teamColor={teamColor} />
            </ErrorBoundary>
          </td>
        )
      })}
    </tr>
  )
}

/** A car gets its row once all four of its topics know it. */
function readRows(state: F1LiveTimingState): OverlayTimingTableRowProps['row'][] {
  const { Lines, SessionPart: sessionPart, NoEntries: noEntries } = state.TimingData ?? {}
  // Worked out once and shared by all rows, since the fastest lap takes a look at every car.
  const session = { sessionPart, noEntries, overallFastestLapTime: findFastestLapTime(state) }
  return getDriversInOrder(state).flatMap((driverNumber) => {
    const timingData = Lines?.[driverNumber]
    const timingAppData = state.TimingAppData?.Lines?.[driverNumber]
    const driver = state.DriverList?.[driverNumber]
    // `flatMap` drops the car for the empty array. `TimingStats` is only checked here and not
    // handed on to the cells.
    if (!timingData || !timingAppData || !driver || !state.TimingStats?.Lines?.[driverNumber])
      return []
    const stints = countedStintsOf(state, driverNumber)
    return { ...session, driverNumber, timingData, timingAppData, driver, stints }
  })
}

/**
 * Returns the time as the feed writes it, or `undefined` when no car has one. Knocked-out cars and
 * empty times turn into empty arrays and vanish before the sort. The times are parsed for
 * comparing, since as text 1:00.100 would come before 59.900.
 */
function findFastestLapTime(state: F1LiveTimingState): string | undefined {
  return Object.values(state.TimingData?.Lines ?? {})
    .flatMap((line) => (!line.KnockedOut && line.BestLapTime?.Value) || [])
    .sort((a, b) => parseLapTime(a) - parseLapTime(b))[0]
}
