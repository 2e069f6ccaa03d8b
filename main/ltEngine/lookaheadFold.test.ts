/*
 * Steps a playhead over a short list of laps and checks which derived patches each slice carries
 * and how far its horizon reaches. The helper keeps one fold over all steps of a test, so every
 * expectation depends on the steps before it.
 */
import { expect, test } from 'vitest'
import type { LookaheadRequest } from '../../shared/liveTiming/engineProtocol.ts'
import type { LiveTimingPatch } from '../../shared/liveTiming/patches.ts'
import { linePatchAt, patchAt } from '../../test/support/patches.ts'
import { FeedFold } from './feedFold.ts'
import { LookaheadFold } from './lookaheadFold.ts'

/** Gives a function that moves the playhead and tells the slice's horizon and the times of its patches. */
function lookAhead(patches: readonly LiveTimingPatch[], request: LookaheadRequest) {
  const feed = new FeedFold(patches)
  const lookahead = new LookaheadFold()
  lookahead.configure(request)
  return (playheadTs: number, epoch = 0) => {
    feed.jumpTo(playheadTs)
    const slice = lookahead.advance(feed, epoch)
    return slice && [slice.horizonTs, slice.patches.map(({ ts }) => ts)]
  }
}

const laps = [
  patchAt(0, 'SessionStatus', { Status: 'Started' }),
  ...[1000, 2000, 5000, 60_000].map((ts, lap) =>
    linePatchAt(ts, '7', { NumberOfLaps: lap + 1, LastLapTime: { Value: '1:30.000' } }),
  ),
]

test('derived patches go out once, ahead of the playhead; the horizon alone every half second', () => {
  const step = lookAhead(laps, { windowMs: 2000, topics: ['LapTimeSeries'] })
  expect(step(1000)).toEqual([3000, [2000]])
  expect(step(1400)).toBeUndefined()
  // At 1400 the horizon had come only 400 ms past the 3000 last sent; at 1500 it is 500 ms past,
  // which is enough for an empty slice.
  expect(step(1500)).toEqual([3500, []])
  expect(step(3000)).toEqual([5000, [5000]])
  // A new epoch forgets what was sent, so the same patch goes out again.
  expect(step(3000, 1)).toEqual([5000, [5000]])
  expect(step(59_000, 1)).toEqual([60_000, [60_000]])
})

// The window of 90 s is cut to 30 s: from 4000 the horizon is 34_000, and the lap at 60_000 stays
// out.
test.each<[LookaheadRequest, unknown]>([
  [{ windowMs: 90_000, topics: ['LapTimeSeries'] }, [34_000, [5000]]],
  [{ windowMs: -5, topics: ['LapTimeSeries'] }, undefined],
  [{ windowMs: 2000, topics: [] }, undefined],
])('the request %j gives %j', (request, slice) => {
  expect(lookAhead(laps, request)(4000)).toEqual(slice)
})
