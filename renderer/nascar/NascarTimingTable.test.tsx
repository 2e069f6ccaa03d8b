/*
 * Checks the timing table's order and cell texts against records that are out of order and
 * incomplete.
 */
import { screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { renderPage } from '../../test/support/pages.tsx'
import { NascarTimingTable } from './NascarTimingTable.tsx'

test('cars stand in running order with their gaps, whatever their records lack', async () => {
  // Builds pit stops from their durations, the latest last.
  const stops = (...seconds: number[]) =>
    seconds.map((pit_stop_duration) => ({ pit_stop_duration }))
  await renderPage(
    <NascarTimingTable
      vehicles={[
        { running_position: 0, vehicle_number: '99', delta: -7, vehicle_manufacturer: 'Ram' },
        { running_position: 3, vehicle_number: '12', delta: 4, pit_stops: stops(9.5, 0) },
        { running_position: 4, vehicle_number: '5', delta: -2, last_lap_time: 31.2 },
        { running_position: 5, vehicle_number: '31' },
        { running_position: 1, vehicle_number: '7', vehicle_manufacturer: 'TYT' },
        { running_position: 2, vehicle_number: '48', delta: 1.25, pit_stops: stops(12, 9.5) },
      ]}
    />,
  )
  // The first row holds the column headings.
  const rows = screen.getAllByRole('row').slice(1)
  // Car 12 trails by 4 and the one ahead by 1.25, hence 2.750; its last stop of 0 shows a dash.
  // "ToyotaT" is the logo's title and its initial.
  expect(rows.map((row) => [...row.children].map((cell) => cell.textContent).join('|'))).toEqual([
    '1|07||ToyotaT|Leader|—|—|—|Leader|—|',
    '2|48|||1.250|—|—|—|1.250|9.500|',
    '3|12|||4.000|—|—|—|2.750|—|',
    '4|05|||2 LAPS|31.200|—|—|—|—|',
    '5|31|||—|—|—|—|—|—|',
    '0|99||Ram|7 LAPS|—|—|—|—|—|',
  ])
})
