import { afterAll, afterEach, expect, vi } from 'vitest'
import { services } from '../../shared/services.ts'
import type { RequestPattern } from '../../weekend/frame/faults.ts'
import { startWeekend } from '../../weekend/weekend.ts'

/** Points the modules of this test file at a weekend, which behaves again after each test. */
export async function startAccountServices() {
  const weekend = await startWeekend()
  const { control } = weekend
  Object.assign(services, weekend.services)

  afterAll(weekend.stop)
  afterEach(async () => {
    vi.useRealTimers()
    await control.clearFaults()
    await control.clearRequests()
  })

  const countRequests = async (pattern: RequestPattern) =>
    (await control.getRequests(pattern)).length

  /** Starts `action`, does `meanwhile` while its request waits at the service, then lets it finish. */
  async function interrupt<Result>(
    pattern: RequestPattern,
    action: () => Promise<Result>,
    meanwhile: () => Promise<unknown>,
  ): Promise<Result> {
    await control.clearRequests()
    await control.addFault({ ...pattern, type: 'stall', times: 1 })
    const outcome = action()
    await expect.poll(() => countRequests(pattern), { timeout: 9000 }).toBe(1)
    await meanwhile()
    await control.clearFaults()
    return outcome
  }

  return { ...weekend, countRequests, interrupt }
}
