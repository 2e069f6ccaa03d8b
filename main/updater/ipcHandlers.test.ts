/*
 * Drives the updater's request handlers through a fake Electron whose updater emits a scripted
 * series of events. `answerCheckWith` sets the script, `check` asks from a page of its own, and
 * the tests compare the answers, the calls to the updater and the state that later requests read.
 * Platform, packaging and configuration must be set before the check, which reads them when it
 * runs.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AutoUpdaterChannel } from '../../shared/ipc/autoUpdater.ts'
import { app, ask, autoUpdater, openPage } from '../../test/support/fakeElectron.ts'
import { pretendProcess } from '../../test/support/platform.ts'
import { setRawConfig } from '../config/store.ts'
import { registerAutoUpdaterIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('../config/remoteSource.ts', () => ({ fetchRemoteConfig: async () => {} }))

/**
 * The field order matters: `Object.values` passes these as the positional arguments of
 * `update-downloaded`, which the handler reads as notes, name, date and address.
 */
const RELEASE = {
  releaseNotes: 'Faster pit stops',
  releaseName: '2.13.1',
  releaseDate: new Date('2026-03-07T09:30:00Z'),
  updateURL: 'https://api.ravelton.example/2.13.1.zip',
}
const EVENTS = {
  announced: ['update-available'],
  downloaded: ['update-downloaded', {}, ...Object.values(RELEASE)],
  none: ['update-not-available'],
  failed: ['error', new Error('The download broke off')],
} satisfies Record<string, [string, ...unknown[]]>

function answerCheckWith(...names: (keyof typeof EVENTS)[]): void {
  autoUpdater.checkForUpdates.mockImplementation(async () => {
    for (const [event, ...details] of names.map((name) => EVENTS[name])) {
      // Each event waits for a later turn of the event loop, so it arrives after the call that
      // started the check has returned.
      await new Promise(setImmediate)
      autoUpdater.emit(event, ...details)
    }
  })
}

const check = () => ask(openPage(), AutoUpdaterChannel.CHECK_FOR_UPDATES)

beforeEach(async () => {
  vi.clearAllMocks()
  app.isPackaged = false
  await setRawConfig({})
  const remove = registerAutoUpdaterIPCHandlers()
  // Vitest runs the returned function after the test. The empty list proves that the lasting
  // listeners and those of the check are both gone.
  return () => {
    remove()
    expect(autoUpdater.eventNames()).toEqual([])
  }
})

// An error leaves the announcement standing, so the second row still reports an available update
// though nothing can be installed; `update-not-available` withdraws it.
test.each<[events: (keyof typeof EVENTS)[], isAvailable: boolean, release?: typeof RELEASE]>([
  [['announced', 'downloaded'], true, RELEASE],
  [['announced', 'failed'], true],
  [['announced', 'none'], false],
  [['failed'], false],
])('after %j, only a finished download is installed', async (events, isAvailable, release) => {
  pretendProcess({ platform: 'darwin' })
  answerCheckWith(...events)
  const page = openPage()

  expect(await check()).toEqual(release)
  expect(await ask(page, AutoUpdaterChannel.GET_DOWNLOADED_UPDATE)).toEqual(release)
  expect(await ask(page, AutoUpdaterChannel.GET_UPDATE_AVAILABLE)).toBe(isAvailable)

  await ask(page, AutoUpdaterChannel.QUIT_AND_INSTALL)
  expect(app.releaseSingleInstanceLock).toHaveBeenCalledTimes(release ? 1 : 0)
  expect(autoUpdater.quitAndInstall).toHaveBeenCalledTimes(release ? 1 : 0)
})

// Plain http passes only for a loopback host in an unpackaged app. The host is compared whole, so
// `localhost.example.org` is refused, and the empty endpoint fails because no URL can be built on
// it.
test.each<[endpoint: string, isPackaged: boolean, isAsked: boolean]>([
  ['https://api.eu.ravelton.example', true, true],
  ['http://localhost:10100', false, true],
  ['http://localhost:10100', true, false],
  ['http://localhost.example.org', false, false],
  ['', false, false],
])('the feed at "%s" (packaged: %s) is asked: %s', async (endpoint, isPackaged, isAsked) => {
  pretendProcess({ platform: 'win32' })
  app.isPackaged = isPackaged
  await setRawConfig({ f1rvAPIEndpoint: endpoint, updateChannel: 'beta' })
  answerCheckWith('none')

  expect(await check()).toBeUndefined()

  const feed = {
    url: `${endpoint}/api/v1/releases/update/win32_${process.arch}/2.12.0?channel=beta`,
    headers: {
      'user-agent': 'rv/v2.12.0 platform/win32',
      'x-requested-with': 'com.ravelton.app',
      'x-rv-version': '2.12.0',
    },
  }
  expect(autoUpdater.setFeedURL.mock.calls).toEqual(isAsked ? [[feed]] : [])
  expect(autoUpdater.checkForUpdates).toHaveBeenCalledTimes(isAsked ? 1 : 0)
})

test('two windows share a check, and the next one is new', async () => {
  pretendProcess({ platform: 'darwin' })
  answerCheckWith('announced', 'downloaded')
  expect(await Promise.all([check(), check()])).toEqual([RELEASE, RELEASE])
  expect(autoUpdater.checkForUpdates).toHaveBeenCalledTimes(1)
  // The shared promise was cleared when it settled, so this call starts a second check.
  await check()
  expect(autoUpdater.checkForUpdates).toHaveBeenCalledTimes(2)
})

test('Linux has no updater', async () => {
  pretendProcess({ platform: 'linux' })
  // The platform is tested before the `try`, so this error reaches the page instead of becoming
  // `undefined`.
  await expect(check()).rejects.toThrow('Not supported on Linux')
})
