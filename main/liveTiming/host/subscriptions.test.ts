/*
 * Checks that a patch held back by the trimmer comes out later, unless the epoch has changed.
 */
import { expect, test } from 'vitest'
import { patchAt } from '../../../test/support/patches.ts'
import { createSliceTrimmer } from './subscriptions.ts'

test.each([
  ['is sent once its time has come', 4, [3000]],
  ['is dropped after a seek', 5, []],
])("a patch beyond a window's lookahead %s", (_name, epoch, expected) => {
  const trim = createSliceTrimmer({ windowMs: 1800, topics: ['Position'] })
  const slice = { type: 'slice', series: 'f1', horizonTs: 7000 } as const
  // The limit is 1000 + 1800 = 2800, so 3000 waits; at playhead 2000 it is 3800.
  trim({ ...slice, epoch: 4, playheadTs: 1000, patches: [patchAt(3000, 'Position')] })

  const { patches } = trim({ ...slice, epoch, playheadTs: 2000, patches: [] })

  expect(patches.map(({ ts }) => ts)).toEqual(expected)
})
