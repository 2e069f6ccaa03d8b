import { type BrowserWindow, session, type WebContents } from 'electron'
import { errorMessage } from '../../../shared/errors.ts'
import type { Remover } from '../../../shared/remover.ts'
import { requireService } from '../../../shared/services.ts'
import { globalConfig } from '../../config/store.ts'
import { createAuthWindow, loadInAuthWindow } from '../authWindow.ts'
import type { StayLiveAuthConfig } from './providers.ts'
import type { Grant } from './StayLiveAccount.ts'
import { TokenCapture } from './TokenCapture.ts'

const WINDOW_SIZE_PX = 800
const CONSENT_LIFETIME_SECONDS = 31_536_000

/** Shows the site's sign-in page until it obtains tokens. False when the user closes the window first. */
export async function signInThroughWindow(
  parent: BrowserWindow,
  { site, authPath, partition }: StayLiveAuthConfig,
  store: (grant: Grant) => Promise<void>,
): Promise<boolean> {
  const origins = {
    site: requireService(site),
    oauth: new URL(requireService('stayLiveOAuth')).origin,
  }
  await declineOptionalCookies(partition, origins.site)

  const size = { width: WINDOW_SIZE_PX, height: WINDOW_SIZE_PX }
  const authWindow = createAuthWindow({ parent, partition, ...size })
  const { webContents } = authWindow
  const outcome = Promise.withResolvers<Grant | undefined>()
  authWindow.once('closed', () => outcome.resolve(undefined))

  const capture = new TokenCapture(webContents.debugger, origins, outcome.resolve)
  const stopWatching = watchPages(webContents, () => void capture.readLocalStorage())
  try {
    // Electron answers these commands only once a page loads, so loading doesn't wait for them.
    capture.start().catch(outcome.reject)
    loadInAuthWindow(authWindow, origins.site + authPath)
    const grant = await outcome.promise
    if (grant) await store(grant)
    return grant !== undefined
  } finally {
    capture.stop()
    stopWatching()
    if (!authWindow.isDestroyed()) authWindow.close()
  }
}

/** With this cookie the site doesn't cover its form with a consent banner. */
async function declineOptionalCookies(partition: string, url: string): Promise<void> {
  try {
    await session.fromPartition(partition).cookies.set({
      url,
      path: '/',
      name: 'staylive-explicit-consent',
      value: encodeURIComponent(JSON.stringify({ analytical: false, preference: false })),
      expirationDate: Math.floor(Date.now() / 1000 + CONSENT_LIFETIME_SECONDS),
    })
  } catch (error) {
    console.warn('[staylive] Failed to seed StayLive consent cookie', error)
  }
}

/** Hides what surrounds the form on every page, and tells `onPage` of each. */
function watchPages(contents: WebContents, onPage: () => void): Remover {
  let isWatching = true
  function warn(error: unknown): void {
    // The window closes as soon as it has tokens, often in the middle of loading a page.
    if (isWatching)
      console.warn(`[staylive] the sign-in page was not tidied: ${errorMessage(error)}`)
  }
  const insertStyle = () =>
    void contents.insertCSS(globalConfig.indycarLoginInjectCSS ?? '').catch(warn)
  function handlePage(): void {
    contents.executeJavaScript(globalConfig.indycarLoginInjectScript ?? '').catch(warn)
    onPage()
  }

  contents.on('dom-ready', insertStyle).on('dom-ready', handlePage)
  contents.on('did-navigate', handlePage).on('did-navigate-in-page', handlePage)
  return () => {
    isWatching = false
    contents.off('dom-ready', insertStyle).off('dom-ready', handlePage)
    contents.off('did-navigate', handlePage).off('did-navigate-in-page', handlePage)
  }
}
