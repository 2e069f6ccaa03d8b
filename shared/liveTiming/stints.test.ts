/*
 * Checks which of a car's listed stints count, by session type and number of stops.
 */
import { expect, test } from 'vitest'
import { countedStintsOf } from './stints.ts'

const MEDIUM = { Compound: 'MEDIUM', StartLaps: 0, TotalLaps: 0 }
/**
 * Equal lap counts mean no laps of its own. MEDIUM has none either, but the first stint is kept
 * regardless.
 */
const UNFITTED = { Compound: 'HARD', StartLaps: 3, TotalLaps: 3 }
const DRIVEN = { Compound: 'SOFT', StartLaps: 3, TotalLaps: 4 }

test.each<[Type: string, stops: number | undefined, compounds: string[]]>([
  ['Race', undefined, ['MEDIUM', 'SOFT']],
  ['Race', 0, ['MEDIUM', 'SOFT']],
  ['Race', 1, ['MEDIUM', 'HARD', 'SOFT']],
  ['Qualifying', undefined, ['MEDIUM', 'HARD', 'SOFT']],
])('in a session of type %s with %s stops, %j count', (Type, NumberOfPitStops, compounds) => {
  const state = {
    SessionInfo: { Type, Name: 'Sprint' },
    TimingData: { Lines: { 7: { NumberOfPitStops } } },
    TimingAppData: { Lines: { 7: { Stints: { 0: MEDIUM, 1: UNFITTED, 3: DRIVEN } } } },
  }
  expect(countedStintsOf(state, '7').map(({ Compound }) => Compound)).toEqual(compounds)
  // A driver without any timing lines gets an empty list, not an error.
  expect(countedStintsOf(state, '8')).toEqual([])
})
