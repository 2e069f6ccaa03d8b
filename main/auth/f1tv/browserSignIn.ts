import type { BrowserWindow } from 'electron'
import type { Browser, Cookie, Page } from 'playwright-core'
import { errorMessage } from '../../../shared/errors.ts'
import { invariant } from '../../../shared/invariant.ts'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { services } from '../../../shared/services.ts'
import { announceInMainProcess } from '../../ipc/events.ts'
import { UNREACHABLE_MESSAGE } from '../accountRequest.ts'
import { resetAutomaticSignIn } from './automaticSignIn.ts'
import { chromeExecutablePath } from './chromeExecutable.ts'
import { getSportUrl, LOGIN_SESSION, setSportCookie } from './cookies.ts'
import { replaceSession } from './storedSession.ts'

/** Lets the user sign in in the installed Chrome, and takes over its cookies. False when they close it. */
export async function signInWithBrowser(requester: BrowserWindow | null): Promise<boolean> {
  const browser = await launchChrome()
  try {
    const page = await browser.newPage({ viewport: null })
    // A new tab leaves the focus in the address bar, which would get the email address and send it to a search engine.
    await page.bringToFront()
    if (!(await followToStreamingSite(page))) return false

    const { streaming, sportAPI, accountSite } = services
    await storeCookies(
      await page.context().cookies([streaming, sportAPI, getSportUrl(), accountSite]),
    )
  } finally {
    await browser.close()
  }
  if (requester && !requester.isDestroyed()) requester.focus()
  announceInMainProcess(F1TVAuthChannel.SIGNED_IN)
  return true
}

async function launchChrome(): Promise<Browser> {
  const executablePath = await chromeExecutablePath()
  invariant(executablePath, 'Failed to find Chrome executable')

  // Slow to load, and few people ever sign in this way.
  const { chromium } = await import('playwright-core')
  return chromium.launch({
    executablePath,
    headless: false,
    // The account site turns away a browser that says it is remote-controlled.
    ignoreDefaultArgs: ['--enable-automation'],
    args: [
      '--no-default-browser-check',
      '--disable-session-crashed-bubble',
      '--disable-infobars',
      '--disable-blink-features=AutomationControlled',
    ],
    // Off unless asked for; Chrome refuses it only to root.
    chromiumSandbox: process.getuid?.() !== 0,
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
  })
}

/** True when the account site has sent the user on, false when they close the page first. */
function followToStreamingSite(page: Page): Promise<boolean> {
  const streamingRoot = `${services.streaming}/`
  const loginPage = `${services.accountSite}/#/en/login?redirect=${encodeURIComponent(streamingRoot)}`
  return new Promise((resolve, reject) => {
    page.on('framenavigated', () => page.url().startsWith(streamingRoot) && resolve(true))
    page.on('close', () => resolve(false))
    page.goto(loginPage, { waitUntil: 'commit' }).catch((error) => {
      if (page.isClosed()) return
      console.warn(`[f1tv-auth] Chrome could not load the account site: ${errorMessage(error)}`)
      reject(new Error(UNREACHABLE_MESSAGE))
    })
  })
}

function storeCookies(cookies: readonly Cookie[]): Promise<void> {
  resetAutomaticSignIn()
  return replaceSession(async () => {
    for (const { name, value, domain, path, secure, httpOnly } of cookies) {
      await setSportCookie({ name, value, domain, path, secure, httpOnly }).catch((error) => {
        // The sign-in itself is in this one; the shell refuses some of the others for their domain.
        if (name === LOGIN_SESSION) throw error
        console.warn(`[f1tv-auth] the cookie "${name}" was not copied: ${errorMessage(error)}`)
      })
    }
  })
}
