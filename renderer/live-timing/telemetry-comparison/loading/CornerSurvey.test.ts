/*
 * Drives the survey with sketched laps whose apexes sit at known distances, and checks both what
 * it finds and when it loads traces. The number of clean laps decides whether a set is due, so the
 * tests step through growing fields and count the loader's calls.
 */
import { expect, test, vi } from 'vitest'
import type { DriverLaps } from '../../../../shared/telemetry/queries.ts'
import type { LapSketch } from '../../../../test/support/sketchedLaps.ts'
import {
  SKETCH_APEXES,
  SKETCH_GEOMETRY,
  SKETCH_LAP_METRES,
  sketchLap,
} from '../../../../test/support/sketchedLaps.ts'
import { CornerSurvey } from './CornerSurvey.ts'

const OFFSET_METRES = 120
/**
 * Shifted back by the offset, so the survey has to find +120 m to bring the apexes onto the turns.
 */
const APEXES = SKETCH_APEXES.map((metres) => metres - OFFSET_METRES)

/** Each call with a higher count adds laps that are faster and newer than all before. */
function field(lapsEach: number, cars = 4): DriverLaps[] {
  // Subtracting the index makes lap 1 last 80,000 ms and lap 2 79,999 ms, so the newest laps are
  // also the fastest.
  return Array.from({ length: cars }, (_car, number) => ({
    driverNumber: String(number + 1),
    laps: Array.from({ length: lapsEach }, (_lap, index) => ({
      lap: index + 1,
      startTs: index * 80_000,
      endTs: (index + 1) * 80_000 - index,
    })),
  }))
}

function loaderOf(sketch: LapSketch) {
  const trace = sketchLap({ isOnTrack: false, ...sketch })
  return vi.fn(async (driverNumber: string, lap: number) => ({ ...trace, driverNumber, lap }))
}

test('an alignment is found once, and the consensus is refreshed after twenty more laps', async () => {
  const survey = new CornerSurvey()
  const load = loaderOf({ apexes: APEXES })
  await survey.update(field(2), SKETCH_GEOMETRY, load)
  const { alignment, consensus } = survey.getFindings()
  expect((alignment?.offset ?? 0) * SKETCH_LAP_METRES).toBeCloseTo(OFFSET_METRES, -1)
  expect(consensus).toMatchObject(
    SKETCH_APEXES.map(() => ({ effort: 'braked', laps: 8, drivers: 4 })),
  )

  // The first update counted 8 clean laps. Six laps each make 24, only 16 more, while seven make
  // 28 and reach the twenty.
  load.mockClear()
  await survey.update(field(6), SKETCH_GEOMETRY, load)
  expect(load).not.toHaveBeenCalled()
  await survey.update(field(7), SKETCH_GEOMETRY, load)
  expect(survey.getFindings().alignment).toBe(alignment)
  expect(survey.getFindings().consensus[0]?.laps).toBe(12)
})

test('a set whose load failed is tried again', async () => {
  const survey = new CornerSurvey()
  // Nothing loads here, so the set's key isn't remembered and the same field can be tried again
  // below.
  await survey.update(field(2), SKETCH_GEOMETRY, async () => undefined)
  await survey.update(field(2), SKETCH_GEOMETRY, loaderOf({ apexes: APEXES }))
  expect(survey.getFindings().consensus).toHaveLength(SKETCH_APEXES.length)
})

test('laps that never fit are searched once for each set, twelve times, and then only rarely', async () => {
  const survey = new CornerSurvey()
  const load = loaderOf({ apexes: [1000, 2700, 3700] })
  const searchedAt = []
  for (let lapsEach = 2; lapsEach <= 20; lapsEach++) {
    // The second poll sees an unchanged set and must not load it again.
    for (const _poll of [1, 2]) {
      load.mockClear()
      await survey.update(field(lapsEach), SKETCH_GEOMETRY, load)
      if (load.mock.calls.length > 0) searchedAt.push(lapsEach)
    }
  }
  // Counts 2 to 13 use up the twelve attempts, the last at 52 clean laps. The next needs 24 more,
  // which four cars reach at 19 laps each, or 76.
  expect(searchedAt).toEqual([2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 19])
  expect(survey.getFindings()).toEqual({ consensus: [] })
})
