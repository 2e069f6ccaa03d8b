/*
 * Checks how one driver's timing is read out of the whole state: which best lap counts overall,
 * when a driver has a record, and how frames are cut down to one car.
 */
import { expect, test } from 'vitest'
import { STATE_WITH_DRIVER } from '../../test/support/patches.ts'
import {
  getDriverTiming,
  getDriverTimingCore,
  getOverallFastestLapTime,
  sliceDriverCarData,
} from './driverTiming.ts'
import type { CarDataFrame } from './state.ts'

test('the fastest lap is the best of the drivers who are still in and have one', () => {
  const best = (Value: string) => ({ BestLapTime: { Value } })
  // The knocked-out 58.000, the empty text and the missing lap are skipped. Times compare as
  // seconds: as text, 1:00.456 would sort before 59.999.
  const Lines = {
    1: best('1:00.456'),
    2: best('59.999'),
    3: best(''),
    4: { ...best('58.000'), KnockedOut: true },
    5: {},
  }
  expect(getOverallFastestLapTime({ TimingData: { Lines } })).toBe('59.999')
  expect(getOverallFastestLapTime({})).toBeUndefined()
})

test.each(Object.keys(STATE_WITH_DRIVER))('a driver whom %s lacks has no record', (topic) => {
  expect(getDriverTimingCore(STATE_WITH_DRIVER, undefined, '1')).toBeDefined()
  expect(getDriverTimingCore({ ...STATE_WITH_DRIVER, [topic]: {} }, undefined, '1')).toBeUndefined()
})

test("a driver's car data have a frame for each readable time, also where the car is missing", () => {
  const [Utc, Car] = ['2025-07-06T14:00:00Z', { Channels: { 2: 300 } }]
  const Entries: CarDataFrame[] = [
    { Utc, Cars: { 1: Car } },
    { Utc: 'soon', Cars: { 1: Car } },
    { Utc, Cars: { 2: Car } },
  ]
  // The time "soon" parses to NaN, so that frame is dropped; the third stays, its Car undefined.
  expect(sliceDriverCarData({ Entries }, '1')).toEqual([{ Utc, Car }, { Utc }])
  expect(() => getDriverTiming(STATE_WITH_DRIVER, undefined, '1')).toThrow()
})
