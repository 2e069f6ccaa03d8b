/*
 * Checks that `checkArchiveAccess` turns every tried answer, failure and silence into an outcome
 * instead of throwing, and what it sends on the way. Electron's `fetch` is replaced by a spy that
 * each test gives its own answer, so nothing reaches the network.
 */
import { afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { DEFAULT_ARCHIVE_ACCESS_CHECK_PATH as path } from '../../shared/liveTiming/archiveAccess.ts'
import { net } from '../../test/support/fakeElectron.ts'
import { setLoginSessionCookie } from '../auth/f1tv/cookies.ts'
import { updateConfig } from '../config/store.ts'
import { checkArchiveAccess } from './archiveAccessCheck.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const request = vi.spyOn(net, 'fetch')
afterEach(() => request.mockReset())

// Must run before the group below, whose `beforeAll` stores a token that is never removed.
test('without a sign-in nothing is asked', async () => {
  expect(await checkArchiveAccess()).toEqual({ outcome: 'signed_out', path })
  expect(request).not.toHaveBeenCalled()
})

describe('with a sign-in', () => {
  beforeAll(() => setLoginSessionCookie('the-token'))

  // The status alone doesn't settle a 403: the body tells a blocked request from another refusal.
  test.each([
    [200, '{}', 'ok'],
    [401, '', 'token_rejected'],
    [403, 'Request blocked.', 'blocked'],
    [403, 'AccessDenied', 'http_error'],
  ])('the answer %i "%s" is "%s"', async (httpStatus, body, outcome) => {
    request.mockResolvedValue(new Response(body, { status: httpStatus }))
    expect(await checkArchiveAccess()).toEqual({ outcome, httpStatus, path })
    expect(request.mock.lastCall?.[1]?.headers).toHaveProperty('Authorization', 'Bearer the-token')
  })

  test('the request has no header that would hold it to CORS', async () => {
    request.mockResolvedValue(new Response())
    await checkArchiveAccess()
    // `Headers` finds names in any case and gives null for one that is absent.
    const headers = new Headers(request.mock.lastCall?.[1]?.headers)
    expect([headers.get('origin'), headers.get('sec-fetch-mode')]).toEqual([null, null])
  })

  test('a silent archive is given up after 20 s', async () => {
    vi.useFakeTimers()
    onTestFinished(() => void vi.useRealTimers())
    const asked = Promise.withResolvers<void>()
    // This promise never settles, so only the time limit can end the request.
    request.mockImplementation(() => new Promise(() => asked.resolve()))
    const result = checkArchiveAccess()
    // The token is read asynchronously before the request starts. Moving the clock earlier could
    // use up the 20 s before there is a timer to fire.
    await asked.promise
    await vi.advanceTimersByTimeAsync(20_000)
    expect(await result).toMatchObject({ outcome: 'network_error' })
    expect(request.mock.lastCall?.[1]?.signal?.aborted).toBe(true)
  })

  test('a failure without an answer is told without the token', async () => {
    // The error repeats the token, as a network error might, to show that it is cut out of the
    // result.
    request.mockRejectedValue(new Error('could not send the-token'))
    const error = 'could not send [redacted]'
    expect(await checkArchiveAccess()).toEqual({ outcome: 'network_error', error, path })
  })

  // Only the first is a plain path within the archive. A step upwards, a leading slash or a query
  // makes the check use the default path.
  test.each([
    ['2024/a/b.jsonStream', '2024/a/b.jsonStream'],
    ['2024/../../account', path],
    ['/account', path],
    ['a?redirect=b', path],
  ])('the configured path "%s" asks for "%s"', async (liveTimingArchiveCheckPath, asked) => {
    await updateConfig({ liveTimingArchiveCheckPath })
    request.mockResolvedValue(new Response())
    await checkArchiveAccess()
    expect(new URL(String(request.mock.lastCall?.[0])).pathname).toBe(`/static/${asked}`)
  })
})
