/*
 * Tests where `useF1LiveTiming` takes its state from, how widgets with different topics share one
 * window, and when a lookahead subscribes again. `renderHooks` mounts a hook in the config
 * provider over a fake bridge, whose engine records subscriptions and listeners. Tests then emit
 * store or engine events and look at the hook's result and at the ids still subscribed.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { EnginePortEvent, SubscriptionEvent } from '../../../shared/ipc/ltEngine.ts'
import { UniversalLiveTimingChannel } from '../../../shared/ipc/universalLiveTiming.ts'
import type { LookaheadRequest } from '../../../shared/liveTiming/engineProtocol.ts'
import { installBridge } from '../../../test/support/pages.tsx'
import { patchAt } from '../../../test/support/patches.ts'
import { f1rv } from '../../bridge/bridge.ts'
import { ConfigProvider } from '../../main_window/kit/useConfig.tsx'
import { useF1LiveTiming } from './useF1LiveTiming.ts'

const PUBLISH = 'universal-lt:publish:f1'
const lap = (CurrentLap: number) => ({ LapCount: { CurrentLap } })
const green = { TrackStatus: { Status: '1' } }

async function renderHooks<Result, Props>(use: (props: Props) => Result, initialProps?: Props) {
  const listeners = new Map<string, (event: EnginePortEvent) => void>()
  const subscribed = new Set<string>()
  // The rest of the engine's bridge is kept, and only the subscription calls are replaced by ones
  // that record in `subscribed` and `listeners`.
  const ltEngine: typeof f1rv.ltEngine = {
    ...f1rv.ltEngine,
    subscribe: (id) => void subscribed.add(id),
    unsubscribe: (id) => void subscribed.delete(id),
    on(id, listener) {
      listeners.set(id, listener)
      return () => void listeners.delete(id)
    },
  }
  const emitFromEngine = (event: SubscriptionEvent) =>
    act(() => {
      // Ids are chosen by the code under test, so each listener gets the event under the id it
      // registered with.
      for (const [id, listener] of listeners) listener({ id, ...event })
    })

  // The bridge has to be in place before rendering, since the hook and the config provider may use
  // it as soon as they mount.
  const main = installBridge({ bridge: { ltEngine } })
  const hook = await act(async () => renderHook(use, { wrapper: ConfigProvider, initialProps }))
  return { ...hook, main, subscribed, emitFromEngine }
}

test('the setting chooses between the universal store and the engine, also in an open window', async () => {
  const { result, main, subscribed, emitFromEngine, unmount } = await renderHooks(() =>
    useF1LiveTiming(['LapCount']),
  )
  main.emit(PUBLISH, undefined)
  // An undefined publish gives an empty state, and nothing has gone to the engine while the
  // setting is off.
  expect([result.current.state, subscribed.size]).toEqual([{}, 0])
  main.emit(PUBLISH, lap(1))
  main.emit(`${PUBLISH}:delay`, 500)
  expect(result.current).toMatchObject({ state: lap(1), delay: 500 })

  main.changeConfig({ experimentalLiveTimingEngine: true })
  const patches = [patchAt(9, 'LapCount')]
  emitFromEngine({ type: 'snapshot', series: 'f1', epoch: 1, state: lap(2) })
  emitFromEngine({ type: 'slice', series: 'f1', epoch: 1, playheadTs: 0, horizonTs: 9, patches })
  // An exact match, unlike the one above: the store's delay of 500 must not linger once the engine
  // supplies the state.
  expect(result.current).toEqual({ state: lap(2), lookahead: { horizonTs: 9, patches } })
  // Switching over gives up the store's subscription once, with the same topics.
  expect(main.requests(UniversalLiveTimingChannel.UNSUBSCRIBE)).toEqual([['f1', ['LapCount']]])

  unmount()
  expect(subscribed.size).toBe(0)
})

test('widgets of one window keep their own topics, and one without topics takes states whole', async () => {
  const { result, main } = await renderHooks(() => ({
    laps: useF1LiveTiming(['LapCount']).state,
    all: useF1LiveTiming().state,
  }))
  main.emit(PUBLISH, { ...lap(1), ...green })
  const { laps } = result.current
  expect(laps).toEqual(lap(1))

  // This state has no `LapCount`. The first widget must keep the very same object, hence `toBe`,
  // while the one without topics drops the lap and takes the new state.
  main.emit(PUBLISH, green)
  expect(result.current.laps).toBe(laps)
  expect(result.current.all).toEqual(green)
})

test('only a lookahead that asks for something else subscribes anew', async () => {
  const { main, subscribed, rerender } = await renderHooks(
    (lookahead: LookaheadRequest) => useF1LiveTiming(['LapCount'], lookahead),
    { windowMs: 1800, topics: ['Position', 'CarData'] },
  )
  main.changeConfig({ experimentalLiveTimingEngine: true })
  const [id] = subscribed

  // A new array with the same topics in another order is the same request, so the id stays.
  rerender({ windowMs: 1800, topics: ['CarData', 'Position'] })
  expect([...subscribed]).toEqual([id])
  // A longer window is a different request: a new id replaces the old one, which must not stay
  // subscribed beside it.
  rerender({ windowMs: 5000, topics: ['CarData', 'Position'] })
  expect([...subscribed]).toEqual([expect.not.stringMatching(`^${id}$`)])
})
