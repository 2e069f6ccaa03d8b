/*
 * Pins down how patches are folded into the state and how lists of patches are kept in time order.
 * A fold yields the new value together with reverse data, and the tests check both, first for
 * single patches and then for whole runs. The random test takes folding one by one as the
 * reference for folding many at once.
 */
import { expect, test } from 'vitest'
import { deepFreeze, patchAt } from '../../test/support/patches.ts'
import { applyDeltaPatches, applyPatchesOptimised, applySingle } from './fold.ts'
import { binarySearchPatches, mergeSortPatches, processLivePatch } from './patches.ts'

/**
 * Patches and states are frozen, so a fold that wrote to its input would fail here.
 */
const change = (data: unknown) => deepFreeze(patchAt(0, 'DriverTracker', data))
const holding = (value: unknown) => deepFreeze({ DriverTracker: value })

// Undo data hold the old value of a changed or removed key and name a newly added key in _deleted.
// Within one patch the order of the keys counts: a deletion after a set wins, and so does a set
// after a deletion. A value equal to the base's is no change, though, so { _deleted: ['a'], a: 5 }
// on a base of 5 leaves the key deleted.
test.each<[name: string, base: unknown, data: unknown, merged: unknown, undo: unknown]>([
  [
    'merges objects',
    { a: { x: 1, y: 2 } },
    { a: { x: 3 } },
    { a: { x: 3, y: 2 } },
    { a: { x: 1 } },
  ],
  ['removes a key with null', { a: 1, b: 2 }, { a: null }, { b: 2 }, { a: 1 }],
  ['removes a key with an absent value', { a: 1 }, { a: undefined, b: undefined }, {}, { a: 1 }],
  ['takes a new key unread', {}, { 99: { x: null } }, { 99: { x: null } }, { _deleted: ['99'] }],
  ['adds to a list by index', { l: [1, 2] }, { l: { 2: 3 } }, { l: [1, 2, 3] }, { l: [1, 2] }],
  ['replaces a list whole', { l: [{ x: 1 }, 2] }, { l: [{}] }, { l: [{}] }, { l: [{ x: 1 }, 2] }],
  ['sets a key that it has just deleted', { a: 3 }, { _deleted: ['a'], a: 5 }, { a: 5 }, { a: 3 }],
  ['deletes a key that it has just set', { a: 3 }, { a: 5, _deleted: ['a'] }, {}, { a: 3 }],
  ['compares with the base', { a: 5 }, { _deleted: ['a'], a: 5 }, {}, { a: 5 }],
  [
    'starts anew as a keyframe',
    { a: 1, _x: 2 },
    { _kf: true, b: 3 },
    { _x: 2, b: 3 },
    { _deleted: ['b'] },
  ],
  ['clears a topic with null', { a: 1 }, null, null, { a: 1 }],
  ['ignores a bare number', { a: 1 }, 7, { a: 1 }, undefined],
])('a patch %s', (_name, base, data, merged, undo) => {
  const [value, reverse] = applySingle(holding(base), change(data))
  // The strict comparison tells a missing key from one that holds undefined, so removed keys must
  // really be gone.
  expect([value, reverse?.data]).toStrictEqual([merged, undo])
})

test('what a patch leaves as it was keeps its identity', () => {
  const state = deepFreeze({ LapCount: { CurrentLap: 3 }, DriverList: { 1: { Line: 1 }, 7: {} } })
  // The lap count repeats its value and driver 7 gets an empty change, so both keep their objects
  // even though driver 1 beside them changes.
  const next = applyDeltaPatches(state, [
    patchAt(0, 'LapCount', { CurrentLap: 3 }),
    patchAt(0, 'DriverList', { 1: { Line: 2 }, 7: {} }),
  ])
  expect(next.LapCount).toBe(state.LapCount)
  expect(next.DriverList?.[7]).toBe(state.DriverList[7])
  expect(next.DriverList?.[1]).toEqual({ Line: 2 })
})

test('an index far beyond the end of a list, and a name that is none, are passed over', () => {
  const state = { RaceControlMessages: { Messages: ['a', 'b'] } } as never
  // Index 2 is the next free place of a list of two and is filled. Turning { toString: null } into
  // a string would throw, so such a name must be skipped before it is used as a key.
  const data = { Messages: { 2: 'c', 30000000: 'far' }, _deleted: [{ toString: null }, null] }
  const [value] = applySingle(state, { ts: 7, originalTs: 7, topic: 'RaceControlMessages', data })
  expect(value).toEqual({ Messages: ['a', 'b', 'c'] })
})

test('a patch cannot reach prototypes', () => {
  // JSON.parse makes __proto__ an ordinary own key; in an object literal it would set the
  // prototype instead.
  const [value] = applySingle(holding({}), change(JSON.parse('{"__proto__":{"polluted":1}}')))
  expect(value).not.toHaveProperty('polluted')
})

test('one fold of many random changes equals folding them one by one, and touches no input', () => {
  // The fixed seed repeats the same sequence on every run, so a failing round can be reproduced.
  let seed = 1
  function pick<Item>(items: readonly Item[]): Item {
    seed = (seed * 48_271) % 2_147_483_647
    return items[seed % items.length] as Item
  }
  function randomFields(depth: number): object {
    const keys = [pick(['a', 'b', '0', '_deleted']), pick(['a', 'b', '1', '_deleted'])]
    const inner = () => (depth > 0 ? randomFields(depth - 1) : pick([1, 2]))
    // Three of the six choices are inner(), so half of the draws nest deeper until depth 0, where
    // inner() gives a plain 1 or 2.
    const value = () => pick([inner(), inner(), inner(), [inner()], 1, null])
    return Object.fromEntries(
      keys.map((key) => [key, key === '_deleted' ? [pick(['a', 'b'])] : value()]),
    )
  }

  for (let round = 0; round < 300; round++) {
    const start = holding(randomFields(2))
    const patches = Array.from({ length: 12 }, () => change(randomFields(2)))
    const oneByOne = patches.reduce((state, patch) => holding(applySingle(state, patch)[0]), start)
    expect(applyDeltaPatches(start, patches)).toStrictEqual(oneByOne)
  }
})

test('the reverse patches of a fold lead back to where it began', () => {
  const start = holding({ a: { x: 1 }, b: 5, l: [{ y: 1 }] })
  const patches = [
    change({ a: { x: 2, z: 1 }, b: { now: 'an object' }, l: { 0: { y: 2 }, 1: {} } }),
    change({ a: { x: 3 }, l: { 0: { y: 3 } } }),
    change({ _deleted: ['a'], c: 1 }),
  ]
  const [end, undos] = applyPatchesOptimised(start, 'forward', patches, { needReverse: true })
  // Key a was changed twice and then deleted, b went from number to object and l grew; all must
  // return, and the added z and c must go.
  expect(applyPatchesOptimised(end, 'reverse', undos)[0]).toStrictEqual(start)
})

test('lists of patches stay in time order', () => {
  const [first, second] = [patchAt(100, 'TimingData'), patchAt(105, 'TimingData')]
  const [late, newest] = [patchAt(100, 'PitStop'), patchAt(105, 'PitStop')]
  // Patches of equal time keep the order of their lists, so first precedes late at 100.
  expect(mergeSortPatches([[first, second], [late]])).toEqual([first, late, second])

  const buffer = [first, second]
  processLivePatch(buffer, late)
  processLivePatch(buffer, newest)
  // The late patch (100) is older than the buffer's last one (105) and lands before its equal in
  // time; the newest ties with the last and goes to the end.
  expect(buffer).toEqual([late, first, second, newest])

  // The buffer's times are 100, 100, 105, 105. The result is the index of the first patch beyond
  // the given time in the given direction, or the length if there is none: 100 gives 2, 200 gives
  // 4.
  expect([99, 100, 200].map((ts) => binarySearchPatches(buffer, ts, 'forward'))).toEqual([0, 2, 4])
  expect(binarySearchPatches(buffer.toReversed(), 105, 'reverse')).toBe(2)
  expect(binarySearchPatches([], 105, 'forward')).toBe(-1)
})
