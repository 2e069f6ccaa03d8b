/*
 * Runs small streams of patches through the fold and checks the history that builds up in the
 * state: lap times, pit stops, and mini-sector times with their references and pace. Most tests
 * start from one frozen race session, send changes for single cars through `after`, and compare
 * the derived part of the result. That helper also replays the applied patches, so a derived patch
 * that is missing from them fails the test. Timestamps are plain milliseconds, chosen to fall on
 * either side of the tolerances.
 */
import { describe, expect, test, vi } from 'vitest'
import { deepFreeze, linePatchAt, patchAt } from '../../../test/support/patches.ts'
import { applyDeltaPatches, foldPatches, foldStream } from '../fold.ts'
import type { LiveTimingPatch } from '../patches.ts'
import type { F1LiveTimingState, TimingLine } from '../state.ts'
import { SegmentStatus } from '../timingCodes.ts'
import { processAdditionalPatches } from './processAdditionalPatches.ts'

const { NOT_IMPROVED, IN_PIT, STOPPED } = SegmentStatus

/** Three cars on their fifth lap of a circuit with three sectors of three mini-sectors. */
function session(Type = 'Race'): F1LiveTimingState {
  // The zero statuses matter: apart from a lap's first mini-sector, a crossing counts only if the
  // segment's previous status was 0.
  const line = (Position: string, GapToLeader: string): TimingLine => ({
    Position,
    GapToLeader,
    IntervalToPositionAhead: { Value: '+0.500' },
    NumberOfLaps: 4,
    Sectors: [0, 1, 2].map(() => ({ Segments: [0, 1, 2].map(() => ({ Status: 0 })) })),
  })
  // The three gaps cover the leader, a gap in time and a gap in laps. Freezing makes a write to
  // this shared input throw instead of leaking into the expected values.
  return deepFreeze({
    SessionInfo: { Type },
    SessionStatus: { Status: 'Started' },
    TrackStatus: { Status: '1' },
    TimingData: { Lines: { 1: line('1', 'LAP 5'), 7: line('2', '+1:02.345'), 9: line('3', '1L') } },
  })
}

/**
 * Takes sector and segment counted from 1, as the series keys do, and turns them into the feed's
 * indexes from 0.
 */
function crossing(
  ts: number,
  car: string,
  sector: number,
  segment: number,
  Status: number = NOT_IMPROVED,
) {
  return linePatchAt(ts, car, {
    Sectors: { [sector - 1]: { Segments: { [segment - 1]: { Status } } } },
  })
}

/** Also checks that whoever gets the applied patches arrives at the same state. */
function after(patches: readonly LiveTimingPatch[], start = session()): F1LiveTimingState {
  const { nextState, appliedPatches } = foldStream(start, deepFreeze(patches))
  expect(applyDeltaPatches(start, appliedPatches)).toEqual(nextState)
  return nextState
}

describe('lap times', () => {
  const lapDone = linePatchAt(9000, '7', { NumberOfLaps: 5, LastLapTime: { Value: '1:30.000' } })

  // Both cases send count 5. In a race that is the number of laps done; elsewhere it includes the
  // lap under way, so the finished lap is 4.
  test.each([
    ['Race', 5],
    ['Practice', 4],
  ])('in a %s are filed under lap %i', (type, lap) => {
    const state = after([lapDone], session(type))
    expect(state.LapTimeSeries).toEqual({ 7: { [lap]: { ts: 9000, Value: '1:30.000' } } })
    expect(state.TimingData?.Lines?.[7]?.NumberOfLapsTs).toBe(9000)
  })

  // The count of 6 files the old time again. The exit at 12,000 is later than the last filed lap
  // at 10,000, so the count of 7 files nothing.
  test('repeat when only the count goes up, except after a pit exit', () => {
    const state = after([
      lapDone,
      linePatchAt(10_000, '7', { NumberOfLaps: 6 }),
      linePatchAt(11_000, '7', { InPit: true }),
      linePatchAt(12_000, '7', { PitOut: true }),
      linePatchAt(13_000, '7', { NumberOfLaps: 7 }),
    ])
    expect(state.LapTimeSeries?.[7]).toEqual({
      5: { ts: 9000, Value: '1:30.000' },
      6: { ts: 10_000, Value: '1:30.000' },
    })
  })

  // The tolerance includes its limit. The count of 6 first files the old time under lap 6; a time
  // 10,000 ms later replaces it, while one 10,001 ms later counts as lap 7.
  test.each([
    [10_000, { 5: '1:30.000', 6: '1:31.500' }],
    [10_001, { 5: '1:30.000', 6: '1:30.000', 7: '1:31.500' }],
  ])('that come %i ms after a count are filed as %j', (afterMs, expected) => {
    const state = after([
      lapDone,
      linePatchAt(100_000, '7', { NumberOfLaps: 6 }),
      linePatchAt(100_000 + afterMs, '7', { LastLapTime: { Value: '1:31.500' } }),
      // A lap that is taken back must not overwrite the one before.
      linePatchAt(120_000, '7', { NumberOfLaps: 5 }),
    ])
    const laps = Object.entries(state.LapTimeSeries?.[7] ?? {})
    expect(Object.fromEntries(laps.map(([lap, { Value }]) => [lap, Value]))).toEqual(expected)
  })

  // A generated patch is returned from early with no derivations, and a session without a status
  // isn't counting laps.
  test('come neither from a seed nor from before the start', () => {
    expect(processAdditionalPatches(session(), { ...lapDone, generated: true })).toEqual([])
    expect(after([lapDone], { ...session(), SessionStatus: {} }).LapTimeSeries).toBeUndefined()
  })
})

// The entry takes position 2 from the line before its patch, and the exit takes 3, which was sent
// in between. Car 9 has no entry on file, so neither its exit nor its official times create a
// stop.
test('a pit stop gathers entry, exit and official times, if its entry was seen', () => {
  const times = (RacingNumber: string) =>
    patchAt(30_000, 'PitStop', { RacingNumber, PitStopTime: '2.4', PitLaneTime: '21.5' })
  const state = after([
    linePatchAt(1000, '7', { InPit: true, NumberOfPitStops: 1 }),
    linePatchAt(2000, '7', { Position: '3' }),
    linePatchAt(22_500, '7', { InPit: false, PitOut: true }),
    linePatchAt(23_000, '9', { PitOut: true }),
    times('7'),
    times('9'),
  ])
  const entry = { LapNumber: 5, InPitTime: 1000, InPitPosition: '2' }
  const exit = { PitOutTime: 22_500, PitOutPosition: '3', PitStopTime: 2.4, PitLaneTime: 21.5 }
  expect(state.PitStopTimeCollection).toEqual({ PitStops: { 7: { 1: { ...entry, ...exit } } } })
})

// With a count at 0 or 300 ms, the first entry is filed under 0 and then moved to 1 when the count
// arrives. With -4000 the count is already known, so the entry goes straight to 1.
test.each([-4000, 0, 300])(
  'stops whose count comes at %i ms keep their numbers and times',
  (countMs) => {
    // The sort is stable, so at 0 ms the entry still comes before its count.
    const visit = (ts: number, NumberOfPitStops: number, times: object) =>
      [
        linePatchAt(ts, '7', { InPit: true }),
        linePatchAt(ts + countMs, '7', { NumberOfPitStops }),
        linePatchAt(ts + 21_000, '7', { InPit: false, PitOut: true }),
        patchAt(ts + 25_000, 'PitStop', times),
      ].sort((a, b) => a.ts - b.ts)
    // Car 9's message only seeds the last official times. Car 7's first message then leaves out
    // the equal 2.4, and its second leaves out both the racing number and the equal 21.5.
    const state = after([
      patchAt(1, 'PitStop', { RacingNumber: '9', PitStopTime: '2.4', PitLaneTime: '19.0' }),
      ...visit(50_000, 1, { RacingNumber: '7', PitLaneTime: '21.5' }),
      ...visit(900_000, 2, { PitStopTime: '3.1' }),
    ])
    const stops = Object.entries(state.PitStopTimeCollection?.PitStops?.[7] ?? {})
    // Matching an array also checks its length, so an entry left behind under 0 would fail here.
    expect(stops).toMatchObject([
      ['1', { InPitTime: 50_000, PitOutTime: 71_000, PitStopTime: 2.4, PitLaneTime: 21.5 }],
      ['2', { InPitTime: 900_000, PitOutTime: 921_000, PitStopTime: 3.1, PitLaneTime: 21.5 }],
    ])
  },
)

// Here each count comes with its entry, so 1 and 2 serve directly as indexes. The second entry
// leaves the finished first stop as it was.
test('a second pit stop is filed beside the first', () => {
  const state = after([
    linePatchAt(1000, '7', { InPit: true, NumberOfPitStops: 1 }),
    linePatchAt(22_500, '7', { InPit: false, PitOut: true }),
    linePatchAt(30_000, '7', { PitOut: false }),
    linePatchAt(900_000, '7', { InPit: true, NumberOfPitStops: 2 }),
    linePatchAt(923_000, '7', { InPit: false, PitOut: true }),
  ])
  expect(state.PitStopTimeCollection?.PitStops?.[7]).toMatchObject({
    1: { InPitTime: 1000, PitOutTime: 22_500 },
    2: { InPitTime: 900_000, PitOutTime: 923_000 },
  })
})

describe('mini-sectors', () => {
  const Segment = { Status: NOT_IMPROVED }
  // With two samples, `ms` and `ms + 1000`, the 0.65 quantile lies 650 above the lower one: a pace
  // of 3000 gives a typical time of 3650.
  const pace = (ms: number): F1LiveTimingState => {
    const samples = { 1: { ts: 1, SegmentDelta: ms }, 7: { ts: 1, SegmentDelta: ms + 1000 } }
    const keys = ['S1:MS01', 'S1:MS02', 'S1:MS03', 'S2:MS01']
    return { ...session(), SegmentDeltaFIFO: Object.fromEntries(keys.map((key) => [key, samples])) }
  }
  const references = (state: F1LiveTimingState) =>
    Object.entries(state.SegmentGapTimeSeries ?? {}).map(([key, { ReferenceTs }]) => [
      key,
      ReferenceTs,
    ])

  // The second report for car 7 is ignored, because its segment is no longer at status 0. Car 9's
  // gap of one lap becomes the time since the leader's passage: (96,000 - 1000) / 1000 = 95.
  test('record each car once, with its gaps in seconds', () => {
    const state = after([
      crossing(1000, '1', 1, 2),
      crossing(2000, '7', 1, 2),
      crossing(3000, '7', 1, 2, SegmentStatus.PERSONAL_BEST),
      crossing(96_000, '9', 1, 2),
    ])
    expect(state.SegmentGapTimeSeries).toEqual({
      'L05:S1:MS02': {
        ReferenceTs: 1000,
        TrackStatus: '1',
        Drivers: {
          1: { ts: 1000, GapToLeader: 0, IntervalToPositionAhead: 0, Position: 1, Segment },
          7: { ts: 2000, GapToLeader: 62.345, IntervalToPositionAhead: 0.5, Position: 2, Segment },
          9: { ts: 96_000, GapToLeader: 95, IntervalToPositionAhead: 0.5, Position: 3, Segment },
        },
      },
    })
  })

  test('two at once tell no time; clearing them all stands for the first of the lap', () => {
    const both = linePatchAt(1000, '7', {
      Sectors: { 0: { Segments: { 0: Segment, 1: Segment } } },
    })
    expect(after([both]).SegmentGapTimeSeries).toBeUndefined()

    // Clearing the second segment files the first at 5000 with the status it had. The later
    // STOPPED must change neither that entry, as the car is already recorded there, nor the record
    // stored in it.
    const state = after([both, crossing(5000, '7', 1, 2, 0), crossing(6000, '7', 1, 1, STOPPED)])
    expect(state.SegmentGapTimeSeries?.['L05:S1:MS01']?.Drivers?.[7]).toMatchObject({
      ts: 5000,
      Segment,
    })
  })

  // After the count of 5 the lap under way is 6, but nothing is recorded for sector 3 of laps 5 or
  // 6, so the crossing goes to lap 5.
  test("a lap's last one goes to that lap even when the count went up first", () => {
    const state = after([linePatchAt(1000, '7', { NumberOfLaps: 5 }), crossing(1100, '7', 3, 3)])
    expect(references(state)).toEqual([['L05:S3:MS03', 1100]])
  })

  // Each step adds 3650 to the 50,000 of the first crossing, filling the two skipped mini-sectors
  // on the way. The car's own 62,000 doesn't move the last reference.
  test("references start at the first car's own time and go on at the typical pace, over gaps too", () => {
    const state = after([crossing(50_000, '9', 1, 1), crossing(62_000, '9', 2, 1)], pace(3000))
    expect(references(state)).toEqual([
      ['L05:S1:MS01', 50_000],
      ['L05:S1:MS02', 53_650],
      ['L05:S1:MS03', 57_300],
      ['L05:S2:MS01', 60_950],
    ])
  })

  // The skipped mini-sector is estimated at 4650, more than 300,000 ms before the crossing. The
  // reference therefore restarts from 400,000, plus one typical 3650.
  test('a long break forgets the pace and starts the references anew', () => {
    const state = after([crossing(1000, '9', 1, 1), crossing(400_000, '9', 1, 3)], pace(3000))
    expect(state.SegmentGapTimeSeries?.['L05:S1:MS03']?.ReferenceTs).toBe(403_650)
    expect(state.SegmentDeltaFIFO).toEqual({})
  })

  test('a car in the pit lane gets estimates from its last time; without one it gets none', () => {
    // The stopped mini-sector gets no time of its own. The one in the pits then fills both,
    // counting on from 1000: 4650 and 8300.
    const inPit = [crossing(9000, '9', 1, 2, STOPPED), crossing(30_000, '9', 1, 3, IN_PIT)]
    const times = (state: F1LiveTimingState) =>
      Object.values(state.SegmentGapTimeSeries ?? {}).map((bucket) => bucket.Drivers?.[9]?.ts)

    expect(times(after([crossing(1000, '9', 1, 1), ...inPit], pace(3000)))).toEqual([
      1000, 4650, 8300,
    ])
    expect(times(after(inPit, pace(3000)))).toEqual([undefined, undefined])
  })

  // The first crossing has no earlier time to measure from, so its sample lacks a delta. Retiring
  // removes the car's samples but leaves the emptied keys.
  test('a car sets the pace until it retires', () => {
    const running = after([crossing(1000, '9', 1, 1), crossing(4200, '9', 1, 2)])
    expect(running.SegmentDeltaFIFO?.['S1:MS02']).toEqual({ 9: { ts: 4200, SegmentDelta: 3200 } })
    const retired = after([linePatchAt(5000, '9', { Status: 8 })], running)
    expect(retired.SegmentDeltaFIFO).toEqual({ 'S1:MS01': {}, 'S1:MS02': {} })
  })
})

test("one car's malformed line costs neither the others their history nor the patch its effect", () => {
  const logError = vi.spyOn(console, 'error').mockImplementation(() => {})
  // A numeric gap has no `endsWith`, so deriving for car 7 throws. The error is caught for that
  // car alone: car 9's lap is still filed, and the number itself still reaches the state.
  const Lines = {
    7: { GapToLeader: 12, Sectors: { 0: { Segments: { 0: { Status: NOT_IMPROVED } } } } },
    9: { NumberOfLaps: 5, LastLapTime: { Value: '1:31.000' } },
  }
  const state = foldPatches(session(), [patchAt(1000, 'TimingData', { Lines })])
  expect(Object.keys(state.LapTimeSeries ?? {})).toEqual(['9'])
  expect(state.TimingData?.Lines?.[7]?.GapToLeader).toBe(12)
  expect(logError).toHaveBeenCalledOnce()
  logError.mockRestore()
})
