/*
 * Measures what the header and the speedometer add to the processor time of four on-board players.
 * The same windows are measured twice, first with both shown and then with both switched off by
 * key, so the two sums cover the same processes. Which processes those are is only known at the
 * end, when the windows close and their ids vanish from the browser's list.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { sum } from '../../shared/numbers.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import type { Benchmark } from '../support/benchmark.ts'
import { CAMERAS, openCamera, showSpeedometer } from '../support/onBoard.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { openTiming, SYNC_CONFIG } from '../support/syncedWindows.ts'
import { waitFor } from '../support/waitFor.ts'
import { readPageProcessCosts } from './players/pageProcesses.ts'

const SETTLING_MS = 5000
const MEASURING_MS = 20_000

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({ weekend, config: SYNC_CONFIG })

  // Takes the difference of two readings for each process. One that started between them counts
  // from zero: an id with 900 ms afterwards and no earlier reading gives 900.
  async function measureCpuMs(): Promise<Map<number, number>> {
    await sleep(SETTLING_MS)
    const before = await readPageProcessCosts(app.mainPage)
    await sleep(MEASURING_MS)
    const after = await readPageProcessCosts(app.mainPage)
    return new Map([...after].map(([id, { cpuMs }]) => [id, cpuMs - (before.get(id)?.cpuMs ?? 0)]))
  }

  try {
    const { contentId } = (await weekend.control.getContent()).running
    await openTiming(app)
    const pages: Page[] = []
    for (const { channelId } of CAMERAS.slice(0, 4)) {
      const page = await openCamera(app, `/player-v2/${contentId}/${channelId}`)
      await showSpeedometer(page)
      await page.getByRole('img', { name: 'Speedometer' }).waitFor()
      pages.push(page)
    }
    // This has to come before the keys are pressed below, as nothing here brings the header back.
    const withHeader = await measureCpuMs()

    for (const page of pages) {
      // The key goes from the card to the plain header, and from there to none.
      await page.keyboard.press('t')
      await page.locator('[data-driver]').waitFor({ state: 'detached' })
      await page.keyboard.press('t')
      await page.getByRole('img', { name: 'Speedometer' }).waitFor({ state: 'detached' })
    }
    const without = await measureCpuMs()

    // The players' processes are those that end with them.
    await Promise.all(pages.map((page) => page.close()))
    const ids = await waitFor("the end of the players' processes", async () => {
      const left = await readPageProcessCosts(app.mainPage)
      const ended = [...without.keys()].filter((id) => !left.has(id))
      // False keeps the wait going until as many processes have gone as windows were closed.
      return ended.length === pages.length && ended
    })
    return [
      {
        subject: `processor time of four on-board players with header and speedometer in ${MEASURING_MS / 1000} s`,
        measured: sum(ids.map((id) => withHeader.get(id) ?? Number.NaN)),
        against: 'the same players without',
        baseline: sum(ids.map((id) => without.get(id) ?? Number.NaN)),
        unit: 'ms',
        aimBelow: 1.5,
      },
    ]
  } finally {
    await app.stop()
    await weekend.stop()
  }
}
