/*
 * Checks the text of the formatters, mostly at rounding edges; the formatters run while the table
 * is built, so the test body only compares strings.
 */
import { expect, test } from 'vitest'
import {
  formatDistance,
  formatLapDistance,
  formatSpeed,
  formatTenthsLapTime,
  gearLabel,
  signedValue,
  valueDelta,
} from './format.ts'

// 10.4 and 10.6 are rounded to 10 and 11 before subtracting, hence "+1"; 59,960 ms rounds to 600
// tenths, which carries into the minute.
test.each<[actual: string, expected: string]>([
  [formatSpeed(200, 'british'), '124 mph'],
  [formatDistance(500, 'british'), '500 m'],
  [formatDistance(500, 'imperial'), '1640 ft'],
  [formatLapDistance(5000, 'imperial'), '3.1 mi'],
  [signedValue(-0.04, 1).text, '0.0'],
  [signedValue(-1.25, 1).text, '-1.3'],
  [valueDelta(10.4, 10.6).text, '+1'],
  [[9, 0.6, 1.4].map(gearLabel).join(), 'R,N,1'],
  [[65_049, 59_960].map(formatTenthsLapTime).join(), '1:05.0,1:00.0'],
])('%s reads %s', (actual, expected) => {
  expect(actual).toBe(expected)
})
