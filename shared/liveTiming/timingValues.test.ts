/*
 * Pins how the feed's texts become seconds and how seconds become lap times, odd shapes included.
 */
import { expect, test } from 'vitest'
import { formatLapTime, parseGap, parseGmtOffset, parseLapTime } from './timingValues.ts'

test('lap times are read and written', () => {
  expect(['1:05.010', '59.001', '', '12'].map(parseLapTime)).toEqual([65.01, 59.001, NaN, NaN])
  // Rounding to whole milliseconds comes before the split: 59.9996 becomes 60,000 ms and carries
  // into the minute, instead of showing 60 seconds.
  expect([65.01, 59.9996, 5.2, 600].map(formatLapTime)).toEqual([
    '1:05.010',
    '1:00.000',
    '0:05.200',
    '10:00.000',
  ])
})

test.each([
  ['+1.234', 1.234],
  ['+0.000', 0],
  ['+1:02.345', 62.345],
  ['2L', undefined],
  ['LAP 12', undefined],
  ['', undefined],
])('the gap "%s" is %s seconds', (text, seconds) => {
  expect(parseGap(text)).toBe(seconds)
})

test('offsets from GMT keep their sign', () => {
  expect(['01:00:00', '-05:30:00', '+00:30:00'].map(parseGmtOffset)).toEqual([3600, -19_800, 1800])
})
