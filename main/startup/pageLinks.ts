import { app, type BrowserWindow, type WindowOpenHandlerResponse } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { services } from '../../shared/services.ts'
import { routeDeepLink } from '../deepLinks/router.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import { handleOpenWindow } from '../navigation/openWindow.ts'
import { isDeepLink } from '../system/schemes.ts'
import { appIcon } from '../windows/icons.ts'
import { openExternally } from '../windows/openExternally.ts'

/** Decides, for every window from now on, where the links of its page lead. */
export function registerPageLinks(): Remover {
  const onCreated = (_event: unknown, created: BrowserWindow) => {
    const page = created.webContents
    page.setWindowOpenHandler(({ url }) => openWindowHandler(url, created))

    // Our pages run with the bridge and without web security, which no other site may inherit.
    const keepLocal = (navigation: Electron.Event<{ url: string; isMainFrame: boolean }>) => {
      const { url, isMainFrame } = navigation
      if (!isMainFrame || !isLocalAddress(page.getURL()) || isLocalAddress(url)) return
      navigation.preventDefault()
      followOutsideLink(url)
    }
    page.on('will-navigate', keepLocal)
    page.on('will-redirect', keepLocal)
  }
  app.on('browser-window-created', onCreated)
  return () => void app.removeListener('browser-window-created', onCreated)
}

function openWindowHandler(address: string, opener: BrowserWindow): WindowOpenHandlerResponse {
  if (isTwitchAddress(address)) {
    return {
      action: 'allow',
      overrideBrowserWindowOptions: {
        modal: true,
        parent: opener,
        icon: appIcon,
        webPreferences: {},
      },
    }
  }
  if (isLocalAddress(address)) handleOpenWindow(address)
  else followOutsideLink(address)
  return { action: 'deny' }
}

function followOutsideLink(address: string): void {
  if (isDeepLink(address)) void routeDeepLink(address)
  else void openExternally(address)
}

function isTwitchAddress(address: string): boolean {
  const url = URL.parse(address)
  const { protocol, host } = new URL(services.twitchWebsite)
  return url?.protocol === protocol && (url.host === host || url.host.endsWith(`.${host}`))
}
