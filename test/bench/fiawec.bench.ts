/*
 * Measures the main process and the pages under a feed of 60 cars, first with the timing table
 * alone and then with the lap grid open too. Both stages wait for the content, warm up, measure
 * the load and trace the page, in that order. The table stays open throughout, so the second load
 * covers both windows.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { startWeekend } from '../../weekend/weekend.ts'
import { startApp } from '../support/app.ts'
import type { Benchmark } from '../support/benchmark.ts'
import { compareLongestTask, traceTasks } from '../support/longTasks.ts'
import { compareMainProcessLoad } from '../support/mainProcessLoad.ts'
import { CAR_COUNT, createLargeField } from './fiawec/largeField.ts'

const WARM_UP_MS = 4000
const MEASURED_MS = 15_000

/**
 * Split at white space below, so line breaks don't matter. Without the trim, the list would begin
 * and end with an empty name.
 */
const COLUMNS = `
  position position-in-category category-label driver-number driver-full-name driver-tla
  driver-first-name driver-last-name car-manufacturer team-name last-lap-time best-lap-time
  sector-1-time sector-2-time sector-3-time interval gap-to-leader laps-driven pit-stops best-lap-speed
`

const CONFIG = {
  fiawecShowPopoutWindowDialogOnStart: false,
  liveTimingLayouts: [
    {
      id: 1,
      label: 'Everything',
      type: 'fiawec-timing-table',
      fiawecTableColumns: COLUMNS.trim().split(/\s+/),
    },
  ],
}

export const measure: Benchmark = async () => {
  const weekend = await startWeekend({ fiawecFeed: createLargeField() })
  const app = await startApp({ weekend, config: CONFIG })
  try {
    const table = await app.openWindow('/fiawec/live-timing')
    // Counting starts at 0, so this waits for the 60th car and thus for a full table.
    await table
      .locator('[data-driver]')
      .nth(CAR_COUNT - 1)
      .waitFor()
    await sleep(WARM_UP_MS)
    const withTable = await compareMainProcessLoad(app, 'the table', MEASURED_MS, 0.1)
    // Tracing begins after the load is measured, which keeps its cost out of that figure.
    const tableTasks = await traceTasks(table, () => sleep(MEASURED_MS))

    const grid = await app.openWindow('/fiawec/live-timing/lap-time-series')
    await grid.getByRole('table').waitFor()
    await sleep(WARM_UP_MS)
    const withGrid = await compareMainProcessLoad(
      app,
      'the table and the lap grid',
      MEASURED_MS,
      0.1,
    )
    const gridTasks = await traceTasks(grid, () => scrollAbout(grid))

    return [
      withTable,
      withGrid,
      ...compareLongestTask("the table's longest task, with every column", tableTasks),
      ...compareLongestTask("the lap grid's longest task while it is scrolled", gridTasks),
    ]
  } finally {
    await app.stop()
    await weekend.stop()
  }
}

async function scrollAbout(grid: Page): Promise<void> {
  // Wheel events go to whatever lies under the pointer, so it has to be over the page first.
  await grid.mouse.move(400, 300)
  // Scrolls down and sideways at once, about 50 times in 15 seconds.
  for (const endTs = Date.now() + MEASURED_MS; Date.now() < endTs; ) {
    await grid.mouse.wheel(60, 240)
    await sleep(300)
  }
}
