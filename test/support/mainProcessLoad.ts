import { setTimeout as sleep } from 'node:timers/promises'
import pidusage from 'pidusage'
import type { App } from './app.ts'
import type { Comparison } from './benchmark.ts'

/** The share of a core that the main process takes over the next `durationMs`. */
export async function compareMainProcessLoad(
  app: App,
  windows: string,
  durationMs: number,
  aimBelow: number,
): Promise<Comparison> {
  const before = await pidusage(app.pid)
  await sleep(durationMs)
  const after = await pidusage(app.pid)
  pidusage.clear()
  return {
    subject: `the main process's CPU time with ${windows}`,
    measured: after.ctime - before.ctime,
    against: 'the time that passed',
    baseline: after.timestamp - before.timestamp,
    unit: 'ms',
    aimBelow,
  }
}
