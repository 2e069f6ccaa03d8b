/*
 * Runs single events and slices through the reducers of the engine view, each from the same
 * starting view. The event cases name only the fields that should change, so they also prove that
 * the others stay.
 */
import { expect, test } from 'vitest'
import { deepFreeze, patchAt } from '../../test/support/patches.ts'
import type { SubscriptionEvent } from '../ipc/ltEngine.ts'
import type { SeriesClock } from './clock.ts'
import {
  type EngineView,
  emptyLookaheadView,
  reduceEngineEvent,
  reduceSliceEvent,
} from './engineView.ts'

const ahead = (...times: number[]) => times.map((ts) => patchAt(ts, 'Position'))
const series = 'f1'
const lapTwo = { LapCount: { CurrentLap: 2 } }
const patches = [patchAt(0, 'LapCount', lapTwo.LapCount)]
const progress = { phase: 'download', fraction: 0 } as const
const lookahead = emptyLookaheadView()

/**
 * Frozen because the cases share it: a reducer has to build a new view instead of writing to this
 * one.
 */
const view: EngineView = deepFreeze({
  state: { LapCount: { CurrentLap: 1 }, TrackStatus: { Status: '1' } },
  epoch: 3,
  lookahead: { horizonTs: 1600, patches: ahead(900, 1200, 1600) },
  clock: { mode: 'replay' } as SeriesClock,
  delay: 5,
  bounds: { minTs: 0, maxTs: 1, startWallClock: 2 },
})

test.each<[name: string, event: SubscriptionEvent, change: Partial<EngineView>]>([
  [
    'a snapshot of the same epoch is laid over the state',
    { type: 'snapshot', series, epoch: 3, state: lapTwo },
    { state: { ...view.state, ...lapTwo } },
  ],
  [
    'a snapshot of another epoch replaces state and lookahead',
    { type: 'snapshot', series, epoch: 4, state: lapTwo },
    { state: lapTwo, epoch: 4, lookahead },
  ],
  ['a delta of another epoch is dropped', { type: 'delta', series, epoch: 2, patches }, {}],
  [
    'a load clears the last session but not the delay',
    { type: 'load-progress', series, ...progress },
    { state: {}, clock: undefined, bounds: undefined, lookahead, progress },
  ],
])('%s', (_name, event, change) => {
  // toEqual ignores undefined keys, so a cleared clock matches a view without one.
  expect(reduceEngineEvent(view, event)).toEqual({ ...view, ...change })
})

// At playhead 1000, 900 has passed and 1600 isn't before the slice's first patch at 1500, so only
// 1200 is kept. An empty slice replaces nothing. Epoch 2 isn't the view's 3, so that slice is
// dropped.
test.each([
  [3, 1000, [1500, 2000], [1200, 1500, 2000]],
  [3, 1300, [], [1600]],
  [2, 1300, [2000], [900, 1200, 1600]],
])('a slice of epoch %i at %i with %j leaves %j ahead', (epoch, playheadTs, times, expected) => {
  const slice = { epoch, playheadTs, horizonTs: 3000, patches: ahead(...times) }
  expect(reduceSliceEvent(view, slice).lookahead.patches).toEqual(ahead(...expected))
})
