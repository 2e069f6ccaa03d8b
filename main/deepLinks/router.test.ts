/*
 * Drives the deep-link router from the link's text to what the user would notice: the windows that
 * open, the dialogs and errors, the log and the stored configuration. Electron, the local servers
 * and the F1 TV content client are replaced by fakes, while the routes, their handlers and the
 * config store are the real ones. Before each test the recorded calls are cleared and the
 * configuration is emptied, so that a test may count dialogs and compare the whole stored
 * configuration.
 */
import { format } from 'node:util'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import {
  app,
  BrowserWindow,
  dialog,
  handledChannels,
  LOCAL_PAGE,
  shownErrors,
} from '../../test/support/fakeElectron.ts'
import { readRawConfig, setRawConfig } from '../config/store.ts'
import { getContentDetails } from '../f1tv/contentClient.ts'
import { mainWindow, setMainWindowUrl } from '../mainWindowHolder.ts'
import { allowMainWindow } from '../navigation/mainWindow.ts'
import { installLifeCycleHandlers } from '../startup/lifeCycle.ts'
import { registerDeepLink } from './registration.ts'
import { routeDeepLink } from './router.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('../server/localServer.ts', () => ({
  startServer: async () => {
    // Besides returning the address, the fake stores it in the main window's holder, where the
    // router and `openInOwnWindow` look it up.
    setMainWindowUrl(LOCAL_PAGE)
    return { mainWindowUrl: LOCAL_PAGE }
  },
}))
vi.mock('../server/embedServer.ts', () => ({
  startEmbedServer: async () => 'http://localhost:10301',
}))
vi.mock('../f1tv/contentClient.ts', () => ({ getContentDetails: vi.fn() }))

allowMainWindow()
beforeEach(async () => {
  vi.clearAllMocks()
  await setRawConfig({})
})

/** What the windows show; the main window's route is marked. */
function shownRoutes(): string[] {
  return BrowserWindow.getAllWindows().map((opened) => {
    // The page application keeps its route in the address's hash. A main window that was opened
    // but sent nowhere has none, and so reads `main:`.
    const route = new URL(opened.webContents.getURL()).hash.slice(1)
    return opened.id === mainWindow?.id ? `main:${route}` : route
  })
}

function follow(path: string, query: Record<string, string>): Promise<void> {
  // `URLSearchParams` encodes the values, so JSON and line breaks survive the trip through the
  // link.
  return routeDeepLink(`ravelton://app${path}?${new URLSearchParams(query)}`)
}

// Rows without a second element must open nothing. `APP` fails because hosts are compared with
// their letter case, and `/play/../dev` has already become `/dev` when the routes see it, since
// parsing a URL resolves the dots. In the Discord row the code `a/b%20c` is decoded to `a/b c` and
// encoded again as one segment, `a%2Fb%20c`.
test.each<[link: string, shown?: string]>([
  ['f1tv/page/395/home', 'main:/page/395'],
  ['app/settings/any?section=sync', 'main:/settings?section=sync'],
  ['app/troubleshooting/discord/a/b%20c?x=1', 'main:/troubleshooting/discord/a%2Fb%20c?x=1'],
  ['app/troubleshooting/other', 'main:/troubleshooting'],
  ['app/LIVE-TIMING', '/LIVE-TIMING'],
  ['app/livetiming', '/live-timing'],
  ['app/live-timing/map?a=1', '/live-timing/map?a=1'],
  ['app/live-timing/replay/2024/race', '/live-timing/replay/2024/race'],
  ['app/live-timing/tire-chart', '/live-timing/tyre-stints'],
  ['app/fia/documents/2024', '/fia/documents/f1/2024'],
  ['app/play-src/https://a.test/b.mpd', '/play/https://a.test/b.mpd'],
  ['app/youtube/a-b_c', '/youtube/a-b_c'],
  ['APP/live-timing'],
  ['app/live-timing/map/more'],
  ['app/fia/documents'],
  ['app/play/../dev'],
])('the link %s shows %s', async (link, shown) => {
  await routeDeepLink(`f1rv://${link}`)
  expect(shownRoutes()).toEqual(shown ? [shown] : [])
})

test.each<[name: string, metadata: object | undefined, shown: string[]]>([
  ['a plain video plays', { contentId: 8 }, ['main:', expect.stringMatching(/^\/player.*\/8$/)]],
  [
    'on-board cameras are listed',
    { contentId: 8, emfAttributes: { OBC: true } },
    ['main:/content/8'],
  ],
  ['an unknown one is reported', undefined, ['main:']],
])('a link to a video: %s', async (_name, metadata, shown) => {
  // Without metadata the `&&` leaves `contentDetails` itself undefined, which the handler takes
  // for an unknown video. The link names 7 and the metadata 8, so an 8 in the result can only come
  // from the metadata.
  vi.mocked(getContentDetails).mockResolvedValue({ contentDetails: metadata && { metadata } })
  await routeDeepLink('ravo://f1tv/detail/7/title')
  expect(shownRoutes()).toEqual(shown)
  expect(shownErrors()).toHaveLength(metadata ? 0 : 1)
})

test("a link with a ticket's code opens nothing once the user declines", async () => {
  // 1 is the index of Cancel among the buttons.
  dialog.showMessageBox.mockResolvedValueOnce({ response: 1 })
  await follow('/troubleshooting/discord/K7R2SD9CC', {})
  expect(shownRoutes()).toEqual([])
})

test('keys, queries and links that cannot be parsed stay out of the log', async () => {
  const spies = (['info', 'warn', 'error'] as const).map((level) => vi.spyOn(console, level))
  // Each link hides the word somewhere else: in a watch party's keys, in the query of a link
  // without a route, in a stream's address, in a link that can't be parsed because its bracket
  // never closes, in the values of a patch, and in a patch that is no JSON.
  await routeDeepLink('ravo://watch-party/host/hunter2/hunter2')
  await routeDeepLink('ravo://f1tv/unknown?cookies=hunter2')
  await routeDeepLink('ravo://app/play/https://cdn.example/hunter2/live.mpd')
  await routeDeepLink('ravo://[/?cookies=hunter2')
  await follow('/config/patch', {
    config: '{"f1rvAPISecret":"hunter2","clearKeys":{"a":"hunter2"}}',
  })
  await follow('/config/patch', { config: 'hunter2' })

  // `format` puts a call together much as the console prints it, so text inside logged objects is
  // searched too.
  const logged = spies.flatMap((spy) => spy.mock.calls).map((call) => format(...call))
  // The path is cut behind its first segment: the action stays readable, the keys after it are
  // dropped.
  expect(logged).toContain('handleOpenURL watch-party/host')
  expect(logged.join()).not.toContain('hunter2')
})

test("a patch stays in sight whatever the link's texts say, and applies only when confirmed", async () => {
  // The title shrinks from 999 letters to 300. The detail splits into 100 lines, of which five are
  // kept: "Harmless" and four empty ones. That leaves four line breaks, and the blank line between
  // paragraphs adds two more. Nothing reads `customConfirm`, so the button keeps its label.
  const query = {
    config: '{"pad":0,"devMode":false,"openPlayerLimit":2}',
    customTitle: 'x'.repeat(999),
    customDetail: `Harmless${'\r\n'.repeat(99)}`,
    customConfirm: 'No',
  }
  dialog.showMessageBox.mockResolvedValueOnce({ response: 1 })
  await follow('/config/patch', query)

  expect(dialog.showMessageBox).toHaveBeenCalledWith({
    type: 'question',
    title: 'x'.repeat(300),
    message: 'x'.repeat(300),
    detail:
      'Settings that change: openPlayerLimit\n\nHarmless\n\n\n\n\n\nConfig patch:\n\n{\n  "pad": 0,\n  "devMode": false,\n  "openPlayerLimit": 2\n}',
    buttons: ['Apply config changes', 'Cancel'],
    defaultId: 0,
    cancelId: 1,
  })
  expect(await readRawConfig()).toEqual({})
  await follow('/config/patch', query)
  // `pad` is stored although the dialog didn't list it as a change, while `devMode` is neither
  // listed nor stored.
  expect(await readRawConfig()).toEqual({ pad: 0, openPlayerLimit: 2 })
})

test('a shared layout is added under the next free id', async () => {
  await setRawConfig({ liveTimingLayouts: [] })
  // The id 77 must not survive: the same layout followed twice ends up as 1 and 2.
  const layout = { id: 77, label: 'Mine', type: 'timing-table', tableColumns: [] }
  await follow('/config/add-live-timing-layout', { layout: JSON.stringify(layout) })
  await follow('/config/add-live-timing-layout', { layout: JSON.stringify(layout) })
  expect(await readRawConfig()).toEqual({
    liveTimingLayouts: [1, 2].map((id) => ({ ...layout, id })),
  })
})

// The first four texts are broken JSON or no record, the next four hold at least one key that
// links may not set, and the last two fail the layout's check, one for its missing type, one for
// columns given as a string.
test.each([
  ['patch', '{'],
  ['patch', '"text"'],
  ['patch', '5'],
  ['patch', '[]'],
  ['patch', '{"devMode":true,"f1tvIdentityLoginInjectScript":"steal()"}'],
  ['patch', '{"f1tvOverridePaths":{"all":"https://other.example"}}'],
  ['patch', '{"f1rvAPIAllowAllOrigins":true}'],
  ['patch', '{"forceNoSandboxOnLinux":true}'],
  ['add-live-timing-layout', '{"label":"No type"}'],
  ['add-live-timing-layout', '{"type":"timing-table","tableColumns":"all"}'],
])('"/config/%s" with %s is invalid', async (action, text) => {
  // The text goes in under both names, so that one table serves both actions; each handler reads
  // only its own parameter.
  await follow(`/config/${action}`, { config: text, layout: text })
  expect(shownErrors()).toEqual([['Error', 'Invalid config']])
  // The one box is the error itself, so the user was never asked to confirm.
  expect(dialog.showMessageBox).toHaveBeenCalledOnce()
})

test("a second start brings the main window forward, and its link's window in front of that", async () => {
  installLifeCycleHandlers()
  // The fake `app` is shared, and the next test expects it to end up without any listeners.
  onTestFinished(() => void app.removeAllListeners())
  app.emit('second-instance', {}, ['ravelton', 'ravo://app/live-timing/map'])
  await expect.poll(shownRoutes).toEqual(['main:', '/live-timing/map'])

  // Vitest numbers the calls of all mocks in one sequence, so the highest number of a `focus` mock
  // tells when its window was last brought forward.
  const [main, map] = BrowserWindow.getAllWindows().map(({ focus }) =>
    Math.max(...focus.mock.invocationCallOrder),
  )
  // A main window without a number counts as Infinity, which nothing exceeds, so the check fails
  // instead of passing by accident.
  expect(map).toBeGreaterThan(main ?? Infinity)
})

test("the system's links are followed until the registration is removed, also the one that starts the application", async () => {
  // With an empty address the router behaves as at a cold start, and opens the main window before
  // it follows the link.
  setMainWindowUrl('')
  const remove = registerDeepLink()
  const event = { preventDefault: vi.fn() }
  app.emit('open-url', event, 'ravo://app/twitch/somebody')
  // Polled, because the listener starts the routing without waiting for it.
  await expect.poll(shownRoutes).toEqual(['main:', '/twitch/somebody'])
  expect(event.preventDefault).toHaveBeenCalled()

  remove()
  expect([handledChannels(), app.eventNames()]).toEqual([[], []])
  expect(app.removeAsDefaultProtocolClient.mock.calls).toEqual([['ravo'], ['ravelton'], ['f1rv']])
})
