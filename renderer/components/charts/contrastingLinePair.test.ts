/*
 * Runs a table of colour pairs through the function and expects the comparison's colour back
 * unchanged in each case.
 */
import { expect, test } from 'vitest'
import { contrastingLinePair } from './contrastingLinePair.ts'

// The near-white case: lightening 240 by 0.42 gives only 246, too close to tell apart, so 240 ×
// 0.65 = 156 is expected.
test.each<[name: string, colors: [string, string], mode: 'dark' | 'light', reference: string]>([
  ['two teams keep their colours', ['#3671c6', '#ff8000'], 'dark', '#ff8000'],
  ['a team mate gets lighter in the dark', ['#3671c6', '#3671c6'], 'dark', 'rgb(138, 172, 221)'],
  ['a team mate gets darker in the light', ['#3671c6', '#3671c6'], 'light', 'rgb(35, 73, 128)'],
  [
    'a white team mate gets darker in the dark',
    ['#f0f0f0', '#f0f0f0'],
    'dark',
    'rgb(156, 156, 156)',
  ],
  ['colours that cannot be measured stay', ['teal', 'teal'], 'dark', 'teal'],
])('%s', (_name, [comparison, own], mode, reference) => {
  expect(contrastingLinePair(comparison, own, mode)).toEqual({ comparison, reference })
})
