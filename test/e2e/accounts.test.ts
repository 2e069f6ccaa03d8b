import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { ONBOARDED } from '../support/onboarded.ts'

// The cases follow one user, each from where the one before has left them.

let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startApp({
    weekend,
    config: { ...ONBOARDED, f1tvCredentialSignInMethod: 'f1-identity' },
  })
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

const click = (name: string) => app.mainPage.getByRole('button', { name }).click()
const readToken = async () =>
  (await app.mainPage.evaluate(() => window.f1rv.f1tvAuth.getTokens())).subscriptionToken

async function fillIn(page: Page, { login, password }: { login: string; password: string }) {
  await page.getByLabel('Email').fill(login)
  await page.getByLabel('Password').fill(password)
  await page.getByLabel('Password').evaluate((input) => input.closest('form')?.requestSubmit())
}

async function openSignInWindow(): Promise<Page> {
  await click("Use Ravelton's embedded browser")
  const page = await app.waitForWindow(/\/as\/authorize/)
  // The consent frame goes away once its optional cookies have been declined.
  await page.getByTitle('Cookie consent').waitFor({ state: 'detached' })
  return page
}

async function openAccountsDialog(): Promise<void> {
  await app.mainPage.getByRole('button', { name: 'Account', exact: true }).click()
  await app.mainPage.getByRole('menuitem', { name: 'Manage accounts' }).click()
}

test("the sign-in window shows only the provider's form, and turns away an inactive account", async () => {
  await click('F1 TV')
  const page = await openSignInWindow()
  await page.getByText('Register').waitFor({ state: 'hidden' })
  expect(await page.evaluate(() => 'f1rv' in window)).toBe(false)
  const readPermission = async () => (await navigator.permissions.query({ name: 'camera' })).state
  expect(await page.evaluate(readPermission)).toBe('denied')

  await page.getByText('Forgotten password?').click({ noWaitAfter: true })
  await expect
    .poll(() => app.openedExternally())
    .toEqual([`${weekend.services.accountSite}/#/en/forgot-password`])

  await fillIn(page, weekend.accounts.inactive)
  const dialog = await app.waitForDialog()
  expect(dialog).toMatchObject({ type: 'warning', message: 'No active F1 TV subscription' })
  await dialog.choose('OK')
  expect([page.isClosed(), await readToken()]).toEqual([true, undefined])
})

test("the sign-in window says so when the provider can't be reached", async () => {
  await weekend.control.addFault({ service: 'identity', type: 'cut' })
  await click("Use Ravelton's embedded browser")
  const dialog = await app.waitForDialog()
  await weekend.control.clearFaults()

  expect(dialog.detail).toBe("Couldn't reach F1's sign-in. Check your connection and try again.")
  await dialog.choose('OK')
})

test('a sign-in through the window leads home, and lasts over a restart', async () => {
  await fillIn(await openSignInWindow(), weekend.accounts.premium)
  await app.waitForWindow('/home')
  const token = await readToken()
  expect(token).toBeDefined()

  await app.restart()
  await app.waitForWindow('/home')
  expect(await readToken()).toBe(token)
})

test('the accounts dialog knows the account, and renews its token', async () => {
  const token = await readToken()
  await openAccountsDialog()
  await app.mainPage.getByText(weekend.accounts.premium.login).waitFor()
  await app.mainPage.getByText('Annual, renews automatically').waitFor()

  await click('Renew token')
  await expect.poll(readToken).not.toBe(token)
  expect(await readToken()).toBeDefined()
})

test('after signing out, another account signs in through the identity provider, without a window', async () => {
  await click('Sign out')
  await weekend.control.clearRequests()
  await fillIn(app.mainPage, weekend.accounts.access)

  await app.mainPage.getByText(weekend.accounts.access.login).waitFor()
  expect(
    await weekend.control.getRequests({ service: 'accountSession', path: 'CreateSession' }),
  ).toEqual([])
  expect(app.output()).not.toMatch(/weekend\.example|lights-out|eyJ/)
})
