/*
 * Checks the path from raw axis reports to the decimals and note texts the user gets, by running
 * rateComparisonConfidence and buildLapNotes one after the other. Each case names only what
 * differs from two sound laps, and lists the notes it expects by key with a telling piece of the
 * body.
 */
import { expect, test } from 'vitest'
import type { AxisReport } from '../../../../shared/telemetry/lapComparison.ts'
import type { BySide } from '../lapVocabulary.ts'
import { bySide } from '../lapVocabulary.ts'
import type { ConfidenceInputs } from './confidence.ts'
import { rateComparisonConfidence } from './confidence.ts'
import { buildLapNotes } from './noteTexts.ts'

interface Case {
  readonly reference?: Partial<AxisReport>
  readonly comparison?: Partial<AxisReport>
  readonly inputs?: Partial<ConfidenceInputs>
  readonly isRunning?: boolean
  readonly displaced?: Partial<BySide<number>>
}

/**
 * Sound by itself: 10 m short of the 5300 m circuit, and a hold of 2000 ms doesn't count as frozen
 * yet, while the 2400 ms of a case below does.
 */
const AXIS = { source: 'track', metres: 5300, coveredMetres: 5290, carDataHeldMs: 2000 } as const

/**
 * The inputs are spread last, so a case can also take a default away, as with circuitMetres:
 * undefined.
 */
function rate({ reference, comparison, inputs, isRunning = false, displaced }: Case) {
  const confidence = rateComparisonConfidence({
    comparison: {
      referenceAxis: { ...AXIS, ...reference },
      comparisonAxis: { ...AXIS, ...comparison },
      referencePartial: false,
      comparisonPartial: isRunning,
      referenceLapTimePublished: true,
      comparisonLapTimePublished: true,
    },
    circuitMetres: 5300,
    cornersAligned: true,
    cornerBandsMeasured: true,
    ...inputs,
  })
  const labels = { reference: 'HAM', comparison: 'NOR' }
  const notes = buildLapNotes(
    { confidence, labels, displaced: bySide((side) => displaced?.[side]) },
    'metric',
  )
  return { decimals: [confidence.timeDecimals, confidence.interiorTimeDecimals], notes }
}

// The lengths sit just past the limits: 5900 m on 5300 m is 11% too long where 10% is allowed, and
// 5290 m against 6700 m differs by 21% where 20% is. The running lap has covered 900 m but is
// judged by its expected 5300 m, so it only loses the third decimal of a published time.
test.each<[name: string, laps: Case, decimals: number[], notes: Record<string, string>]>([
  ['two sound laps', {}, [3, 2], {}],
  ['a running lap', { isRunning: true, comparison: { coveredMetres: 900 } }, [2, 2], {}],
  [
    'a lap that is too long, beside an integrated one',
    { reference: { coveredMetres: 5900 }, comparison: { source: 'speed' } },
    [1, 1],
    { 'against-circuit': 'We measured HAM at 5.9 km on a 5.3 km circuit' },
  ],
  [
    'laps that disagree on an unknown circuit',
    {
      comparison: { coveredMetres: 6700 },
      inputs: { circuitMetres: undefined, cornersAligned: false },
    },
    [1, 1],
    {
      'lap-length-disagree': 'HAM at 5.3 km and NOR at 6.7 km',
      'corner-numbering': "There's no corner list",
    },
  ],
  [
    'frozen data on each kind of axis',
    { reference: { carDataHeldMs: 2400, source: 'speed' }, comparison: { carDataHeldMs: 7600 } },
    [1, 1],
    {
      'frozen-axis': 'for 2 seconds on HAM. So the trace is',
      'frozen-trace': '8 seconds on NOR, so',
    },
  ],
  [
    'an integrated lap',
    { comparison: { source: 'speed' } },
    [2, 1],
    { integrated: 'usable on NOR, so' },
  ],
  [
    'two displaced laps',
    { displaced: { reference: 90, comparison: 150 }, inputs: { lapPlaced: false } },
    [3, 2],
    { 'displaced-reference': 'on NOR and HAM sit up to 150 m away' },
  ],
  [
    'a displaced comparison lap on a circuit without stored speeds',
    { displaced: { comparison: 0 }, inputs: { cornerBandsMeasured: false } },
    [3, 2],
    { 'displaced-comparison': 'HAM lines up fine', 'corner-bands': 'own apex speeds' },
  ],
])('the decimals and notes of %s', (_name, laps, decimals, notes) => {
  // The arrays must agree in length and order, so an unexpected note fails the case too.
  expect(rate(laps)).toMatchObject({
    decimals,
    notes: Object.entries(notes).map(([key, text]) => ({
      key,
      body: expect.stringContaining(text),
    })),
  })
})
