import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { invariant } from '../../shared/invariant.ts'
import type { Comparison } from './benchmark.ts'

export interface TraceEvent {
  readonly name: string
  readonly pid: number
  readonly tid: number
  /** From start to end, in microseconds. */
  readonly dur?: number
  /** The part of that in which the thread was running. */
  readonly tdur?: number
}

const LONG_TASK_MS = 50
const PAGE_MARK = 'traced-page'

/** The tasks of the page's thread while `work` runs. */
export function traceTasks(page: Page, work: () => Promise<unknown>): Promise<TraceEvent[]> {
  return traceOpening(page, () => work().then(() => page))
}

/** The process that runs the page. */
export async function findProcessId(page: Page): Promise<number> {
  const [task] = await traceTasks(page, () => sleep(200))
  return task?.pid ?? Number.NaN
}

/** The tasks of the page that `open` returns, from its very first. `anyPage` names the browser. */
export async function traceOpening(
  anyPage: Page,
  open: () => Promise<Page>,
): Promise<TraceEvent[]> {
  const session = await anyPage.context().browser()?.newBrowserCDPSession()
  invariant(session, 'The page belongs to a browser')
  const batches: unknown[][] = []
  session.on('Tracing.dataCollected', ({ value }) => batches.push(value))
  const includedCategories = ['disabled-by-default-devtools.timeline', 'blink.user_timing']
  await session.send('Tracing.start', {
    traceConfig: { includedCategories, excludedCategories: ['*'] },
  })
  const page = await open()
  await page.evaluate((name) => void performance.mark(name), PAGE_MARK)
  const completed = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve))
  await session.send('Tracing.end')
  await completed

  const events = batches.flat() as TraceEvent[]
  const mark = events.find(({ name }) => name === PAGE_MARK)
  return events.filter(
    ({ name, pid, tid }) => name === 'RunTask' && pid === mark?.pid && tid === mark.tid,
  )
}

/** The longest of the tasks against the limit of 50 ms, with and without its waits for a core. */
export function compareLongestTask(subject: string, tasks: readonly TraceEvent[]): Comparison[] {
  return [
    compareLongest(
      `${subject}, in CPU time`,
      tasks.map(({ tdur = 0 }) => tdur),
    ),
    compareLongest(
      `${subject}, with its waits for a core`,
      tasks.map(({ dur = 0 }) => dur),
    ),
  ]
}

function compareLongest(subject: string, microseconds: readonly number[]): Comparison {
  const measured = microseconds.reduce((longest, next) => Math.max(longest, next)) / 1000
  return {
    subject,
    measured,
    against: 'a long task',
    baseline: LONG_TASK_MS,
    unit: 'ms',
    aimBelow: 1,
  }
}
