import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { FEED_LEAD_MS } from '../../weekend/session/calendar.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import type { Benchmark, Comparison } from '../support/benchmark.ts'
import { compareLongestTask, findProcessId, traceTasks } from '../support/longTasks.ts'
import { compareMainProcessLoad } from '../support/mainProcessLoad.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'
import { readPageProcessCosts } from './players/pageProcesses.ts'

const CONFIG = {
  ...TIMING_WINDOW_CONFIG,
  experimentalLiveTimingEngine: true,
  experimentalF1RaceTraceEnabled: true,
}
const WINDOWS = ['map', 'circle-of-doom', 'race-trace', 'lap-time-series']
/** On the second lap, every car is still running. */
const FULL_FIELD_MS = 100_000
const BEFORE_FLAG_MS = 240_000
const WARM_UP_MS = 4000
const MEASURED_MS = 10_000

const PLAIN_PAGE = `<!doctype html>
  <body style="margin: 0; overflow: hidden; background: #121212">
  <script>
    const dots = Array.from({ length: 20 }, () => document.body.appendChild(document.createElement('div')))
    for (const dot of dots) dot.style = 'position: absolute; width: 30px; height: 30px; border-radius: 50%; background: red; will-change: transform'
    requestAnimationFrame(function move(ms) {
      requestAnimationFrame(move)
      dots.forEach(({ style }, index) => {
        const angle = ms / 14000 + index / 9
        style.transform = 'translate(' + (385 + 350 * Math.cos(angle)) + 'px,' + (385 + 350 * Math.sin(angle)) + 'px)'
      })
    })
  </script>`

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({ weekend, config: CONFIG })
  try {
    const { recordedRace } = await weekend.control.getCalendar()
    const timing = await app.openWindow(`/live-timing/replay/${recordedRace.path}`)
    await timing.locator('[data-driver]').first().waitFor()

    await playFrom(timing, FULL_FIELD_MS)
    const againstDots = await compareWithPlainPage(app)

    await playFrom(timing, (await weekend.control.findMoment('chequeredFlag')) - BEFORE_FLAG_MS)
    const pages = new Map<string, Page>()
    for (const name of WINDOWS) pages.set(name, await app.openWindow(`/live-timing/${name}`))
    await sleep(WARM_UP_MS)
    const comparisons = [
      againstDots,
      await compareMainProcessLoad(app, 'the four windows', MEASURED_MS, 0.2),
    ]
    for (const [name, page] of pages) {
      const tasks = await traceTasks(page, () => sleep(MEASURED_MS))
      comparisons.push(...compareLongestTask(`the longest task of ${name}`, tasks))
    }
    return comparisons
  } finally {
    await app.stop()
    await weekend.stop()
  }
}

function playFrom(timing: Page, sessionMs: number): Promise<void> {
  return timing.evaluate((toTs) => {
    window.f1rv.ltEngine.command({ type: 'replay-seek', series: 'f1', toTs })
    window.f1rv.ltEngine.command({ type: 'replay-play', series: 'f1' })
  }, FEED_LEAD_MS + sessionMs)
}

/** Both run at the same time, in windows of the same kind, and move their markers on every frame. */
async function compareWithPlainPage(app: App): Promise<Comparison> {
  const map = await app.openWindow('/live-timing/map')
  await map.locator('[data-marker]').nth(19).waitFor()
  const plain = await app.openWindow('/live-timing/map-editor')
  const address = new URL('/plain-dots', plain.url()).href
  await plain.route(address, (route) =>
    route.fulfill({ contentType: 'text/html', body: PLAIN_PAGE }),
  )
  await plain.goto(address)
  await sleep(WARM_UP_MS)

  const [mapPid, plainPid] = [await findProcessId(map), await findProcessId(plain)]
  const before = await readPageProcessCosts(map)
  await sleep(MEASURED_MS)
  const after = await readPageProcessCosts(map)
  await Promise.all([map.close(), plain.close()])
  const cpuMsOf = (pid: number) =>
    (after.get(pid)?.cpuMs ?? Number.NaN) - (before.get(pid)?.cpuMs ?? Number.NaN)
  return {
    subject: "the CPU time of the map's process with 20 moving cars",
    measured: cpuMsOf(mapPid),
    against: 'a plain page that moves 20 dots',
    baseline: cpuMsOf(plainPid),
    unit: 'ms',
    aimBelow: 2,
  }
}
