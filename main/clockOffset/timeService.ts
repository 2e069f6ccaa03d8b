import { net } from 'electron'
import type { ClockSample } from '../../shared/clockOffset.ts'
import { withDeadline } from '../../shared/deadline.ts'
import { notNull } from '../../shared/notNull.ts'
import { globalConfig } from '../config/store.ts'
import { getIdentityHeaders } from '../network/identity.ts'

const SAMPLES_PER_MEASUREMENT = 5
const REQUEST_TIMEOUT_MS = 5000

/** Asks the maker's time service several times, one after another, and gives the samples that came back. */
export async function takeSamples(): Promise<ClockSample[]> {
  const samples: (ClockSample | undefined)[] = []
  while (samples.length < SAMPLES_PER_MEASUREMENT) {
    // One lost sample is no news; the measurement reports when all are.
    samples.push(await withDeadline(REQUEST_TIMEOUT_MS, takeSample).catch(() => undefined))
  }
  return samples.filter(notNull)
}

async function takeSample(signal: AbortSignal): Promise<ClockSample | undefined> {
  const url = new URL('/api/v1/time.json', globalConfig.f1rvAPIEndpoint)
  // An address that no cache has seen.
  url.searchParams.set('t', `${Date.now()}-${Math.random().toString(36).slice(2)}`)
  const headers = { ...getIdentityHeaders(), 'cache-control': 'no-cache' }

  const requestedAt = Date.now()
  const response = await net.fetch(url.href, { headers, signal, credentials: 'omit' })
  const receivedAt = Date.now()
  const body = await response.text()
  if (!response.ok) return undefined

  const serverTime = Date.parse(JSON.parse(body).now)
  return Number.isNaN(serverTime) ? undefined : { requestedAt, receivedAt, serverTime }
}
