/*
 * Checks the request and response rules together with the filters that decide which URLs reach
 * them. Service hosts come partly from an environment variable that is set before the modules
 * load. Each case passes a URL and the page's headers to the rewriting function and compares the
 * whole result, so a header that should have been removed also fails the test.
 */
import { expect, test, vi } from 'vitest'
import { parseUrlPattern } from '../../shell/session/urlPattern.ts'
import { setLoginSessionCookie } from '../auth/f1tv/cookies.ts'
import { REQUEST_FILTER, rewriteRequestHeaders } from './requestRules.ts'
import { RESPONSE_FILTER, rewriteResponseHeaders } from './responseRules.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
// The host sets are built while the modules load, so the variable has to be set first;
// `vi.hoisted` runs this ahead of the imports. `a.manifests.test` is listed as a clip host and
// also fits the manifest wildcard, whereas `b.manifests.test` fits the wildcard only.
vi.hoisted(() => {
  vi.stubEnv(
    'RV_SERVICES',
    JSON.stringify({
      clipHosts: ['api.clips.test', 'a.manifests.test'],
      clipManifestHosts: ['*.manifests.test'],
      anonymousVideoHosts: ['*.anonymous.test'],
      rallyVideoCDN: 'https://rally.akamaized.net',
    }),
  )
})

const SPORT = 'https://www.formula1.com'
const STREAMING = 'https://f1tv.formula1.com'
const NASCAR = 'https://www.nascar.com'
const RALLY = 'https://www.wrc.com'
const PAGE = 'http://localhost:10101'

/**
 * The spellings are mixed on purpose of the cases below: `Referer` must give way to a `referer`
 * from the rules, and `origin` to an `Origin`.
 */
const sent = { Accept: '*/*', origin: PAGE, Referer: `${PAGE}/`, Cookie: 'own=1' }
const from = (Origin: string, site = 'same-site') => ({ Origin, 'Sec-Fetch-Site': site })
/**
 * The result of the last rule, for hosts that no special one claims.
 */
const usual = { referer: `${SPORT}/`, ...from(STREAMING) }

/**
 * Applies the filter's patterns as the session code parses them, so a malformed pattern shows up
 * here too.
 */
function isCovered(filter: { urls: string[] }, url: string): boolean {
  return filter.urls.some((pattern) => parseUrlPattern(pattern).matches(url))
}

// Several URLs probe the borders between rules: the maker's host name in the path of a video URL
// must not count, and `b.manifests.test` gets the usual headers while `a.manifests.test` gets
// those for clips.
test.each<[url: string, expected: object]>([
  ['wss://uat-livetiming.formula1.com/signalr', { Cookie: 'own=1', ...from(SPORT) }],
  [
    'https://api.eu.ravelton.example/',
    {
      ...sent,
      'user-agent': `rv/v2.12.0 platform/${process.platform}`,
      'x-requested-with': 'com.ravelton.app',
    },
  ],
  ['https://cf.nascar.com/live.json', { referer: `${NASCAR}/`, ...from(NASCAR) }],
  ['https://stream.anonymous.test/a.m3u8', { origin: PAGE }],
  ['https://rally.akamaized.net/a.m3u8', { referer: `${RALLY}/`, ...from(RALLY, 'cross-site') }],
  ['https://api.formula1.com/v1', from(SPORT)],
  ['http://a.manifests.test/a.m3u8', from(SPORT)],
  ['http://ott.akamaized.net/eu.ravelton.example', { referer: `${SPORT}/`, Origin: STREAMING }],
  ['https://b.manifests.test/a.m3u8', usual],
  ['https://feeds.nascar.com/', usual],
  ['https://f1tv.formula1.com.formula1.com/', usual],
])('a request to %s gets the headers of its rule', async (url, expected) => {
  // A rule takes effect only for URLs that the filter lets through, so both are checked for the
  // same URL.
  expect(isCovered(REQUEST_FILTER, url)).toBe(true)
  expect(await rewriteRequestHeaders({ url, requestHeaders: sent })).toEqual({
    Accept: '*/*',
    ...expected,
  })
})

test("the streaming service gets the sign-in's cookies before the request's own, and never in the clear", async () => {
  await setLoginSessionCookie('token')
  // The capitals check that the host is compared after parsing, which puts it in lower case;
  // otherwise this would not be `same-origin`.
  const request = { url: 'https://F1TV.formula1.com/2.0/page', requestHeaders: sent }

  expect(await rewriteRequestHeaders(request)).toEqual({
    Accept: '*/*',
    referer: `${SPORT}/`,
    ...from(STREAMING, 'same-origin'),
    Cookie: expect.stringMatching(/^login-session=[^;]+; own=1$/),
  })
  // Plain http is outside the filter, so the rewriting that adds the sign-in cookies doesn't run
  // for it.
  expect(isCovered(REQUEST_FILTER, 'http://f1tv.formula1.com/')).toBe(false)
})

// A cookie that already says `SameSite=None` stays as it is. For documents, only the first
// `attachment` of the first value changes, so the file name survives, and their cookies are left
// alone.
test.each<[url: string, name: string, received: string[], expected: string[]]>([
  [
    'https://livetiming.formula1.com/signalr',
    'Set-Cookie',
    ['a=1; Path=/', 'b=2; SameSite=None'],
    ['a=1; Path=/; SameSite=None; Secure=false', 'b=2; SameSite=None'],
  ],
  ['https://ott.akamaized.net/a', 'set-cookie', ['a=1'], ['a=1; SameSite=None; Secure=false']],
  [
    'https://www.fia.com/a.pdf',
    'content-disposition',
    ['ATTACHMENT; filename="attachment.pdf"', 'other'],
    ['inline; filename="attachment.pdf"'],
  ],
  ['https://www.fia.com/a.pdf', 'set-cookie', ['a=1'], ['a=1']],
])('an answer from %s has its %s rewritten as the host needs', (url, name, received, expected) => {
  expect(isCovered(RESPONSE_FILTER, url)).toBe(true)
  // The `etag` shows that other headers pass through unchanged.
  expect(rewriteResponseHeaders(url, { [name]: received, etag: ['1'] })).toEqual({
    [name]: expected,
    etag: ['1'],
  })
})
