/*
 * Tests the store through its IPC handlers with fake pages: what a subscriber is sent, how several
 * subscriptions of one window combine, and which counts a producer hears.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { UniversalLiveTimingChannel as Channel } from '../../shared/ipc/universalLiveTiming.ts'
import { ask, type FakeWindow, LOCAL_PAGE, openPage } from '../../test/support/fakeElectron.ts'
import {
  onUniversalLiveTimingSubscribersChanged,
  registerUniversalLiveTimingIPCHandlers,
  setUniversalLiveTiming,
} from './universalStore.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// Vitest runs the returned remover after each test. The stored values stay, so each test uses a
// series name of its own.
beforeEach(() => registerUniversalLiveTimingIPCHandlers())

const state = { session: 'race', positions: [7], raceControl: [] }
/**
 * Empties the list as it reads, so each call returns only what has arrived since the last one.
 */
const takeMessages = (page: FakeWindow) => page.webContents.sent.splice(0).map(([, value]) => value)

test('a subscriber gets its keys at once, and again when one of them may have changed', async () => {
  const [producer, page] = [openPage(), openPage()]
  await ask(producer, Channel.SET, 'a', state)
  await ask(producer, Channel.SET_DELAY, 'a', 500)
  await ask(page, Channel.SUBSCRIBE, 'a', ['session', 'weather'])
  // The strict comparison below tells a key with the value undefined from a missing one. The delay
  // and then the clock, which was never set, follow the state.
  const own = { session: 'race', weather: undefined }
  expect(takeMessages(page)).toStrictEqual([own, 500, undefined])

  await ask(producer, Channel.SET, 'a', state, ['positions'])
  await ask(producer, Channel.SET, 'other', state)
  expect(takeMessages(page)).toEqual([])
  await ask(producer, Channel.SET, 'a', state, ['positions', 'session'])
  // Without a list of changed keys, every subscriber is told.
  await ask(producer, Channel.SET, 'a', state)
  expect(takeMessages(page)).toEqual([own, own])
})

test('the widgets of one window subscribe and leave without silencing each other', async () => {
  const page = openPage()
  // The window ends up with four subscriptions: two equal ones for the session, one for the
  // positions and one for the whole state.
  for (const keys of [['session'], ['session'], ['positions'], undefined]) {
    await ask(page, Channel.SUBSCRIBE, 'b', keys)
  }
  async function heardAfterLeaving(keys?: string[]) {
    await ask(page, Channel.UNSUBSCRIBE, 'b', keys)
    takeMessages(page)
    setUniversalLiveTiming('b', state)
    return takeMessages(page)
  }

  // One of the two session subscriptions is left, and so is the one for the whole state, which
  // decides the content until it leaves as well.
  expect(await heardAfterLeaving(['session'])).toEqual([state])
  expect(await heardAfterLeaving()).toEqual([{ session: 'race', positions: [7] }])
  expect(await heardAfterLeaving(['positions'])).toEqual([{ session: 'race' }])
  expect(await heardAfterLeaving(['session'])).toEqual([])
})

test('a producer learns how many windows watch, however they leave', async () => {
  const counts: number[] = []
  // This listener throws each time, and the one added after it must still hear every count.
  onTestFinished(onUniversalLiveTimingSubscribersChanged(() => JSON.parse('fails')))
  onTestFinished(onUniversalLiveTimingSubscribersChanged((_, count) => counts.push(count)))
  const [leaving, closing, reloading] = [openPage(), openPage(), openPage()]
  for (const page of [leaving, closing, reloading]) await ask(page, Channel.SUBSCRIBE, 'c')

  await ask(leaving, Channel.UNSUBSCRIBE, 'c')
  leaving.close()
  closing.close()
  reloading.webContents.navigate(LOCAL_PAGE)
  // Three arrivals, then an unsubscribe, a close and a reload. Closing the window that had already
  // left adds no further count.
  expect(counts).toEqual([1, 2, 3, 2, 1, 0])
})
