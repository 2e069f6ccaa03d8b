/*
 * Pins down that zero and null are encoded while undefined is dropped.
 */
import { expect, test } from 'vitest'
import { toQueryString } from './queryString.ts'

test('only entries without a value are left out', () => {
  expect(toQueryString({ a: 0, b: undefined, c: null, d: 'x&y' })).toBe('a=0&c=null&d=x%26y')
})
