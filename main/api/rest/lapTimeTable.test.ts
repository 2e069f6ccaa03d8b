/*
 * Checks the CSV text of formatLapTimeTable against one small race state. Its three drivers each
 * cover a different case: 7 has times and stints, 44 has one lap with an empty time, and 241 has a
 * number too high for its times to count. One test compares the whole text without a header, with
 * it, and with no laps at all.
 */
import { expect, test } from 'vitest'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { formatLapTimeTable } from './lapTimeTable.ts'

const lap = (Value: string) => ({ ts: 1, Value })

/**
 * Driver 241 alone has an entry for lap 5, so the missing line for that lap shows that its times
 * create none.
 */
const state: F1LiveTimingState = {
  SessionInfo: { Type: 'Race' },
  DriverList: {
    241: { RacingNumber: '241', Tla: 'SC' },
    44: { RacingNumber: '44', Tla: 'BRE' },
    7: { RacingNumber: '7', Tla: 'VAR' },
  },
  TimingData: { Lines: { 7: { NumberOfPitStops: 1 } } },
  TimingAppData: {
    Lines: {
      7: {
        Stints: [
          { Compound: 'SOFT', StartLaps: 3, TotalLaps: 5 },
          { Compound: 'HARD', StartLaps: 1, TotalLaps: 9 },
        ],
      },
    },
  },
  LapTimeSeries: {
    7: { 2: lap('1:30.000'), 10: lap('1:08.904'), 11: lap('59.100') },
    44: { 2: lap('') },
    241: { 2: lap('2:00.000'), 5: lap('2:00.000') },
  },
}

test('each lap is a line with every driver, and the tyre is the one of that lap', () => {
  // Lap 2 lies in the SOFT stint, which adds 5 - 3 = 2 laps, so the age is 3 + 2 = 5. Lap 10 is
  // the last of HARD's eight, with age 1 + 10 - 2 = 9. Lap 11 is past both stints, hence UNKNOWN
  // and 0.
  const lines = [
    '2,7,VAR,1:30.000,90,SOFT,5,44,BRE,,,UNKNOWN,0,241,SC,,,,',
    '10,7,VAR,1:08.904,68.904,HARD,9,44,BRE,,,,,241,SC,,,,',
    '11,7,VAR,59.100,59.1,UNKNOWN,0,44,BRE,,,,,241,SC,,,,',
  ].join('\n')
  const header = `lapNumber${',driverNumber,driverTla,lapTime,lapTimeNum,compound,age'.repeat(3)}`

  expect(formatLapTimeTable(state, false)).toBe(lines)
  expect(formatLapTimeTable(state, true)).toBe(`${header}\n${lines}`)
  expect(formatLapTimeTable({ ...state, LapTimeSeries: {} }, true)).toBe(`${header}\n`)
})
