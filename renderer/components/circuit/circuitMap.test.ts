/*
 * Checks a map's frame and the duration and start of marker glides, with times passed in as plain
 * numbers instead of read from a clock.
 */
import { expect, test } from 'vitest'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { glideTo, standAt } from './glide.ts'
import { getMapLayout } from './mapLayout.ts'

test('a map is framed with its y axis pointing up, and its sizes follow the longer side', () => {
  const corners = [
    { x: -700, y: 300 },
    { x: 3300, y: 2800 },
  ]
  // The longer side of 4000 makes a unit 8. The margin is 192, so x starts at -700 - 192 and y at
  // -2800 - 192.
  expect(getMapLayout(corners, defaultConfig)).toMatchObject({
    viewBox: '-892 -2992 4384 2884',
    trackOuterSize: 80,
    carSize: 160,
  })
})

// Waits of 100 and 6000 ms are outside the counted range, and the 3000 is no longer among the last
// five.
test.each<[waitsMs: number[], durationMs: number]>([
  [[100], 1100],
  [[980, 1210], 1400],
  [[400, 6000], 500],
  [[3000, 300, 300, 300, 300, 300], 400],
])('positions after waits of %j ms glide for %i ms', (waitsMs, durationMs) => {
  const glide = waitsMs.reduce(
    (last, waitMs) =>
      glideTo(last, { ...last.to, x: last.to.x + 9 }, last.startedAtMs + waitMs, 1000),
    standAt({ x: 5, y: 7, size: 20 }, 12_345),
  )
  expect(glide.durationMs).toBe(durationMs)
})

test('a new position during a glide starts from where the marker is', () => {
  // This glide lasts 1000 ms. After 250 ms a quarter is done: x = 10 + 20 / 4 = 15.
  const first = glideTo(standAt({ x: 10, y: 0, size: 2 }, 50), { x: 30, y: 8, size: 2 }, 950, 1000)
  expect(glideTo(first, { x: 99, y: 9, size: 2 }, 1200, 1000).from).toEqual({
    x: 15,
    y: 2,
    size: 2,
  })
})
