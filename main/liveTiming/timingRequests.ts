import { archiveAuthHeaders } from '../../shared/liveTiming/requestHeaders.ts'
import { mayReceiveSubscriptionToken } from '../../shared/liveTiming/sources.ts'
import { services } from '../../shared/services.ts'
import { getSubscriptionToken } from '../auth/f1tv/cookies.ts'

type RequestHeaders = Record<string, string>

/** In lower case. */
const DROPPED_HEADERS = new Set([
  'origin',
  'referer',
  'sec-fetch-site',
  'sec-fetch-ua',
  'sec-fetch-ua-mobile',
  'sec-fetch-ua-platform',
])

/**
 * Makes a request to a timing host, by a page or by `net.fetch`, look like one from the sport's website.
 * A request for an archive file also gets the user's subscription token, and only then is `callback`
 * called asynchronously.
 */
export function handleLiveTimingRequest(
  { url, requestHeaders }: { readonly url: string; readonly requestHeaders: RequestHeaders },
  callback: (answer: { requestHeaders: RequestHeaders }) => void,
): void {
  const kept = Object.entries(requestHeaders).filter(
    ([name]) => !DROPPED_HEADERS.has(name.toLowerCase()),
  )

  function complete(token?: string): void {
    callback({
      requestHeaders: {
        ...Object.fromEntries(kept),
        ...archiveAuthHeaders(url, token),
        Origin: services.sportWebsite,
        ...(url.startsWith('http') && { Referer: `${services.sportWebsite}/` }),
        'Sec-Fetch-Site': 'same-site',
      },
    })
  }

  const isAuthorised = kept.some(([name]) => name.toLowerCase() === 'authorization')
  // A user who is signed out has no token, and the request goes without.
  if (isArchiveFile(url) && !isAuthorised) getSubscriptionToken().then(complete, () => complete())
  else complete()
}

function isArchiveFile(url: string): boolean {
  return mayReceiveSubscriptionToken(url) && new URL(url).pathname.startsWith('/static/')
}
