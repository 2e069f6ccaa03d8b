/*
 * Draws a scrollable grid of laps against cars, in which either can be the rows. Two settings
 * decide the layout and the lap order, and the button in the corner flips them. Rows and columns
 * are lists of lines, each a car or a lap number, so the same drawing code serves both layouts.
 * Scroll positions go to two visible ranges, one per axis, which say which lines to draw and how
 * much space to leave for the others. That works only because rows and columns have fixed sizes.
 */
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { type ReactNode, useDeferredValue, useMemo } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useWindowSize } from '../../main_window/kit/useWindowSize.ts'
import { figures } from '../timing/timingStyle.ts'
import { useVisibleRange } from './useVisibleRange.ts'

export interface LapGridCar<Lap> {
  readonly key: string
  readonly number: string
  readonly color: string
  /** The driver's three letters. */
  readonly code?: string
  /** The laps by their number. */
  readonly laps: ReadonlyMap<number, Lap>
}

interface LapGridProps<Lap> {
  /** Should keep its identity while nothing changes. */
  readonly cars: readonly LapGridCar<Lap>[]
  readonly renderLap: (lap: Lap) => ReactNode
  /** All columns are equally wide; this must be enough for what `renderLap` draws. */
  readonly columnWidthPx?: number
}

/** A row or a column: it stands for either a car or a lap number. */
type Line<Lap> = LapGridCar<Lap> | number

/**
 * The space for undrawn rows is reckoned from these heights, so content must fit into them. A row
 * of content that grew taller would shift the rows below it away from their reckoned places.
 */
const LAP_ROW_PX = 30
const CAR_ROW_PX = 44

/**
 * Fixed to the edges of the window, which is why the window's size can serve as the size of the
 * visible area. The row heights include the border, so a button that fills a row is one pixel
 * lower than `CAR_ROW_PX`.
 */
const Scroller = styled('div')(({ theme }) => ({
  position: 'fixed',
  inset: 0,
  overflow: 'auto',
  overflowAnchor: 'none',
  backgroundColor: theme.palette.background.default,
  // A real table would lay out all its cells again whenever a row or a column comes into view.
  '& table, & thead, & tbody': { display: 'block' },
  '& table': { ...figures, fontSize: 14, fontWeight: 500 },
  '& thead': { position: 'sticky', top: 0, zIndex: 1 },
  '& tr': {
    display: 'flex',
    boxSizing: 'border-box',
    borderBottom: `1px solid ${theme.palette.divider}`,
  },
  '& th, & td': {
    flex: 'none',
    alignContent: 'center',
    width: 'var(--column-width)',
    padding: 0,
    textAlign: 'center',
  },
  '& thead, & th:first-of-type': { backgroundColor: theme.palette.background.default },
  '& th:first-of-type': { position: 'sticky', left: 0, width: 'var(--heading-width)' },
  '& tbody tr:hover td': { backgroundColor: theme.palette.action.hover },
  '& button': {
    all: 'unset',
    width: '100%',
    height: CAR_ROW_PX - 1,
    cursor: 'pointer',
    userSelect: 'none',
    transition: theme.transitions.create('background-color', {
      duration: theme.transitions.duration.shortest,
    }),
    '&:hover': { backgroundColor: theme.palette.action.hover },
    '&:focus-visible': { outline: `2px solid ${theme.palette.text.primary}`, outlineOffset: -2 },
  },
  '& .car': { fontSize: '0.8rem', lineHeight: 1.3 },
  '& tbody .car': { paddingLeft: theme.spacing(2), textAlign: 'left' },
  '& .car i': { display: 'inline-block', width: 10, height: 10, marginRight: 6, borderRadius: 5 },
  '& .car small': { display: 'block', color: theme.palette.text.secondary, fontSize: '0.7rem' },
}))

/**
 * Every lap of every car, filling the window. An endurance race has tens of thousands, so only the
 * cells in view are drawn.
 */
export function LapGrid<Lap>({ renderLap, columnWidthPx = 88, ...props }: LapGridProps<Lap>) {
  const { config } = useConfig()
  // Deferred like the other inputs below, so React can keep the old grid responsive while it
  // prepares the new one.
  const isReversed = useDeferredValue(config.telemetryReverseLapTimeSeries)
  const isTransposed = useDeferredValue(config.telemetryTransposeLapTimeSeries)
  // The first render gets an empty list, so the frame of the grid appears before the work on the
  // cars begins.
  const cars = useDeferredValue(props.cars, [])
  const lapNumbers = useMemo(() => listLapNumbers(cars, isReversed), [cars, isReversed])
  // Transposed, the cars are the rows and the laps the columns; otherwise it is the other way
  // round.
  const rows: readonly Line<Lap>[] = isTransposed ? cars : lapNumbers
  const columns: readonly Line<Lap>[] = isTransposed ? lapNumbers : cars
  // The heading column is wider when it has to hold car labels instead of lap numbers.
  const [rowHeightPx, headingWidthPx] = isTransposed ? [CAR_ROW_PX, 96] : [LAP_ROW_PX, 56]

  const { width, height } = useWindowSize()
  const down = useVisibleRange(rows.length, rowHeightPx, height)
  const across = useVisibleRange(columns.length, columnWidthPx, width)
  const drawnColumns = columns.slice(across.start, across.end)
  // Spans all columns, drawn or not, so that the horizontal scroll range is right from the start:
  // 20 cars of 88 px and a heading of 56 px make 1816 px.
  const tableStyle = {
    width: headingWidthPx + columns.length * columnWidthPx,
    '--heading-width': `${headingWidthPx}px`,
    '--column-width': `${columnWidthPx}px`,
  }

  // Takes the car and the lap in either order. If the lap comes first the two are swapped once,
  // after which `a` is the car. A lap that the car doesn't have leaves the cell empty.
  function renderCell(a: Line<Lap>, b: Line<Lap>): ReactNode {
    if (typeof a === 'number') return typeof b === 'number' ? null : renderCell(b, a)
    const lap = typeof b === 'number' ? a.laps.get(b) : undefined
    return lap === undefined ? null : renderLap(lap)
  }

  return (
    <Scroller
      onScroll={({ currentTarget }) => {
        // One scroll event can move both axes, so both ranges are told.
        down.follow(currentTarget.scrollTop)
        across.follow(currentTarget.scrollLeft)
      }}
    >
      <table aria-label="Lap times" aria-rowcount={rows.length + 1} style={tableStyle}>
        <thead>
          <tr style={{ height: CAR_ROW_PX }}>
            <th style={{ marginRight: across.beforePx }}>
              <CornerButton label={isTransposed ? 'Car' : 'Lap'} />
            </th>
            {drawnColumns.map((column) => (
              <th key={keyOf(column)} scope="col">
                {typeof column === 'number' ? `Lap ${column}` : <CarLabel car={column} />}
              </th>
            ))}
          </tr>
        </thead>
        <tbody style={{ paddingTop: down.beforePx, paddingBottom: down.afterPx }}>
          {rows.slice(down.start, down.end).map((row) => (
            <tr key={keyOf(row)} style={{ height: rowHeightPx }}>
              <th scope="row" style={{ marginRight: across.beforePx }}>
                {typeof row === 'number' ? row : <CarLabel car={row} />}
              </th>
              {drawnColumns.map((column) => (
                <td key={keyOf(column)}>{renderCell(row, column)}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </Scroller>
  )
}

function CornerButton({ label }: { label: string }) {
  const { updateConfig } = useConfig()
  // The new value is worked out from the config that the updater receives, not from one captured
  // when the button was drawn.
  const flip = (key: 'telemetryReverseLapTimeSeries' | 'telemetryTransposeLapTimeSeries') =>
    void updateConfig((config) => ({ [key]: !config[key] }))
  return (
    <Tooltip
      arrow
      describeChild
      title="Click to reverse the lap order, right-click to swap the axis"
    >
      <button
        type="button"
        onClick={() => flip('telemetryReverseLapTimeSeries')}
        onContextMenu={(event) => {
          // Keeps the context menu from opening over the grid.
          event.preventDefault()
          flip('telemetryTransposeLapTimeSeries')
        }}
      >
        {label}
      </button>
    </Tooltip>
  )
}

function CarLabel({ car }: { car: LapGridCar<unknown> }) {
  return (
    <div className="car">
      <i style={{ backgroundColor: car.color }} />#{car.number}
      <small>{car.code || '—'}</small>
    </div>
  )
}

/**
 * The prefix keeps lap 44 apart from a car whose key is "44", so React doesn't take one for the
 * other when the axes are swapped.
 */
function keyOf(line: Line<unknown>): string {
  return typeof line === 'number' ? `lap ${line}` : line.key
}

function listLapNumbers(cars: readonly LapGridCar<unknown>[], isReversed: boolean): number[] {
  // The highest lap number of any car sets the length, so a lap that no car has still gets its
  // line. A car without laps yields -Infinity, which the 0 outweighs, and without cars the length
  // is 0.
  const length = Math.max(0, ...cars.map(({ laps }) => Math.max(...laps.keys())))
  // With 57 laps the numbers run from 1 to 57, or reversed from 57 - 0 = 57 down to 57 - 56 = 1.
  return Array.from({ length }, (_, index) => (isReversed ? length - index : index + 1))
}
