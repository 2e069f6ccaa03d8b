import { cp, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { projectRoot, testBuildDir } from '../../scripts/paths.ts'

/** What a function has at hand when it runs in the fixture's main process. */
export interface MainScope {
  readonly electron: typeof Electron.CrossProcessExports
  readonly main: Electron.BrowserWindow
  readonly event: Electron.IpcMainInvokeEvent
  readonly url: string
  readonly folder: string
  readonly webPreferences: Electron.WebPreferences
  /** For listeners to note things in; it lasts from call to call. */
  readonly seen: unknown[]
}

declare global {
  /** In the fixture's pages. */
  const fixture: Electron.IpcRenderer
}

/** A build folder with the built shell and, in place of Ravelton, test/fixtures/shellApp. */
export async function buildShellFixture(): Promise<{ buildDir: string; remove(): Promise<void> }> {
  const buildDir = await mkdtemp(`${testBuildDir}-fixture-`)
  await cp(join(projectRoot, 'test/fixtures/shellApp'), buildDir, { recursive: true })
  for (const folder of ['shell', 'shell-page']) {
    await cp(join(testBuildDir, folder), join(buildDir, folder), { recursive: true })
  }
  const manifest = { name: 'fixture', version: '1.0.0', type: 'module', main: 'main.js' }
  await writeFile(join(buildDir, 'package.json'), JSON.stringify(manifest))
  return { buildDir, remove: () => rm(buildDir, { recursive: true, maxRetries: 5 }) }
}

/** Runs a function, which can't use variables from around it, in the main process behind `page`. */
export function inMain<Result, Argument = undefined>(
  page: Page,
  run: (scope: MainScope, argument: Argument) => Result,
  argument?: Argument,
): Promise<Awaited<Result>> {
  return page.evaluate((args) => fixture.invoke('run', ...args), [String(run), argument])
}
