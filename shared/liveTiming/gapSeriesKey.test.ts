/*
 * Checks the backward walk over mini-sector keys and the decoding of a key.
 */
import { expect, test } from 'vitest'
import { decodeGapSeriesKey, generatePrevGapSeriesKeys } from './gapSeriesKey.ts'

test('walking back crosses sectors and laps, and ends at the start of lap 1', () => {
  // The sectors have 2, 1 and 2 mini-sectors, so the step back from L02:S1:MS01 lands on the
  // second one of sector 3, a lap earlier.
  const sectors = [2, 1, 2].map((length) => ({ Segments: Array.from({ length }, () => ({})) }))
  expect([...generatePrevGapSeriesKeys(2, 1, 2, sectors)].join(' ')).toBe(
    'L02:S1:MS01 L01:S3:MS02 L01:S3:MS01 L01:S2:MS01 L01:S1:MS02 L01:S1:MS01',
  )
})

test('only a whole key decodes', () => {
  expect(decodeGapSeriesKey('L112:S03:MS012')).toEqual({
    lapNumber: 112,
    sectorNumber: 3,
    segmentNumber: 12,
  })
  expect(() => decodeGapSeriesKey('L5:S1')).toThrow('Invalid gap series key: L5:S1')
})
