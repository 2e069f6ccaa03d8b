/*
 * Measures the processor time that a timing window, a comparison and an on-board player take
 * during 30 seconds of a live race. The race runs fast until there are laps to compare and returns
 * to normal speed before the last two windows open. The costs of the page processes are then read
 * twice and matched to the windows by process id.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { startWeekend } from '../../weekend/weekend.ts'
import type { Benchmark } from '../support/benchmark.ts'
import { COMPARISON_CONFIG, COMPARISON_ROUTE } from '../support/comparisonWindow.ts'
import { findProcessId } from '../support/longTasks.ts'
import { CAMERAS, openCamera, showSpeedometer } from '../support/onBoard.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { openTiming, SYNC_CONFIG } from '../support/syncedWindows.ts'
import { readPageProcessCosts } from './players/pageProcesses.ts'

const FAST = 15
/** A comparison needs whole laps of two cars. */
const LAPS_MS = 240_000
const SETTLING_MS = 10_000
const MEASURED_MS = 30_000

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({
    weekend,
    config: { ...COMPARISON_CONFIG, ...SYNC_CONFIG },
  })
  try {
    const { contentId } = (await weekend.control.getContent()).running
    const timing = await openTiming(app)
    await weekend.control.setSpeed(FAST)
    // Four minutes of racing pass in 240,000 / 15 = 16,000 ms.
    await sleep(LAPS_MS / FAST)
    await weekend.control.setSpeed(1)
    const comparison = await app.openWindow(COMPARISON_ROUTE)
    await comparison.getByRole('img', { name: 'Speed' }).waitFor()
    const player = await openCamera(app, `/player-v2/${contentId}/${CAMERAS[0]?.channelId}`)
    await showSpeedometer(player)
    // The aims are half of what the windows took while they were sent a clock at every tick.
    const windows: [name: string, page: Page, aimBelow: number][] = [
      ['the timing window', timing, 0.07],
      ['a comparison', comparison, 0.03],
      ['an on-board player', player, 0.06],
    ]
    const pids = new Map<Page, number>()
    // The processes are looked up before the settling time, so that this work is over when the
    // first costs are read.
    for (const [, page] of windows) pids.set(page, await findProcessId(page))

    await sleep(SETTLING_MS)
    const before = await readPageProcessCosts(app.mainPage)
    await sleep(MEASURED_MS)
    const after = await readPageProcessCosts(app.mainPage)
    return windows.map(([name, page, aimBelow]) => {
      // A process that is missing from a reading gives NaN, which makes the difference NaN too
      // instead of a believable number. With 1200 ms before and 2700 ms after, the window took
      // 1500 ms.
      const cpuMsIn = (costs: typeof before) => costs.get(pids.get(page) ?? 0)?.cpuMs ?? Number.NaN
      return {
        subject: `processor time of ${name} in a live race`,
        measured: cpuMsIn(after) - cpuMsIn(before),
        against: 'the time that passed',
        baseline: MEASURED_MS,
        unit: 'ms',
        aimBelow,
      }
    })
  } finally {
    await app.stop()
    await weekend.stop()
  }
}
