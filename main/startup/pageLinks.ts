import { app, type BrowserWindow, type WindowOpenHandlerResponse } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { routeDeepLink } from '../deepLinks/router.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import {
  allowTwitchPopUp,
  confineTwitchPopUps,
  isTwitchAddress,
} from '../navigation/embedWindow.ts'
import { handleOpenWindow } from '../navigation/openWindow.ts'
import { isDeepLink } from '../system/schemes.ts'
import { openExternally } from '../windows/openExternally.ts'

/** Decides, for every window from now on, where the links of its page lead. */
export function registerPageLinks(): Remover {
  const onCreated = (_event: unknown, created: BrowserWindow) => {
    const page = created.webContents
    page.setWindowOpenHandler(({ url }) => openWindowHandler(url, created))
    confineTwitchPopUps(created)

    // Our pages run with the bridge and without web security, which no other site may inherit.
    const keepLocal = (navigation: Electron.Event<{ url: string; isMainFrame: boolean }>) => {
      const { url, isMainFrame } = navigation
      if (!isMainFrame || !isLocalAddress(page.getURL()) || isLocalAddress(url)) return
      navigation.preventDefault()
      followOutsideLink(url)
    }
    page.on('will-navigate', keepLocal)
    page.on('will-redirect', keepLocal)
    // The page's content-security policy says the same, but under Electron http(s) may bypass it.
    page.on('will-frame-navigate', (navigation) => {
      const { url, isMainFrame } = navigation
      if (!isMainFrame && !allowsFrame(page.getURL(), url)) navigation.preventDefault()
    })
  }
  app.on('browser-window-created', onCreated)
  return () => void app.removeListener('browser-window-created', onCreated)
}

function openWindowHandler(address: string, opener: BrowserWindow): WindowOpenHandlerResponse {
  if (isTwitchAddress(address)) return allowTwitchPopUp(opener)
  if (isLocalAddress(address)) handleOpenWindow(address)
  else followOutsideLink(address)
  return { action: 'deny' }
}

function followOutsideLink(address: string): void {
  if (isDeepLink(address)) void routeDeepLink(address)
  else void openExternally(address)
}

/** The only frame of the page application is a document's preview, which it has downloaded itself. */
function allowsFrame(pageAddress: string, frameAddress: string): boolean {
  const isPageApplication =
    isLocalAddress(pageAddress) && new URL(pageAddress).pathname.startsWith('/main_window')
  // The built-in PDF viewer is an extension, which draws into frames of its own.
  return !isPageApplication || /^(?:blob|chrome-extension):/.test(frameAddress)
}
