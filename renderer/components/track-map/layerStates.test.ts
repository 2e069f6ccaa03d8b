/*
 * Checks how race control messages and the track status combine into the state of each marshalling
 * sector and zone. The messages are given oldest first, and several cases differ only in their
 * order.
 */
import { expect, test } from 'vitest'
import type { RaceControlMessage } from '../../../shared/liveTiming/state.ts'
import { getLayerStates } from './layerStates.ts'

const flag = (Flag: string, Sector: number) => ({ Flag, Scope: 'Sector', Sector })
const say = (Message: string) => ({ Message })
/**
 * Unlike the flags above, this names no sector and clears them all.
 */
const TRACK_CLEAR = { Flag: 'CLEAR', Scope: 'Track' }
const DEPLOYED = say('SAFETY CAR DEPLOYED')
const IN_THIS_LAP = say('SAFETY CAR IN THIS LAP')

// The last column gives sector 20, then 21. A clear track status alone leaves a yellow flag
// standing, while a clear message for the track removes it. Red and virtual safety car statuses
// override sector flags. Under status 4 the later message decides between a safety car and its
// ending.
test.each<[name: string, messages: RaceControlMessage[], status: string, sectors20And21: string]>([
  ['keep a flag while the track status is clear', [flag('YELLOW', 21)], '1', 'clear yellow'],
  [
    'go to double yellow without a clear',
    [flag('YELLOW', 20), flag('DOUBLE YELLOW', 20)],
    '2',
    'doubleYellow clear',
  ],
  [
    'are cleared one by one',
    [flag('YELLOW', 20), flag('YELLOW', 21), flag('CLEAR', 20)],
    '2',
    'clear yellow',
  ],
  ['are cleared with the track', [flag('YELLOW', 20), TRACK_CLEAR], '1', 'clear clear'],
  ['give way to a red flag', [flag('YELLOW', 20)], '5', 'red red'],
  [
    'give way to a virtual safety car',
    [flag('YELLOW', 20)],
    '6',
    'virtualSafetyCar virtualSafetyCar',
  ],
  ['show its ending', [], '7', 'safetyCarEnding safetyCarEnding'],
  ["show a safety car's last lap", [DEPLOYED, IN_THIS_LAP], '4', 'safetyCarEnding safetyCarEnding'],
  ['show a second safety car', [IN_THIS_LAP, DEPLOYED], '4', 'safetyCar safetyCar'],
])('marshalling sectors %s', (_name, messages, Status, expected) => {
  expect([20, 21].map(getLayerStates(messages, { Status }).marshallingSector).join(' ')).toBe(
    expected,
  )
})

// The results are for zones 1 and 2. A message for one zone leaves the other as it was, and a
// later general one replaces it. A note about a car that merely contains "DRS DISABLED" must
// change nothing, nor may DRS messages affect the straight mode zones.
test.each<[texts: string[], zones: 'drsZone' | 'straightModeZone', expected: string]>([
  [[], 'drsZone', 'drsUnknown drsUnknown'],
  [['DRS ENABLED', 'DRS DISABLED IN ZONE 2'], 'drsZone', 'drsEnabled drsDisabled'],
  [['DRS DISABLED IN ZONE 2', 'DRS ENABLED'], 'drsZone', 'drsEnabled drsEnabled'],
  [['DRS ENABLED', 'CAR 8 (VAR) NOTED - USE OF DRS DISABLED'], 'drsZone', 'drsEnabled drsEnabled'],
  [['DRS DISABLED'], 'straightModeZone', 'normalGrip normalGrip'],
  [
    ['STRAIGHT MODE - LOW GRIP', 'STRAIGHT LINE MODE DISABLED IN ZONE 1'],
    'straightModeZone',
    'straightModeDisabled lowGrip',
  ],
])('after %j, each %s is: %s', (texts, zones, expected) => {
  expect([1, 2].map(getLayerStates(texts.map(say), undefined)[zones]).join(' ')).toBe(expected)
})
