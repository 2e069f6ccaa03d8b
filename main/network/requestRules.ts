/*
 * Works out the headers for page requests to the outside hosts. Live timing has its own handler
 * and the maker's hosts get the identity headers; for the others, `disguise` picks the referer and
 * origin, and the streaming service also gets the sign-in cookies. The host sets overlap, so the
 * first matching check wins and the order of the checks is part of the rules.
 */
import { toFilter } from '../../shared/hostSet.ts'
import { services } from '../../shared/services.ts'
import { getCookieString } from '../auth/f1tv/cookies.ts'
import { handleLiveTimingRequest } from '../liveTiming/timingRequests.ts'
import { getIdentityHeaders } from './identity.ts'
import { outsideHosts } from './outsideHosts.ts'

type RequestHeaders = Record<string, string>

interface OutgoingRequest {
  readonly url: string
  readonly requestHeaders: RequestHeaders
}

/**
 * Only the answers of the documents host are rewritten, so its requests stay out of the filter.
 */
const { documents: _documents, ...rewrittenHosts } = outsideHosts

export const REQUEST_FILTER = toFilter(...Object.values(rewrittenHosts))

/** The headers with which a page's request goes out: those that the service expects of its own pages. */
export async function rewriteRequestHeaders(request: OutgoingRequest): Promise<RequestHeaders> {
  const url = new URL(request.url)
  if (outsideHosts.timing.has(url)) {
    // The promise settles through the handler's callback alone, so the request waits until that is
    // called.
    return new Promise((resolve) =>
      handleLiveTimingRequest(request, ({ requestHeaders }) => resolve(requestHeaders)),
    )
  }
  if (outsideHosts.maker.has(url)) return replace(request.requestHeaders, getIdentityHeaders())

  const cookie = outsideHosts.streaming.has(url) ? await joinCookies(request) : undefined
  // A key with an undefined value still removes the page's header. `referer: undefined` is thus
  // the default, which an entry from `disguise` overrides because it is spread later, and the
  // page's cookies are dropped for hosts other than the streaming service.
  return replace(request.requestHeaders, { referer: undefined, ...disguise(url), Cookie: cookie })
}

function disguise(url: URL): Partial<RequestHeaders> {
  const { sportWebsite, streaming, nascarWebsite, rallyWebsite } = services
  // With no website configured, the request falls through to the rules below.
  if (nascarWebsite && outsideHosts.nascarData.has(url)) {
    return { referer: `${nascarWebsite}/`, ...sentFrom(nascarWebsite, url) }
  }
  if (outsideHosts.fiawecTiming.has(url)) {
    const { origin } = new URL(services.fiawecOfficialTiming)
    return { referer: `${origin}/`, Origin: origin }
  }
  // Nothing is added here: the page's referer is still removed by the caller, but its origin
  // stays.
  if (outsideHosts.anonymousVideo.has(url)) return {}
  if (rallyWebsite && outsideHosts.rallyVideo.has(url)) {
    return { referer: `${rallyWebsite}/`, Origin: rallyWebsite, 'Sec-Fetch-Site': 'cross-site' }
  }
  if (outsideHosts.sportAPI.has(url) || outsideHosts.clips.has(url)) {
    return sentFrom(sportWebsite, url)
  }
  if (outsideHosts.video.has(url)) return { referer: `${sportWebsite}/`, Origin: streaming }
  return { referer: `${sportWebsite}/`, ...sentFrom(streaming, url) }
}

function sentFrom(origin: string, url: URL): RequestHeaders {
  // The two sites aren't compared: a host that isn't the origin itself counts as `same-site`. A
  // host on another site needs its own value, as the rally rule has.
  return { Origin: origin, 'Sec-Fetch-Site': url.origin === origin ? 'same-origin' : 'same-site' }
}

/** The sign-in lives in a partition of its own, so the shell doesn't attach its cookies by itself. */
async function joinCookies({ url, requestHeaders }: OutgoingRequest): Promise<string> {
  // A failed lookup doesn't stop the request, which then goes with its own cookies only.
  const signIn = await getCookieString({ url }).catch((error) => {
    console.warn('[net] a request goes without the sign-in cookies:', error)
    return ''
  })
  // Empty parts are left out, so `a=1` and `own=1` give `a=1; own=1`, and no cookies at all give
  // an empty string, for which `replace` sets no header.
  return [signIn, requestHeaders.Cookie, requestHeaders.cookie].filter(Boolean).join('; ')
}

/** Each change takes the place of the header in any spelling; an empty one only removes it. */
function replace(headers: RequestHeaders, changes: Partial<RequestHeaders>): RequestHeaders {
  const changedNames = new Set(Object.keys(changes).map((name) => name.toLowerCase()))
  const result = Object.fromEntries(
    Object.entries(headers).filter(([name]) => !changedNames.has(name.toLowerCase())),
  )
  for (const [name, value] of Object.entries(changes)) if (value) result[name] = value
  return result
}
