import { afterEach, expect, test, vi } from 'vitest'
import {
  fetchRemoteConfigBriefly,
  type RemoteConfigSource,
  setRemoteConfigSource,
} from './remoteSource.ts'

afterEach(() => vi.useRealTimers())

const never = new Promise<never>(() => {})

test.each<[name: string, source: RemoteConfigSource, waitMs: number]>([
  ['answers', () => new Promise((resolve) => setTimeout(resolve, 300, {})), 300],
  ['fails', (onHostFailed) => new Promise(() => setTimeout(() => onHostFailed?.(), 200)), 200],
  ['is silent', () => never, 5000],
])('start-up goes on when the first host %s', async (_name, source, waitMs) => {
  vi.useFakeTimers({ now: 0 })
  setRemoteConfigSource(source)

  const wentOnAt = fetchRemoteConfigBriefly().then(() => Date.now())
  await vi.runAllTimersAsync()

  expect(await wentOnAt).toBe(waitMs)
})
