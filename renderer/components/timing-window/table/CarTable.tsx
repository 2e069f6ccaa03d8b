import { alpha, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { memo, useMemo } from 'react'
import { isDeepEqual } from '../../../../shared/records.ts'
import { moveInList } from '../../../main_window/kit/moveInList.ts'
import { DISPLAY_FONT } from '../../../main_window/kit/theme.ts'
import { DIMMED_OPACITY } from '../../timing/timingStyle.ts'
import { barBackground, HEADER_HEIGHT_PX } from '../header/headerStyle.ts'
import type { TimingTableColumnDefinition } from './columnDefinition.ts'
import { useRowMotion } from './useRowMotion.ts'
import { type Room, useTableFit } from './useTableFit.ts'

/** The table draws a column; reading a car's row with `getProps` is left to its caller. */
type Column = Omit<TimingTableColumnDefinition<string, never>, 'getProps'>

export interface CarRow {
  /** Identifies the car while it changes places. */
  readonly key: string
  /** For each column, the props of its cell. */
  readonly cells: readonly object[]
  readonly isSelected?: boolean
  readonly isDimmed?: boolean
  /** The car is about to be knocked out of a qualifying. */
  readonly isInDanger?: boolean
}

interface CarTableProps {
  readonly columns: readonly Column[]
  readonly rows: readonly CarRow[]
  readonly room: Room
  /** Should keep its identity, or every row renders again. */
  readonly onRowClick?: (key: string) => void
}

const moveInRows = moveInList('tr:not([inert])')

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
      '&[tabindex]': { cursor: 'pointer', outlineOffset: -2 },
    },
  }
})

/** The definitions of a layout's columns. Unknown and repeated ids are skipped. */
export function useColumns<Definition>(
  registry: ReadonlyMap<string, Definition>,
  ids: readonly string[],
): readonly Definition[] {
  return useMemo(() => [...new Set(ids)].flatMap((id) => registry.get(id) ?? []), [registry, ids])
}

/** The timing table of every series. A row renders again only when its values change. */
export function CarTable({ columns, rows, room, onRowClick }: CarTableProps) {
  const tableRef = useTableFit(room, columns, rows.length)
  const bodyRef = useRowMotion<HTMLTableSectionElement>(rows.map(({ key }) => key))
  return (
    <Table ref={tableRef} aria-label="Timing">
      <HeaderRow columns={columns} />
      <tbody ref={bodyRef} onKeyDown={onRowClick && moveInRows}>
        {rows.map((row, index) => (
          <Row
            key={row.key}
            row={row}
            columns={columns}
            isFirst={index === 0}
            onClick={onRowClick}
          />
        ))}
      </tbody>
    </Table>
  )
}

const HeaderRow = memo(function HeaderRow({ columns }: { columns: readonly Column[] }) {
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
  function Row({
    row,
    columns,
    isFirst,
    onClick,
  }: {
    row: CarRow
    columns: readonly Column[]
    isFirst: boolean
    onClick?: (key: string) => void
  }) {
    return (
      <tr
        data-driver={row.key}
        data-dimmed={row.isDimmed}
        data-danger={row.isInDanger}
        aria-selected={row.isSelected}
        tabIndex={onClick && (isFirst ? 0 : -1)}
        onClick={() => onClick?.(row.key)}
      >
        {columns.map(({ column, Component }, index) => (
          <Component key={column} {...row.cells[index]} />
        ))}
        <td />
      </tr>
    )
  },
  // What didn't change in the state keeps its identity, so this seldom has to look deep.
  isDeepEqual,
)
