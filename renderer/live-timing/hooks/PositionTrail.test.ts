/*
 * Plays half a minute of position frames through a `PositionTrail` in steps of 50 ms and checks
 * the speed and the delay of the drawn car.
 */
import { expect, test } from 'vitest'
import { PositionTrail } from './PositionTrail.ts'

const START_TS = Date.UTC(2026, 4, 3, 13, 4, 5)
const FRAME_MS = 240
const JITTER_MS = [0, 45, -50, 30, -20, 50, -45]

/** Car 7 covers one unit a millisecond, and car 8 hasn't left its garage. */
function frame(index: number) {
  // Only the stamp jitters, not X, so the noise in the times must be smoothed away to get an even
  // speed.
  const stampTs = START_TS + index * FRAME_MS + (JITTER_MS[index % JITTER_MS.length] ?? 0)
  const Entries = { 7: { X: index * FRAME_MS, Y: -300, Z: 9 }, 8: { X: 0, Y: 0, Z: 0 } }
  return { Timestamp: new Date(stampTs).toISOString(), Entries }
}

test.each([
  ['arrive late', 900, 3000],
  ['are known in advance', -3500, 60],
])('a car moves evenly on jittering frames that %s', (_name, latenessMs, maxBehindMs) => {
  const trail = new PositionTrail()
  const places: number[] = []
  let sent = 0
  for (let ms = 0; ms <= 30_000; ms += 50) {
    // A batch goes out once its fifth frame is due: 960 + 900 ms makes the first late one arrive
    // at 1900, while at -3500 three batches are there from the start.
    while ((sent + 4) * FRAME_MS + latenessMs <= ms) {
      trail.push([0, 1, 2, 3, 4].map((index) => frame(sent + index)))
      sent += 5
    }
    const placeOf = trail.placesAt(trail.follow(START_TS + ms))
    expect(placeOf('8')).toBeUndefined()
    // The first ten seconds are left out, as the lag is still adapting then.
    if (ms >= 10_000) places.push(placeOf('7')?.x ?? Number.NaN)
  }
  const speeds = places.slice(1).map((x, index) => (x - (places[index] ?? 0)) / 50)
  expect(Math.min(...speeds)).toBeGreaterThan(0.85)
  expect(Math.max(...speeds)).toBeLessThan(1.15)
  expect(Math.abs(30_000 - (places.at(-1) ?? 0))).toBeLessThan(maxBehindMs)
})
