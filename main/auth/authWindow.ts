import { join } from 'node:path'
import { app, BrowserWindow } from 'electron'
import { AuthWindowChannel } from '../../shared/ipc/authWindow.ts'
import type { Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { handlePost } from '../ipc/requests.ts'

interface AuthWindowOptions {
  readonly parent: BrowserWindow
  readonly partition: string
  readonly width: number
  readonly height: number
}

/** A modal window for a service's own sign-in pages. They get no bridge and open no further windows. */
export function createAuthWindow({ partition, ...placement }: AuthWindowOptions): BrowserWindow {
  const authWindow = new BrowserWindow({
    ...placement,
    modal: true,
    autoHideMenuBar: true,
    webPreferences: { partition, preload: join(app.getAppPath(), 'authWindow/preload.cjs') },
  })
  authWindow.webContents.setUserAgent(globalConfig.userAgent)
  authWindow.webContents.setWindowOpenHandler(({ url }) => {
    // What we load may be a file, which a web page must not be able to ask for.
    if (/^https?:/i.test(url)) loadInAuthWindow(authWindow, url)
    return { action: 'deny' }
  })
  return authWindow
}

export function loadInAuthWindow(authWindow: BrowserWindow, url: string): void {
  authWindow.loadURL(url, { userAgent: globalConfig.userAgent }).catch((error) => {
    console.warn('[auth-window] a page was not loaded:', error.code)
  })
}

export function registerAuthWindowIPCHandlers(): Remover {
  return handlePost(AuthWindowChannel.CLOSE, ({ sender }) => {
    BrowserWindow.fromWebContents(sender)?.close()
  })
}
