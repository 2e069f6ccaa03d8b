/*
 * Runs whole restores and reopenings against a fake Electron: requests go in through the IPC
 * channels, and the expectations look at the windows that exist afterwards. Each test gets freshly
 * registered handlers and fake timers. The builders saved, feed and camera make setup entries,
 * openRegistered gives the registry a window to reuse, and restore sends the request, lets the
 * delayed steps run and returns just the newly made windows. An empty result therefore means that
 * every entry was either reused or opened nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import { invariant } from '../../shared/invariant.ts'
import {
  type ListedSetupWindow,
  type Setup,
  SetupManagerChannel,
  type SetupRestoreContext,
  type SetupWindowType,
  type WindowState,
} from '../../shared/ipc/setupManager.ts'
import { ask, BrowserWindow, openPage } from '../../test/support/fakeElectron.ts'
import { updateConfig } from '../config/store.ts'
import { registerSetupManagerIPCHandlers } from './ipcHandlers.ts'

// Vitest lifts this call above the imports, so the modules under test get the fake from their
// first import of electron.
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const { REGISTER_WINDOW, REOPEN_WINDOWS_OF_TYPE, SETUP_RESTORE } = SetupManagerChannel
const { Additional, Obc } = AdditionalStreamType
const PLAYER = 'f1tv.player'
const TIMING = 'f1.live-timing.index'
const CIRCLE = 'f1.live-timing.circle-of-doom'
const TRACK_MAP = 'f1.live-timing.track-map'
const BOUNDS = { x: 130, y: 70, width: 640, height: 360 }

/**
 * What is on offer now. The tests save other titles, numbers and channels and expect one of these
 * four, or none, to be found.
 */
const STREAMS: F1TVAdditionalStream[] = [
  { title: 'INTERNATIONAL', channelId: 25, type: Additional },
  { title: 'F1 LIVE', channelId: 22, type: Additional },
  { title: 'AAA', channelId: 1, type: Obc, racingNumber: 1 },
  { title: 'BBB', channelId: 2, type: Obc, racingNumber: 33 },
]
const CONTEXT: SetupRestoreContext = { f1: {}, f1tv: { contentId: '77', streams: STREAMS } }

// Vitest runs the returned function after each test, so handlers don't pile up. The fake timers
// must be in place before a restore schedules its second placement.
beforeEach(() => {
  vi.useFakeTimers()
  const remove = registerSetupManagerIPCHandlers()
  return () => {
    remove()
    vi.useRealTimers()
  }
})

/**
 * The defaults are a plain window with the ratio locked, and change overrides single fields of the
 * window state.
 */
function saved(type: SetupWindowType, state: unknown = {}, change?: Partial<WindowState>) {
  const windowState = {
    bounds: BOUNDS,
    isMaximized: false,
    isFullScreen: false,
    isAlwaysOnTop: false,
    displayId: 1,
    maintainAspectRatio: true,
    ...change,
  }
  return { id: 900, type, state, windowState }
}

const feed = (title: string, channelId: number) => ({
  streamData: { title, channelId, type: Additional },
})
const camera = (tla: string, driverNumber: number, channelId: number) => ({
  streamData: { title: tla, channelId, type: Obc },
  driverData: { tla, driverNumber },
})

/** Returns the windows that were made, once every delayed step has run. */
async function restore(windows: ListedSetupWindow[], context = CONTEXT) {
  const asker = openPage()
  const before = BrowserWindow.getAllWindows()
  // The cast is enough because a restore reads only the windows of a setup.
  await ask(asker, SETUP_RESTORE, { windows } as unknown as Setup, context)
  // Well past the 50 ms of the second placement and the 100 ms after which a reopened window's
  // predecessor closes.
  vi.advanceTimersByTime(1000)
  return BrowserWindow.getAllWindows().filter((made) => !before.includes(made))
}

/**
 * Registers the page as its own renderer would, which is what makes it a candidate for reuse.
 */
async function openRegistered(type: SetupWindowType, state: object) {
  const opened = openPage()
  await ask(opened, REGISTER_WINDOW, type, state)
  return opened
}

const routeOf = ({ webContents }: BrowserWindow) => new URL(webContents.url).hash
/**
 * A missing window makes new URL('') throw, so the test fails instead of comparing with null.
 */
const parameterOf = (target: BrowserWindow | undefined, name: string) =>
  new URL(target?.webContents.url ?? '').searchParams.get(name)

// Titles win for main feeds: INTERNATIONAL saved with channel 22 gives 25, although 22 now carries
// F1 LIVE. For drivers, letters win over the number and the number over the channel: BBB with 1
// and 1 gives 2, and so does OLD with 33. CCC with 9 matches neither, and channel 1 must not bring
// up AAA instead.
test.each<[name: string, state: unknown, channelId?: number]>([
  ['a main feed by its title, whatever its channel was', feed('INTERNATIONAL', 22), 25],
  ['a renamed main feed by its channel', feed('PIT LANE', 22), 22],
  ['a driver whose number and channel went to another', camera('BBB', 1, 1), 2],
  ['a driver with new letters by the number', camera('OLD', 33, 1), 2],
  ['no other driver on the channel of an absent one', camera('CCC', 9, 1)],
  [
    'a main feed that still carries a driver',
    { ...camera('AAA', 1, 1), ...feed('F1 LIVE', 9) },
    22,
  ],
  ['nothing for a player that never had a stream', null],
])('a restore finds %s', async (_name, state, channelId) => {
  const made = await restore([saved(PLAYER, state)])
  expect(made.map(routeOf)).toEqual(channelId ? [expect.stringMatching(`/77/${channelId}$`)] : [])
})

// The second entry has no route. The third finds its stream but throws when its missing window
// state is read, before a window is made. So six entries give four windows.
test('windows return in order with their state, past entries that open nothing', async () => {
  const made = await restore([
    saved(PLAYER, feed('INTERNATIONAL', 25)),
    saved('indycar.onboard'),
    { ...saved(TIMING), windowState: undefined as never, type: PLAYER, state: feed('F1 LIVE', 22) },
    saved(TIMING, { activeLiveTimingLayoutId: 2 }, { isMaximized: true }),
    saved(PLAYER, camera('AAA', 1, 1), { maintainAspectRatio: false, isFullScreen: true }),
    saved('fiawec.live-timing.race-control', {}, { isAlwaysOnTop: true }),
  ])
  const [locked, timing, free] = made

  // Each window has at most one of the three flags set: -1 is none, 0 maximized, 1 full screen and
  // 2 always on top.
  expect(
    made.map((one) => [one.isMaximized(), one.isFullScreen(), one.isAlwaysOnTop()].indexOf(true)),
  ).toEqual([-1, 0, 1, 2])
  expect(made.map((one) => one.getBounds())).toEqual([BOUNDS, BOUNDS, BOUNDS, BOUNDS])
  expect(made.filter((one) => one.setAspectRatio.mock.calls.length > 0)).toEqual([locked])
  expect(parameterOf(free, 'maintainAspectRatio')).toBe('false')
  expect(parameterOf(timing, 'setupWindowState')).toBe('{"activeLiveTimingLayoutId":2}')
})

test.each<[name: string, f1: SetupRestoreContext['f1'], routes: string[]]>([
  [
    'the replay of a synced session',
    { sessionInfo: { session_start: '12.5', session_info: { Path: '2031/GP/Race/' } } },
    ['#/live-timing/replay/2031/GP/Race'],
  ],
  ['live before the sync', { sessionInfo: { session_info: { Path: 'a/' } } }, ['#/live-timing']],
  ['nothing for a session without timing', { sessionInfo: { live_timing_available: false } }, []],
  ['nothing without a session', undefined, []],
])('the timing window opens %s', async (_name, f1, routes) => {
  // The context has no f1tv part, which a timing window doesn't need.
  expect((await restore([saved(TIMING)], { f1 })).map(routeOf)).toEqual(routes)
})

test('open windows are reused, except a circle whose transparency differs', async () => {
  const other = await openRegistered(PLAYER, camera('AAA', 1, 1))
  const same = await openRegistered(PLAYER, camera('BBB', 33, 5))
  const timing = await openRegistered(TIMING, {})
  const circle = await openRegistered(CIRCLE, {})
  timing.setFullScreen(true)

  const made = await restore([
    saved(PLAYER, camera('BBB', 33, 8)),
    saved(TIMING),
    saved(CIRCLE, { transparent: true }),
  ])
  // BBB matches by driver although the channels 5 and 8 differ, and moves to x 130. AAA isn't in
  // the setup and stays at 0.
  expect([other, same, timing].map((one) => one.getBounds().x)).toEqual([0, 130, 130])
  expect([timing.isFullScreen(), circle.isDestroyed()]).toEqual([false, true])
  // The entry was saved as not on top, yet the new transparent circle is expected to float.
  expect(made.map((one) => [one.options.transparent, one.isAlwaysOnTop()])).toEqual([[true, true]])
})

// The windows of a kind can't be told apart, so only taking them in turn gives each its own place.
test('each of several open windows of one kind is reused', async () => {
  const panels = [await openRegistered(TRACK_MAP, {}), await openRegistered(TRACK_MAP, {})]
  const players = [1, 2].map(() => openRegistered(PLAYER, camera('AAA', 1, 1)))
  const at = (x: number) => ({ bounds: { ...BOUNDS, x } })
  const made = await restore([
    ...[130, 770].map((x) => saved(TRACK_MAP, {}, at(x))),
    ...[140, 780].map((x) => saved(PLAYER, camera('AAA', 1, 1), at(x))),
  ])
  const places = [...panels, ...(await Promise.all(players))].map((one) => one.getBounds().x)
  expect([made, places]).toEqual([[], [130, 770, 140, 780]])
})

test('a window that still shows its saved address is reloaded only if its state has changed', async () => {
  const [map] = await restore([saved(TRACK_MAP, { zoom: 3 })])
  invariant(map, 'No window was made')
  // A key that is undefined disappears in JSON, so this state still counts as the saved one.
  await ask(map, REGISTER_WINDOW, TRACK_MAP, { zoom: 3, follows: undefined })
  await restore([saved(TRACK_MAP, { zoom: 3 })])
  expect(map.reload).not.toHaveBeenCalled()

  await ask(map, REGISTER_WINDOW, TRACK_MAP, { zoom: 5 })
  await restore([saved(TRACK_MAP, { zoom: 3 })])
  expect(map.reload).toHaveBeenCalledOnce()
})

// Moving by the 1920 of x keeps the distances: 2020 becomes 100, and -700 becomes 1220. The window
// of 3840 by 2160 shrinks to 1799 by 1012, which is still 16:9, and the last one stays where it
// was.
test('windows of a display that is gone come to the primary one, and stay apart', async () => {
  const at = (x: number, y: number, width = 640, height = 360) => ({ x, y, width, height })
  const places = [at(2020, 50), at(-700, 900), at(1920, 28, 3840, 2160), at(1900, 1000)]
  const made = await restore(places.map((bounds) => saved(CIRCLE, {}, { bounds })))
  expect(made.map((one) => one.getBounds())).toEqual([
    at(100, 50),
    at(1220, 680),
    at(0, 28, 1799, 1012),
    at(1900, 1000),
  ])
})

test('a reopened map takes the place of the old one, and stops floating when it is opaque', async () => {
  await updateConfig({ telemetryTrackMapTransparent: false })
  const old = await openRegistered(TRACK_MAP, { zoom: 3 })
  old.setBounds(BOUNDS)
  old.setAlwaysOnTop(true)
  await ask(old, REOPEN_WINDOWS_OF_TYPE, TRACK_MAP)
  // Exactly the delay after which the old window closes, so that only its successor is left to be
  // listed.
  vi.advanceTimersByTime(100)

  const [map, ...others] = BrowserWindow.getAllWindows()
  expect([others, map?.getBounds(), map?.isAlwaysOnTop()]).toEqual([[], BOUNDS, false])
  expect(parameterOf(map, 'setupWindowState')).toBe('{"zoom":3}')
})
