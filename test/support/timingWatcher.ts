import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { build, type Rolldown } from 'vite'
import type { PageEngineCommand } from '../../shared/liveTiming/engineProtocol.ts'

export type TimingWatcher = Awaited<ReturnType<typeof watchTiming>>

let script: Promise<string> | undefined

/** Subscribes a window to all F1 topics through its bridge, and folds them there as the hooks do. */
export async function watchTiming(page: Page) {
  script ??= bundle(join(import.meta.dirname, 'timingWatcher.page.ts'))
  await page.evaluate(await script)
  return {
    // As JSON: the driver's own way of copying takes seconds for the state of a whole race.
    async readView(): Promise<typeof watchedTiming.view> {
      return JSON.parse(await page.evaluate(() => JSON.stringify(watchedTiming.view)))
    },
    /** Returns the statuses since the last call. */
    takeStatuses: () => page.evaluate(() => watchedTiming.statuses.splice(0)),
    /** Returns the folds since the last call. */
    takeFolds: () => page.evaluate(() => watchedTiming.folds.splice(0)),
    command: (command: PageEngineCommand) =>
      page.evaluate((sent) => window.f1rv.ltEngine.command(sent), command),
  }
}

async function bundle(entry: string): Promise<string> {
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, lib: { entry, name: 'watcher', formats: ['iife'] } },
  })
  const [{ output }] = built as [Rolldown.RolldownOutput]
  return output[0].code
}
