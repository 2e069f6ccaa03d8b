import { startWeekend } from '../../weekend/weekend.ts'
import type { Benchmark } from '../support/benchmark.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

/** The first letter of each matches nearly every row, which is the most that a search can draw. */
const QUERIES = ['enable live sync', 'track map size', 'audio', 'latency']
const KEY_INTERVAL_MS = 150
const LONG_TASK_MS = 50

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({ weekend })
  try {
    const page = app.mainPage
    await page.keyboard.press('Control+Comma')
    await page.locator('[aria-label="Search settings"]:focus').waitFor()

    // The browser reports only tasks over 50 ms. A timer that can't run during a task sees them all.
    const longest = await page.evaluateHandle(() => {
      const gap = { ms: 0 }
      let lastTs = performance.now()
      setInterval(() => {
        gap.ms = Math.max(gap.ms, performance.now() - lastTs)
        lastTs = performance.now()
      }, 1)
      return gap
    })
    for (const query of QUERIES) {
      await page.keyboard.type(query, { delay: KEY_INTERVAL_MS })
      for (const _letter of query)
        await page.keyboard.press('Backspace', { delay: KEY_INTERVAL_MS })
    }
    return [
      {
        subject: "the page's longest pause while searches are typed and deleted",
        measured: await longest.evaluate(({ ms }) => ms),
        against: 'a long task',
        baseline: LONG_TASK_MS,
        unit: 'ms',
        aimBelow: 1,
      },
    ]
  } finally {
    await app.stop()
    await weekend.stop()
  }
}
