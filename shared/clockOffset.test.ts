/*
 * Checks which of several clock samples decides the offset, and when none does.
 */
import { expect, test } from 'vitest'
import { bestOffset } from './clockOffset.ts'

const DAY_MS = 86_400_000

test.each<[name: string, samples: [tripMs: number, offsetMs: number][], expected?: number]>([
  [
    'the quickest sample counts',
    [
      [300, 1],
      [120, -2],
      [2500, 3],
    ],
    -2,
  ],
  [
    'of two as quick, the first',
    [
      [2000, 1],
      [2000, 2],
    ],
    1,
  ],
  [
    'a quicker one that is implausible does not',
    [
      [10, 2 * DAY_MS],
      [-5, 1],
      [9, Number.NaN],
      [50, 7],
    ],
    7,
  ],
  ['slow ones give no offset', [[2001, 1]], undefined],
])('clock offset: %s', (_name, rows, expected) => {
  // Places the server's reading at mid-trip plus the offset: `[120, -2]` becomes 1000, 1120 and
  // 1058, and 1058 - 1060 gives back -2.
  const samples = rows.map(([tripMs, offsetMs]) => ({
    requestedAt: 1000,
    receivedAt: 1000 + tripMs,
    serverTime: 1000 + tripMs / 2 + offsetMs,
  }))
  expect(bestOffset(samples)).toBe(expected)
})
