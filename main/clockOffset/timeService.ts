import type { ClockSample } from '../../shared/clockOffset.ts'
import { readServerTime, TIME_DOCUMENT_PATH } from '../../shared/maker/time.ts'
import { notNull } from '../../shared/notNull.ts'
import { request } from '../../shared/request.ts'
import { globalConfig } from '../config/store.ts'
import { makerClient } from '../network/makerClient.ts'

const SAMPLES_PER_MEASUREMENT = 5
const REQUEST_TIMEOUT_MS = 5000

/** Asks the maker's time service several times, one after another, and gives the samples that came back. */
export async function takeSamples(): Promise<ClockSample[]> {
  const samples: (ClockSample | undefined)[] = []
  while (samples.length < SAMPLES_PER_MEASUREMENT) {
    // One lost sample is no news; the measurement reports when all are.
    samples.push(await takeSample().catch(() => undefined))
  }
  return samples.filter(notNull)
}

async function takeSample(): Promise<ClockSample | undefined> {
  const url = new URL(TIME_DOCUMENT_PATH, globalConfig.f1rvAPIEndpoint)
  // An address that no cache has seen.
  url.searchParams.set('t', `${Date.now()}-${Math.random().toString(36).slice(2)}`)
  const options = {
    client: makerClient,
    timeoutMs: REQUEST_TIMEOUT_MS,
    headers: { 'cache-control': 'no-cache' },
  }

  const requestedAt = Date.now()
  return request(url, options, async (response) => {
    const receivedAt = Date.now()
    const body = await response.text()
    if (!response.ok) return undefined

    const serverTime = readServerTime(JSON.parse(body))
    return Number.isNaN(serverTime) ? undefined : { requestedAt, receivedAt, serverTime }
  })
}
