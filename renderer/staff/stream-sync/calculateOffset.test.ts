/*
 * Checks the offset arithmetic with one set of offsets expressed both as positions and as
 * latencies, then the rounding and the rows that a push sends.
 */
import { expect, test } from 'vitest'
import { calculateOffset, truncateDiff } from './calculateOffset.ts'
import { getRowsToPush } from './workingOffsets.ts'

// Against the reference's version 2, its version 1 has an offset of 0.5 s and the channel's
// versions have -3 s and 1.2 s.
test.each([
  ['positions', false, { int: 100, v1: 103, v2: 98.8 }, 99.5, 0.5, -4.2],
  ['latencies', true, { int: 30, v1: 27, v2: 31.2 }, 30.5, -0.5, 4.2],
])('%s give the offsets that a sync reads', (_name, isLive, times, intV1, ownGap, gap) => {
  const international = { streamData: {}, diffToManifestV2: ownGap }
  // For positions, the channel's gap is 98.8 - 103 = -4.2 and diffV2 is 100 - 98.8 = 1.2, so diff
  // is 1.2 + (-4.2 - 0.5) = -3.5.
  expect(calculateOffset(true, times, international, '1001', isLive)).toEqual({
    diff: -3.5,
    diffV2: 1.2,
    diffToManifestV2: gap,
  })
  // Measured directly against version 1 the result is the same: 99.5 - 103 = -3.5.
  expect(calculateOffset(false, { ...times, int: intV1 }, international, '1001', isLive)).toEqual({
    diff: -3.5,
  })
  expect(calculateOffset(true, times, international, '1025', isLive).diff).toBe(0)
  // Without a V1 time the gap is unknown, so diff is left out and not given as 0.
  expect(
    calculateOffset(true, { int: 5, v2: 6 }, international, '1001', isLive).diff,
  ).toBeUndefined()
})

test('offsets are rounded to frames, halves upward', () => {
  // The middle value lies half a frame below zero; rounding upward makes it 0, not -0.02.
  expect([0.01, -0.01, 1.234].map((seconds) => truncateDiff(seconds))).toEqual([0.02, 0, 1.24])
})

test("a push makes the main feed's offsets 0, and keeps stored rows that aren't streams", () => {
  const main = { streamData: { title: 'INTERNATIONAL', channelId: 1025 }, diff: 1.5, diffV2: -1 }
  const other = { streamData: { channelId: 7 }, diff: 1, diffToManifestV2: 2 }
  const timing = { streamData: { title: 'REPLAY_LIVE_TIMING' }, diff: 0.7 }
  // The main feed's diff of 1.5 is taken off the other stream: 1 - 1.5 = -0.5. Its row is in both
  // lists but comes out once, and the timing row keeps its 0.7.
  expect(getRowsToPush([main, other], { sync_offsets: { sync_offsets: [timing, other] } })).toEqual(
    [{ ...main, diff: 0, diffV2: 0 }, { ...other, diff: -0.5 }, timing],
  )
})
