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
  /** By lap number. */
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

const LAP_ROW_PX = 30
const CAR_ROW_PX = 44

const Scroller = styled('div')(({ theme }) => ({
  position: 'fixed',
  inset: 0,
  // Above the page's footer.
  zIndex: 1,
  overflow: 'auto',
  overflowAnchor: 'none',
  backgroundColor: theme.palette.background.default,
  '& table': { ...figures, tableLayout: 'fixed', borderSpacing: 0, fontSize: 14, fontWeight: 500 },
  '& th, & td': {
    boxSizing: 'border-box',
    padding: 0,
    borderBottom: `1px solid ${theme.palette.divider}`,
    textAlign: 'center',
  },
  '& th': { position: 'sticky', backgroundColor: theme.palette.background.default },
  '& thead th': { top: 0, zIndex: 2, height: CAR_ROW_PX },
  '& th:first-of-type': { left: 0, zIndex: 1 },
  '& thead th:first-of-type': { zIndex: 3 },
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
    '&:hover, &:focus-visible': { backgroundColor: theme.palette.action.hover },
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
  const isReversed = useDeferredValue(config.telemetryReverseLapTimeSeries)
  const isTransposed = useDeferredValue(config.telemetryTransposeLapTimeSeries)
  const cars = useDeferredValue(props.cars, [])
  const lapNumbers = useMemo(() => listLapNumbers(cars, isReversed), [cars, isReversed])
  const rows: readonly Line<Lap>[] = isTransposed ? cars : lapNumbers
  const columns: readonly Line<Lap>[] = isTransposed ? lapNumbers : cars
  const [rowHeightPx, headingWidthPx] = isTransposed ? [CAR_ROW_PX, 96] : [LAP_ROW_PX, 56]

  const { width, height } = useWindowSize()
  const down = useVisibleRange(rows.length, rowHeightPx, height)
  const across = useVisibleRange(columns.length, columnWidthPx, width)
  const drawnColumns = columns.slice(across.start, across.end)

  function renderCell(a: Line<Lap>, b: Line<Lap>): ReactNode {
    if (typeof a === 'number') return typeof b === 'number' ? null : renderCell(b, a)
    const lap = typeof b === 'number' ? a.laps.get(b) : undefined
    return lap === undefined ? null : renderLap(lap)
  }

  return (
    <Scroller
      onScroll={({ currentTarget }) => {
        down.follow(currentTarget.scrollTop)
        across.follow(currentTarget.scrollLeft)
      }}
    >
      <table
        aria-label="Lap times"
        aria-rowcount={rows.length + 1}
        style={{ width: headingWidthPx + columns.length * columnWidthPx }}
      >
        <thead>
          <tr>
            <th style={{ width: headingWidthPx }}>
              <CornerButton label={isTransposed ? 'Car' : 'Lap'} />
            </th>
            <td style={{ width: across.beforePx }} />
            {drawnColumns.map((column) => (
              <th key={keyOf(column)} scope="col" style={{ width: columnWidthPx }}>
                {typeof column === 'number' ? `Lap ${column}` : <CarLabel car={column} />}
              </th>
            ))}
            <td style={{ width: across.afterPx }} />
          </tr>
        </thead>
        <tbody>
          <tr style={{ height: down.beforePx }} />
          {rows.slice(down.start, down.end).map((row) => (
            <tr key={keyOf(row)} style={{ height: rowHeightPx }}>
              <th scope="row">{typeof row === 'number' ? row : <CarLabel car={row} />}</th>
              <td />
              {drawnColumns.map((column) => (
                <td key={keyOf(column)}>{renderCell(row, column)}</td>
              ))}
            </tr>
          ))}
          <tr style={{ height: down.afterPx }} />
        </tbody>
      </table>
    </Scroller>
  )
}

function CornerButton({ label }: { label: string }) {
  const { updateConfig } = useConfig()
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

function keyOf(line: Line<unknown>): string {
  return typeof line === 'number' ? `lap ${line}` : line.key
}

function listLapNumbers(cars: readonly LapGridCar<unknown>[], isReversed: boolean): number[] {
  const length = Math.max(0, ...cars.map(({ laps }) => Math.max(...laps.keys())))
  return Array.from({ length }, (_, index) => (isReversed ? length - index : index + 1))
}
