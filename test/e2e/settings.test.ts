/*
 * Works the settings dialog by keyboard, mouse and links, and checks the result on the page, in a
 * second window and in the config.json of the user data folder. The tests share one weekend, one
 * app and its main page. After each test the page returns home and reloads, which drops an open
 * dialog, but nothing resets the stored config, so a changed setting is still there for the tests
 * that follow.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Locator, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { PAGE_HOMEPAGE } from '../../shared/f1tv/pageIds.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { savedSetup } from '../support/savedSetup.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

let weekend: Weekend
let app: App
let page: Page

/**
 * Playwright ignores "exact" when the name is a regular expression, so strings match whole names
 * and patterns match parts.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const row = (id: string) => page.locator(`#settings-row-${id}`)
const searchField = () => page.getByRole('textbox', { name: 'Search settings' })
/**
 * A wait rather than a question: it resolves once the target itself is the focused element, and
 * fails by timeout otherwise.
 */
const hasFocus = (target: Locator) => target.and(page.locator(':focus')).waitFor()
/**
 * Reads the file afresh at each call, so that it can be polled until a write has reached the disk.
 */
const userFile = async () =>
  JSON.parse(await readFile(join(app.userDataDir, 'config.json'), 'utf8'))

/** Follows a link to the settings, and waits until their opening animation has ended. */
async function openSettings(query = ''): Promise<void> {
  await page.evaluate((hash) => window.location.assign(hash), `#/settings?${query}`)
  await hasFocus(searchField())
}

/** Picks an item up with the keyboard, moves it from the first place to the second, and drops it. */
async function moveToSecondPlace(handle: Locator, arrowKey: string): Promise<void> {
  await handle.press('Space')
  // Either wording may stand there when the check runs. The announcement need only be in the
  // document, so the wait is for "attached" and not for visibility.
  await page.getByText(/^(Picked up at|Over) position 1 of/).waitFor({ state: 'attached' })
  // The sorting kit starts to listen for keys a moment after the pick-up.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)))
  await page.keyboard.press(arrowKey)
  // Dropping before this announcement could leave the item in its old place.
  await page.getByText(/^Over position 2 of/).waitFor({ state: 'attached' })
  await page.keyboard.press('Space')
}

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startSignedInApp({ weekend, config: { homepageScheduleDefaultCollapsed: true } })
  page = app.mainPage
})
afterEach(async () => {
  // The address changes before the reload, as the page would otherwise load with the settings open
  // again.
  await page.evaluate(() => window.location.assign('#/home'))
  await page.reload()
  await page.getByText('Watch F1 with your F1 TV account').waitFor()
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

test('by keyboard alone a setting is found, changed in every window, reset and restored', async () => {
  const other = await app.openWindow('/home')
  // Judges by the computed colour of the other window's body, so it proves that the change was
  // applied there and not merely stored.
  const otherIsLight = () =>
    other.evaluate(() => getComputedStyle(document.body).backgroundColor === 'rgb(255, 255, 255)')
  await page.bringToFront()
  await page.keyboard.press('Control+Comma')
  await hasFocus(searchField())
  // The mixed case is deliberate, and so is the term: it has to find a row that is named "Color
  // theme".
  await page.keyboard.type('light MODE')
  await page.getByText(/match(es)? “light MODE”/).waitFor()

  await page.getByRole('switch', { name: 'Color theme' }).press('Space')
  await expect.poll(otherIsLight).toBe(true)

  // The button appears once the value differs from the default. It comes before the switch in the
  // tab order, so one Shift+Tab from the switch reaches it.
  await button('Reset to default').waitFor()
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  await page.getByText('Color theme is back to its default').waitFor()
  await expect.poll(otherIsLight).toBe(false)
  // A reset removes the key from the file instead of writing the default value into it.
  expect(await userFile()).not.toHaveProperty('colorTheme')

  // Focus has to move to "Undo" by itself, since the next Enter goes to whatever is focused.
  await hasFocus(button('Undo'))
  await page.keyboard.press('Enter')
  await expect.poll(otherIsLight).toBe(true)

  // Back in the search field, the first Escape ends the search and brings the General section
  // back. The second one closes the dialog.
  await page.keyboard.press('Control+f')
  await page.keyboard.press('Escape')
  await page.getByRole('heading', { name: 'General', level: 1 }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await other.close()
})

test('a row that the maker overrides loses its mark and its reset button', async () => {
  await openSettings()
  await page.getByRole('combobox', { name: 'Units' }).click()
  await page.getByRole('option', { name: /^British/ }).click()
  // The user's own choice has to register first, so that there is a mark and a reset button for
  // the override to take away.
  await button('Reset section').waitFor()

  await weekend.control.setRemoteConfig({
    override_config: { units: 'imperial', baseTargetLatency: 21 },
  })
  await page.evaluate(() => window.f1rv.config.updateOTA())
  await button('Reset section').waitFor({ state: 'detached' })
  // The override "imperial" wins over the British units that were just picked.
  await row('units').getByText('Imperial', { exact: true }).waitFor()
  expect(await row('units').getByRole('button').count()).toBe(0)

  // A locked field doesn't go on showing a value that has no effect.
  await button('Playback').click()
  const latency = page.getByRole('spinbutton', { name: 'Default base latency' })
  await latency.fill('45')
  await latency.blur()
  // 45 is typed but the override holds 21, so the field returns to "21.00" some time after it
  // loses focus.
  await expect.poll(() => latency.inputValue()).toBe('21.00')
})

test('a link scrolls to its row, and the navigation follows the scrolling', async () => {
  const activeSubgroup = () => page.locator('[aria-current=location]').textContent()
  await openSettings('setting=track-map-corner-numbers')
  // A top edge below 200 pixels means that the row was scrolled up into view. While the row is
  // missing the value is undefined, which fails the comparison and makes the poll try again.
  await expect
    .poll(async () => (await row('track-map-corner-numbers').boundingBox())?.y)
    .toBeLessThan(200)
  await expect.poll(activeSubgroup).toBe('Track Map layers')

  await button('Track Map sizes').click()
  await expect.poll(activeSubgroup).toBe('Track Map sizes')
  // Wheel events go to what lies under the pointer, so the pointer must rest inside the scrolling
  // area first.
  await row('track-map-car-size').hover()
  await page.mouse.wheel(0, 5000)
  await expect.poll(activeSubgroup).toBe('Session clock')
})

test('a colour is created for a team whose name was only typed, then changed', async () => {
  const colors = async () => (await userFile()).colorCustomizations
  await openSettings('section=appearance')
  await button('Open in Accessibility').click()
  await button('Add color customization').click()
  // The name is filled in without choosing an option from the list, and has to be accepted as it
  // stands.
  await page.getByRole('combobox', { name: 'Team name' }).fill('Blue Heron')
  await button('Create color customization').click()
  await page.getByRole('heading', { name: 'Preview' }).waitFor({ state: 'detached' })

  await button('#ffffff').click()
  // Three digits without a hash sign are enough: the file receives "#12f".
  await page.getByRole('textbox', { name: 'Hex color' }).fill('12f')
  // The colour is written a second later, when its row has gone.
  await page.keyboard.press('Escape')
  await button('Close settings').click()
  await expect.poll(colors).toEqual([{ type: 'team', colorHex: '#12f', teamName: 'Blue Heron' }])
})

test('languages and setups are sorted by keyboard, and a setup saved meanwhile is kept', async () => {
  // Hands over the whole list of setups, so the names that are passed are the complete list
  // afterwards.
  const write = (...names: string[]) =>
    page.evaluate((setups) => window.f1rv.setupManager.writeSetups(setups), names.map(savedSetup))
  const names = async () =>
    (await page.evaluate(() => window.f1rv.setupManager.getSetups())).map(({ name }) => name)
  await write('Race', 'Qualifying')
  await openSettings()
  // Team Radio starts first, so one step to the right turns team_radio, en, nl into en,
  // team_radio, nl. The key is absent from the file until the order changes, hence the optional
  // slice.
  await moveToSecondPlace(button(/Team Radio/), 'ArrowRight')
  await expect
    .poll(async () => (await userFile()).audioTrackLanguagePriority?.slice(0, 3))
    .toEqual(['en', 'team_radio', 'nl'])

  await button('Playback').click()
  await button('Change setups').click()
  await button('Move Race').waitFor()
  // The open dialog was drawn with two setups. If the move wrote that older list back, "Practice"
  // would be lost.
  await write('Race', 'Qualifying', 'Practice')
  await moveToSecondPlace(button('Move Race'), 'ArrowDown')
  await expect.poll(names).toEqual(['Qualifying', 'Race', 'Practice'])
})

test("the schedule on F1 TV's home page starts closed when the setting says so", async () => {
  await page.evaluate((hash) => window.location.assign(hash), `#/page/${PAGE_HOMEPAGE}`)
  // The attribute is read once, without polling, so the state in which the schedule first appears
  // is what counts.
  expect(await button('Weekend Schedule').getAttribute('aria-expanded')).toBe('false')
})
