/*
 * Exercises building, appending to and reading a patch timeline through exact keyframe places and
 * patch counts. Each lap patch carries its ordinal as the lap, so a state shows how far it was
 * folded.
 */
import { expect, test } from 'vitest'
import { patchAt } from '../../test/support/patches.ts'
import { buildTimeline, buildTimelineProgressively, type PatchTimeline } from './timeline.ts'
import { createCursor } from './timelineCursor.ts'

const laps = (times: readonly number[]) =>
  times.map((ts, index) => patchAt(ts, 'LapCount', { CurrentLap: index + 1 }))
const upTo = (count: number, step = 1) => Array.from({ length: count }, (_, index) => index * step)
const places = (timeline: PatchTimeline) => timeline.keyframes.map(({ index, ts }) => [index, ts])

test('keyframes fall by count or by time, never between patches of one moment', () => {
  // The third patch makes a keyframe due, but it shares time 2 with the fourth, so the keyframe
  // waits until index 4.
  expect(places(buildTimeline(laps([1, 2, 2, 2, 3, 4, 5]), { keyframeEveryNPatches: 3 }))).toEqual([
    [0, 1],
    [4, 2],
    [7, 5],
  ])
  expect(places(buildTimeline(laps(upTo(151, 1000))))).toEqual([
    [0, 0],
    [61, 60_000],
    [121, 120_000],
  ])
})

test('a progressive build reports and pauses after every keyframe', async () => {
  const steps: unknown[] = []
  await buildTimelineProgressively(
    laps(upTo(250)),
    { targetKeyframes: 200 },
    { onProgress: (fraction) => steps.push(fraction), yieldTo: async () => steps.push('pause') },
  )
  // A target of 200 would mean every 2 patches, but the minimum of 100 wins: 100/250, 200/250,
  // then the closing 1.
  expect(steps).toEqual([0.4, 'pause', 0.8, 'pause', 1])
})

test('a patch appended out of order replaces the keyframes behind it', () => {
  const timeline = buildTimeline(laps(upTo(9)), { keyframeEveryNPatches: 3 })
  // Goes in at index 4, so the keyframes at 6 and 9 are dropped and a single one at 10 follows.
  timeline.append(patchAt(3, 'LapCount', { TotalLaps: 50 }))
  expect(places(timeline)).toEqual([
    [0, 0],
    [3, 2],
    [10, 8],
  ])
  expect(timeline.keyframeAt(8).state).toEqual({ LapCount: { CurrentLap: 9, TotalLaps: 50 } })
})

test('a cursor undoes small steps back and refolds large ones', () => {
  const timeline = buildTimeline(laps(upTo(100)), { keyframeEveryNPatches: 50 })
  const cursor = createCursor(timeline, 0, { reverseWindowMaxPatches: 10 })
  const seek = (ts: number) => [
    cursor.seek(ts).LapCount?.CurrentLap,
    cursor.lastSeekAppliedCount,
    cursor.lastSeekUsedReverseWindow,
  ]
  // Seeking 80 folds 31 patches from the keyframe at 50. The window then reaches back to 71, so 75
  // undoes 5 while 60 refolds 11.
  expect([80, 75, 60, 62, -1].map(seek)).toEqual([
    [81, 31, false],
    [76, 5, true],
    [61, 11, false],
    [63, 2, false],
    [undefined, 0, false],
  ])
})

test.each([
  ['a new topic', patchAt(3, 'TrackStatus', { Status: '4' })],
  ['a keyframe', patchAt(3, 'LapCount', { _kf: true, TotalLaps: 50 })],
])('stepping back over %s gives the state from before it', (_name, patch) => {
  const cursor = createCursor(buildTimeline([...laps([0, 1, 2]), patch]))
  const before = cursor.seek(2)
  cursor.seek(3)
  // Strict equality also rejects a topic left behind as an undefined key.
  expect(cursor.seek(2)).toStrictEqual(before)
})
