/*
 * Checks how the older clock extrapolates over 1000 ms: at speed 4 it gains 4000, and when paused
 * it gains nothing.
 */
import { expect, test } from 'vitest'
import { extrapolateLiveTimingTrackTime, type LiveTimingClock } from './clock.ts'

test.each([
  [{}, 61_000],
  [{ speed: 4 }, 64_000],
  [{ paused: true }, 60_000],
])('a second after a clock with %j, the time at the track is %i', (change, expected) => {
  const clock = { paused: false, speed: 1, systemTime: 5000, trackTime: 60_000, ...change }
  expect(extrapolateLiveTimingTrackTime(clock as LiveTimingClock, 6000)).toBe(expected)
})
