/*
 * Measures on a fake clock how long `fetchRemoteConfigAtStart` holds up the start, depending on
 * how the remote source behaves.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  fetchRemoteConfigAtStart,
  type RemoteConfigSource,
  setRemoteConfigSource,
} from './remoteSource.ts'

afterEach(() => vi.useRealTimers())

const never = new Promise<never>(() => {})

/**
 * The host fails at 200 ms but the promise settles at 60 s, so the measured wait tells which of
 * the two ended it.
 */
const fail: RemoteConfigSource = (onHostFailed) => {
  setTimeout(() => onHostFailed?.(), 200)
  return new Promise((resolve) => setTimeout(resolve, 60_000))
}

test.each<[name: string, source: RemoteConfigSource, waitMs: number, isRetired: boolean]>([
  ['answers', () => new Promise((resolve) => setTimeout(resolve, 300, {})), 300, false],
  ['fails', fail, 200, false],
  ['is silent', () => never, 5000, false],
  ['fails, but waits for the others in a retired version', fail, 60_000, true],
])('start-up goes on when the first host %s', async (_name, source, waitMs, isRetired) => {
  vi.useFakeTimers({ now: 0 })
  setRemoteConfigSource(source)

  // The time is taken inside `then`, as running all timers moves the clock on to the last of them.
  const wentOnAt = fetchRemoteConfigAtStart(isRetired).then(() => Date.now())
  await vi.runAllTimersAsync()

  expect(await wentOnAt).toBe(waitMs)
})
