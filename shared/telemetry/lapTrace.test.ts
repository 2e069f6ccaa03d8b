/*
 * Builds laps from one synthetic drive and checks what the cutting, axis choice, settling and
 * comparison code makes of them. `drive` lays out the samples, with a change in metres applied to
 * the signals that a case wants to spoil. `build` cuts and measures them through
 * `buildLapTraceFromSamples`, and the traces then go on to `settleChartAxis`,
 * `withPublishedLapTime` and `compareLaps`. Expected values follow from the steady speed, at which
 * 20 ms is one metre, so a change to the speed or the sample times moves them throughout.
 */
import { describe, expect, test } from 'vitest'
import { NeutralisationKind } from '../liveTiming/neutralisation.ts'
import { lapAtLine } from './lapAtLine.ts'
import type { LapAxis } from './lapAxis.ts'
import { compareLaps, summariseOffCorner } from './lapComparison.ts'
import { lapNeutralisation } from './lapNeutralisation.ts'
import {
  buildLapTraceFromSamples,
  type LapTrace,
  settleChartAxis,
  withPublishedLapTime,
} from './lapTrace.ts'
import { lineCrossingTs } from './lineCrossing.ts'
import type { LapRecord } from './queries.ts'
import { at, last, tabulate } from './series.ts'

// A car at a steady 50 m/s on a circuit of 3000 m. It crosses the line at 100.1 s and 160.1 s.

const LAP_METRES = 3000
const CROSSING_TS = 100_100
/**
 * Counted 700 ms late at the start and 400 ms late at the end, so a kept edge can be told from one
 * moved to the crossing.
 */
const LAP: LapRecord = { lap: 3, startTs: CROSSING_TS + 700, endTs: CROSSING_TS + 60_400 }

/** Changes a value by the metres that the car is past the line. */
type Change = (metres: number) => number

interface Flaws {
  readonly track?: Change
  readonly position?: Change
  readonly speed?: Change
  readonly rpm?: Change
}

/**
 * The offsets of 777 m and of two whole laps must not show in the results, as distances count from
 * the first sample and the line repeats every lap. With speed and gear mostly constant, the rising
 * rpm sets live car data apart from the held stretch in `frozen`.
 */
function drive({
  track = (m) => m,
  position = (m) => m,
  speed = () => 180,
  rpm = (m) => 10_000 + m,
}: Flaws = {}) {
  // Runs from 93 s to 165.25 s, beyond both edges. Samples are 12.5 m apart and none falls on a
  // crossing: the nearest to the first lie at -5 m and 7.5 m.
  const ts = tabulate(290, (index) => 93_000 + 250 * index)
  const metres = ts.map((time) => (time - CROSSING_TS) / 20)
  return {
    ts,
    values: {
      speed: metres.map(speed),
      rpm: metres.map(rpm),
      gear: metres.map((m) => (m < 0 ? 3 : 7)),
    },
    distance: metres.map((m) => 777 + position(m)),
    trackDistance: metres.map((m) => 2 * LAP_METRES + track(m)),
  }
}

function build(
  flaws?: Flaws,
  bounds?: Partial<LapRecord>,
  preferred?: LapAxis,
  partial = false,
): LapTrace {
  const trace = buildLapTraceFromSamples(
    '44',
    { ...LAP, ...bounds },
    drive(flaws),
    undefined,
    preferred,
    partial,
    LAP_METRES,
  )
  if (!trace) throw new Error('No trace was built.')
  return trace
}

/**
 * Both bounds are exclusive, and NaN stands for an unknown position.
 */
const missing =
  (from: number, to: number): Change =>
  (m) =>
    m > from && m < to ? Number.NaN : m
/**
 * Adds a lasting 40 m at each 300 m mark until `count` jumps are made. That exceeds the roughly 21
 * m allowed for one step at this speed.
 */
const jumps =
  (count: number): Change =>
  (m) =>
    m + 40 * Math.min(count, Math.max(0, Math.floor(m / 300)))

describe('cutting a lap', () => {
  // The start metres are (startTs - 100,100) / 20. A start counted at 103.6 s is searched for from
  // 100.6 s, after the crossing, so it stays 175 m past the line.
  test.each<
    [string, Partial<LapRecord>, Flaws, startTs: number, endTs: number, startMetres: number]
  >([
    ['counted late is cut at the line', {}, {}, CROSSING_TS, CROSSING_TS + 60_000, 0],
    ['counted over 3 s late keeps its start', { startTs: 103_600 }, {}, 103_600, 160_100, 175],
    [
      'from the grid starts before the line',
      { startTs: 99_300, fromStandstill: true },
      {},
      99_300,
      160_100,
      -40,
    ],
    [
      'from the pits is reckoned back from the exit',
      { pit: 'out' },
      { track: missing(-999, 300) },
      LAP.startTs,
      160_100,
      35,
    ],
    [
      'into the pits is reckoned on to its count',
      { pit: 'in', pitInTs: 155_000 },
      { track: missing(2700, 9999) },
      CROSSING_TS,
      LAP.endTs,
      0,
    ],
  ])('one %s', (_name, bounds, flaws, startTs, endTs, startMetres) => {
    const trace = build(flaws, bounds)
    expect(trace).toMatchObject({
      distanceSource: 'track',
      startTs: expect.closeTo(startTs),
      lapTimeMs: expect.closeTo(endTs - startTs),
      trackStartMetres: expect.closeTo(startMetres),
      lapLength: expect.closeTo((endTs - startTs) / 20),
    })
  })

  test('jitter in the positions at the line shifts neither the cut nor the distances', () => {
    // Both samples beside the line read 4 m too far, so interpolating between just these two would
    // put the crossing 80 ms early.
    const trace = build({ track: (m) => (Math.abs(m) < 10 ? m + 4 : m) })
    expect(trace.startTs).toBeCloseTo(CROSSING_TS)
    expect(at(trace.distance, 120)).toBeCloseTo(at(trace.elapsed, 120) / 20)
    // The first sample lies on the line and still holds the gear from before it.
    expect([...(trace.values.gear ?? [])].slice(0, 2)).toEqual([3, 7])
  })

  // Samples are 500 ms apart from 1000 ms. Rocking crosses at 1250, 1750 and 2250 ms, which
  // average 1750; in the last case 2250 ms is nearer to the expected 2000 than 1250 ms is.
  test.each<[string, number[], number | undefined]>([
    ['rocking over it counts once, at the mean time', [2990, 3010, 2990, 3010, 3030], 1750],
    ['rolling back does not count', [2990, 3010, 2990, 2980], undefined],
    ['a jump does not count', [2850, 3150], undefined],
    ['of two crossings the nearer wins', [2990, 3010, 5990, 6010], 2250],
  ])('at the line, %s', (_name, trackDistance, expectedTs) => {
    const samples = {
      ts: trackDistance.map((_, index) => 1000 + 500 * index),
      values: {},
      trackDistance,
    }
    expect(lineCrossingTs(samples, LAP_METRES, 0, 9000, 2000)).toBe(expectedTs)
  })

  test.each<[string, Partial<LapRecord>, number[]]>([
    ['a hole in the positions', {}, [0, Number.NaN, Number.NaN, 60]],
    ['the pit lane', { pit: 'in', pitInTs: 2000 }, [0, 20, 40, 60]],
  ])("%s is crossed at the car's own pace", (_name, bounds, distance) => {
    // The speeds cover 10, 20 and 30 m in the three steps. Sharing the 120 m between the outer
    // track positions in that ratio gives steps of 20, 40 and 60 m.
    const samples = {
      ts: [1000, 2000, 3000, 4000],
      values: { speed: [36, 36, 108, 108] },
      distance,
      trackDistance: [500, 540, 580, 620],
    }
    const cut = lapAtLine(
      { lap: 2, startTs: 1000, endTs: 4000, ...bounds },
      samples,
      LAP_METRES,
      true,
    )
    expect(cut.samples.trackDistance).toEqual(Float64Array.of(500, 520, 560, 620))
  })
})

describe('the axis', () => {
  const noTrack = () => Number.NaN
  // A new value comes only every 28 m, so about 45 % of the samples are distinct, below the half
  // that the position axis needs.
  const stale: Change = (m) => Math.floor(m / 28) * 28
  // Held for 500 m at 60 km/h, the speed's integral loses about 333 m. The track would then be too
  // long by more than 8 % if the hold were not allowed for.
  const frozen = {
    rpm: (m: number) => (m > 1000 && m < 1500 ? 9000 : m),
    speed: (m: number) => (m > 1000 && m < 1500 ? 60 : 180),
  }

  // Preference widens the 8 % limit by a fifth to 9.6 %, which lets the 9 % excess through.
  test.each<[string, LapAxis, Flaws, preferred?: LapAxis]>([
    ['six jumps are repaired', 'track', { track: jumps(6) }],
    ['seven are too many', 'position', { track: jumps(7) }],
    ['a line that is 9 % too long fails', 'position', { track: (m) => m * 1.09 }],
    ['it passes when it was preferred', 'track', { track: (m) => m * 1.09 }, 'track'],
    ['a gap within the lap fails', 'position', { track: missing(900, 930) }],
    ['frozen car data is no evidence against it', 'track', frozen],
    ['stale positions fail', 'speed', { track: noTrack, position: stale }],
    ['a path that is 3 % too short fails', 'speed', { track: noTrack, position: (m) => m * 0.97 }],
    ['a preferred axis is not left for a better one', 'position', {}, 'position'],
  ])('%s: "%s"', (_name, axis, flaws, preferred) => {
    expect(build(flaws, {}, preferred).distanceSource).toBe(axis)
  })

  test('crossings are dropped with the track axis, and frozen data is reported', () => {
    expect(build({ track: missing(900, 930) })).toMatchObject({
      startTs: LAP.startTs,
      lapTimeMs: 59_700,
    })
    // The held samples run from 1007.5 m to 1495 m, which is 39 steps of 250 ms.
    expect([build(frozen).carDataHeldMs, build().carDataHeldMs]).toEqual([9750, 0])
  })

  test.each([
    [140, 'track'],
    [180, 'position'],
  ])('a running lap whose last %d m are unplaced is on "%s"', (metres, axis) => {
    // At 50 m/s the two tails last about 2.85 s and 3.6 s, either side of the 3 s limit.
    const trace = build(
      { track: missing(1500 - metres, 9999) },
      { endTs: CROSSING_TS + 30_000 },
      undefined,
      true,
    )
    expect(trace.distanceSource).toBe(axis)
  })

  test('two laps settle on the best axis that both offer, and stay at or below the floor', () => {
    const axes = (a: LapTrace, b: LapTrace, floor?: LapAxis) => {
      const { reference, comparison, floor: settled } = settleChartAxis(a, b, floor)
      return [reference.distanceSource, comparison.distanceSource, settled].join()
    }
    expect(axes(build(), build({ track: noTrack }))).toBe('position,position,position')
    expect(axes(build({ position: stale }), build({ track: noTrack }))).toBe('speed,speed,speed')
    expect(axes(build(), build(), 'position')).toBe('position,position,position')
    // The lap into the pits ends at its count, 3020 m after the line, and the reference's axis
    // must take that length instead of its own 3000 m.
    expect(
      settleChartAxis(build(), build({}, { pitInTs: 155_000 })).reference.axisLength,
    ).toBeCloseTo(3020)
  })
})

describe('comparing', () => {
  test('a published time stretches a finished lap, or only its pit lane, unless it is too far off', () => {
    // Sample 120 lies 29.9 s into the lap, well before the pit entry at 155 s, so stretching the
    // pit lane alone must leave it untouched.
    const halfWay = (trace: LapTrace, ms: number) => withPublishedLapTime(trace, ms).elapsed[120]
    const lap = build()
    const inLap = build({}, { pit: 'in', pitInTs: 155_000 })
    expect(halfWay(lap, 60_600)).toBeCloseTo(at(lap.elapsed, 120) * 1.01)
    expect(halfWay(inLap, 61_000)).toBe(inLap.elapsed[120])
    expect(last(withPublishedLapTime(inLap, 61_000).elapsed)).toBeCloseTo(61_000)
    expect(withPublishedLapTime(lap, 61_300)).toBe(lap)
    expect(withPublishedLapTime({ ...lap, partial: true }, 60_600).lapTimePublished).toBeUndefined()
  })

  test('the delta grows along the slower lap', () => {
    const { cumulativeTimeDelta, validBins, firstValidBin } = compareLaps(
      build(),
      withPublishedLapTime(build(), 60_600),
      101,
    )
    expect([firstValidBin, validBins]).toEqual([0, 101])
    expect([0, 25, 100].map((bin) => cumulativeTimeDelta[bin])).toEqual(
      [0, 0.15, 0.6].map((seconds) => expect.closeTo(seconds, 4)),
    )
  })

  test('only the bins that both laps have driven count, and corners are left out of the top speeds', () => {
    // Starts 35 m past the line and stops at 1500 m. On 500 bins these lie at 5.8 and 249.5, so
    // bins 6 to 249 are valid.
    const running = build({}, { pit: 'out', endTs: CROSSING_TS + 30_000 }, undefined, true)
    const reference = build({ speed: (m) => (m < 100 ? 183 : m < 1000 ? 181 : 180) })
    const result = compareLaps(withPublishedLapTime(reference, 60_600), running)
    const { cumulativeTimeDelta: delta, firstValidBin, validBins } = result
    expect([firstValidBin, validBins, delta[0], delta[499]]).toEqual([6, 250, delta[6], delta[249]])
    // The running lap's clock starts 0.7 s after the line, and the published time adds 0.3 s to
    // the reference by half distance.
    expect(delta[249]).toBeCloseTo(-1, 1)
    // The corner wraps over the line and takes 24 of the 244 valid bins. It also hides the 183
    // km/h of the first 100 m, leaving 181 as the top speed.
    expect(summariseOffCorner(result, [{ entryIndex: 495, exitIndex: 29 }])).toEqual({
      bins: 220,
      referenceTopSpeed: 181,
      comparisonTopSpeed: 180,
      topSpeedDelta: -1,
    })
  })
})

test.each([
  [30, 40, NeutralisationKind.VIRTUAL_SAFETY_CAR],
  [25, 0, NeutralisationKind.SAFETY_CAR],
  [20, 20, undefined],
])(
  'a lap with %d %% of safety car and %d %% of a virtual one is tagged %s',
  (real, virtual, kind) => {
    // The lap lasts 100 ms, so each millisecond of overlap is one per cent. Exactly 25 counts,
    // while 20 and 20 do not add up across kinds.
    const periods = [
      { kind: NeutralisationKind.SAFETY_CAR, fromTs: 0, toTs: 500 + real },
      { kind: NeutralisationKind.VIRTUAL_SAFETY_CAR, fromTs: 600 - virtual, toTs: Infinity },
    ]
    expect(lapNeutralisation({ startTs: 500, endTs: 600 }, periods)).toBe(kind)
  },
)
