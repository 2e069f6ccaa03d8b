/*
 * Checks the ring's calculations without rendering anything: the reference lap, a car's angle, the
 * easing and the spreading of tags. Most cases share one small lap of four mini-sectors, with
 * times chosen so that the angles come out round. Angles are computed as the ring does it, from
 * `getRingCars` through `getSegmentShare` to `getPhase`.
 */
import { describe, expect, test } from 'vitest'
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { SegmentStatus } from '../../../shared/liveTiming/timingCodes.ts'
import { getLapKeys, getReferenceLap, phaseAtDistance } from './referenceLap.ts'
import { getPhase, getRingCars, getSegmentShare } from './ringCars.ts'
import { easePhase, spreadAngles } from './ringMotion.ts'

const DIVISION = [2, 1, 1]
/**
 * The mini-sectors last 10, 30, 20 and 20 s, and so begin at 0, 45, 180 and 270 degrees.
 */
const REFERENCE = { lapMs: 80_000, lapCount: 5, phases: [0, 0.125, 0.5, 0.75, 1] }
const ON_TRACK = { Status: SegmentStatus.NOT_IMPROVED }
const IN_PIT = { Status: SegmentStatus.IN_PIT }

test("the reference is the mean of the leader's last five green laps", () => {
  // Indexed by lap number. Lap 5 has a flag and lap 7 a pit status, so the newest five that count
  // are 82, 81, 80, 79 and 78 s, with a mean of 80. Lap 2 is green too, but it is the sixth, and
  // its 70 s would lower the mean.
  const seconds = [0, 0, 70, 78, 79, 110, 80, 101, 81, 82]
  const laps = [2, 3, 4, 5, 6, 7, 8, 9]
  const buckets = laps.flatMap((lap) =>
    getLapKeys(DIVISION, lap).map((key, index) => {
      const entry = {
        SegmentDelta: (seconds[lap] ?? 0) * ([125, 375, 250, 250][index] ?? 0),
        Segment: lap === 7 && index === 3 ? IN_PIT : ON_TRACK,
      }
      return [key, { TrackStatus: lap === 5 && index === 1 ? '6' : '1', Drivers: { 44: entry } }]
    }),
  )
  const state: F1LiveTimingState = {
    SessionInfo: { Type: 'Race' },
    TimingData: { Lines: { 7: { Position: '2' }, 44: { Position: '1' } } },
    LapTimeSeries: {
      44: Object.fromEntries(
        laps.map((lap) => [lap, { ts: lap, Value: `1:${(seconds[lap] ?? 0) - 60}.000` }]),
      ),
    },
    SegmentGapTimeSeries: Object.fromEntries(buckets),
  }
  expect(getReferenceLap(state, DIVISION)).toEqual(REFERENCE)
  // Without lap times there is no green lap, so the estimate makes all mini-sectors equally long.
  expect(getReferenceLap({ ...state, LapTimeSeries: {} }, DIVISION)).toMatchObject({
    lapCount: 0,
    phases: [0, 0.25, 0.5, 0.75, 1],
  })
})

describe("a car's angle", () => {
  const crossing = (key: string, entry: object) => ({
    [key]: { Drivers: { 7: { Segment: ON_TRACK, ...entry } } },
  })
  // Took exactly its reference time, so the car is expected to do the next mini-sector in 30 s:
  // after 10 s it is a third of the way from 45 to 180 degrees, at 90.
  const first = crossing('L13:S1:MS01', { ts: 500_000, SegmentDelta: 10_000 })
  const last = crossing('L12:S3:MS01', { ts: 500_000, SegmentDelta: 20_000 })

  // For the slow car, 20 s instead of 10 is a pace of 2, which stretches the next mini-sector to
  // 60 s; 20 s later it has done a third. With the lookahead, the known crossing sets the length
  // instead: 10 of 15 s is two thirds, at 135 degrees.
  test.each<[name: string, series: object, ahead: object, afterMs: number, angle: number]>([
    ['is the reference time of its last mini-sector', first, {}, 0, 45],
    ['advances at the reference pace', first, {}, 10_000, 90],
    ['waits for the next crossing', first, {}, 50_000, 180],
    [
      'heads for a crossing that the lookahead knows',
      first,
      crossing('L13:S1:MS02', { ts: 515_000 }),
      10_000,
      135,
    ],
    [
      'finds that crossing on the next lap',
      last,
      crossing('L13:S1:MS01', { ts: 505_000 }),
      2500,
      22.5,
    ],
    [
      'stays slow behind the safety car',
      crossing('L13:S1:MS01', { ts: 500_000, SegmentDelta: 20_000 }),
      {},
      20_000,
      90,
    ],
    [
      'ignores the estimated times of the pit lane',
      crossing('L13:S1:MS01', { ts: 480_000, Segment: IN_PIT }),
      {},
      5000,
      45,
    ],
    ['follows its coloured mini-sectors until a crossing is seen', {}, {}, 5000, 180],
  ])('%s', (_name, series, data, afterMs, angle) => {
    // The last coloured mini-sector is the second, which puts the car at the start of the third,
    // at 180 degrees. Car 8 has stopped, so exactly one angle is expected.
    const Sectors = [{ Segments: [ON_TRACK, ON_TRACK] }, { Segments: [{ Status: 0 }] }]
    const Lines = { 7: { NumberOfLaps: 12, Sectors }, 8: { Stopped: true } }
    const state = { TimingData: { Lines }, SegmentGapTimeSeries: series } as F1LiveTimingState
    const ahead = [{ topic: 'SegmentGapTimeSeries', data } as LiveTimingPatch]
    const angles = getRingCars(state, DIVISION, ahead).map(
      (car) =>
        360 * getPhase(REFERENCE, car.segment, getSegmentShare(car, REFERENCE, 500_000 + afterMs)),
    )
    expect(angles).toEqual([expect.closeTo(angle)])
  })
})

// Distance 170 is halfway through the second mini-sector, hence halfway from 0.125 to 0.5. In the
// other case 500 wraps to 100 of 400.
test('a corner stands at its time, or at its distance on a circuit that is divided otherwise', () => {
  expect(phaseAtDistance(REFERENCE, [20, 120, 220, 320, 420], 170)).toBeCloseTo(0.3125)
  expect(phaseAtDistance(REFERENCE, [0, 400], 500)).toBeCloseTo(0.25)
})

// From 0.99 to 0.03 is 0.04 forwards across the line, of which half is covered. Half a lap is
// beyond the jump limit, so easing is skipped.
test('a car eases forwards across the line, and jumps after a seek', () => {
  expect(easePhase(0.99, 0.03, 0.5)).toBeCloseTo(0.01)
  expect(easePhase(0.2, 0.7, 0.5)).toBe(0.7)
})

// With a gap of 4, tags at 101 and 100 are centred on 100.5. Those at 1, 359 and 0 form one train
// across the line, and results keep the order of the input.
test.each([
  [
    [200, 17],
    [200, 17],
  ],
  [
    [101, 100, 250],
    [102.5, 98.5, 250],
  ],
  [
    [1, 359, 0, 90],
    [4, 356, 0, 90],
  ],
  [[], []],
])('tags at %j are moved to %j', (angles, expected) => {
  expect(spreadAngles(angles, 4)).toEqual(expected)
})
