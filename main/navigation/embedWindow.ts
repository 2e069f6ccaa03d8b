import { BrowserWindow, type WebContents, type WindowOpenHandlerResponse } from 'electron'
import { type Embed, getEmbedRoute } from '../../shared/embeds.ts'
import { services } from '../../shared/services.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import { startEmbedServer } from '../server/embedServer.ts'
import { appIcon } from '../windows/icons.ts'
import { openExternally } from '../windows/openExternally.ts'
import { loadAddress } from '../windows/windowAddress.ts'
import type { WindowOptions } from '../windows/windowDefaults.ts'

type Navigation = Electron.Event<{ url: string; isMainFrame: boolean }>

/** No preload script, and with that no bridge. */
const EMBED_PREFERENCES: Electron.WebPreferences = {
  contextIsolation: true,
  nodeIntegration: false,
  webSecurity: true,
  sandbox: true,
  autoplayPolicy: 'no-user-gesture-required',
  backgroundThrottling: false,
}

const embedPages = new WeakSet<WebContents>()

/** Opens a video site's own player in a window that can reach nothing of the application. */
export function openEmbedWindow(embed: Embed, options: WindowOptions): BrowserWindow {
  const created = new BrowserWindow({ ...options, webPreferences: EMBED_PREFERENCES })
  const page = created.webContents
  embedPages.add(page)
  confineWindow(created, (url) => URL.parse(url)?.origin === URL.parse(page.getURL())?.origin)

  startEmbedServer().then(
    (origin) => {
      if (created.isDestroyed()) return
      loadAddress(created, `${origin}/${embed.site}#${getEmbedRoute(embed)}`)
    },
    (error) => {
      console.error("[embeds] couldn't start the server of their pages:", error)
      created.destroy()
    },
  )
  return created
}

export function isEmbedPage(page: WebContents | null): boolean {
  return page !== null && embedPages.has(page)
}

/** Twitch's pages open inside the application, so that a sign-in reaches the embedded chat. */
export function isTwitchAddress(address: string): boolean {
  const url = URL.parse(address)
  const { protocol, host } = new URL(services.twitchWebsite)
  return url?.protocol === protocol && (url.host === host || url.host.endsWith(`.${host}`))
}

export function allowTwitchPopUp(parent: BrowserWindow): WindowOpenHandlerResponse {
  return {
    action: 'allow',
    overrideBrowserWindowOptions: { modal: true, parent, icon: appIcon, webPreferences: {} },
  }
}

/** Call this for every window. A sign-in in a pop-up may pass through any other site. */
export function confineTwitchPopUps(opener: BrowserWindow): void {
  opener.webContents.on('did-create-window', (popUp, { url }) => {
    if (isTwitchAddress(url)) confineWindow(popUp, isOutsideWebAddress)
  })
}

/** The window may open Twitch's pop-ups and web addresses, but no route of ours and no deep link. */
function confineWindow(target: BrowserWindow, mayShow: (url: string) => boolean): void {
  const page = target.webContents
  page.setWindowOpenHandler(({ url }) => {
    if (isTwitchAddress(url)) return allowTwitchPopUp(target)
    openInBrowser(url)
    return { action: 'deny' }
  })

  function guard(navigation: Navigation): void {
    if (!navigation.isMainFrame || mayShow(navigation.url)) return
    navigation.preventDefault()
    openInBrowser(navigation.url)
  }
  page.on('will-navigate', guard)
  page.on('will-redirect', guard)
}

function openInBrowser(address: string): void {
  if (isOutsideWebAddress(address)) void openExternally(address)
  else console.warn("[embeds] refused an address that isn't another site's")
}

function isOutsideWebAddress(address: string): boolean {
  return /^https?:\/\//i.test(address) && !isLocalAddress(address)
}
