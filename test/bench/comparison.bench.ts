/*
 * Measures how long the comparison window keeps its page busy while it opens, while the pointer
 * crosses its charts and while both sides follow running laps. The race stays paused for the first
 * two, so that the charts have no new data to draw, and is set going for the last. The moves are
 * therefore measured before the running laps, though they come last in the result.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { invariant } from '../../shared/invariant.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import { startApp } from '../support/app.ts'
import type { Benchmark, Comparison } from '../support/benchmark.ts'
import {
  COMPARISON_CONFIG,
  COMPARISON_ROUTE,
  choose,
  openPausedRace,
} from '../support/comparisonWindow.ts'
import { compareLongestTask, traceOpening, traceTasks } from '../support/longTasks.ts'

/** Late in the race, some twenty seconds into the leaders' lap. */
const POSITION_SECONDS = 4740
const RUNNING_MS = 20_000
const MOVES = 300
const FRAME_MS = 1000 / 60

export const measure: Benchmark = async () => {
  const weekend = await startWeekend({ speed: 0, timingAuthorisation: false })
  const app = await startApp({ weekend, config: COMPARISON_CONFIG })
  try {
    const timing = await openPausedRace(app, weekend, POSITION_SECONDS)
    const opening = await traceOpening(timing, async () => {
      const opened = await app.openWindow(COMPARISON_ROUTE)
      // A locator's search would count among the page's tasks, and takes longer than this.
      await opened.waitForFunction(() => document.querySelector('main section'), null, {
        polling: 100,
        timeout: 90_000,
      })
      return opened
    })
    // Looks the page up by its route, since the traced opening hands back its trace and not the
    // page.
    const page = await app.waitForWindow(COMPARISON_ROUTE)
    const moving = await measureMoves(page)

    await choose(page, 'Compare', 'Lap', /^Current lap/)
    await timing.getByRole('button', { name: 'Play', exact: true }).press('Enter')
    // This text shows that both sides have reached running laps, so the trace that follows holds
    // nothing of the switch.
    await page.getByText(/ and .* still on this lap/).waitFor({ timeout: 120_000 })
    const running = await traceTasks(page, () => sleep(RUNNING_MS))

    return [
      ...compareLongestTask('the longest task from opening the window to the consensus', opening),
      ...compareLongestTask('the longest task with both sides on running laps', running),
      ...moving,
    ]
  } finally {
    // Runs after a failed or timed-out step too, and stops the app before the weekend it was
    // started with.
    await app.stop()
    await weekend.stop()
  }
}

async function measureMoves(page: Page): Promise<Comparison[]> {
  const chart = await page.getByRole('img', { name: 'Speed' }).boundingBox()
  invariant(chart, 'The speed chart is drawn')
  // A share of 0 is the chart's left edge and 1 its right: for a chart at 100 that is 600 wide,
  // 0.5 gives 400.
  const moveTo = (share: number) => page.mouse.move(chart.x + share * chart.width, chart.y + 40)
  // The tooltip is brought up before anything is observed or traced, so its first appearance
  // doesn't count.
  await moveTo(0)
  await page.getByRole('tooltip').waitFor()

  // The list stays in the page and the observer goes on filling it. The handle lets the length be
  // read after the moves.
  const redrawn = await page.evaluateHandle(() => {
    const changes: MutationRecord[] = []
    const observer = new MutationObserver((records) => changes.push(...records))
    for (const drawing of document.querySelectorAll('svg:has([data-side], clipPath, pattern)')) {
      observer.observe(drawing, { subtree: true, attributes: true, childList: true })
    }
    return changes
  })
  const tasks = await traceTasks(page, async () => {
    for (let move = 1; move <= MOVES; move++) await moveTo(move / MOVES)
  })

  // Trace durations are in microseconds. Tasks that add up to 150,000 make 150 ms, or 0.5 ms for
  // each of 300 moves.
  return [
    {
      subject: `the page's CPU time for a move of the pointer over the charts (mean of ${MOVES})`,
      measured: tasks.reduce((sum, { tdur = 0 }) => sum + tdur, 0) / 1000 / MOVES,
      against: 'a frame',
      baseline: FRAME_MS,
      unit: 'ms',
      aimBelow: 0.25,
    },
    {
      subject: 'changes to the charts meanwhile',
      measured: await redrawn.evaluate((changes) => changes.length),
      against: 'none',
      baseline: 0,
      unit: 'changes',
      aimBelow: 1,
      mayEqualAim: true,
    },
  ]
}
