import { setTimeout as sleep } from 'node:timers/promises'
import { createCalendar, FEED_LEAD_MS } from '../../weekend/session/calendar.ts'
import { Recording } from '../../weekend/timing/recording.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import { startApp } from '../support/app.ts'
import type { Benchmark, Comparison } from '../support/benchmark.ts'
import { compareLongestTask, type TraceEvent, traceTasks } from '../support/longTasks.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

const MINUTE_MS = 60_000
/** Time to connect and to wait out the delay before the minute begins. */
const LEAD_MS = 6000

const LAYOUTS = [
  { id: 1, label: 'table', type: 'timing-table' },
  { id: 2, label: 'cards', type: 'dynamic-grid' },
]

export const measure: Benchmark = async () => {
  const startMs = (await findBusiestMinute()) - LEAD_MS
  const comparisons: Comparison[] = []
  for (const layout of LAYOUTS) {
    const tasks = await measureTasks(layout, startMs)
    const subject = `the page's longest task in the busiest minute, with the ${layout.label}`
    comparisons.push(...compareLongestTask(subject, tasks))
  }
  return comparisons
}

/** The session time from which the timing lines change the most. */
async function findBusiestMinute(): Promise<number> {
  const recording = new Recording(createCalendar('race', Date.now()).recordedRace)
  const lines = String(await recording.getFile('TimingData'))
    .trim()
    .split('\n')
  // Each line begins with its time, "01:02:03.456".
  const minutes = Map.groupBy(
    lines,
    (line) => 60 * Number(line.slice(0, 2)) + Number(line.slice(3, 5)),
  )
  const sizes = [...minutes].map(([minute, own]) => ({ minute, size: own.join().length }))
  const busiest = sizes.reduce((most, next) => (next.size > most.size ? next : most))
  return busiest.minute * MINUTE_MS - FEED_LEAD_MS
}

async function measureTasks(layout: object, startMs: number): Promise<TraceEvent[]> {
  const weekend = await startWeekend({ at: startMs, speed: 0, timingAuthorisation: false })
  const config = { ...TIMING_WINDOW_CONFIG, liveTimingLayouts: [layout] }
  const app = await startApp({ weekend, config })
  try {
    const page = await app.openWindow('/live-timing')
    await page.locator('[data-driver]').first().waitFor()
    await weekend.control.setSpeed(1)
    await sleep(LEAD_MS)
    return await traceTasks(page, () => sleep(MINUTE_MS))
  } finally {
    await app.stop()
    await weekend.stop()
  }
}
