/*
 * Runs sample texts through the whole rule table, so a rule that is moved or widened shows up here
 * as a changed subcategory.
 */
import { expect, test } from 'vitest'
import {
  effectiveRaceControlCategory,
  enhanceRaceControlMessage,
  isTrackLimitsLapTimeDeletion,
} from './raceControl.ts'

const classify = (Message: string) => enhanceRaceControlMessage({ Category: 'Other', Message })

// Several texts fit more than one rule and pin the order of the table: the correction also fits
// the rule for noted incidents, the served penalty the one for time penalties, and the lapped car
// message the one for the safety car. The third column lists just the fields that differ from the
// input.
test.each<[text: string, subCategory: string | undefined, fields?: object]>([
  ['DRS DISABLED', 'Drs', { Flag: 'DISABLED' }],
  ['Straight mode - low grip', 'StraightLineMode', { Flag: 'low grip', Scope: 'Track' }],
  ['DOUBLE YELLOW IN PITLANE', 'Flag', { Flag: 'DOUBLE YELLOW', Scope: 'PitLane' }],
  ['LIGHT BLUE HEAD PADDING MATERIAL MUST BE USED', 'PaddingMaterial', { Flag: 'LIGHT_BLUE' }],
  ['TURN 4 INCIDENT INVOLVING CAR 7 NOTED', 'IncidentNoted'],
  ['CORRECTION: TURN 4 INCIDENT INVOLVING CAR 7 NOTED', 'Correction'],
  [
    'FIA STEWARDS: TURN 4 INCIDENT REVIEWED NO FURTHER INVESTIGATION',
    'IncidentNoFurtherInvestigation',
  ],
  ['FIA STEWARDS: PENALTY SERVED - 5 SECOND TIME PENALTY FOR CAR 7', 'TimePenaltyServed'],
  ['10 SECOND STOP/GO PENALTY FOR CAR 7', 'StopGoPenalty'],
  ['RED FLAG', 'Flag', { Category: 'Flag', Scope: 'Track', Flag: 'RED' }],
  ['VIRTUAL SAFETY CAR DEPLOYED', 'VirtualSafetyCar'],
  ['VSC DEPLOYED', 'VirtualSafetyCar'],
  ['VSC ENDING', 'VirtualSafetyCar'],
  ['LAPPED CAR MAY NOW OVERTAKE THE SAFETY CAR: 12', 'LappedCarsMayOvertake'],
  ['GREEN LIGHT - PIT EXIT OPEN', 'PitExit', { Flag: 'OPEN' }],
  ['PIT EXIT CLOSED AT 14:30', undefined],
  ['SQ2 WILL RESUME AT 15:10', 'SessionResume'],
  ['WAVED BLUE FLAG FOR CAR 7', undefined],
])('"%s" is %s', (Message, SubCategory, fields) => {
  const message = classify(Message)
  // `toEqual` takes an undefined `SubCategory` and a missing one as equal, so this also holds for
  // texts that no rule matches.
  expect(message).toEqual({ Category: 'Other', Message, SubCategory, ...fields })
  expect(effectiveRaceControlCategory(message)).toBe(SubCategory ?? 'Other')
})

test('only a deletion for track limits counts as one', () => {
  // Both texts become LapTimeDeleted, so only the reason after the dash can tell them apart.
  const texts = ['TRACK LIMITS AT TURN 4', 'DOUBLE YELLOW AT TURN 4'].map(
    (reason) => `CAR 7 TIME 1:30.000 DELETED - ${reason}`,
  )
  expect(texts.map(classify).map(isTrackLimitsLapTimeDeletion)).toEqual([true, false])
})
