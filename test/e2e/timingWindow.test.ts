/*
 * Runs the timing window and the race-control window side by side, first on a running race and
 * then on a recorded one, and compares them with the simulated weekend's truth. The weekend's
 * clock stands still, so a test either jumps with moveTo or lets the race go by with runFor, and
 * expectRace then polls until the table agrees. The tests hand on the open windows, the delay, the
 * chosen tab and the playhead, so they only work in their order. Texts and layouts that pass too
 * quickly to be polled are noted by observers inside the page.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { F1LiveTimingTableColumn } from '../../shared/config/tableColumns.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { ARCHIVE_REFUSALS } from '../../weekend/timing/refusals.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { connectAPI } from '../support/localAPI.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { getSettledTruth } from '../support/timingTruth.ts'
import { watchTiming } from '../support/timingWatcher.ts'
import {
  COMPARED_COLUMNS,
  cardsOnScreen,
  cardsToShow,
  gapText,
  raceOnScreen,
  raceToShow,
  TIMING_WINDOW_CONFIG,
} from '../support/timingWindow.ts'
import { waitFor } from '../support/waitFor.ts'

// The tests follow one another in the same two windows. The race stands still unless a test runs it.

const LAYOUTS = [
  { id: 1, label: 'Compared', type: 'timing-table', tableColumns: COMPARED_COLUMNS },
  {
    id: 2,
    label: 'Everything',
    type: 'timing-table',
    tableColumns: Object.values(F1LiveTimingTableColumn),
  },
  { id: 3, label: 'Overview', type: 'dynamic-grid' },
]

let weekend: Weekend
let app: App
/**
 * The first test opens this window and a later one replaces it, so the helpers look it up at each
 * call instead of keeping a locator.
 */
let timing: Page
let raceControl: Page

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0, exactFrames: true })
  const config = { ...TIMING_WINDOW_CONFIG, liveTimingLayouts: LAYOUTS }
  app = await startSignedInApp({ weekend, config })
  // Opened ahead of the timing window, so that the first test can find it still waiting for
  // messages.
  raceControl = await app.openWindow('/live-timing/race-control')
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

describe('a running race', () => {
  test('race control waits for the timing window, which shows the race as it stands', async () => {
    await raceControl.getByText('No race control messages yet').waitFor()
    timing = await app.openWindow('/live-timing')

    await expectRace()
    expect(await delayField().inputValue()).toBe('2000')
    await raceControl.getByRole('listitem').first().waitFor()
  })

  test('the race is shown as late as the delay says, and race control with it', async () => {
    await moveTo((await weekend.control.findMoment('safetyCar')) - 1000)
    await delayField().fill('3000')
    // Every change of the delay is filled in and then confirmed with Enter.
    await delayField().press('Enter')
    await expectRace()

    // The waits begin before the race runs, so neither sighting can be missed, and each notes the
    // time at which it resolves.
    const sightings = [timing, raceControl].map((page) =>
      page.getByText('SAFETY CAR DEPLOYED', { exact: true }).waitFor().then(Date.now),
    )
    const startedAt = Date.now()
    // The message is 1 s ahead, which takes about 67 ms at 15 times the speed. With a delay of 3 s
    // it should appear after roughly 3.07 s, well above the bound of 2.7 s.
    await runFor(10_000)

    // Only the lower bound can be told on a busy machine; without the new delay it would be 2 s.
    for (const seenAt of await Promise.all(sightings))
      expect(seenAt - startedAt).toBeGreaterThan(2700)
    // Later tests expect the usual delay again.
    await delayField().fill('2000')
    await delayField().press('Enter')
    await expectRace()
    expect((await raceOnScreen(timing)).trackStatus).toBe('Safety Car')
  })

  test('a cut connection is told, and the race is right again after it', async () => {
    // The refusal must be in place before the cut, or the app could reconnect at once and the loss
    // might never be seen.
    await weekend.control.addFault({ service: 'timing', type: 'refuse', status: 503 })
    await weekend.control.addFault({ service: 'timing', type: 'cut', times: 0 })
    await timing.getByText('Connection lost').waitFor()
    await raceControl.getByText('Connection lost').waitFor()

    // The observer has to be installed before the faults are cleared, because the text may come
    // and go right after that.
    const catchingUp = await watchFor('Catching up with the video')
    // The race goes on during the outage, so there are 20 s to catch up with afterwards.
    await runFor(20_000)
    await weekend.control.clearFaults()
    await expect.poll(catchingUp).toBe(true)
    await expectRace()
    expect(await timing.getByText('Connection lost').count()).toBe(0)
  })

  test('a safety car that comes out during a cut is shown nowhere early, and the laps are kept', async () => {
    const { control } = weekend
    // Starting 400 s before the safety car and running 90 s leaves 310 s, so lap times gather
    // while the track status is still free of it.
    await moveTo((await control.findMoment('safetyCar')) - 400_000)
    await runFor(90_000)
    await expectRace()
    const watcher = await watchTiming(raceControl)
    // These laps are the yardstick for the end of the test, where they must still be present after
    // the cut and the jump.
    const laps = await waitFor(
      'lap times',
      async () => (await watcher.readView()).state.LapTimeSeries,
    )

    await control.addFault({ service: 'timing', type: 'refuse', status: 503 })
    await control.addFault({ service: 'timing', type: 'cut', times: 0 })
    await timing.getByText('Connection lost').waitFor()
    // The session reaches the safety car while both windows are disconnected, so they learn of it
    // only on reconnecting.
    await control.moveSession('safetyCar', 5000)
    // Far longer than the test takes, so that nothing here depends on the machine's speed.
    await delayField().fill('600000')
    await delayField().press('Enter')
    // The long delay must have taken effect before the connection returns. Otherwise the safety
    // car could be shown after the old 2 s.
    await expect.poll(async () => (await watcher.readView()).delay).toBe(600_000)
    await control.clearFaults()
    for (const page of [timing, raceControl])
      await page.getByText('Catching up with the video').waitFor()

    // Gives five answers: the table's track status, the race-control message, and the status in
    // the stored state, the watcher's view and the local interface. Status 4 is the safety car.
    async function readSafetyCar() {
      const stored = await raceControl.evaluate(() => window.f1rv.universalLiveTiming.get('f1'))
      const states = [
        stored as F1LiveTimingState,
        (await watcher.readView()).state,
        await readActiveState(),
      ]
      return [
        (await raceOnScreen(timing)).trackStatus === 'Safety Car',
        (await raceControl.getByText('SAFETY CAR DEPLOYED', { exact: true }).count()) > 0,
        ...states.map((state) => state.TrackStatus?.Status === '4'),
      ]
    }
    // Read once and not polled, because a poll would forgive a place that showed the safety car
    // early and then withdrew it.
    expect(await readSafetyCar()).toEqual(Array(5).fill(false))
    // The drivers and the lap count must be there, or five times false could simply mean that
    // nothing is shown.
    expect(await driversOnScreen()).toHaveLength(20)
    expect(await readActiveState()).toHaveProperty('LapCount')

    // The shorter delay makes the held-back moment due, and all five places must then turn true.
    await delayField().fill('2000')
    await delayField().press('Enter')
    await expect.poll(readSafetyCar).toEqual(Array(5).fill(true))
    expect((await watcher.readView()).state.LapTimeSeries).toMatchObject(laps)
  })

  test('every column keeps its place through a minute of pit stops', async () => {
    await moveTo((await weekend.control.findMoment('pitStop')) - 5000)
    await timing.getByRole('tab', { name: 'Everything' }).click()
    await timing.getByRole('columnheader', { name: 'Pedals' }).waitFor()
    // A font that arrives late could shift the columns and be counted as a second set of places.
    await timing.evaluate(() => document.fonts.ready)
    // The handle refers to the live object in the page, whose sets go on filling while the race
    // runs.
    const seen = await timing.evaluateHandle(watchColumns)

    await runFor(60_000)
    const { cars } = await weekend.control.getTruth()
    // The table must have caught up with the end of the run before the notes are read.
    await expect.poll(driversOnScreen).toEqual(cars.map(({ number }) => number))
    const tableText = () => timing.locator('tbody').textContent()
    await expect.poll(tableText).toContain(gapText(cars.at(-2)?.gap))

    // More than five different texts prove that the table did change. Without that, a single set
    // of places would say nothing.
    expect(await seen.evaluate(({ texts }) => texts.size)).toBeGreaterThan(5)
    expect(await seen.evaluate(({ places }) => [...places])).toHaveLength(1)
  })

  test('the cards show the same race', async () => {
    await timing.getByRole('tab', { name: 'Overview' }).click()
    const truth = await getSettledTruth(weekend.control)
    await expect.poll(() => cardsOnScreen(timing)).toEqual(cardsToShow(truth))
  })

  test('a window opened again keeps the set delay and the connection', async () => {
    // A value other than the usual 2000 shows that the delay was kept and not just set afresh.
    await delayField().fill('2100')
    await delayField().press('Enter')
    await expect.poll(() => delayField().inputValue()).toBe('2100')
    await timing.close()
    // Emptied after the window is closed, so that the list holds only what reopening it causes.
    // Race control stays open all the while.
    await weekend.control.clearRequests()

    timing = await app.openWindow('/live-timing')
    await expectRace()
    expect(await delayField().inputValue()).toBe('2100')
    expect(await weekend.control.getRequests({ service: 'timing' })).toEqual([])
  })
})

describe('a recorded race', () => {
  test('its link takes over the timing window; a refused download is explained and tried again', async () => {
    const { recordedRace } = await weekend.control.getCalendar()
    const refusal = { type: 'refuse', ...ARCHIVE_REFUSALS.blocked } as const
    await weekend.control.addFault({ service: 'timing', path: '/static/', ...refusal })
    // The link goes to a second start of the app, yet the dialog is expected in the timing window
    // that is already open.
    await app.startSecond([`ravelton://app/live-timing/replay/${recordedRace.path}`])

    const dialog = timing.getByRole('dialog')
    await dialog.getByText('most likely an IP block').waitFor()
    await weekend.control.clearFaults()
    const loading = await watchFor('Preparing the session')
    await dialog.getByRole('button', { name: 'Try again' }).click()
    await timing.getByText('Lakeland GP').waitFor({ timeout: 90_000 })
    // No poll is needed, since the race's name is on screen by now and the loading text must have
    // come before it.
    expect(await loading()).toBe(true)
  })

  test('it shows what was true at the playhead, sought forwards or back, and race control follows', async () => {
    await press('Pause')
    // The Play button's return confirms the pause. The exact name keeps "Playback speed" from
    // matching.
    await timing.getByRole('button', { name: 'Play', exact: true }).waitFor()
    // Rounded up, so that the whole second is never before the flag.
    const redFlagSeconds = Math.ceil((await weekend.control.findMoment('redFlag')) / 1000)

    // The last step goes back to 900 s, where the red flag message must be gone again if it was
    // shown.
    for (const seconds of [4500, redFlagSeconds + 2, 900]) {
      await position().fill(String(seconds))
      await expectRace(seconds * 1000)
      await expect
        .poll(() => raceControl.getByText('RED FLAG', { exact: true }).count())
        .toBe(seconds > redFlagSeconds ? 1 : 0)
    }
  })

  test('the cards show the same moment, with the speed of every car', async () => {
    await timing.getByRole('tab', { name: 'Overview' }).click()
    // The moment is read from the slider, which the previous test left at 900 s, and turned into
    // milliseconds.
    const truth = await getSettledTruth(
      weekend.control,
      1000 * Number(await position().inputValue()),
    )
    await expect.poll(() => cardsOnScreen(timing)).toEqual(cardsToShow(truth))
    await expect
      .poll(() => timing.locator('.telemetry div:has(> small)').allTextContents())
      .toEqual(truth.cars.map(({ speedKph }) => `${speedKph}km/h`))
  })

  test('it plays at the chosen speed', async () => {
    // From 900 s the playhead needs 40 s to reach 940 at ordinary speed, but only 2.5 s at 16×.
    await press('Playback speed')
    await timing.getByRole('menuitem', { name: '16×' }).click()
    await press('Play')
    // At ordinary speed this would take longer than the poll waits.
    await expect.poll(async () => Number(await position().inputValue())).toBeGreaterThan(940)
  })
})

const delayField = () => timing.getByLabel('Delay (ms)')
const position = () => timing.getByRole('slider', { name: 'Position' })

/** The toolbar slides away while the pointer rests, and stays for the keyboard. */
function press(name: string): Promise<void> {
  // A key press focuses the button itself and needs no pointer over the toolbar.
  return timing.getByRole('button', { name, exact: true }).press('Enter')
}

/** The local interface answers from the main process's accessors. */
function readActiveState(): Promise<F1LiveTimingState> {
  // Only the two named parts of the state are requested, and the tests read no others from it.
  return connectAPI(app).read('/api/v2/live-timing/state/TrackStatus,LapCount')
}

function driversOnScreen() {
  return timing
    .locator('[data-driver]')
    .evaluateAll((rows) => rows.map((row) => row.dataset.driver))
}

async function expectRace(sessionMs?: number): Promise<void> {
  // Without a time the truth is that of the weekend's current moment. It is read once while the
  // screen is polled, so the race must stand still during the call.
  const truth = await getSettledTruth(weekend.control, sessionMs)
  await expect.poll(() => raceOnScreen(timing)).toEqual(raceToShow(truth))
}

async function moveTo(sessionMs: number): Promise<void> {
  await weekend.control.moveSession(sessionMs)
  await expectRace()
}

/** Lets that much of the race go by, fast, and holds it still again. */
async function runFor(durationMs: number): Promise<void> {
  const sessionMs = async () => (await weekend.control.getTruth()).sessionMs
  // The poll ends somewhat after this moment, never exactly on it, so callers ask for the truth
  // afterwards instead of working it out. At speed 15, a minute of race takes about 4 s.
  const endMs = (await sessionMs()) + durationMs
  await weekend.control.setSpeed(15)
  await expect.poll(sessionMs).toBeGreaterThan(endMs)
  await weekend.control.setSpeed(0)
}

/** For a text that passes too quickly to be waited for. The result tells whether it has been shown. */
async function watchFor(text: string): Promise<() => Promise<boolean>> {
  // The text is looked for only when the page changes, and once found it stays noted even after it
  // has disappeared.
  const sighting = await timing.evaluateHandle((text) => {
    const own = { wasShown: false }
    new MutationObserver(() => {
      own.wasShown ||= document.body.textContent.includes(text)
    }).observe(document.body, { subtree: true, childList: true, characterData: true })
    return own
  }, text)
  return () => sighting.evaluate(({ wasShown }) => wasShown)
}

/** Runs in the page: notes the columns' places and the table's text after every change. */
function watchColumns() {
  // Sets keep each distinct value once, so a layout that never moves leaves exactly one entry
  // however often it is looked at.
  const seen = { places: new Set<string>(), texts: new Set<string>() }
  function look(): void {
    const headers = [...document.querySelectorAll('th')]
    // The left edges of all headers form one string, such as "0,40,95", so a shift of any column
    // adds an entry.
    seen.places.add(headers.map(({ offsetLeft }) => offsetLeft).join())
    seen.texts.add(document.querySelector('tbody')?.textContent ?? '')
  }
  // Notes the state at the start, which the observer alone would miss.
  look()
  // Watching the body also covers a table that is drawn anew. Changes to attributes alone do not
  // trigger a look.
  new MutationObserver(look).observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
  })
  return seen
}
