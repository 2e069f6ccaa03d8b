/*
 * Checks the corner code, from finding dips in one lap to the consensus of many, on laps of 5000 m
 * whose answers can be worked out by hand. Signals are functions of the distance, sampled into
 * bins, while the alignment search makes do with bare apex fractions. The turns and the alignment
 * at the top serve several tests, so changing them shifts the numbers expected there. Lap sets and
 * circuit data are tested at the end with data of their own.
 */
import { describe, expect, test } from 'vitest'
import type { CircuitCorner, CircuitData } from '../maker/circuitData.ts'
import { modulo } from '../numbers.ts'
import { isAlignmentAccepted, searchCircuitAlignment } from './alignmentSearch.ts'
import { type CornerMarker, circuitCornerSpeeds, circuitGeometry } from './circuitCorners.ts'
import { buildCornerConsensus, isWeakConsensus, type LoadedLap } from './cornerConsensus.ts'
import { classifyCornerEfforts } from './cornerEfforts.ts'
import { detectCorners } from './detectCorners.ts'
import {
  alignLapByTrack,
  alignmentVerdict,
  apexFit,
  type CircuitAlignment,
} from './lapAlignment.ts'
import type { LapAxis } from './lapAxis.ts'
import type { ResampledTrace } from './lapComparison.ts'
import { cleanLapCandidates, fastestFirst, lapSetKey, pickLapSet } from './lapSets.ts'
import type { LapTrace } from './lapTrace.ts'
import { tabulate } from './series.ts'

const LAP_METRES = 5000
const TURNS = [0.08, 0.19, 0.37, 0.44, 0.71, 0.93]
const MARKERS = markersAt(TURNS)
/**
 * The offset of 0.02 is 100 m of the lap. Placing turns and measuring misses use only the offset,
 * the lap length and the scale, which is 1 here; the quality figures don't affect them.
 */
const ALIGNMENT: CircuitAlignment = {
  offset: 0.02,
  residualMetres: 9,
  separation: 4,
  agreement: 1,
  laps: 8,
  lapMetres: LAP_METRES,
}

type Profile = (metres: number) => number

function markersAt(fractions: readonly number[]): CornerMarker[] {
  return fractions.map((fraction, index) => ({
    number: index + 1,
    label: `${index + 1}`,
    fraction,
  }))
}

/** A bin every 10 m. */
function lapOf(profiles: Record<string, Profile>, driverNumber = '16'): ResampledTrace {
  // 501 bins and not 500, because both ends of the lap have one. `detectCorners` divides the
  // length by one less than the count, which gives 10 m a bin.
  const distance = tabulate(501, (bin) => 10 * bin)
  const values = Object.fromEntries(
    Object.entries(profiles).map(([key, valueAt]) => [key, distance.map(valueAt)]),
  )
  return {
    driverNumber,
    lap: 4,
    distance,
    elapsed: distance,
    values,
    lapLength: LAP_METRES,
    lapTimeMs: 5000,
  }
}

/** 300 km/h, but for V-shaped dips. */
function dips(...list: [apexMetres: number, depthKph: number, halfWidthMetres: number][]): Profile {
  // Takes the shorter way round, so that a dip at 30 m also slows the end of the lap: 4990 m is 40
  // m away, not 4960.
  const gap = (a: number, b: number) => Math.min(Math.abs(a - b), LAP_METRES - Math.abs(a - b))
  return (metres) =>
    300 - Math.max(0, ...list.map(([apex, depth, half]) => depth * (1 - gap(metres, apex) / half)))
}

describe('detecting corners', () => {
  test('a dip is a corner if it is deep and wide enough, and may wrap round the line', () => {
    // The second dip is 9 km/h deep, under the minimum of 10. The third regains three quarters of
    // its depth within 20 m either side, so it is 40 m wide, under the minimum of 50. The other
    // apexes reach 100, 120 and 225 km/h, the last two right on the lower limits of their bands.
    // The first corner runs from bin 488 through 500 to 18, which makes 31 steps or 310 m.
    const speed = dips(
      [30, 200, 200],
      [1000, 9, 400],
      [2000, 40, 20],
      [3000, 180, 400],
      [4000, 75, 200],
    )
    // Covers the 15 bins from 2800 to 2940 m, hence the braking distance of 150 m.
    const brake: Profile = (metres) => (metres >= 2800 && metres < 2950 ? 100 : 0)
    expect(
      detectCorners(
        lapOf({ speed, brake, gear: (m) => (m === 3010 ? 0 : speed(m) < 130 ? 3 : 6) }),
      ),
    ).toMatchObject([
      {
        number: 1,
        band: 'slow',
        apexDistance: 30,
        entryIndex: 488,
        exitIndex: 18,
        widthMetres: 310,
      },
      {
        number: 2,
        band: 'medium',
        apexFraction: 0.6,
        apexSpeed: 120,
        apexGear: 3,
        prominence: 180,
        entryDistance: 2700,
        brakingDistance: 150,
      },
      { number: 3, band: 'fast', apexSpeed: 225, apexGear: 6 },
    ])
  })

  // Read as a ring, a lap that starts at 240 km/h and ends at 300 seems to dip at the line. The
  // detector must skip the bins there and still find the real corner at 3000 m.
  test.each<[string, Profile]>([
    ['starts slower than it ends', (metres) => Math.min(300, 240 + metres / 5)],
    ['ends slower than it starts', (metres) => Math.min(300, 80 + (LAP_METRES - metres) / 2)],
  ])('a lap that %s has no corner at the line', (_name, limit) => {
    const lap = lapOf({
      speed: (metres) => Math.min(limit(metres), dips([3000, 180, 400])(metres)),
    })
    // At 10 m a bin, 15 m of smoothing rounds down to no neighbours and 50 m to two on each side.
    // Averaging smears the step at the line over that many bins, so the skipped part has to grow
    // with it.
    for (const smoothingMetres of [15, 50]) {
      expect(
        detectCorners(lap, { smoothingMetres }).map(({ apexDistance }) => apexDistance),
      ).toEqual([3000])
    }
  })
})

test('turns are read where the alignment puts them, and only where the lap has been driven', () => {
  // With the offset of 100 m, the first three turns lie at 300, 850 and 1750 m of the lap.
  const lap = lapOf({
    // Turn 1 is read from 180 to 360 m, which takes in the brake at 190. Turn 2 is read from 730
    // to 910 m: the throttle of 89 at 900 makes it a lift, and the brake at 920 comes too late to
    // count.
    speed: () => 200,
    brake: (m) => (m === 190 || m === 920 ? 100 : 0),
    throttle: (m) => (m === 900 ? 89 : 90),
  })
  const read = (coverage?: number, floor?: number) =>
    classifyCornerEfforts(lap, MARKERS, ALIGNMENT, coverage, floor).map(
      ({ marker, effort }) => `${marker.label} ${effort}`,
    )
  expect(read()).toEqual(['1 braked', '2 lift', '3 flat', '4 flat', '5 flat', '6 flat'])
  // The floor lies at 200 m and the coverage ends at 2150. Turn 1 starts at 180 m and turn 4 ends
  // at 2160, so both drop out.
  expect(read(0.43, 0.04)).toEqual(['2 lift', '3 flat'])
})

// The limits are three apexes, a mean miss of 35 m and a worst miss of 130. The last lap averages
// only 28 m, so it is the single miss of 140 that displaces it. On the track axis misses don't
// matter.
test.each<[string, LapAxis, missesMetres: number[], string]>([
  ['on the track axis', 'track', [200, 200, 200], 'fits'],
  ['near its turns', 'position', [30, -30, 30], 'fits'],
  ['with two apexes', 'position', [0, 0], 'unknown'],
  ['off on average', 'speed', [40, 40, -40], 'displaced'],
  ['with one apex far off', 'speed', [0, 0, 0, 0, 140], 'displaced'],
])('the verdict on a lap %s', (_name, source, misses, verdict) => {
  const apexes = misses.map((miss, index) => (TURNS[index] ?? 0) - 0.02 + miss / LAP_METRES)
  const placement = alignLapByTrack({ source, metres: 5010 }, ALIGNMENT)
  expect(alignmentVerdict(placement, apexFit(apexes, MARKERS, ALIGNMENT))).toBe(verdict)
})

describe('the alignment search', () => {
  // Moves the turns by -5, 0 and 5 m in rotation on top of the lap's offset, so that even the
  // right offset leaves a residual and the separation stays finite.
  const lapsOffBy = (metres: number[], turns = TURNS) =>
    metres.map((offset) =>
      turns.map((turn, index) => modulo(turn - (offset + (index % 3) * 5 - 5) / LAP_METRES, 1)),
    )

  test.each([430, -140])(
    'finds an offset of %d m, with the quality that plain fitting gives',
    (metres) => {
      // The errors balance out, so the best common offset stays at `metres`. There the laps' mean
      // misses are 10, 5, 3.3, 3.3, 3.3, 5 and 10 m, a residual of about 5.7.
      const laps = lapsOffBy([-10, -5, 0, 0, 0, 5, 10].map((error) => metres + error))
      const found = searchCircuitAlignment(laps, MARKERS, LAP_METRES)
      const costAt = (offset: number) =>
        laps.reduce(
          (sum, apexes) =>
            sum + (apexFit(apexes, MARKERS, { ...ALIGNMENT, offset })?.meanMetres ?? 0),
          0,
        ) / laps.length
      const offset = modulo(metres / LAP_METRES, 1)
      // Tries offsets from 452.5 to 4847.5 m in steps of 2.5, a range that holds neither 430 nor
      // -140 m. The separation is the lowest cost found there over the cost at the right offset.
      const rival = Math.min(...tabulate(1759, (step) => costAt((181 + step) / 2000)))
      expect(found).toEqual({
        offset: expect.closeTo(offset, 6),
        residualMetres: expect.closeTo(costAt(offset), 6),
        separation: expect.closeTo(rival / costAt(offset), 6),
        agreement: 1,
        laps: 7,
        lapMetres: LAP_METRES,
      })
      expect(found && isAlignmentAccepted(found)).toBe(true)
    },
  )

  const evenTurns = [0.1, 0.35, 0.6, 0.85]
  // `undefined` means that the search returns no alignment at all, `false` that it returns one
  // which isn't accepted. Turns a quarter of a lap apart fit just as well when shifted by 1250 m.
  test.each<[string, number[], number[], boolean | undefined]>([
    ['five laps', [50, 50, 50, 50, 50], TURNS, undefined],
    ['three turns', [50, 50, 50, 50, 50, 50], TURNS.slice(0, 3), undefined],
    ['laps that disagree', [50, 50, 50, 200, 200, 350], TURNS, false],
    ['a circuit that looks the same a quarter on', [50, 50, 50, 50, 50, 50], evenTurns, false],
  ])('accepts nothing from %s', (_name, offsets, turns, accepted) => {
    const found = searchCircuitAlignment(lapsOffBy(offsets, turns), markersAt(turns), LAP_METRES)
    expect(found && isAlignmentAccepted(found)).toBe(accepted)
  })
})

test('the consensus is the majority of the laps that can be placed', () => {
  const loaded = (
    driverNumber: string,
    distanceSource: LapAxis,
    brake: number,
    missMetres = 0,
  ): LoadedLap => ({
    trace: { distanceSource, axisLength: LAP_METRES } as LapTrace,
    resampled: lapOf(
      { speed: () => 100 + Number(driverNumber), brake: () => brake, throttle: () => 0 },
      driverNumber,
    ),
    apexes: TURNS.map((turn) => turn - 0.02 + missMetres / LAP_METRES),
  })
  // Without an alignment only the three track laps count, all lifts. With one, the five braked
  // laps join them, for 5 / 8 = 0.625, while the lap that misses by 40 m stays out. The median
  // speed covers all eight laps; the braked ones alone would give 107.
  const laps = [
    ...['1', '1', '4'].map((driver) => loaded(driver, 'track', 0)),
    ...['5', '5', '7', '7', '9'].map((driver) => loaded(driver, 'position', 100)),
    loaded('10', 'position', 100, 40),
  ]
  const circuit = { markers: MARKERS, lapMetres: LAP_METRES }
  const [before] = buildCornerConsensus(laps, circuit)
  const [after] = buildCornerConsensus(laps, { ...circuit, alignment: ALIGNMENT })
  expect(before).toMatchObject({ effort: 'lift', laps: 3, agreement: 1 })
  expect(after).toMatchObject({
    effort: 'braked',
    laps: 8,
    agreement: 0.625,
    drivers: 5,
    medianSpeed: 105,
  })
  // Three laps are too few to be called weak; eight laps with an agreement under 0.75 are.
  expect([before, after].map((turn) => turn && isWeakConsensus(turn))).toEqual([false, true])
})

test('a set holds the fastest clean laps, at most three of a driver', () => {
  const driver = (driverNumber: string, ...seconds: number[]) => ({
    driverNumber,
    laps: seconds.map((time, index) => ({
      lap: index + 1,
      startTs: 7000,
      endTs: 7000 + 1000 * time,
      ...(time === 89 && { pit: 'in' as const }),
    })),
  })
  const clean = cleanLapCandidates([
    driver('4', 93, 90, 91, 92),
    driver('10', 79, 96, 97),
    driver('7', 89, 94),
  ])
  // The key isn't in order of time: `10|2` is the 96 s lap, yet it comes before driver 4's faster
  // ones.
  expect(lapSetKey(pickLapSet(clean.sort(fastestFirst)))).toBe('10|2,4|2,4|3,4|4,7|2')
})

describe("a circuit's data", () => {
  const speed = {
    band: 'slow',
    effort: 'braked',
    apexSpeed: 80,
    bandMarginKph: 40,
    gear: 2,
    brakingMetres: 110,
  }
  const circuitOf = (corners: CircuitCorner[], source?: string): CircuitData => ({
    circuit: { key: 7 },
    trackPath: { x: [0, 2500, 2500, 0, 0], y: [0, 0, 2500, 2500, 100] },
    features: {
      corners,
      sectors: [
        { segments: [{ length: 900 }, { length: 500 }] },
        { segments: [] },
        { segments: [{ length: 10_200 }] },
      ],
    },
    cornerSpeeds: { source },
  })

  test('gives turns and sectors in lap order, with a letter for a repeated label', () => {
    const corners = [
      { number: 9, length: 4000 },
      { number: 9, letter: 'A', length: 5000 },
      { number: 9, letter: '', length: 13_000 },
    ]
    // The path is 9900 units long plus 100 to close it, and these 10,000 units make 1000 m. A
    // length of 13,000 wraps to 0.3, which puts that turn first. The turn without a letter becomes
    // 9B, as 9A is taken. Sector 2 has no segments and is left out.
    expect(circuitGeometry(circuitOf(corners), 2025)).toMatchObject({
      lapMetres: 1000,
      markers: [
        { label: '9', fraction: 0.3 },
        { label: '9B', fraction: 0.4 },
        { label: '9A', fraction: 0.5 },
      ],
      sectors: [
        { number: 3, fraction: 0.02 },
        { number: 1, fraction: 0.05 },
      ],
    })
  })

  test("gives the service's corner speeds only if all are sound, else the nearest matching season's", () => {
    const turns = [
      { number: 1, length: 10, speed },
      { number: 2, length: 20, speed },
    ]
    const unsound = [
      ...turns.slice(0, 1),
      { number: 2, length: 20, speed: { ...speed, band: 'brisk' } },
    ]
    const row = (year: number, ...numbers: number[]) => ({
      circuitKey: 7,
      year,
      source: `${year}`,
      corners: numbers.map((number) => ({ ...speed, number })),
    })
    const table = [row(2024, 2, 1), row(2022, 1, 2), row(2019, 1, 3)]
    const sourceOf = (data: CircuitData, season: number) =>
      circuitCornerSpeeds(data, season, table)?.source
    expect(circuitGeometry(circuitOf(turns, 'api'), 2023).markers[1]?.speed).toMatchObject({
      band: 'slow',
      medianGear: 2,
    })
    // The band `brisk` rules out the service's speeds. 2024 and 2022 are equally near to 2023, and
    // 2024 is expected, though it lists its turns in another order. The row for 2019 has turns 1
    // and 3 instead of 1 and 2, so it can't serve its own season.
    expect([
      sourceOf(circuitOf(unsound, 'api'), 2023),
      sourceOf(circuitOf(turns), 2021),
      sourceOf(circuitOf(turns), 2019),
    ]).toEqual(['2024', '2022', undefined])
  })
})
