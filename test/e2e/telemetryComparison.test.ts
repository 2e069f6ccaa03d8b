/*
 * Opens the comparison window in a started app, next to a simulated race weekend, and checks its
 * texts, notes, stored settings and copied image. The setup fills weekend, app and page, while the
 * first test fills timing, the window whose playhead the last test moves. The tests therefore
 * depend on their order: the first loads the race that the others read. What the window should say
 * comes either from the weekend's truth or from fixed facts about the recorded race.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { lapTimeText } from '../../weekend/session/texts.ts'
import type { Weekend } from '../../weekend/weekend.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { readClipboardPicture } from '../support/clipboard.ts'
import {
  COMPARISON_CONFIG,
  COMPARISON_ROUTE,
  choose,
  consensusStrip,
  openPausedRace,
} from '../support/comparisonWindow.ts'

// The tests follow one another in one window, on the recorded race, which stands still unless a test plays it.

/** After the safety car and the frozen lap, and before the flag. */
const LATE_SECONDS = 4700
/**
 * At 540 s the laps picked near 4700 s still lie ahead of the playhead.
 */
const EARLY_SECONDS = 540

let weekend: Weekend
let app: App
let timing: Page
let page: Page

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0, timingAuthorisation: false })
  // The override comes after the spread so that it wins. The first test needs the engine off at
  // the start and switches it on in the running app.
  const config = { ...COMPARISON_CONFIG, experimentalLiveTimingEngine: false }
  app = await startApp({ weekend, config })
  page = await app.openWindow(COMPARISON_ROUTE)
})
afterAll(async () => {
  // The app is undefined if its start failed, and the weekend must still be stopped then.
  await app?.stop()
  await weekend.stop()
})

test('the window says what it lacks, and finds its laps once a session plays', async () => {
  await page.getByText("Telemetry Comparison isn't available right now").waitFor()
  await page.evaluate(() => window.f1rv.config.update({ experimentalLiveTimingEngine: true }))
  await page.getByText('Live timing is not available').waitFor()

  timing = await openPausedRace(app, weekend, LATE_SECONDS)
  // The slider counts seconds and the truth milliseconds, so 4700 becomes 4,700,000. The first car
  // is taken as the leader.
  const [leader] = (await weekend.control.getTruth(LATE_SECONDS * 1000)).cars
  await page
    .getByRole('heading', { name: `Lakeland GP: Race — Lap ${leader?.laps}` })
    .waitFor({ timeout: 90_000 })
  const legend = await legendOf('reference').textContent()
  expect(legend).toContain(leader?.tla)
  expect(legend).toContain(lapTimeText(leader?.lastLapMs ?? 0))
})

test("corners carry the circuit's numbers, and the pointer reads the traces there", async () => {
  // textContent joins labels and numbers without spaces, hence "Flat out5" and "Braked12".
  await expect.poll(() => consensusStrip(page).textContent()).toMatch(/^Flat out5Lift.*11Braked12/)
  const turns = await page
    .getByRole('table', { name: 'Corners' })
    .locator('tbody td:first-child')
    .allTextContents()
  // Turn 3 may be listed or not. Turns 5 and 11 must be absent, the numbers the strip puts under
  // Flat out and Lift.
  expect(turns.filter((turn) => turn !== '3').join()).toBe('1,2,4,6,7,8,9,10,12,13')

  // Force skips the check that nothing else lies over the label and would catch the pointer.
  await page.getByText('T7', { exact: true }).hover({ force: true })
  await expect
    .poll(() => page.getByRole('tooltip').textContent())
    .toMatch(/Turn 7braked.*Speed\d\d km\/h\d\d km\/h/)
})

test('the frozen lap and an in lap get their notes, a safety-car lap its tag', async () => {
  await choose(page, 'Compare', 'Lap', /^33 /)
  await page.getByLabel('Something to know about these laps').hover()
  await page.getByText('No new car data came in for').waitFor()

  // This pattern is the only check of the SC tag, as the next choice replaces the lap at once.
  await choose(page, 'Compare', 'Lap', /^20 .* SC/)
  await choose(page, 'Compare', 'Lap', / IN$/)
  await legendOf('comparison').getByText('in lap').waitFor()
  await page.getByRole('button', { name: 'What to know about these laps' }).hover()
  await page.getByText('The slow run at the end is the pit entry').waitFor()
})

test('graphs are hidden and dragged, for this window and the next', async () => {
  await page.getByRole('button', { name: 'Chart settings' }).click()
  const row = (name: string) => page.getByRole('menuitemcheckbox', { name })
  await row('RPM').click()
  await row('Gear').locator('button').hover()
  await page.mouse.down()
  const { x = 0, y = 0, height = 0 } = (await row('Speed').boundingBox()) ?? {}
  // The eight steps give the drag a series of move events instead of one jump. The position must
  // be announced before the button is released.
  await page.mouse.move(x + 100, y + height / 2, { steps: 8 })
  await page.getByText('Over position 1 of 6').waitFor({ state: 'attached' })
  await page.mouse.up()
  await page.getByRole('menuitem', { name: 'Reset order' }).waitFor()
  await page.keyboard.press('Escape')

  const drawn = () => page.locator('span[aria-hidden]:has(+ svg[role=img])').allTextContents()
  // The leading comma stands for a first graph with an empty label. Gear now precedes Speed, and
  // RPM is gone.
  expect((await drawn()).join()).toBe(',Gear,Speed,Throttle,Brake,Time delta')
  const stored = async () => ({
    config: await page.evaluate(() => window.f1rv.config.get()),
    windows: await page.evaluate(() => window.f1rv.setupManager.getWindows()),
  })
  // The config carries the choice to later windows, and the window's own state keeps it for this
  // one.
  await expect.poll(stored).toMatchObject({
    config: { liveTimingTelemetryHiddenPanels: ['rpm'] },
    windows: expect.arrayContaining([
      expect.objectContaining({
        state: expect.objectContaining({ hiddenPanels: ['rpm'], lockLaps: true }),
      }),
    ]),
  })
})

test('a right click copies the card at twice its size', async () => {
  await page.getByRole('heading').click({ button: 'right' })
  await page.getByText('Image copied to clipboard').waitFor()
  // Half of 2268 gives a card 1134 pixels wide.
  await expect.poll(() => readClipboardPicture(page)).toMatchObject({ width: 2268 })
})

test('after a seek back the lap snaps to one that exists, and a running lap grows', async () => {
  await timing.getByRole('slider', { name: 'Position' }).fill(String(EARLY_SECONDS))
  await legendOf('comparison').getByText('in progress').waitFor()

  const caption = () => page.getByText('% completed').textContent()
  const atFirst = await caption()
  // Without exact, "Play" would also match a button such as "Playback speed".
  await timing.getByRole('button', { name: 'Play', exact: true }).press('Enter')
  await expect.poll(caption).not.toBe(atFirst)
})

function legendOf(side: string) {
  return page.getByRole('group', { name: `${side} lap` })
}
