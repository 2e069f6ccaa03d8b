/*
 * Plays a newcomer's first session and then a signed-in user's home screen in the real
 * application. Both tests share one weekend, but each starts an application of its own and stops
 * it on finishing, so the weekend outlives both. Whatever a test changes in the weekend, it has to
 * undo itself.
 */
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { startApp } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

let weekend: Weekend

beforeAll(async () => {
  weekend = await startWeekend()
})
afterAll(() => weekend.stop())

test('a new user is led from the sign-in to the home screen once, and stays signed in', async () => {
  const app = await startApp({ weekend })
  onTestFinished(() => app.stop())
  const { login, password } = weekend.accounts.premium
  // Looks up app.mainPage on each call, so the helper also works after app.restart() below.
  const click = (name: string) => app.mainPage.getByRole('button', { name }).click()
  const sees = (text: string) => app.mainPage.getByText(text).waitFor()

  async function signIn(typedPassword: string): Promise<void> {
    await app.mainPage.getByLabel('Email').fill(login)
    await app.mainPage.getByLabel('Password').fill(typedPassword)
    await app.mainPage.keyboard.press('Enter')
  }

  await click('F1 TV')
  await signIn('not the password')
  expect(await app.mainPage.getByRole('alert').textContent()).toMatch(/password/i)
  await signIn(password)

  await click("Don't share")
  await click('Continue')
  // Runs for steps 2, 3, 4 and 5, so four key presses lead to the finish button.
  for (let step = 2; step < 6; step++) await app.mainPage.keyboard.press('ArrowRight')
  await click('Finish tutorial')

  await sees("Let's make sure everything is in order")
  // count() doesn't wait, so it is meaningful only once the text above has appeared.
  expect(await app.mainPage.getByText('You have no active F1 TV subscription').count()).toBe(0)
  await click('Continue to app')
  await sees('Save your windows as a setup')
  expect(await app.mainPage.title()).toBe('Home — Ravelton')

  await app.restart()
  // This link shows up without another sign-in, which is the proof that the session survived the
  // restart.
  await app.mainPage.getByRole('link', { name: 'Watch F1 with your F1 TV account' }).waitFor()

  // Without exact, the name matches as a case-insensitive substring, and a second matching button
  // would make the click fail.
  await app.mainPage.getByRole('button', { name: 'Account', exact: true }).click()
  await app.mainPage.getByRole('menuitem', { name: 'Sign out' }).click()
  await sees('To get started, sign in')
  await click('F1 TV')
  await signIn(password)
  await sees('What to watch?')
})

test('the home screen offers a new release, and the search box opens pasted links', async () => {
  const app = await startSignedInApp({ weekend })
  onTestFinished(() => app.stop())
  const page = app.mainPage

  async function paste(text: string): Promise<void> {
    await page.getByPlaceholder('Search or open link...').fill(text)
    await page.keyboard.press('Enter')
  }

  await weekend.control.offerRelease({ version: '99.0.0', notes: 'Press <kbd>F</kbd> to fly' })
  // The weekend is shared, so the offer is reset even when this test fails.
  onTestFinished(() => weekend.control.offerRelease())
  await page.reload()
  await page.getByRole('button', { name: 'Release notes' }).click()
  // Finding a kbd element shows that the notes are rendered as markup, not as plain text.
  await page.getByRole('dialog').locator('kbd', { hasText: 'F' }).waitFor()
  await page.getByRole('link', { name: "Read what's new" }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  // The pasted text is only a host and a path, without a scheme, and still has to count as a link.
  await paste(`${new URL(weekend.services.makerShortLinks).host}/docs`)
  await expect
    .poll(() => app.openedExternally())
    .toEqual([
      `${weekend.services.makerWebsite}/changelog?utm_source=app&utm_campaign=update-banner`,
      `${weekend.services.makerWebsite}/docs`,
    ])

  await paste('https://youtu.be/a1_B-c?t=10')
  await app.waitForWindow('/youtube/a1_B-c')
})
