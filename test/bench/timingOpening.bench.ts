import type { Page } from 'playwright-core'
import { startWeekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { type Benchmark, median } from '../support/benchmark.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

const OPENINGS = 7
const FIELD_SIZE = 20

export const measure: Benchmark = async () => {
  const weekend = await startWeekend({ at: 'pitStop', timingAuthorisation: false })
  const app = await startApp({ weekend, config: TIMING_WINDOW_CONFIG })
  try {
    // The first window starts the feed and waits out the delay.
    let page = await openTimingWindow(app)
    const durationsMs = []
    while (durationsMs.length < OPENINGS) {
      await page.close()
      const askedAt = performance.now()
      page = await openTimingWindow(app)
      durationsMs.push(performance.now() - askedAt)
    }
    return [
      {
        subject: `from asking for the timing window to the whole field on screen, while the engine follows the race (median of ${OPENINGS})`,
        measured: median(durationsMs),
        against: 'a second',
        baseline: 1000,
        unit: 'ms',
        aimBelow: 1,
      },
    ]
  } finally {
    await app.stop()
    await weekend.stop()
  }
}

async function openTimingWindow(app: App): Promise<Page> {
  const page = await app.openWindow('/live-timing')
  // Looks at every frame, where a locator would look ever more rarely.
  await page.waitForFunction(
    (size) => document.querySelectorAll('[data-driver]').length === size,
    FIELD_SIZE,
  )
  return page
}
