/*
 * Checks that requests for the main window are held back, shared and brought forward as they
 * should be, using the fake Electron and a real local server. The order of the tests matters: the
 * first one calls `allowMainWindow`, which settles a promise of the module for good, and the later
 * ones would wait forever without it.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { app, BrowserWindow } from '../../test/support/fakeElectron.ts'
import { startServer } from '../server/localServer.ts'
import { installLifeCycleHandlers } from '../startup/lifeCycle.ts'
import { acquireSingleInstanceLock } from '../startup/singleInstance.ts'
import {
  allowMainWindow,
  createMainWindow,
  openInMainWindow,
  showMainWindow,
} from './mainWindow.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const addresses = () => BrowserWindow.getAllWindows().map(({ webContents }) => webContents.getURL())

test('all who want the main window during start-up wait for the services and share one', async () => {
  const { mainWindowUrl, servers } = await startServer()
  installLifeCycleHandlers()
  onTestFinished(() => void app.removeAllListeners())

  app.emit('second-instance', {}, [])
  app.emit('activate')
  const shown = openInMainWindow('/settings?section=sync')
  // Lets all pending promise callbacks run, so a window that didn't wait would show up by now.
  await new Promise(setImmediate)
  expect(addresses()).toEqual([])

  allowMainWindow()
  await Promise.all([createMainWindow(), shown])
  // Four requests end in one window, and the requested route is loaded into it after the shared
  // opening.
  expect(addresses()).toEqual([`${mainWindowUrl}#/settings?section=sync`])

  // Closing clears the holder, so the next activation opens a fresh window without the earlier
  // route.
  BrowserWindow.getAllWindows()[0]?.close()
  app.emit('activate')
  await expect.poll(addresses).toEqual([mainWindowUrl])
  for (const server of servers) server.close()
})

test('a main window that the user reloads while it opens is no failed start', async () => {
  const aborted = Object.assign(new Error('ERR_ABORTED (-3)'), { code: 'ERR_ABORTED' })
  app.once('browser-window-created', (_event, created: BrowserWindow) =>
    created.loadURL.mockRejectedValue(aborted),
  )
  await expect(createMainWindow()).resolves.toBeUndefined()
})

test('a second start that waits for the lock brings the main window forward only once', async () => {
  installLifeCycleHandlers()
  onTestFinished(() => void app.removeAllListeners())
  await showMainWindow()
  const [{ focus } = {}] = BrowserWindow.getAllWindows()
  // Showing the window has already focused it, and that call must not count.
  focus?.mockClear()

  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Each refused request also reaches this process as a second start, as it would reach the
  // running instance. However often the lock is asked for, one focus is allowed.
  app.requestSingleInstanceLock.mockImplementation((...[additionalData]: unknown[]) => {
    app.emit('second-instance', {}, ['ravelton'], '/', additionalData)
    return false
  })
  const isGranted = acquireSingleInstanceLock()
  await vi.runAllTimersAsync()
  expect([await isGranted, focus?.mock.calls.length]).toEqual([false, 1])
})
