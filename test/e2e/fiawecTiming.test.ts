/*
 * Follows the WEC timing windows through one race: first opening, fast running, a cut connection,
 * a delay and finally the series being switched off. The windows opened by the first test serve
 * the later ones, so the tests can't be reordered or run singly. The table is compared with the
 * weekend's truth, which is read once per comparison and therefore needs a race that stands still.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { lapTimeText } from '../../weekend/session/texts.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'

// The tests follow one another in the same windows. The race stands still unless a test runs it.

const COLUMNS = ['position', 'driver-number', 'laps-driven', 'pit-stops', 'best-lap-time']
const service = 'fiawecTiming'
const PATIENTLY = { timeout: 30_000 }

let weekend: Weekend
let app: App
let timing: Page

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0 })
  const layout = { id: 5, label: 'WEC', type: 'fiawec-timing-table', fiawecTableColumns: COLUMNS }
  app = await startApp({ weekend, config: { liveTimingLayouts: [layout] } })
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

test('the provider is asked only once the window opens, which shows the race as it stands', async () => {
  // Has to come before any WEC window opens, since it expects no request at all up to this point.
  expect(await weekend.control.getRequests({ service })).toEqual([])
  timing = await app.openWindow('/fiawec/live-timing')
  await timing.getByRole('checkbox', { name: /Track map/ }).check()
  await timing.getByRole('checkbox', { name: /Lap time series/ }).check()
  // The button counts the two boxes ticked above. The map and lap windows it opens are picked up
  // by the next test.
  await timing.getByRole('button', { name: 'Open 2 windows' }).click()
  await expectRace()
})

test('batches keep the table, the map and the laps true', async () => {
  const { sessionMs } = await weekend.control.getSessionClock()
  await weekend.control.setSpeed(100)
  await expect
    .poll(async () => (await weekend.control.getSessionClock()).sessionMs, PATIENTLY)
    .toBeGreaterThan(sessionMs + 150_000)
  await weekend.control.setSpeed(0)
  await expectRace()

  const { cars } = await weekend.control.getTruth()
  const map = await app.waitForWindow('/fiawec/live-timing/map')
  // The map leaves out cars in the pits and retired ones; the others are expected in the order of
  // the truth's cars.
  const onTrack = cars.filter(({ inPit, isRetired }) => !inPit && !isRetired)
  await expect
    .poll(() => map.locator('[data-car]').allTextContents(), PATIENTLY)
    .toEqual(onTrack.map(({ number }) => number))

  const laps = await app.waitForWindow('/fiawec/live-timing/lap-time-series')
  await expect
    .poll(() => laps.locator('tbody td').first().textContent(), PATIENTLY)
    .toBe(lapTimeText(cars[0]?.lastLapMs ?? 0))
})

test('after a cut connection the window catches up with what it missed', async () => {
  await weekend.control.addFault({ service, type: 'cut', forMs: 500 })
  // The session moves on while the connection is cut, so the table can only come right if the
  // window fetches what it missed.
  await weekend.control.moveSession('safetyCar', 5000)
  await expectRace()
  await timing.getByRole('status').getByText('Safety Car').waitFor()
})

test('every window is as late as the delay says', async () => {
  const raceControl = await app.openWindow('/fiawec/live-timing/race-control')
  await timing.locator('#fiawec-delay').fill('2500')
  await timing.locator('#fiawec-delay').press('Enter')
  await expect
    .poll(
      () => timing.evaluate(() => window.f1rv.universalLiveTiming.getDelay('fiawec')),
      PATIENTLY,
    )
    .toBe(2500)
  // The window must be showing its list before the message is sent, or a slow start could pass for
  // the delay.
  await raceControl.getByRole('listitem').first().waitFor()

  const sentAt = Date.now()
  const view = { raceLogItemId: 'late', type: 'RCMessage', text: 'SLOW ZONE AT TURN 7' }
  await weekend.control.sendFIAWECBatch([{ channel: 'race-log', view }])
  // Each page notes its own time as soon as the text appears, so a slower window doesn't distort
  // the other's reading.
  const sightings = [timing, raceControl].map((page) =>
    page.getByText(view.text).waitFor().then(Date.now),
  )
  // Allows 10 ms of tolerance below the 2500 ms set. Only showing the message too early fails
  // here, not showing it late.
  for (const seenAt of await Promise.all(sightings)) expect(seenAt - sentAt).toBeGreaterThan(2490)
})

test('with the series switched off its screens are gone, and the hub is left', async () => {
  // Nothing switches the series on again, so this test has to stay last.
  await app.updateConfig({ experimentalWECEnabled: false })
  await timing.getByRole('table').waitFor({ state: 'detached' })
  await expect.poll(() => weekend.control.countFIAWECSubscribers(), PATIENTLY).toBe(0)
})

async function expectRace(): Promise<void> {
  const { cars } = await weekend.control.getTruth()
  // Reads the text of every cell, row by row. The expected rows have a sixth, empty cell after the
  // five configured columns.
  const readRows = () =>
    timing
      .locator('tr[data-driver]')
      .evaluateAll((rows) => rows.map((row) => [...row.children].map((cell) => cell.textContent)))
  // A lap that is about to be deleted is still the truth's best, but was sent as invalid.
  const rows = cars.map((car) => [
    ...[car.position, car.number, car.laps, car.pitStops].map(String),
    car.bestLapMs === car.lastLapMs ? expect.any(String) : lapTimeText(car.bestLapMs ?? 0),
    '',
  ])
  // Only the table is read again on each try while the expected rows stay fixed. The comparison
  // covers the order of the rows as well as their content.
  await expect.poll(readRows, PATIENTLY).toEqual(rows)
}
