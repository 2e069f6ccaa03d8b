import { alpha, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { memo, useMemo } from 'react'
import type { F1LiveTimingTableColumn } from '../../../shared/config/tableColumns.ts'
import { getOverallFastestLapTime } from '../../../shared/liveTiming/driverTiming.ts'
import { sessionTypeFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import { isDeepEqual } from '../../../shared/records.ts'
import { DIMMED_OPACITY } from '../../components/timing/timingStyle.ts'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import {
  getDriversInOrder,
  isHighlighted,
  isInEliminationZone,
  isOnHotLap,
  isOut,
} from '../classification.ts'
import type { FieldProps } from '../fieldProps.ts'
import { barBackground, HEADER_HEIGHT_PX } from '../header/headerStyle.ts'
import { useCarDataFrame } from '../hooks/useCarDataFrame.ts'
import { useRowMotion } from '../hooks/useRowMotion.ts'
import { type ExtrapolatedData, type F1Column, f1TimingTableColumns } from './f1Columns.ts'
import { useTableFit } from './useTableFit.ts'

interface TimingTableProps extends FieldProps {
  readonly columns: readonly F1LiveTimingTableColumn[]
}

interface RowProps {
  readonly driverNumber: string
  readonly columns: readonly F1Column[]
  /** For each column, the props of its cell. */
  readonly cells: readonly object[]
  readonly isSelected: boolean
  readonly isDimmed: boolean
  readonly isInDanger: boolean
  readonly onClick?: (driverNumber: string) => void
}

const Table = styled('table')(({ theme }) => {
  const isDark = theme.palette.mode === 'dark'
  return {
    width: '100%',
    borderSpacing: 0,
    fontSize: 15,
    whiteSpace: 'nowrap',
    userSelect: 'none',
    '& th, & td': { boxSizing: 'content-box', padding: '0 8px', zoom: 'var(--zoom)' },
    '& th:last-of-type, & td:last-of-type': { width: '100%', padding: 0 },
    '& th': {
      position: 'sticky',
      top: `calc(${HEADER_HEIGHT_PX}px / var(--zoom))`,
      zIndex: 1,
      height: 26,
      backgroundColor: barBackground(theme),
      color: theme.palette.text.secondary,
      fontFamily: DISPLAY_FONT,
      fontSize: 12,
      fontWeight: 600,
    },
    '& td': { height: 'var(--row-height)' },
    '& svg, & img': { verticalAlign: 'middle' },
    '& tbody tr': {
      backgroundColor: 'rgba(255, 255, 255, 0.02)',
      cursor: 'pointer',
      // A layer of its own: a changed value then repaints one row and not the table.
      willChange: 'transform',
      '&:nth-of-type(odd)': {
        backgroundColor: isDark ? 'rgba(255, 255, 255, 0.1)' : 'rgba(0, 0, 0, 0.02)',
      },
      '&[data-danger="true"]': {
        backgroundImage: `linear-gradient(90deg, ${alpha(theme.palette.error.main, 0.3)}, transparent 60%)`,
      },
      '&[aria-selected="true"]': { backgroundColor: alpha(theme.palette.info.main, 0.3) },
      '&[data-dimmed="true"]': { opacity: DIMMED_OPACITY },
    },
  }
})

export function TimingTable(props: TimingTableProps) {
  const { state, clock, selection } = props
  const columns = useMemo(
    () => [...new Set(props.columns)].flatMap((id) => f1TimingTableColumns[id] ?? []),
    [props.columns],
  )
  const drivers = getDriversInOrder(state, selection)
  const cars = useCarDataFrame(state.CarData, clock)?.frame.Cars
  const tableRef = useTableFit(props.room, columns, drivers.length)
  const bodyRef = useRowMotion<HTMLTableSectionElement>(drivers)

  const { Lines, SessionPart, NoEntries } = state.TimingData ?? {}
  const extrapolatedData: ExtrapolatedData = {
    overallFastestLapTime: getOverallFastestLapTime(state),
    sessionPart: SessionPart,
    sessionType: state.SessionInfo && sessionTypeFromSessionInfo(state.SessionInfo),
  }

  return (
    <Table ref={tableRef} aria-label="Timing">
      <HeaderRow columns={columns} />
      <tbody ref={bodyRef}>
        {drivers.map((driverNumber) => {
          const line = Lines?.[driverNumber]
          const stats = state.TimingStats?.Lines?.[driverNumber]
          return (
            <Row
              key={driverNumber}
              driverNumber={driverNumber}
              columns={columns}
              cells={columns.map(({ getProps }) =>
                getProps(state, driverNumber, extrapolatedData, cars?.[driverNumber]),
              )}
              isSelected={isHighlighted(driverNumber, selection)}
              isDimmed={isOut(line) || (!!props.dimsSlowLaps && !isOnHotLap(line, stats))}
              isInDanger={isInEliminationZone(line, SessionPart, NoEntries)}
              onClick={props.onDriverClick}
            />
          )
        })}
      </tbody>
    </Table>
  )
}

const HeaderRow = memo(function HeaderRow({ columns }: { columns: readonly F1Column[] }) {
  return (
    <thead>
      <tr>
        {columns.map(({ column, label, labelProps, title, titleProps }) => (
          <Tooltip key={column} title={title} describeChild {...titleProps}>
            <th style={{ width: labelProps?.width, textAlign: labelProps?.align ?? 'left' }}>
              {label}
            </th>
          </Tooltip>
        ))}
        <th aria-hidden tabIndex={-1} />
      </tr>
    </thead>
  )
})

const Row = memo(
  function Row({ driverNumber, columns, cells, onClick, ...look }: RowProps) {
    return (
      <tr
        data-driver={driverNumber}
        data-dimmed={look.isDimmed}
        data-danger={look.isInDanger}
        aria-selected={look.isSelected}
        onClick={() => onClick?.(driverNumber)}
      >
        {columns.map(({ column, Component }, index) => (
          <Component key={column} {...cells[index]} />
        ))}
        <td />
      </tr>
    )
  },
  // What didn't change in the state keeps its identity, so this seldom has to look deep.
  isDeepEqual,
)
