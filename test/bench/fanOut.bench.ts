/*
 * Measures how long a live tick takes to reach the slowest of ten race-control windows, and the
 * main process's CPU time while three overlays are open in a separate browser. Commands go through
 * the first window's watcher, but the folds come from all of them and are matched by the time of
 * their tick. The feed must be running and the overlays loaded before the warm-up, after which two
 * process samples enclose the measured time.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import pidusage from 'pidusage'
import { type Browser, chromium } from 'playwright-core'
import { ensureChromium } from '../../scripts/chromium.ts'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { type Benchmark, median } from '../support/benchmark.ts'
import { type TimingWatcher, watchTiming } from '../support/timingWatcher.ts'
import { waitFor } from '../support/waitFor.ts'

const WINDOW_COUNT = 10
const OVERLAY_COUNT = 3
const WARM_UP_MS = 5000
const MEASURED_MS = 20_000
const FIRST_DELAY_MS = 5000
/** Windows are told the time of a live tick only when the clock jumps, so the delay shrinks a little, over and over. */
const JUMP_MS = 50
const JUMP_INTERVAL_MS = 500
const FRAME_MS = 17

export const measure: Benchmark = async () => {
  const weekend = await startWeekend({ at: 'pitStop', timingAuthorisation: false })
  const app = await startApp({ weekend })
  const broadcaster = await chromium.launch({ executablePath: ensureChromium() })
  try {
    const watchers = await openRaceControlWindows(app)
    const { liveTiming, f1LivetimingProxyBaseURL } = weekend.services
    const config = { liveFeedSource: `${liveTiming}/signalr`, f1LivetimingProxyBaseURL }
    await watchers[0]?.command({ type: 'start-live', series: F1_SERIES, config })
    await setDelay(watchers, FIRST_DELAY_MS)
    // A first fold shows that live data has reached a window before the overlays open.
    await waitFor('the race', async () => (await watchers[0]?.takeFolds())?.at(0))
    await openOverlays(app, broadcaster)
    await sleep(WARM_UP_MS)

    // The CPU times count from the start of the process, so the measured cost is the difference of
    // two samples. Their timestamps also decide which ticks count.
    const before = await pidusage(app.pid)
    // Makes 40 jumps in 20 seconds, which takes the delay from 5000 ms down to 3000 ms.
    for (let jumps = 1; jumps * JUMP_INTERVAL_MS <= MEASURED_MS; jumps++) {
      await setDelay(watchers, FIRST_DELAY_MS - jumps * JUMP_MS)
      await sleep(JUMP_INTERVAL_MS)
    }
    const after = await pidusage(app.pid)
    const delaysMs = await readFanOutDelays(watchers, before.timestamp, after.timestamp)
    return [
      {
        subject: `from the tick that folds a live message to the fold in the last of ${WINDOW_COUNT} windows (median of ${delaysMs.length})`,
        measured: median(delaysMs),
        against: 'one frame',
        baseline: FRAME_MS,
        unit: 'ms',
        aimBelow: 1,
      },
      {
        subject: "the main process's CPU time meanwhile, with three overlays polling",
        measured: after.ctime - before.ctime,
        against: 'the time that passed',
        baseline: after.timestamp - before.timestamp,
        unit: 'ms',
        aimBelow: 0.2,
      },
    ]
  } finally {
    // Drops the samples that pidusage remembers between calls.
    pidusage.clear()
    await broadcaster.close()
    await app.stop()
    await weekend.stop()
  }
}

async function openRaceControlWindows(app: App): Promise<TimingWatcher[]> {
  const watchers = []
  // The windows open one after another, because each is awaited before the next is asked for.
  while (watchers.length < WINDOW_COUNT) {
    watchers.push(await watchTiming(await app.openWindow('/live-timing/race-control')))
  }
  return watchers
}

/**
 * Takes the whole list but commands through its first watcher. With an empty list nothing is sent.
 */
async function setDelay([watcher]: readonly TimingWatcher[], delayMs: number): Promise<void> {
  await watcher?.command({ type: 'set-user-delay', series: F1_SERIES, delayMs })
}

async function openOverlays(app: App, browser: Browser): Promise<void> {
  for (let opened = 0; opened < OVERLAY_COUNT; opened++) {
    const page = await browser.newPage()
    // The leading slash replaces the main page's path and keeps its origin.
    await page.goto(new URL('/stream_overlay/', app.mainPage.url()).href)
    await page.locator('[data-driver]').first().waitFor()
  }
}

/** For each tick in that time which brought a delta and a clock, how long the slowest window took. */
async function readFanOutDelays(
  watchers: readonly TimingWatcher[],
  fromTs: number,
  toTs: number,
): Promise<number[]> {
  // The method is taken off its watcher and called alone, so it must not depend on `this`.
  const folds = (await Promise.all(watchers.map(({ takeFolds }) => takeFolds()))).flat()
  // Folds at 1004, 1009 and 1006 of a tick at 1000 give 9 ms. Ticks from the warm-up fall outside
  // the two timestamps and are dropped.
  return [...Map.groupBy(folds, ({ tickAt }) => tickAt)]
    .filter(([tickAt]) => tickAt >= fromTs && tickAt <= toTs)
    .map(([tickAt, own]) => Math.max(...own.map(({ foldedAt }) => foldedAt)) - tickAt)
}
