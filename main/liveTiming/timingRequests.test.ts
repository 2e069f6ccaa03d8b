/*
 * Checks which headers a request to a timing host ends up with, first without a login cookie and
 * then with one.
 */
import { beforeAll, describe, expect, test, vi } from 'vitest'
import { LIVETIMING_DEFAULT_DOMAIN as host } from '../../shared/liveTiming/sources.ts'
import { services } from '../../shared/services.ts'
import { setLoginSessionCookie } from '../auth/f1tv/cookies.ts'
import { handleLiveTimingRequest } from './timingRequests.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

type RequestHeaders = Record<string, string>

/**
 * Expected for a web socket, which gets no Referer; other requests get `WEBSITE`.
 */
const SOCKET = { Cookie: 'a=1', Origin: services.sportWebsite, 'Sec-Fetch-Site': 'same-site' }
const WEBSITE = { ...SOCKET, Referer: `${services.sportWebsite}/` }

function headersFor(url: string, own: RequestHeaders = {}): Promise<RequestHeaders> {
  // The lower-case names show that headers are replaced whatever their case, while the cookie is
  // kept.
  const requestHeaders = { Cookie: 'a=1', referer: 'http://localhost', origin: 'null', ...own }
  return new Promise((resolve) =>
    handleLiveTimingRequest({ url, requestHeaders }, (answer) => resolve(answer.requestHeaders)),
  )
}

test('signed out, an archive request still goes out', async () => {
  expect(await headersFor(`https://${host}/static/a`)).toEqual(WEBSITE)
})

describe('signed in', () => {
  // Runs after the signed-out test above. Nothing removes the cookie again, so tests without a
  // login have to come before this block.
  beforeAll(() => setLoginSessionCookie('token'))

  // The token is added only over https, on the default port and for a path under `/static/`. A
  // mention of that path in the query isn't enough, and a request's own authorization is left
  // alone.
  test.each<[url: string, own: RequestHeaders, expected: RequestHeaders]>([
    [`https://uat-${host}/static/a`, {}, { ...WEBSITE, Authorization: 'Bearer token' }],
    [`https://${host}/static/a`, { authorization: 'own' }, { ...WEBSITE, authorization: 'own' }],
    [`https://${host}/signalrcore?from=/static/`, {}, WEBSITE],
    [`https://${host}:8443/static/a`, {}, WEBSITE],
    [`http://${host}/static/a`, {}, WEBSITE],
    [`wss://${host}/signalrcore`, {}, SOCKET],
  ])('%s with %j', async (url, own, expected) => {
    expect(await headersFor(url, own)).toEqual(expected)
  })
})
