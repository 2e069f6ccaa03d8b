/*
 * Checks how stints become bars, how raw lap times become timed laps with a pace range, and which
 * laps are marked as bests or deleted. The inputs are small hand-made states and laps, passed
 * straight to the functions without rendering anything. Many cases depend on a limit relative to
 * the fastest lap, so changing one time can change the marks of other laps.
 */
import { expect, test } from 'vitest'
import type { F1LiveTimingState, Stint } from '../../../../shared/liveTiming/state.ts'
import type { LapMark } from '../../../components/lap-grid/LapGridTime.tsx'
import { markLaps } from './lapMarks.ts'
import { getStintBars } from './stintBars.ts'
import { getPaceRange, getTimedLaps, type TimedLap } from './timedLaps.ts'

const MEDIUM: Stint = { Compound: 'MEDIUM', New: 'true', StartLaps: 0, TotalLaps: 3 }
/**
 * The set came with 4 laps on it and now has 9, so this stint is 5 laps long.
 */
const USED_SOFT: Stint = { Compound: 'SOFT', New: 'false', StartLaps: 4, TotalLaps: 9 }
const NO_LAPS: Stint = { Compound: 'HARD', New: 'true', StartLaps: 0, TotalLaps: 0 }

// A stint without laps is kept only in last place, where the car may just have left the garage. In
// the third case it is followed by another, so the soft bar starts at 3 as if the hard set weren't
// there.
test.each<[name: string, stints: Stint[], expected: string[]]>([
  ["a used set's earlier laps take no room", [USED_SOFT, MEDIUM], ['used SOFT 0+5', 'MEDIUM 5+3']],
  ['a set on its out-lap has a bar', [MEDIUM, NO_LAPS], ['MEDIUM 0+3', 'HARD 3+0']],
  ['a set that never ran has none', [MEDIUM, NO_LAPS, USED_SOFT], ['MEDIUM 0+3', 'used SOFT 3+5']],
])('%s', (_name, stints, expected) => {
  const bars = getStintBars(stints).map(
    ({ isUsed, compound, fromLap, laps }) =>
      `${isUsed ? 'used ' : ''}${compound} ${fromLap}+${laps}`,
  )
  expect(bars).toEqual(expected)
})

test("pit laps and neutralised laps don't stretch the time axis", () => {
  // Feed time 0. The safety car at 13:09:00 is thus at 540,000 ms, within lap 6, which runs from
  // 500,000 to 620,000; lap 5 had ended by then.
  const startTime = Date.parse('2026-05-03T13:00:00Z')
  const state: F1LiveTimingState = {
    LapTimeSeries: {
      8: {
        2: { ts: 200_000, Value: '1:31.000' },
        3: { ts: 300_000, Value: '1:40.000' },
        4: { ts: 410_000, Value: '1:50.000' },
        5: { ts: 500_000, Value: '1:30.000' },
        6: { ts: 620_000, Value: '2:00.000' },
      },
    },
    PitStopTimeCollection: {
      PitStops: { 8: { 1: { LapNumber: 3, InPitTime: 292_000, PitOutTime: 314_000 } } },
    },
    TimingAppData: { Lines: { 8: { Stints: [MEDIUM, USED_SOFT] } } },
    SessionData: { StatusSeries: [{ Utc: '2026-05-03T13:09:00Z', TrackStatus: 'SCDeployed' }] },
  }
  // The stop belongs to lap 3, but lap 4 starts in the pits and so is hindered as well. It is also
  // the first lap on the new stint's tyres.
  const laps = getTimedLaps(state, '8', startTime)
  expect(laps.map(({ lap, tyre, hindrance }) => [lap, tyre?.compound, hindrance])).toEqual([
    [2, 'MEDIUM', undefined],
    [3, 'MEDIUM', 'pit'],
    [4, 'SOFT', 'pit'],
    [5, 'SOFT', undefined],
    [6, 'SOFT', 'neutralised'],
  ])
  // Only laps 2 and 5 are unhindered, with 91 and 90 seconds.
  expect(getPaceRange(laps, true)).toEqual([90, 91])
})

test('a slow lap stretches the time axis in a race, but is a cool-down lap elsewhere', () => {
  const laps = [81.2, 118.4, 86.9].map((seconds, lap) => ({ lap, ts: lap, seconds, text: '' }))
  expect(getPaceRange(laps, true)).toEqual([81.2, 118.4])
  // The limit is 1.12 × 81.2, about 90.9 seconds, so 86.9 stays and 118.4 goes.
  expect(getPaceRange(laps, false)).toEqual([81.2, 86.9])
})

test('bests are marked as they were set, apart from slow, hindered and deleted laps, and anew in each part', () => {
  // The text has three decimals so that the deletion's time of `49.000` can match it.
  const lap = (ts: number, seconds: number, sessionPart = 1): TimedLap => ({
    lap: ts,
    ts,
    seconds,
    sessionPart,
    text: seconds.toFixed(3),
  })
  // The `ts` values interleave the three drivers' laps. In part 1 the fastest lap is 49, deleted
  // or not, so the limit is 1.07 × 49, about 52.4, and 52.2 still counts. In part 2 it is 53.5,
  // which rules out 58.
  const first = [lap(1, 52), lap(3, 49), lap(5, 51), lap(8, 58, 2), lap(10, 52, 2)]
  const second = [lap(2, 52.2), lap(4, 50), lap(6, 51.5)]
  const third: TimedLap[] = [{ ...lap(7, 709, 2), hindrance: 'pit' }, lap(9, 53, 2), lap(11, 50, 2)]
  const lapsByDriver = new Map([
    ['8', first],
    ['21', second],
    ['34', third],
  ])
  const deletion = { id: 0, isForTrackLimits: true }
  // One deletion is found by its time, the other by its lap. Outside a race, lap 12 of race
  // control is lap 11 of the series.
  const deletions = [
    { ...deletion, driverNumber: '8', time: '49.000' },
    { ...deletion, driverNumber: '34', lap: 12 },
  ]
  const marks = markLaps(lapsByDriver, deletions, {})
  // The deleted 49 doesn't become the best to beat, which is why 50 is an overall best right after
  // it and 51 a personal one.
  expect([first, second, third].map((laps) => laps.map((one) => marks.get(one)))).toEqual([
    ['overallBest', 'invalid', 'personalBest', undefined, 'overallBest'],
    ['personalBest', 'overallBest', undefined],
    [undefined, 'overallBest', 'invalid'],
  ])
})

// The lap of 88 seconds is compared with a fastest of 79. Practice allows up to 98.75 seconds, but
// 1.07 × 79 is about 84.5, so in qualifying or without a type it gets no mark. In the late join,
// the named best of 78.5 already holds the session's best.
test.each<[when: string, state: F1LiveTimingState, mark: LapMark | undefined]>([
  ['in a race', { SessionInfo: { Type: 'Race' } }, 'overallBest'],
  ['in a practice', { SessionInfo: { Type: 'Practice' } }, 'overallBest'],
  [
    'in a practice joined after a fast lap',
    {
      SessionInfo: { Type: 'Practice' },
      TimingData: { Lines: { 21: { BestLapTime: { Value: '1:18.500' } } } },
    },
    'personalBest',
  ],
  ['in qualifying', { SessionInfo: { Type: 'Qualifying' } }, undefined],
  ['without a session type', {}, undefined],
])('%s, a best that is beaten by a tenth later on', (_when, state, mark) => {
  const early: TimedLap = { lap: 2, ts: 200_000, seconds: 88, text: '1:28.000' }
  const late: TimedLap = { lap: 9, ts: 900_000, seconds: 79, text: '1:19.000' }
  const lapsByDriver = new Map([
    ['8', [early]],
    ['21', [late]],
  ])
  expect(markLaps(lapsByDriver, [], state).get(early)).toBe(mark)
})

test('in a practice joined late, a lap with a wait in the garage is no best', () => {
  const waiting: TimedLap = { lap: 4, ts: 700_000, seconds: 224.5, text: '3:44.500' }
  const fast: TimedLap = { lap: 5, ts: 800_000, seconds: 79, text: '1:19.000' }
  const marks = markLaps(new Map([['8', [waiting, fast]]]), [], {
    SessionInfo: { Type: 'Practice' },
  })
  // Comparing whole maps also proves that the waiting lap has no entry at all.
  expect(marks).toEqual(new Map([[fast, 'overallBest']]))
})

// The named best of 80.5 matches no lap's text, so it counts as set earlier: 82 fails to beat it
// and 79 does.
test('after a late join, a race lap is no best while an earlier one was faster', () => {
  const laps = [82, 79].map((seconds, lap) => ({
    lap,
    ts: lap,
    seconds,
    text: `1:${seconds - 60}.0`,
  }))
  const marks = markLaps(new Map([['8', laps]]), [], {
    SessionInfo: { Type: 'Race' },
    TimingData: { Lines: { 8: { BestLapTime: { Value: '1:20.500' } } } },
  })
  expect(laps.map((lap) => marks.get(lap))).toEqual([undefined, 'overallBest'])
})
