/*
 * Checks which stint `tyreAtLap` assigns a lap to, mostly through the sentence that
 * `describeLapTyre` makes of the result.
 */
import { expect, test } from 'vitest'
import { describeLapTyre, tyreAtLap } from './tyreAtLap.ts'

/**
 * The stints count 11, 2 and 5 laps, as `StartLaps` is taken off the total, so they cover laps
 * 1–11, 12–13 and 14–18. Lap 11 is thus 3 + 11 = 14 laps on the set.
 */
const STINTS = [
  { Compound: 'SOFT', New: 'false', StartLaps: 3, TotalLaps: 14 },
  { Compound: 'UNKNOWN', New: 'true', StartLaps: 0, TotalLaps: 2 },
  { Compound: 'HARD', New: 'true', StartLaps: 0, TotalLaps: 5 },
]

test.each<[name: string, lap: number, startsStint: boolean, expected: string | undefined]>([
  ['a used set', 11, false, 'Lap 11 of the stint on scrubbed soft tyres, 14 laps on the set.'],
  ['an unknown compound', 12, true, undefined],
  ['the first lap of a stint', 14, true, 'Lap 1 of the stint on new hard tyres.'],
  ['a lap that the feed has not counted yet', 19, false, 'Lap 6 of the stint on new hard tyres.'],
  ['an out lap whose set is not announced yet', 19, true, undefined],
  ['the lap before the first', 0, false, undefined],
])('the tyre of %s', (_name, lap, startsStint, expected) => {
  const tyre = tyreAtLap(STINTS, lap, startsStint)
  expect(tyre && describeLapTyre(tyre)).toBe(expected)
})

test('an out lap has its set as soon as that is announced', () => {
  // The new stint has no counted laps yet, but lap 19 is its first, which gives an age of 0 + 1.
  const stints = [...STINTS, { Compound: 'WET', New: 'true', StartLaps: 0, TotalLaps: 0 }]
  expect(tyreAtLap(stints, 19, true)).toMatchObject({ compound: 'WET', age: 1 })
})
