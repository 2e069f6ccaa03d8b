import { BrowserWindow } from 'electron'
import { isRecord } from '../../shared/records.ts'
import { mainWindow, mainWindowUrl, setMainWindow } from '../mainWindowHolder.ts'
import { checkEOL } from '../remoteConfig/endOfLife.ts'
import { startServer } from '../server/localServer.ts'
import { loadAddress } from '../windows/windowAddress.ts'
import { standardWindowDefaults } from '../windows/windowDefaults.ts'
import { bringForward } from './openWindow.ts'

const servicesRegistered = Promise.withResolvers<void>()
let opening: Promise<void> | undefined

/** Start-up calls this once every channel is answered; until then, whoever needs the window waits. */
export function allowMainWindow(): void {
  servicesRegistered.resolve()
}

/** Settles when the main window's page has loaded. Callers share one opening, and an open window stays. */
export async function createMainWindow(): Promise<void> {
  if (!mainWindow) {
    opening ??= openMainWindow().finally(() => {
      opening = undefined
    })
  }
  await opening
}

/** Opens the main window if need be, and brings it forward. */
export async function showMainWindow(): Promise<void> {
  await createMainWindow()
  if (mainWindow) bringForward(mainWindow)
}

/** `route` starts with "/" and may have a query. */
export async function openInMainWindow(route: string): Promise<void> {
  await showMainWindow()
  if (mainWindow) loadAddress(mainWindow, `${mainWindowUrl}#${route}`)
}

async function openMainWindow(): Promise<void> {
  await servicesRegistered.promise
  const { mainWindowUrl: address } = await startServer()
  const { isQuitting } = await checkEOL()
  if (isQuitting) return

  const created = new BrowserWindow({
    ...standardWindowDefaults,
    width: 1200,
    height: 1000,
    minWidth: 900,
    minHeight: 550,
  })
  setMainWindow(created)
  created.once('closed', () => setMainWindow(undefined))
  console.info('Opening main window', address)

  try {
    // Every version serves its pages under the same address.
    const { session } = created.webContents
    await session.clearCodeCaches({})
    await session.clearCache()
    await created.loadURL(address)
  } catch (error) {
    // Closing or reloading the window while it loads is no failure.
    const isAborted = isRecord(error) && error.code === 'ERR_ABORTED'
    if (!created.isDestroyed() && !isAborted) throw error
  }
}
