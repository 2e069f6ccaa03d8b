/*
 * Feeds the host with events from a fake engine and checks what reaches the readers beside the
 * engine's own protocol: the active timing, the older relay and the universal store. The later
 * tests also compare these with pages connected to the host. Helpers start a feed and emit its
 * events, and the tests then read every store they care about. Many cases run with the engine
 * setting both on and off, because the relay is filled only when it is off. Modules that hold
 * state are imported inside the tests, after the host has started.
 */
import { describe, expect, test, vi } from 'vitest'
import { LiveTimingChannel } from '../../../shared/ipc/liveTiming.ts'
import { UniversalLiveTimingChannel } from '../../../shared/ipc/universalLiveTiming.ts'
import type { LiveTimingClock, SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { ask, openPage } from '../../../test/support/fakeElectron.ts'
import { connectPage, engine, startHost } from '../../../test/support/hostRig.ts'
import { patchAt } from '../../../test/support/patches.ts'

// Vitest hoists this above the imports, so whatever imports `electron` gets the fake.
vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
/**
 * Partial values behind a cast are enough, since the tests only compare them whole. They differ so
 * that a reader given the wrong kind of clock fails.
 */
const clock = { mode: 'replay', offset: 1 } as SeriesClock
const legacyClock = { trackTime: 2 } as LiveTimingClock
const state = { LapCount: { CurrentLap: 2 } }

/**
 * Leaves the replay at the start of its load, before any snapshot.
 */
async function startReplay() {
  await (await connectPage()).command({ type: 'start-replay', sessionPath: 'race', config })
  engine.takeCommands()
  await engine.emit({ type: 'load-progress', phase: 'download', fraction: 0 })
}

/**
 * The snapshot says lap 1 and the delta raises it to 2, so a reader that shows `state` has
 * followed both. The delta comes after buffering has ended.
 */
async function playReplay() {
  await startReplay()
  await engine.emit(
    { type: 'snapshot', epoch: 0, state: { LapCount: { CurrentLap: 1 } } },
    { type: 'clock', clock, legacyClock },
    { type: 'delay', delayMs: 3 },
    { type: 'status', status: { connected: true, buffering: false } },
    { type: 'delta', epoch: 0, patches: [patchAt(1, 'LapCount', state.LapCount)] },
  )
}

test.each([true, false])('the active timing is known with the engine setting %s', async (isOn) => {
  await startHost({ experimentalLiveTimingEngine: isOn })
  const active = await import('../activeTiming.ts')
  const read = async () => [
    active.getActiveF1LiveTimingState(),
    active.getActiveF1LiveTimingClock(),
    await ask(openPage(), LiveTimingChannel.STATUS),
  ]
  // The host has started but no feed has, so there is neither a state nor a clock.
  expect(await read()).toEqual([undefined, undefined, false])
  await playReplay()
  expect(await read()).toEqual([state, legacyClock, true])
})

// Each expected pair is the answer while the feed catches up, then the answer after it has
// disconnected. With the setting on, the connection alone decides: true, then false. With it off,
// a shown state decides: none is out during the catch-up, and the one shown afterwards outlives
// the connection.
test.each([
  ['on, the feed is connected', true, [true, false]],
  ['off, a state is held', false, [false, true]],
])('players have live timing when, with the engine setting %s', async (_when, isOn, expected) => {
  await startHost({ experimentalLiveTimingEngine: isOn })
  const hasTiming = () => ask(openPage(), LiveTimingChannel.STATUS)
  await (await connectPage()).command({ type: 'start-live', config })
  engine.takeCommands()

  await engine.emit(
    { type: 'snapshot', epoch: 0, state },
    { type: 'clock', clock, legacyClock },
    { type: 'status', status: { connected: true, buffering: true } },
  )
  const whileCatchingUp = await hasTiming()
  // The mirror copies nothing on a status event, so the clock between the two statuses gives it an
  // occasion to fill the relay.
  await engine.emit(
    { type: 'status', status: { connected: true, buffering: false } },
    { type: 'clock', clock, legacyClock },
    { type: 'status', status: { connected: false, buffering: true } },
  )
  expect([whileCatchingUp, await hasTiming()]).toEqual(expected)
})

test('turning the engine setting off fills the older relay without waiting for an event', async () => {
  await startHost({ experimentalLiveTimingEngine: true })
  const { updateConfig } = await import('../../config/store.ts')
  await playReplay()
  const page = openPage()
  // The feed has already sent a delay of 3, but the mirror leaves the relay alone while the
  // setting is on.
  expect(await ask(page, LiveTimingChannel.GET_DELAY)).toBeUndefined()

  // No engine event follows, so what the page gets below must come from the held view.
  await updateConfig({ experimentalLiveTimingEngine: false })
  await ask(page, LiveTimingChannel.SUBSCRIBE, ['LapCount'])
  expect(page.webContents.received(LiveTimingChannel.STATE)).toEqual([state])
  expect(await ask(page, LiveTimingChannel.GET_DELAY)).toBe(3)
})

test('readers of the universal store follow a feed, and lose a topic that the next one lacks', async () => {
  await startHost()
  const page = openPage()
  await ask(page, UniversalLiveTimingChannel.SUBSCRIBE, 'f1', ['LapCount'])
  const latest = (suffix = '') =>
    page.webContents.received(`universal-lt:publish:f1${suffix}`).at(-1)
  await playReplay()
  expect([latest(), latest(':clock'), latest(':delay')]).toEqual([state, clock, 3])

  await startReplay()
  await engine.emit({ type: 'snapshot', epoch: 0, state: { TrackStatus: { Status: '1' } } })
  // Strict equality tells this from an empty object: the key has to be there with undefined, or a
  // reader that merges would keep its old lap count.
  expect(latest()).toStrictEqual({ LapCount: undefined })
})

describe.each([true, false])('with the engine setting %s, every reader', (isOn) => {
  const CONNECTING = { type: 'status', status: { connected: false, buffering: true } } as const
  const CATCHING_UP = { type: 'status', status: { connected: true, buffering: true } } as const
  const PLAYING = { type: 'status', status: { connected: true, buffering: false } } as const
  const CLOCK = { type: 'clock', clock, legacyClock } as const
  // `Path` tells the sessions apart, and `Status` tells which snapshot a reader is showing.
  const answer = (epoch: number, Path: string, Status: string) =>
    ({
      type: 'snapshot',
      epoch,
      state: { SessionInfo: { Path }, TrackStatus: { Status } },
    }) as const

  async function startReaders() {
    await startHost({ experimentalLiveTimingEngine: isOn })
    const active = await import('../activeTiming.ts')
    const store = await import('../universalStore.ts')
    const page = await connectPage({})
    // An undefined `Status` means that nothing may be shown, the clocks included. The second page
    // connects anew on each call, so what a newcomer is greeted with is checked along with what an
    // open page has followed.
    return async (Status: string | undefined) => {
      const states = [
        page.view.state,
        (await connectPage({})).view.state,
        store.getUniversalLiveTiming('f1') as F1LiveTimingState | undefined,
        active.getActiveF1LiveTimingState(),
      ]
      expect(states.map((one) => one?.TrackStatus?.Status)).toEqual(Array(4).fill(Status))
      const clocks = [
        page.view.clock,
        store.getUniversalLiveTimingClock('f1'),
        active.getActiveF1LiveTimingClock(),
      ]
      expect(clocks.map(Boolean)).toEqual(Array(3).fill(Status !== undefined))
    }
  }

  test('keeps what it last saw of a session while the feed catches up, and nothing of another', async () => {
    const expectShown = await startReaders()
    await (await connectPage()).command({ type: 'start-live', config })
    engine.takeCommands()
    await engine.emit(answer(0, 'race', '1'), CLOCK, CATCHING_UP)
    await expectShown(undefined)
    await engine.emit(PLAYING, CLOCK)
    await expectShown('1')

    // The path is still `race`, so readers keep status 1 although the engine has already sent 4.
    // They move to 4 when buffering ends.
    await engine.emit(CONNECTING, answer(1, 'race', '4'), CLOCK)
    await expectShown('1')
    await engine.emit(CATCHING_UP)
    await expectShown('1')
    await engine.emit(PLAYING, CLOCK)
    await expectShown('4')

    // Another path means another session: status 1 must go at once, and 2 stays back until the
    // feed plays.
    await engine.emit(CONNECTING, answer(2, 'next', '2'), CLOCK, CATCHING_UP)
    await expectShown(undefined)
    await engine.emit(PLAYING, CLOCK)
    await expectShown('2')
  })

  test('knows the key of a live session before and after its timing, but not that of a replay', async () => {
    await startHost({ experimentalLiveTimingEngine: isOn })
    const page = await connectPage({ topics: ['SessionInfo'] })
    // The path is made from the key, so 71, 72 and 60 are three different sessions.
    const answerOf = (epoch: number, Key: number) =>
      ({ type: 'snapshot', epoch, state: { SessionInfo: { Path: `${Key}`, Key } } }) as const
    const failure = {
      type: 'status',
      status: { ...CONNECTING.status, error: 'connection' },
    } as const
    const keyOnly = (Key: number) => ({ SessionInfo: { Key } })

    await page.command({ type: 'start-live', config })
    engine.takeCommands()
    // While the feed catches up, the key gets through without the rest of `SessionInfo`, hence no
    // `Path` in the expected state.
    await engine.emit(answerOf(0, 71), CLOCK, CATCHING_UP)
    expect(page.view.state).toEqual(keyOnly(71))
    // The failure takes the timing and the clock away again, and the key remains.
    await engine.emit(PLAYING, CLOCK, failure)
    expect([page.view.state, page.view.clock]).toEqual([keyOnly(71), undefined])
    await engine.emit(CONNECTING, answerOf(1, 72), CLOCK)
    expect(page.view.state).toEqual(keyOnly(72))

    await startReplay()
    expect(page.view.state).toEqual({})
    // The same order of events as for the live session, yet key 60 is never given out.
    await engine.emit(answerOf(0, 60), CLOCK, PLAYING, failure)
    expect(page.view.state).toEqual({})
  })

  test('has no timing after a replay has failed to load', async () => {
    const expectShown = await startReaders()
    await startReplay()
    await engine.emit(answer(0, 'race', '1'), CLOCK, PLAYING)
    await expectShown('1')
    // This loads the same session path again, but unlike a live feed that reconnects, a failed
    // load keeps nothing of what was shown.
    await startReplay()
    await engine.emit({ type: 'status', status: { ...CONNECTING.status, error: 'no-data' } })
    await expectShown(undefined)
  })
})
