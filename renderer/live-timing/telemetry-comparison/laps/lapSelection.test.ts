import { expect, test } from 'vitest'
import { NeutralisationKind } from '../../../../shared/liveTiming/neutralisation.ts'
import type { LapMode } from '../lapVocabulary.ts'
import { SIDES } from '../lapVocabulary.ts'
import { chooseDefaultLaps } from './defaultLaps.ts'
import type { CarLaps } from './lapOptions.ts'
import { buildCarLaps, wasLapDriven } from './lapOptions.ts'
import type { LapSelection } from './lapSelection.ts'
import { resolveSides, selectLap, snapFixedLaps } from './lapSelection.ts'
import { buildPitLapNotice } from './pitLapNotice.ts'

/** Laps from 1 on: "80" is a clean lap of 80 s, "80 in" an in lap, "80 sc" neutralised, "12 open" running. */
function car(driverNumber: string, ...laps: string[]): CarLaps {
  let endTs = 5000
  const records = laps.map((text, index) => {
    const startTs = endTs
    endTs += Number.parseFloat(text) * 1000
    return { lap: index + 1, startTs, endTs }
  })
  const open = laps.at(-1)?.includes('open') ? records.pop() : undefined
  const options = laps.map((text, index) => ({
    lap: index + 1,
    displayLap: index + 1,
    lapTime: `${Number.parseFloat(text)}.000`,
    pit: text.includes('in') ? ('in' as const) : undefined,
    neutralisation: text.includes('sc') ? NeutralisationKind.SAFETY_CAR : undefined,
  }))
  return { driverNumber, completed: records, open, options }
}

const PAIR = { referenceDriverNumber: '1', comparisonDriverNumber: '4' }
const SETTINGS = { currentLapSwitch: 'corners', currentLapWaitForBoth: false } as const

test.each<[name: string, isRace: boolean, cars: CarLaps[], choice: string | undefined]>([
  [
    'the two fastest clean laps outside a race',
    false,
    [car('1', '70 in'), car('4', '82', '79', '81'), car('16', '78', '90')],
    '16/1 4/2 fixed false',
  ],
  ['nothing with one clean lap', false, [car('1', '70 in'), car('4', '82')], undefined],
  [
    "the leader's latest clean lap, and the car that completed it next",
    true,
    [car('16', '83', '83'), car('4', '82', '82'), car('1', '80', '81', '95 in')],
    '1/2 4/2 fixed true',
  ],
  [
    'an earlier lap of the next car when that one was neutralised',
    true,
    [car('1', '80', '81'), car('4', '82', '99 sc')],
    '1/2 4/1 fixed false',
  ],
  [
    'the running laps when the leader has no clean one',
    true,
    [car('4', '99 sc'), car('1', '98 sc')],
    '1/1 4/1 current true',
  ],
])('a new window takes %s', (_name, isRace, cars, expected) => {
  const choice = chooseDefaultLaps(cars, isRace)
  expect(
    choice &&
      `${choice.referenceDriverNumber}/${choice.referenceLap} ${choice.comparisonDriverNumber}/${choice.comparisonLap} ${choice.comparisonLapMode} ${choice.lockLaps}`,
  ).toBe(expected)
})

test.each<
  [name: string, comparison: string[], reference: string[], waits: boolean, laps: number[]]
>([
  ['stays before the switch point', ['80', '11.9 open'], ['80', '3 open'], false, [1, 1]],
  ['moves on at it', ['80', '12 open'], ['80', '3 open'], false, [2, 1]],
  ['takes no measure from a lap in the garage', ['300', '13.5 open'], ['80'], false, [2, 1]],
  ['waits for the other car if asked', ['80', '15 open'], ['80', '10 open'], true, [1, 1]],
  ['does not wait for a car that has stopped', ['80', '15 open'], ['80'], true, [2, 1]],
])('the current lap %s', (_name, comparison, reference, currentLapWaitForBoth, laps) => {
  const selection = {
    ...PAIR,
    ...selectLap('comparison', { mode: 'current' }),
    ...selectLap('reference', { mode: 'current' }),
  }
  const cars = [car('1', ...reference), car('4', ...comparison)]
  const sides = resolveSides(selection, cars, { ...SETTINGS, currentLapWaitForBoth })
  expect(SIDES.map((side) => sides[side].lap)).toEqual(laps)
})

test('only fixed laps of known cars snap to laps that exist', () => {
  const selection = { ...PAIR, referenceLap: 20, comparisonLap: 30 }
  const cars = [car('1', '80', '80'), car('4', '80', '80', '80')]
  const snap = (change: LapSelection) =>
    snapFixedLaps(resolveSides({ ...selection, ...change }, cars, SETTINGS))
  expect(snap({})).toEqual({ comparisonLap: 3 })
  expect(snap({ lockLaps: false, comparisonDriverNumber: '99' })).toEqual({ referenceLap: 2 })
  expect(snap({ comparisonLap: 1 })).toBeUndefined()
})

test('a pit lap that a rule picked is pointed out, with the nearest normal lap', () => {
  const noticeOf = (mode: LapMode, ...laps: string[]) =>
    buildPitLapNotice({ mode, lap: 2, car: car('4', ...laps) }, 'NOR')
  expect(noticeOf('same', '80', '95 in', '80')).toEqual({
    text: "Same lap picked lap 2, which is NOR's in lap. Pit laps cover a different distance, so the traces won't line up.",
    action: { label: 'Use lap 3 instead', lap: 3 },
  })
  expect(noticeOf('current', '80', '95 in', '5 open')?.action?.lap).toBe(1)
  expect(noticeOf('fixed', '80', '95 in', '80')).toBeUndefined()
})

test('outside a race laps are shown one lower, and stops fill in for missing pit tags', () => {
  const { completed } = car('4', '80', '81', '82')
  const topics = {
    SessionInfo: { Type: 'Qualifying' },
    LapTimeSeries: { 4: { 1: { ts: 0, Value: '1:21.004' } } },
    PitStopTimeCollection: { PitStops: { 4: { 1: { LapNumber: 1 } } } },
  }
  expect(
    buildCarLaps([{ driverNumber: '4', laps: completed }], topics, undefined)[0]?.options,
  ).toEqual([
    { lap: 1, displayLap: 0 },
    { lap: 2, displayLap: 1, lapTime: '1:21.004', pit: 'in' },
    { lap: 3, displayLap: 2, pit: 'out' },
  ])
})

test.each<[type: string, driven: number[], ahead: number]>([
  ['Race', [1, 6, 7], 8],
  ['Qualifying', [2, 7, 8], 9],
])(
  'in a %s, laps %j were driven once lap 7 has a time, and lap %d was not',
  (Type, driven, ahead) => {
    const topics = {
      SessionInfo: { Type },
      LapTimeSeries: { 44: { 7: { ts: 1, Value: '1:31.5' } } },
    }
    const wasDriven = (lap: number) => wasLapDriven(topics, '44', lap)
    expect([...driven, ahead].filter(wasDriven)).toEqual(driven)
  },
)
