/*
 * Kills the timing engine's process and checks that live timing and replays recover. A race
 * control window stays open throughout and carries the watcher, which reads state, delay, clock
 * and statuses and sends commands, while the timing window is closed and opened again. Expected
 * values come from the weekend's truth, taken while the race stands still. The tests build on each
 * other: each one uses the windows and the running engine that the one before left behind.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { getCurrentTs } from '../../shared/liveTiming/clock.ts'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { listEntries } from '../../shared/liveTiming/feedList.ts'
import { FEED_LEAD_MS, MINUTE_MS } from '../../weekend/session/calendar.ts'
import type { Truth } from '../../weekend/session/truth.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { getSettledTruth, raceInState, raceInTruth } from '../support/timingTruth.ts'
import { type TimingWatcher, watchTiming } from '../support/timingWatcher.ts'
import { waitFor } from '../support/waitFor.ts'

// The timing window reads the engine through its port, race control through the universal store.

const PATIENCE = { timeout: 90_000, interval: 100 }

let weekend: Weekend
let app: App
let timing: Page
let raceControl: Page
let watcher: TimingWatcher

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0 })
  const config = {
    baseTargetLatency: 2,
    f1DefaultLiveTimingOffset: 0,
    telemetryShowPopoutWindowDialogOnStart: false,
  }
  app = await startSignedInApp({ weekend, config })
  raceControl = await app.openWindow('/live-timing/race-control')
  watcher = await watchTiming(raceControl)
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

/** By keyboard, since the toolbar slides away from a resting pointer. */
const press = (name: string) =>
  timing.getByRole('button', { name, exact: true }).press('Enter', PATIENCE)

async function setDelay(delayMs: number): Promise<void> {
  await timing.getByLabel('Delay (ms)').fill(String(delayMs))
  await timing.keyboard.press('Enter')
  // The value is typed in the timing window but read through the watcher in the other one, so this
  // waits until the engine has really taken it.
  await expect.poll(async () => (await watcher.readView()).delay).toBe(delayMs)
}

/** Gives the first status that windows hear afterwards, and how long that took. */
async function killEngine() {
  // Each restart prints another pid, so the last match belongs to the engine that runs now.
  // Without a match the pid is NaN and process.kill throws.
  const starts = app.output().match(/(?<=engine started \(pid )\d+/g)
  // Empties the statuses gathered so far. Otherwise the first one taken below could date from
  // before the kill.
  await watcher.takeStatuses()
  const killedAt = Date.now()
  process.kill(Number(starts?.at(-1)), 'SIGKILL')
  const { at, status } = await waitFor('a status', async () => (await watcher.takeStatuses())[0])
  return { status, afterMs: at - killedAt }
}

/** Gives the view in which both windows were seen to show that moment. */
function waitUntilShown(truth: Truth) {
  // The whole block is repeated until all its checks pass in one go, each time with a fresh view,
  // so the returned view is the one that passed.
  return vi.waitFor(async () => {
    const view = await watcher.readView()
    expect(view.status).toMatchObject({ connected: true, buffering: false })
    expect(raceInState(view.state)).toEqual(raceInTruth(truth))

    const order = await timing
      .locator('[data-driver]')
      .evaluateAll((rows) => rows.map((row) => row.getAttribute('data-driver')))
    expect(order).toEqual(truth.cars.map(({ number }) => number))
    // The feed appends messages, so its newest is last, while the window lists the newest first.
    const newest = listEntries(view.state.RaceControlMessages?.Messages).at(-1)?.Message
    expect(await raceControl.getByRole('listitem').first().textContent()).toContain(newest)
    return view
  }, PATIENCE)
}

describe('a running race', () => {
  /** Lets the race run fast until every car has crossed the line, and then holds it still. */
  async function runLap() {
    const { control } = weekend
    const { sessionMs } = await control.getTruth()
    // At 60 times the normal speed, the two minutes awaited below pass in about two seconds.
    await control.setSpeed(60)
    await waitFor(
      'a lap',
      async () => (await control.getTruth()).sessionMs > sessionMs + 2 * MINUTE_MS,
    )
    // The race has to stand still before its truth is read, or the windows would chase a moving
    // target.
    await control.setSpeed(0)
    return waitUntilShown(await getSettledTruth(control))
  }

  test('connects again after its engine is killed, and keeps its lap times and its delay', async () => {
    timing = await app.openWindow('/live-timing')
    await waitUntilShown(await getSettledTruth(weekend.control))
    await setDelay(2100)
    const before = await runLap()
    const lapsSoFar = before.state.LapTimeSeries ?? {}
    expect(Object.keys(lapsSoFar)).toHaveLength(20)

    // The new engine can't connect meanwhile, so the notice is still there however late we look.
    await weekend.control.addFault({
      service: 'timing',
      path: 'negotiate',
      type: 'refuse',
      status: 503,
    })
    const { status, afterMs } = await killEngine()
    expect(status).toMatchObject({ connected: false, bufferingPhase: 'connecting' })
    expect(afterMs).toBeLessThan(2000)
    for (const page of [timing, raceControl]) await page.getByText('Connection lost.').waitFor()
    await weekend.control.clearFaults()

    await waitUntilShown(await getSettledTruth(weekend.control))
    const after = await runLap()
    // The first check demands that the laps from before the kill are still there, the second that
    // new ones have been added to them. Either alone would also pass for a history that was frozen
    // or replaced.
    expect(after).toMatchObject({ state: { LapTimeSeries: lapsSoFar }, delay: 2100 })
    expect(after.state.LapTimeSeries).not.toEqual(lapsSoFar)
    expect(await timing.getByLabel('Delay (ms)').inputValue()).toBe('2100')
  })

  test('is there for a window that opens again, without connecting anew', async () => {
    // Drops the statuses of the test before, so that an empty list at the end means that reopening
    // the window changed nothing about the connection.
    await watcher.takeStatuses()
    await timing.close()
    timing = await app.openWindow('/live-timing')
    await waitUntilShown(await getSettledTruth(weekend.control))
    // Commands keep their order: once this one has taken effect, so has the window's start command.
    await setDelay(2000)
    expect(await watcher.takeStatuses()).toEqual([])
  })
})

test('a replay goes on at its place after its engine is killed, paused or playing', async () => {
  const { recordedRace } = await weekend.control.getCalendar()
  const route = `/live-timing/replay/${recordedRace.path}`
  // The timing variable isn't set anew, so the keys below go to the window that the test before
  // left open. The test relies on the replay being shown there.
  await app.mainPage.evaluate((hash) => void window.open(`${location.pathname}#${hash}`), route)
  await press('Pause')
  await press('Playback speed')
  await timing.getByRole('menuitem', { name: '0.25×' }).click()

  const sessionMs = await weekend.control.findMoment('safetyCar')
  const truth = await getSettledTruth(weekend.control, sessionMs)
  // Replay positions count from the start of the feed, which begins FEED_LEAD_MS before the
  // session. A moment 600000 ms into the session is therefore sought at that lead plus 600000.
  const offset = FEED_LEAD_MS + sessionMs
  await watcher.command({ type: 'replay-seek', series: F1_SERIES, toTs: offset })
  await waitUntilShown(truth)

  expect((await killEngine()).status).toMatchObject({ connected: false, buffering: true })
  // While paused, the clock must come back with exactly the same offset, not merely near it.
  expect((await waitUntilShown(truth)).clock).toMatchObject({ paused: true, speed: 0.25, offset })

  // Taken before the key press, so the elapsed time below is never shorter than the time really
  // played.
  const playedAt = Date.now()
  await press('Play')
  await timing.getByRole('button', { name: 'Pause' }).waitFor()
  await killEngine()
  await vi.waitFor(async () => {
    const { status, clock } = await watcher.readView()
    expect([status?.connected, clock?.paused]).toEqual([true, false])
    // A missing clock counts as 0, which fails the next check and leads to another try.
    const playedMs = clock ? getCurrentTs(clock) - offset : 0
    expect(playedMs).toBeGreaterThan(0)
    // At quarter speed, 8 seconds after the press the replay may have advanced by at most 2000 ms.
    // More would mean that it jumped ahead during the restart.
    expect(playedMs).toBeLessThanOrEqual(0.25 * (Date.now() - playedAt))
  }, PATIENCE)
})
