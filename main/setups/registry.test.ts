/*
 * Drives the window registry through its request channels, with fake pages as callers and a fake
 * clock. Each test registers the handlers anew, and the teardown proves that removing them leaves
 * neither a channel nor a timer behind.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { SetupManagerChannel } from '../../shared/ipc/setupManager.ts'
import { ask, handledChannels, openPage } from '../../test/support/fakeElectron.ts'
import { registerSetupManagerIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const { CLOSE_WINDOWS_OF_TYPE, GET_WINDOW_STATE, GET_WINDOWS, REGISTER_WINDOW, UPDATE_STATE } =
  SetupManagerChannel
const PLAYER = 'f1tv.player'
const TIMING = 'f1.live-timing.index'

beforeEach(() => {
  vi.useFakeTimers()
  const remove = registerSetupManagerIPCHandlers()
  // Vitest runs a function returned from `beforeEach` after the test. The timers are counted
  // before the real clock returns, since only the fake one can count them.
  return () => {
    remove()
    expect([handledChannels(), vi.getTimerCount()]).toEqual([[], 0])
    vi.useRealTimers()
  }
})

test('a burst of registrations is announced once, a closing too, a change of state never', async () => {
  const [watcher, first, second] = [openPage(), openPage(), openPage()]
  // Moves the clock on and gives the total received so far, not the number since the last call.
  const announcementsAfter = (ms: number) => {
    vi.advanceTimersByTime(ms)
    return watcher.webContents.received(SetupManagerChannel.WINDOWS_CHANGED).length
  }

  await ask(first, REGISTER_WINDOW, PLAYER, {})
  expect(announcementsAfter(100)).toBe(0)
  // `second` wasn't registered before. Its update comes at 100 ms and the single announcement is
  // there by 150 ms, so it joins the pending one and doesn't restart the wait.
  await ask(second, UPDATE_STATE, PLAYER, {})
  expect(announcementsAfter(50)).toBe(1)
  await ask(second, UPDATE_STATE, PLAYER, { live: true })
  expect(announcementsAfter(1000)).toBe(1)
  // The total rises from 1 to 2, so a closed window is announced without a request from its page.
  second.close()
  expect(announcementsAfter(150)).toBe(2)
})

test('state is merged one level deep, for the registered type only', async () => {
  const opened = openPage()
  await expect(ask(opened, GET_WINDOW_STATE, PLAYER)).rejects.toThrow('Window is not registered')

  await ask(opened, REGISTER_WINDOW, PLAYER, { a: { x: 1 }, b: 1 })
  // The new `a` replaces the old one whole, so `x` is gone, while `b`, which the change doesn't
  // name, stays.
  await ask(opened, UPDATE_STATE, PLAYER, { a: { y: 2 } })
  expect(await ask(opened, GET_WINDOW_STATE, PLAYER)).toEqual({ a: { y: 2 }, b: 1 })

  // Registering again gives the window a new type, after which an update under the old one is
  // refused.
  await ask(opened, REGISTER_WINDOW, TIMING, {})
  await expect(ask(opened, UPDATE_STATE, PLAYER, {})).rejects.toThrow('type does not match')
})

test('closing the windows of a type leaves the others, listed with their places', async () => {
  const [first, timing, second] = [openPage(), openPage(), openPage()]
  await ask(first, REGISTER_WINDOW, PLAYER, {})
  await ask(timing, REGISTER_WINDOW, TIMING, { tab: 1 })
  await ask(second, REGISTER_WINDOW, PLAYER, {})

  // The caller is itself of the type being closed, and its request must still resolve.
  await ask(first, CLOSE_WINDOWS_OF_TYPE, PLAYER)

  expect([first.isDestroyed(), second.isDestroyed()]).toEqual([true, true])
  expect(await ask(timing, GET_WINDOWS)).toEqual([
    {
      id: timing.id,
      type: TIMING,
      state: { tab: 1 },
      windowState: {
        bounds: { x: 0, y: 0, width: 800, height: 600 },
        isMaximized: false,
        isFullScreen: false,
        isAlwaysOnTop: false,
        displayId: 1,
        maintainAspectRatio: false,
      },
    },
  ])
})
