/*
 * Checks the race trace's calculations on small hand-made races, without rendering anything. The
 * projection cases turn passing times into checkpoints and compare the values of each car's line.
 * The other tests cover the status bands, the smoothing with the chart's range, and the spacing of
 * tags.
 */
import { expect, test } from 'vitest'
import { F1RaceTraceProjectionType as Projection } from '../../../../shared/config/enumerations.ts'
import { spreadApart } from './lineLayout.ts'
import {
  getCheckpoints,
  getStatusBands,
  getTraceRange,
  projectTrace,
  withoutSpikes,
} from './raceTrace.ts'

/** For each checkpoint, the second at which each car passed it. */
type Passages = readonly Record<string, number>[]

/**
 * Car 21 passes car 8 at the second checkpoint, car 1 is gone after that, and car 8 after the
 * third. One race thus covers a change of leader and lines of unequal length.
 */
const RACE: Passages = [
  { 8: 100, 21: 101, 1: 105 },
  { 8: 110, 21: 109, 1: 117 },
  { 8: 121, 21: 120 },
  { 21: 130 },
]

// In the average case the first mean is 102, which gives deltas of -2, -1 and 3. At the third
// checkpoint cars 8 and 21 carry deltas of -2 and -3, so both estimate 123, and car 8 stays at -2.
// A plain mean of 120.5 would have thrown it to 0.5.
test.each<
  [name: string, projection: Projection, passages: Passages, expected: Record<string, number[]>]
>([
  [
    'the gap is to whoever passed first',
    Projection.GAP_TO_LEADER,
    RACE,
    { 8: [0, 1, 1], 21: [1, 0, 0, 0], 1: [5, 8] },
  ],
  [
    'the delta to a driver ends where that driver is',
    Projection.DELTA_TO_DRIVER,
    RACE,
    { 8: [0, 0, 0], 21: [1, -1, -1], 1: [5, 7] },
  ],
  [
    "the average doesn't jump where cars are missing",
    Projection.DELTA_TO_AVG,
    RACE,
    { 8: [-2, -2, -2], 21: [-1, -3, -3, -3], 1: [3, 5] },
  ],
  [
    "a car that stands for minutes doesn't move the average",
    Projection.DELTA_TO_AVG,
    [
      { 8: 100, 21: 101, 1: 105 },
      { 8: 110, 21: 111, 1: 415 },
    ],
    { 8: [-2, -2], 21: [-1, -1], 1: [3, 303] },
  ],
  [
    "the average is the whole field's in a feed that begins with the last car",
    Projection.DELTA_TO_AVG,
    [{ 1: 105 }, { 8: 110, 21: 111, 1: 115 }],
    { 8: [-2], 21: [-1], 1: [3, 3] },
  ],
])('%s', (_name, projection, passages, expected) => {
  // Passing times are written in seconds but `ts` is in milliseconds. The index serves as the lap,
  // as the projection only copies it.
  const checkpoints = passages.map((seconds, lap) => ({
    lap,
    bucket: {
      Drivers: Object.fromEntries(
        Object.entries(seconds).map(([number, at]) => [number, { ts: at * 1000 }]),
      ),
    },
  }))
  const lines = [...projectTrace(checkpoints, projection, '8')].map(([number, points]) => [
    number,
    points.map(({ value }) => value),
  ])
  expect(Object.fromEntries(lines)).toEqual(expected)
})

test('bands lie where the mini-sectors of unequal sectors were neutralised', () => {
  // The first key is out of running order, which tests the sorting. With four mini-sectors a lap,
  // the end of `L03:S1:MS01` is 2 + 1/4 = 2.25, where the virtual band begins.
  const series = {
    'L03:S3:MS01': { TrackStatus: '4' },
    'L03:S1:MS01': { TrackStatus: '2' },
    'L03:S1:MS02': { TrackStatus: '6' },
    'L03:S2:MS01': { TrackStatus: '7' },
    'L04:S1:MS01': { TrackStatus: '1' },
    'L04:S1:MS02': { TrackStatus: '4' },
  }
  expect(getStatusBands(getCheckpoints(series, [2, 1, 1]))).toEqual([
    { kind: 'virtual-safety-car', fromLap: 2.25, toLap: 2.75 },
    { kind: 'safety-car', fromLap: 2.75, toLap: 3 },
    { kind: 'safety-car', fromLap: 3.25, toLap: 3.5 },
  ])
})

test('a late mini-sector leaves no spike, a pit stop stays a step, and a stoppage is off the scale', () => {
  // At the 9 the five values are 3, 3, 9, 3, 3, with a median of 3. At the first 25 they are 3, 3,
  // 25, 25, 25, so the step stays. The last point has no neighbours on both sides and keeps its
  // 900.
  const points = [3, 3, 9, 3, 3, 3, 25, 25, 25, 900].map((value, lap) => ({ lap, value }))
  expect(withoutSpikes(points).map(({ value }) => value)).toEqual([
    3, 3, 3, 3, 3, 3, 25, 25, 25, 900,
  ])
  // The 900 is skipped and zero is included, so the span is 25 and the margin 0.75.
  expect(getTraceRange([points])).toEqual([-0.75, 25.75])
})

// In the second case the last three tags merge into a block that starts at 42. In the third, the
// blocks would overrun both ends and are clamped.
test.each([
  { wanted: [13, 50, 87], expected: [13, 50, 87] },
  { wanted: [13, 50, 52, 54], expected: [13, 42, 52, 62] },
  { wanted: [1, 2, 100, 100], expected: [0, 10, 90, 100] },
])('tags wanted at $wanted stand at $expected', ({ wanted, expected }) => {
  expect(spreadApart(wanted, 10, 100)).toEqual(expected)
})
