import { readFile } from 'node:fs/promises'
import pidusage from 'pidusage'
import type { Page } from 'playwright-core'
import { invariant } from '../../../shared/invariant.ts'

export interface ProcessCosts {
  readonly memoryMegabytes: number
  readonly cpuMs: number
}

/** The sum over all page processes of the browser that shows `page`. */
export async function readPageProcessCosts(page: Page): Promise<ProcessCosts> {
  const session = await page.context().browser()?.newBrowserCDPSession()
  invariant(session, 'The page has no browser')
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()

  const pages = processInfo.filter(({ type }) => type === 'renderer')
  const bytes = await Promise.all(pages.map(({ id }) => readMemoryBytes(id)))
  return {
    memoryMegabytes: sum(bytes) / 1e6,
    cpuMs: sum(pages.map(({ cpuTime }) => cpuTime)) * 1000,
  }
}

export function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0)
}

/** The resident size counts the browser's own code in every process, which would flatter a ratio. */
async function readMemoryBytes(pid: number): Promise<number> {
  if (process.platform !== 'linux') return (await pidusage(pid)).memory
  const summary = await readFile(`/proc/${pid}/smaps_rollup`, 'utf8')
  return Number(/^Pss:\s+(\d+) kB/m.exec(summary)?.[1]) * 1024
}
