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
 * Makes a page's request to a timing host look like one from the sport's website, and gives a request
 * for an archive file the user's subscription token. Only that one has to wait for its answer.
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
