/*
 * Draws the table with a single car and checks one column at a time, from the raw figures of the
 * feed to the text on screen. Each case overrides fields of the car's result, while telemetry and
 * track length stay the same.
 */
import { screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { ErpOverallResults, IndycarTimingState } from '../../../shared/indycar/state.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { IndycarTimingTable } from './IndycarTimingTable.tsx'

/**
 * On the track of 2.5 miles, 40 seconds make 225 mph, or 362.1015 km/h. The 0 of the third lap
 * must not count as a lap in the average.
 */
const LAPS_OF_40_SECONDS = { lap1QualTime: 400_000, lap2QualTime: 400_000, lap3QualTime: 0 }

test.each<[column: string, result: Partial<ErpOverallResults>, text: string]>([
  ['last-lap-time', { lastLapTime: 1_012_345 }, '1:41.2345'],
  ['last-lap-time', { lastLapTime: 50_000 }, '05.0000'],
  ['last-lap-time', { lastLapTime: 6_000_001 }, '—'],
  ['last-lap-time', { lastLapTime: 412_345, marker: 7 }, 'IN PIT'],
  ['total-qualifying-time', { totalQualTime: 6_000_001 }, '10:00.0001'],
  ['gap-to-leader', { behindLeader: '0.0000' }, '—'],
  ['gap-to-leader', { behindLeader: '1,203.25' }, '1203.2500'],
  ['interval', { gapPreceding: '2 laps' }, '2 laps'],
  ['position-diff', { overallRank: 3, startPosition: 0 }, 'N/A'],
  ['last-average-lap-speed', { lastSpeed: '221.5' }, '356.469 km/h'],
  ['best-average-lap-speed', { bestSpeed: '' }, '—'],
  ['lap2-qualifying-speed', LAPS_OF_40_SECONDS, '362.102 km/h'],
  ['average-qualifying-speed', { ...LAPS_OF_40_SECONDS, totalQualTime: 800_000 }, '362.1015 km/h'],
  ['speed', {}, '356 km/h'],
  ['gear', {}, '6'],
  ['hybrid', {}, ''],
])('the column %s shows %j as "%s"', async (column, result, text) => {
  // Car 6 comes first in the telemetry, so a match by number instead of by text would show its
  // gear 2 for car 06.
  const state = {
    overallResults: [{ carNumber: '06', rank: 1, ...result }],
    telemetryMessages: [
      { carNumber: '6', gear: 2 },
      { carNumber: '06', gear: 7, vehicleSpeed: 221.5 },
    ],
    trackInformation: [{ trackLength: 2.5 }],
  } as unknown as IndycarTimingState
  await renderPage(<IndycarTimingTable state={state} columns={['pit-stops', column]} />)
  // The id `pit-stops` draws no cell, or an empty one would come before the text.
  expect(screen.getAllByRole('cell').map((cell) => cell.textContent)).toEqual([text, ''])
})
