/*
 * Finds the main page's longest task while settings searches are typed and deleted letter by
 * letter. Tracing starts only after the search field is open and focused, so opening the settings
 * isn't part of the result.
 */
import { startWeekend } from '../../weekend/weekend.ts'
import type { Benchmark } from '../support/benchmark.ts'
import { compareLongestTask, traceTasks } from '../support/longTasks.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

/** The first letter of each matches nearly every row, which is the most that a search can draw. */
const QUERIES = ['enable live sync', 'track map size', 'audio', 'latency']
const KEY_INTERVAL_MS = 150

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({ weekend })
  try {
    const page = app.mainPage
    await page.keyboard.press('Control+Comma')
    // Keys pressed before the field has the focus would go elsewhere.
    await page.locator('[aria-label="Search settings"]:focus').waitFor()

    const tasks = await traceTasks(page, async () => {
      for (const query of QUERIES) {
        await page.keyboard.type(query, { delay: KEY_INTERVAL_MS })
        // One Backspace per letter empties the field, so the next query starts from the full list.
        for (const _letter of query)
          await page.keyboard.press('Backspace', { delay: KEY_INTERVAL_MS })
      }
    })
    return compareLongestTask("the page's longest task while searches are typed and deleted", tasks)
  } finally {
    await app.stop()
    await weekend.stop()
  }
}
