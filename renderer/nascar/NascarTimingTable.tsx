/*
 * Renders a race's cars as a table in running order. COLUMNS drives both the headings and the
 * cells: each entry's reader gets a car and the one sorted just ahead of it, which the interval
 * needs. Values that a record lacks become dashes or empty cells, so an incomplete car still has
 * its row.
 */
import { styled } from '@mui/material/styles'
import Table from '@mui/material/Table'
import TableBody from '@mui/material/TableBody'
import TableCell from '@mui/material/TableCell'
import TableHead from '@mui/material/TableHead'
import TableRow from '@mui/material/TableRow'
import type { ReactNode } from 'react'
import { zeroPad } from '../../shared/text.ts'
import { LapTimeText } from '../components/timing/LapTimeText.tsx'
import type { NascarVehicle } from './dataFiles.ts'
import { ManufacturerLogo } from './ManufacturerLogo.tsx'

type Column = readonly [
  label: string,
  align: 'left' | 'right',
  read: (vehicle: NascarVehicle, ahead: NascarVehicle | undefined) => ReactNode,
]

/**
 * A last pit stop of 0 counts as no time: `|| undefined` turns it into a dash.
 */
const COLUMNS: readonly Column[] = [
  ['Position', 'right', (car) => car.running_position],
  ['Car', 'right', (car) => car.vehicle_number && zeroPad(car.vehicle_number)],
  ['Driver', 'left', ({ driver }) => driver && `${driver.first_name} ${driver.last_name}`],
  ['Man.', 'left', (car) => <ManufacturerLogo maker={car.vehicle_manufacturer} />],
  ['Delta', 'right', describeDelta],
  ['Last lap', 'right', (car) => threeDecimals(car.last_lap_time)],
  ['Best lap', 'right', (car) => threeDecimals(car.best_lap_time)],
  ['Best speed', 'right', (car) => threeDecimals(car.best_lap_speed)],
  ['Interval', 'right', describeInterval],
  [
    'Last pit',
    'right',
    (car) => threeDecimals(car.pit_stops?.at(-1)?.pit_stop_duration || undefined),
  ],
]

/**
 * The last cell of each row is an empty filler. It takes the spare width, so the real columns stay
 * as narrow as their text.
 */
const CompactTable = styled(Table)(({ theme }) => ({
  '& th, & td': { whiteSpace: 'nowrap', fontVariantNumeric: 'tabular-nums lining-nums' },
  '& tr > :last-child': { width: '100%', padding: 0 },
  '& tbody tr:nth-of-type(odd)': { backgroundColor: theme.palette.action.hover },
}))

export function NascarTimingTable({ vehicles }: { vehicles: readonly NascarVehicle[] }) {
  // A position of 0 or none sorts behind all placed cars.
  const place = (car: NascarVehicle) => car.running_position || Number.MAX_SAFE_INTEGER
  // toSorted returns a new array, leaving the caller's list as it was.
  const ordered = vehicles.toSorted((a, b) => place(a) - place(b))
  return (
    <CompactTable size="small" stickyHeader aria-label="Timing">
      <TableHead>
        <TableRow>
          {COLUMNS.map(([label, align]) => (
            <TableCell key={label} align={align}>
              {label}
            </TableCell>
          ))}
          <TableCell />
        </TableRow>
      </TableHead>
      <TableBody>
        {ordered.map((vehicle, index) => (
          <TableRow key={vehicle.driver?.driver_id ?? `car ${vehicle.vehicle_number}`}>
            {COLUMNS.map(([label, align, read]) => (
              <TableCell key={label} align={align}>
                {read(vehicle, ordered[index - 1])}
              </TableCell>
            ))}
            <TableCell />
          </TableRow>
        ))}
      </TableBody>
    </CompactTable>
  )
}

/**
 * A negative delta counts laps, so -2 reads "2 LAPS"; others are times. The leader is named by
 * position before its delta is looked at.
 */
function describeDelta(vehicle: NascarVehicle): ReactNode {
  const { delta } = vehicle
  if (vehicle.running_position === 1) return 'Leader'
  return delta && delta < 0 ? `${-delta} LAPS` : <LapTimeText value={threeDecimals(delta)} />
}

/**
 * The gap to the car ahead is the difference of both deltas: 4 behind 1.25 gives 2.750. A car
 * ahead without a delta counts as 0, as the leader may have none. Lapped cars get a dash, since
 * their delta is no time.
 */
function describeInterval({ delta }: NascarVehicle, ahead: NascarVehicle | undefined): string {
  if (!ahead) return 'Leader'
  // A car that has retired may have no delta.
  return typeof delta === 'number' && delta >= 0 ? threeDecimals(delta - (ahead.delta ?? 0)) : '—'
}

/**
 * Testing the type instead of truthiness keeps a real 0 as "0.000".
 */
function threeDecimals(value: number | undefined): string {
  return typeof value === 'number' ? value.toFixed(3) : '—'
}
