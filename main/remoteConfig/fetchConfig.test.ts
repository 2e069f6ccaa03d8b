/*
 * Tests the fetching of the remote configuration against local services that can be told what to
 * answer and when to fail, and the timer that repeats it. Before a test the open player limit is
 * set to 9, while the served answer says 3, so the limit tells whether an answer was applied.
 * Pauses and periods run on fake timers.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { services } from '../../shared/services.ts'
import { app } from '../../test/support/fakeElectron.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import { setRemoteConfigSource } from '../config/remoteSource.ts'
import { globalConfig, setOTAConfig, setRawConfig } from '../config/store.ts'
import { fetchAuthoritativeConfig } from './fetchConfig.ts'
import { startAuthoritiveConfigTimer } from './refreshTimer.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

/**
 * Awaited at the top level because the constants below are taken from the running services.
 */
const weekend = await startWeekend()
const { control } = weekend
const { f1rvAPIEndpoint, authoritativeHostnames, devOtaKeys } = weekend.services
Object.assign(services, { devOtaKeys })
afterAll(() => weekend.stop())

const ANSWER = { default_config: {}, override_config: { openPlayerLimit: 3 } }

beforeEach(async () => {
  // The request's path begins with a slash, so it replaces '/dropped' and the request still
  // reaches the service.
  await setRawConfig({ f1rvAPIEndpoint: `${f1rvAPIEndpoint}/dropped`, authoritativeHostnames })
  await setOTAConfig({ override_config: { openPlayerLimit: 9 } })
  await control.clearRequests()
  // Only the timers are faked. Date stays real, so the signature's age is judged by the true
  // clock, and queueMicrotask stays real for fetchWithoutPauses.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  setRemoteConfigSource(undefined)
  app.isPackaged = false
})

/** Lets each pause pass as soon as it has begun. */
function fetchWithoutPauses() {
  // The callback runs just before the pause begins. Advancing the clock right there would come too
  // early, so it is put off to a microtask, by which time sleep has been called and its 30 seconds
  // can pass.
  return fetchAuthoritativeConfig(() => queueMicrotask(() => vi.advanceTimersByTime(30_000)))
}

test('after a failing host the next one is asked, with the tier and the sorted flags', async () => {
  await setRawConfig({ f1rvAPIEndpoint, authoritativeHostnames, otaConfigFeatureFlags: ['b', 'a'] })
  await control.setRemoteConfig(ANSWER)
  // The fault is used up by the first host's one request, so the answer has to come from the
  // second.
  await control.addFault({ service: 'maker', type: 'refuse', status: 503, times: 1 })

  expect(await fetchWithoutPauses()).toEqual(ANSWER)

  expect(globalConfig.openPlayerLimit).toBe(3)
  const [request] = await control.getRequests({ service: 'makerReserve' })
  // The flags 'b' and 'a' arrive as a%2Cb: sorted, joined with a comma and escaped.
  expect(request?.url).toMatch(/\/2\.12\.0\?f1tv_entitlement=ANONYMOUS&features=a%2Cb$/)
})

// In the last column 3 means that the answer was applied and 9 that the old limit stayed.
test.each<
  [
    name: string,
    flaw: 'unsigned' | 'tampered' | undefined,
    packaged: boolean,
    allow: string,
    limit: number,
  ]
>([
  ['a tampered answer is refused', 'tampered', false, '', 9],
  ['an unsigned one is taken where a developer allows it', 'unsigned', false, '1', 3],
  ['only "1" allows it', 'unsigned', false, 'true', 9],
  ['a packaged build never takes it', 'unsigned', true, '1', 9],
  ['a packaged build distrusts the development keys', undefined, true, '', 9],
])('%s', async (_name, flaw, isPackaged, allow, limit) => {
  const warn = vi.spyOn(console, 'warn')
  app.isPackaged = isPackaged
  vi.stubEnv('RV_OTA_ALLOW_UNSIGNED', allow)
  await control.setRemoteConfig(ANSWER, flaw)

  const answer = await fetchWithoutPauses()

  const isTaken = limit === 3
  expect([answer, globalConfig.openPlayerLimit]).toEqual([isTaken ? ANSWER : undefined, limit])
  const rejection = [expect.stringMatching(/^Rejected authoritative config from localhost: /)]
  // A refusal doesn't end the search: both hosts are asked, and each refused answer leaves one
  // warning.
  expect(warn.mock.calls).toEqual(isTaken ? [] : [rejection, rejection])
})

test('the refresh follows a changed pace, and stops for good', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const source = vi.fn(async () => undefined)
  setRemoteConfigSource(source)
  const stop = startAuthoritiveConfigTimer()
  await setOTAConfig({ override_config: { otaConfigFetchInterval: 1000, otaConfigFetchJitter: 0 } })

  // The changed setting doesn't touch the running timer, which still fires at 135,000 ms. Only
  // after that fetch is the new pace of 1000 ms taken up, so 2000 ms more bring the count to 3.
  await vi.advanceTimersByTimeAsync(134_999)
  expect(source).toHaveBeenCalledTimes(0)
  await vi.advanceTimersByTimeAsync(1 + 2000)
  expect(source).toHaveBeenCalledTimes(3)

  // The old pace brings the fourth call, after which the long interval is noticed. Uncapped, Node
  // would run such a timer every millisecond and the count would soar within the 200 seconds.
  await setOTAConfig({ override_config: { otaConfigFetchInterval: 2 ** 31 } })
  await vi.advanceTimersByTimeAsync(200_000)
  expect(source).toHaveBeenCalledTimes(4)

  stop()
  await vi.advanceTimersByTimeAsync(2 ** 31)
  expect(source).toHaveBeenCalledTimes(4)
})
