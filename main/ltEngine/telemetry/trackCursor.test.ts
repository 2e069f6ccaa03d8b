/*
 * Drives cars along a loop of 2060 m, two straights of 1000 m with a 30 m link at each end, and
 * compares the running totals in whole metres. Cars are placed in metres, while the path is in
 * tenths of a metre.
 */
import { expect, test } from 'vitest'
import { invariant } from '../../../shared/invariant.ts'
import { buildTrackPolyline, TrackCursor } from './trackCursor.ts'

/** Two straights of 1000 m that lie 30 m apart, with a point every 10 m. */
const along = Array.from({ length: 101 }, (_, index) => 100 * index)
const HAIRPINS = {
  x: [...along, ...along.toReversed()],
  y: [...along.map(() => 0), ...along.map(() => 300)],
}

function follow(points: [x: number, y: number][], resumeMetres?: number): number[] {
  const track = buildTrackPolyline({ trackPath: HAIRPINS })
  invariant(track, 'The path is a loop.')
  const cursor = new TrackCursor(track, resumeMetres)
  return points.map(([x, y]) => {
    cursor.advance(x, y)
    return Math.round(cursor.total)
  })
}

test('a cursor counts on over the line, and back', () => {
  // The fixes lie at 2010, 12 and 2050 m. The step of -1998 exceeds half a lap, so it becomes +62,
  // and +2038 becomes -22.
  expect(
    follow([
      [20, 31],
      [12, -1],
      [-1, 10],
    ]),
  ).toEqual([2010, 2072, 2050])
})

test('it stays on its own straight when the other is nearer, but finds a car that has jumped', () => {
  expect(
    follow([
      [500, 0],
      [510, 20],
    ]),
  ).toEqual([500, 510])
  // The search reaches 40 segments, here to x = 500. That is 400 m off, so the whole loop is
  // searched.
  expect(
    follow([
      [100, 0],
      [900, 2],
    ]),
  ).toEqual([100, 900])
})

test('it resumes in the lap nearest to the distance that was reached before', () => {
  // (6160 - 100) / 2060 rounds to 3 laps.
  expect(follow([[100, 0]], 3 * 2060 - 20)).toEqual([3 * 2060 + 100])
})

test('a path that is no loop, or has too few points, gives no line', () => {
  const { x, y } = HAIRPINS
  expect(buildTrackPolyline({ trackPath: { x: x.slice(0, 190), y } })).toBeUndefined()
  // Eight points go in, but the last lies 0.1 m from its neighbour and is dropped, which leaves
  // seven.
  expect(
    buildTrackPolyline({
      trackPath: { x: [0, 90, 90, 90, 50, 0, 0, 0], y: [0, 0, 50, 90, 90, 90, 1, 2] },
    }),
  ).toBeUndefined()
})
