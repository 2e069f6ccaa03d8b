import { readFile } from 'node:fs/promises'
import pidusage from 'pidusage'
import type { Page } from 'playwright-core'
import { invariant } from '../../../shared/invariant.ts'

export interface ProcessCosts {
  readonly memoryMegabytes: number
  readonly cpuMs: number
}

/** Returns the costs of each page process of the browser that shows `page`, by process id. */
export async function readPageProcessCosts(page: Page): Promise<Map<number, ProcessCosts>> {
  const session = await page.context().browser()?.newBrowserCDPSession()
  invariant(session, 'The page has no browser')
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  await session.detach()

  const costs = new Map<number, ProcessCosts>()
  for (const { id, type, cpuTime } of processInfo) {
    if (type !== 'renderer') continue
    // One that is just ending has no memory to read.
    const bytes = await readMemoryBytes(id).catch(() => Number.NaN)
    costs.set(id, { memoryMegabytes: bytes / 1e6, cpuMs: cpuTime * 1000 })
  }
  return costs
}

/** The resident size counts the browser's own code in every process, which would flatter a ratio. */
async function readMemoryBytes(pid: number): Promise<number> {
  if (process.platform !== 'linux') return (await pidusage(pid)).memory
  const summary = await readFile(`/proc/${pid}/smaps_rollup`, 'utf8')
  return Number(/^Pss:\s+(\d+) kB/m.exec(summary)?.[1]) * 1024
}
