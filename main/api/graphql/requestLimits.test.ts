/*
 * Checks which requests findExcess refuses, and for which of the two limits, with cases on both
 * sides of 200.
 */
import { expect, test } from 'vitest'
import { findExcess } from './requestLimits.ts'

const repeat = (count: number, write: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => write(index)).join(' ')
/**
 * Numbered aliases keep the fields distinct: aliases(2) gives "a0: version a1: version".
 */
const aliases = (count: number, field = 'version') =>
  repeat(count, (index) => `a${index}: ${field}`)

// The batch holds 3 × 67 = 201 aliases, one too many. The fragment case has 15 outer aliases plus
// 15 × 15 inside the fragment, 240 in all, though only 30 are written.
test.each<[name: string, request: unknown, excess: string | undefined]>([
  ['200 aliases', { query: `{ ${aliases(200)} }` }, undefined],
  ['aliases spread over a batch', Array(3).fill({ query: `{ ${aliases(67)} }` }), 'aliases'],
  [
    'aliases multiplied by a fragment',
    {
      query: `{ ${aliases(15, 'systemInfo { ...F }')} } fragment F on SystemInfo { ${aliases(15, 'arch')} }`,
    },
    'aliases',
  ],
  ['a long batch', Array(201).fill({ query: '{ version }' }), 'operations'],
  [
    'many operations in one text',
    { query: repeat(201, (index) => `query Q${index} { version }`) },
    'operations',
  ],
  [
    'a circle of fragments',
    { query: '{ ...F } fragment F on Query { a: version ...F }' },
    undefined,
  ],
  ['a text that is no query', { query: '{' }, undefined],
  ['no body', undefined, undefined],
])('a request with %s', (_name, request, excess) => {
  // An undefined excess stays undefined, which means that the request is allowed.
  expect(findExcess(request)).toBe(excess && `A request may hold at most 200 ${excess}`)
})
