import { type Browser, chromium, type Page } from 'playwright-core'
import { expect, test, vi } from 'vitest'
import { signInWithBrowser } from '../../main/auth/f1tv/browserSignIn.ts'
import { getF1TVSession } from '../../main/auth/f1tv/cookies.ts'
import { getAuthTokens } from '../../main/auth/f1tv/tokens.ts'
import { ensureChromium } from '../../scripts/chromium.ts'
import { startAccountServices } from '../support/accountServices.ts'
import { waitFor } from '../support/waitFor.ts'

// A real browser at the weekend's account site. It has no screen here, so the test is its launcher too.
vi.mock('electron', () => import('../support/fakeElectron.ts'))
vi.mock('../../main/auth/f1tv/chromeExecutable.ts', () => ({
  chromeExecutablePath: () => ensureChromium(),
}))

const { accounts } = await startAccountServices()
const launch = chromium.launch.bind(chromium)

async function startSignIn(): Promise<{ outcome: Promise<boolean>; browser: Browser; page: Page }> {
  const launched = Promise.withResolvers<Browser>()
  vi.spyOn(chromium, 'launch').mockImplementation((options) => {
    launched.resolve(launch({ ...options, headless: true, chromiumSandbox: false }))
    return launched.promise
  })
  const outcome = signInWithBrowser(null)
  const browser = await launched.promise
  const page = await waitFor('the account site', () => browser.contexts()[0]?.pages()[0])
  await page.getByLabel('Email').waitFor()
  return { outcome, browser, page }
}

test('closing the page gives up, and leaves no browser behind', async () => {
  const { outcome, browser, page } = await startSignIn()
  await page.close()
  expect([await outcome, browser.isConnected(), await getAuthTokens()]).toEqual([false, false, {}])
})

test('success is answered once the cookies are stored, however slow that is', async () => {
  const { outcome, browser, page } = await startSignIn()
  const { cookies } = getF1TVSession()
  const store = cookies.set.bind(cookies)
  vi.spyOn(cookies, 'set').mockImplementationOnce(async (cookie) => {
    await new Promise((resolve) => setTimeout(resolve, 500))
    await store(cookie)
  })

  await page.getByLabel('Email').fill(accounts.pro.login)
  await page.getByLabel('Password').fill(accounts.pro.password)
  await page.evaluate(() => document.forms[0]?.requestSubmit())

  expect([await outcome, browser.isConnected()]).toEqual([true, false])
  expect((await getAuthTokens()).subscriptionTokenPayload?.SubscriberId).toBe(
    accounts.pro.subscriberId,
  )
})
