/*
 * Feeds addresses to `handleOpenWindow` and to the link handlers of opened pages, and reads the
 * result from the fake windows and the fake shell. Before each test the settings are emptied and
 * `registerPageLinks` is called, on which the tests that use `openPage` depend. The tests of
 * windows and embeds call the handler directly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  BrowserWindow,
  type FakeWindow,
  LOCAL_PAGE,
  openPage,
  shell,
} from '../../test/support/fakeElectron.ts'
import { setConfig, updateConfig } from '../config/store.ts'
import { registerPageLinks } from '../startup/pageLinks.ts'
import { handleOpenWindow } from './openWindow.ts'

// A fixed origin spares the tests a real server and makes the embeds' addresses predictable.
vi.mock('../server/embedServer.ts', () => ({
  startEmbedServer: async () => 'http://localhost:10301',
}))
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const open = (rest: string) => handleOpenWindow(LOCAL_PAGE + rest) as FakeWindow
const withState = (state: string) => `?setupWindowState=${encodeURIComponent(state)}`

beforeEach(async () => {
  await setConfig({})
  shell.openExternal.mockClear()
  return registerPageLinks()
})

// The three "circle-of-doom" rows differ only in their state. An object with `transparent` set
// makes an overlay; `true` is valid JSON but no object, and a lone brace is no JSON at all, so
// both open an ordinary window instead of failing. The map editor is an overlay without any state.
test.each([
  ['#/FIAWEC/live-timing/race-control', 1000, 400, false],
  ['#/live-timing/lap-time-chart', 1440, 1200, false],
  ['#/live-timing/map-editor', 800, 800, true],
  [`${withState('{"transparent":true}')}#/live-timing/circle-of-doom`, 900, 900, true],
  [`${withState('true')}#/live-timing/circle-of-doom`, 900, 900, false],
  [`${withState('{')}#/live-timing/circle-of-doom`, 900, 900, false],
  ['#/admin/sync/1', 1920, 1012, false],
  ['#/play/https://other.example/a.mpd', 720, 405, false],
  ['#/player-v2/1/2', 720, 405, false],
  ['#/fiawec/plus/livestream/1', 720, 405, false],
])('%s opens %i by %i; as an overlay: %s', (rest, width, height, isOverlay) => {
  const opened = open(rest)
  expect(opened.options).toMatchObject({
    width,
    height,
    webPreferences: { contextIsolation: true },
  })
  // Ordinary windows may leave the option out, which counts as opaque.
  expect(opened.options.transparent ?? false).toBe(isOverlay)
  expect(opened.setAlwaysOnTop.mock.calls).toEqual(isOverlay ? [[true, 'floating']] : [])
  expect(opened.webContents.getURL()).toBe(LOCAL_PAGE + rest)
})

// The address is rebuilt from its parts: upper case and the closing slash go from the first, a
// bare "%" becomes "%25" in the second, and the third loses its query but keeps "%2F", which would
// otherwise split the id in two.
test.each([
  ['#/TWITCH/playful/', 1400, 640, '/twitch#/twitch/playful'],
  ['#/twitch/-a%', 1440, 1200, '/twitch#/twitch/-a%25'],
  ['#/youtube/a%2Fb?t=1', 1440, 1200, '/youtube#/youtube/a%2Fb'],
])('%s opens %i by %i without the bridge, at %s', async (rest, width, height, path) => {
  const { options, webContents } = open(rest)
  expect(options).toMatchObject({
    width,
    height,
    webPreferences: { webSecurity: true, sandbox: true },
  })
  expect(options.webPreferences?.preload).toBeUndefined()
  // Polled, because the address is loaded only after the promise of the embed server has settled.
  await expect.poll(webContents.getURL).toBe(`http://localhost:10301${path}`)
})

// Frames of our own pages may show a blob but neither another site nor our page again. The last
// row is a page of another site, whose frames aren't restricted.
test.each([
  ['/home', 'blob:http://localhost:10101/1#view=FitV', true],
  ['/home', 'https://other.example/', false],
  ['/home', LOCAL_PAGE, false],
  ['https://account.example/', 'https://other.example/', true],
])('a frame of the page %s may go to %s: %s', (from, url, isAllowed) => {
  const navigation = { url, isMainFrame: false, preventDefault: vi.fn() }
  openPage(from).webContents.emit('will-frame-navigate', navigation)
  expect(navigation.preventDefault).toHaveBeenCalledTimes(isAllowed ? 0 : 1)
})

test('the track map follows the setting of the moment', async () => {
  // Changed before the window opens, since the setting is read at that moment.
  await updateConfig({ telemetryTrackMapTransparent: false })
  const map = open('#/live-timing/map')
  expect(map.options.transparent).toBeUndefined()
  expect(map.isAlwaysOnTop()).toBe(false)
})

test('live timing and its replay share one window, which reloads only for another route', () => {
  const timing = open('#/live-timing')
  // A real window has no address until its page has begun to arrive.
  timing.webContents.url = ''
  // Reusing the window has to restore it, or the user would see nothing happen.
  timing.minimize()

  expect(open('#/live-timing/')).toBe(timing)
  expect(timing.isMinimized()).toBe(false)
  // The second address differs only by its closing slash, so nothing is loaded again. As the
  // window's own address is empty here, the comparison can't rest on that.
  expect(timing.loadURL).toHaveBeenCalledTimes(1)
  expect(open('#/live-timing/replay/1/2')).toBe(timing)
  expect(timing.loadURL).toHaveBeenLastCalledWith(`${LOCAL_PAGE}#/live-timing/replay/1/2`)
  expect(open('#/indycar/live-timing')).not.toBe(timing)
  // Unlike live timing, the track map gets a new window at each call.
  expect(open('#/live-timing/map')).not.toBe(open('#/live-timing/map'))
})

// "nottwitch.tv" ends in the same letters and has the name in its path too, but is no subdomain,
// so it goes to the system's browser. So does the localhost address, whose port isn't ours.
// Schemes other than web and mail open nothing.
test.each([
  [`${LOCAL_PAGE}#/search`, 'window'],
  ['https://www.twitch.tv/login', 'child'],
  ['https://nottwitch.tv/twitch.tv', 'system'],
  ['http://localhost:10102/main_window', 'system'],
  ['mailto:fans@other.example', 'system'],
  ['file:///etc/passwd', 'nothing'],
  ['no address', 'nothing'],
])('a page that opens %s gets: %s', (url, expected) => {
  const opener = openPage()
  const decision = opener.webContents.windowOpenHandler?.({ url })

  const child = { modal: true, parent: opener, icon: expect.anything(), webPreferences: {} }
  expect(decision).toEqual(
    expected === 'child'
      ? { action: 'allow', overrideBrowserWindowOptions: child }
      : { action: 'deny' },
  )
  // One of our own pages is denied to the opener as well, because the application creates that
  // window itself; hence the second one. For a child the fake only returns the decision, so the
  // count stays at one.
  expect(BrowserWindow.getAllWindows()).toHaveLength(expected === 'window' ? 2 : 1)
  expect(shell.openExternal.mock.calls).toEqual(expected === 'system' ? [[url]] : [])
})

// The middle row reloads our own page with another query, which is no departure. A page of another
// site may move on freely, as a sign-in does.
test.each([
  ['/home', 'https://other.example/', true],
  ['/home', `${LOCAL_PAGE}?again`, false],
  ['https://account.example/', 'https://other.example/', false],
])('the page %s that goes to %s is sent outside: %s', (from, url, isSentOutside) => {
  const navigation = { url, isMainFrame: true, preventDefault: vi.fn() }
  const page = openPage(from).webContents
  page.emit('will-navigate', navigation)
  // A redirect is guarded separately from the navigation before it, so an address sent outside is
  // counted twice. The frame's redirect that follows must add nothing to that.
  page.emit('will-redirect', navigation)
  // An embedded player goes where it likes.
  page.emit('will-redirect', { ...navigation, isMainFrame: false })

  expect(navigation.preventDefault).toHaveBeenCalledTimes(isSentOutside ? 2 : 0)
  expect(shell.openExternal).toHaveBeenCalledTimes(isSentOutside ? 2 : 0)
})
