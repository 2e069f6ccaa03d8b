/*
 * Sends a request on behalf of a session, one step per redirect. `prepareHeaders` starts from the
 * caller's headers, adds the user agent, lets the session's listener answer and only then adds
 * stored cookies. The request goes through the certificate check's agent where that covers the
 * address, and otherwise through Node's `fetch`. Cookies of the answer are stored before the next
 * step, which can therefore send them.
 */
import { fetchThroughAgent } from './fetchThroughAgent.ts'
import type { Session } from './Session.ts'

const MAX_REDIRECTS = 20
const REDIRECT_STATUSES = [301, 302, 303, 307, 308]

export interface Redirect {
  readonly response: Response
  readonly method: string
  readonly url: string
}

/**
 * Node's `fetch` with a session's cookies, user agent and request-header rule. Redirects are followed
 * here, since each step sends and stores cookies; `mayFollow` decides on each.
 */
export async function fetchInSession(
  session: Session,
  input: string | Request,
  init?: RequestInit,
  mayFollow?: (redirect: Redirect) => boolean,
): Promise<Response> {
  const request = new Request(input, init)
  const usesCookies = request.credentials !== 'omit'
  const ownHeaders = new Headers(request.headers)
  // The caller's own signal: a request's copy stops following it once the request is collected.
  const signal = init?.signal ?? request.signal
  let { url, method } = request
  // Read in full, because a stream could be sent only once and a 307 or 308 needs the body again.
  let body = request.body ? await request.arrayBuffer() : undefined

  // Step 0 is the request itself, so 20 redirects are followed and the next one fails.
  for (let step = 0; step <= MAX_REDIRECTS; step++) {
    const headers = await prepareHeaders(session, { url, method }, ownHeaders, usesCookies)
    const response = session.certificateCheck.covers(url)
      ? await fetchThroughAgent(session.certificateCheck.agent, url, {
          method,
          headers,
          body,
          signal,
        })
      : await fetch(url, { method, headers, body, signal, redirect: 'manual' })
    if (usesCookies) await session.cookies.storeFromResponse(url, response.headers.getSetCookie())

    const location = response.headers.get('location')
    if (!location || !REDIRECT_STATUSES.includes(response.status)) return response
    // Nobody reads a redirect's body; cancelling it frees the connection.
    await response.body?.cancel()

    const next = new URL(location, url)
    // A POST answered with 301, 302 or 303 goes on as a GET without its body, while 307 and 308
    // keep both.
    if (response.status === 303 || (response.status < 303 && method === 'POST')) {
      method = 'GET'
      body = undefined
      ownHeaders.delete('content-type')
    }
    // Must come before `url` is replaced, which still holds the address that answered. Credentials
    // the caller gave for one origin aren't passed to another.
    if (next.origin !== new URL(url).origin) {
      for (const name of ['authorization', 'cookie']) ownHeaders.delete(name)
    }
    url = next.href
    const follows = mayFollow?.({ response, method, url }) ?? request.redirect === 'follow'
    if (!follows) throw new Error('Redirect was cancelled')
  }
  throw new Error('net::ERR_TOO_MANY_REDIRECTS')
}

async function prepareHeaders(
  session: Session,
  request: { url: string; method: string },
  ownHeaders: Headers,
  usesCookies: boolean,
): Promise<Headers> {
  const headers = new Headers(ownHeaders)
  const userAgent = session.getUserAgent()
  if (userAgent && !headers.has('user-agent')) headers.set('user-agent', userAgent)

  const answer = await session.webRequest.beforeSendHeaders(
    { ...request, resourceType: 'other' },
    Object.fromEntries(headers),
  )
  if (answer.cancel) throw new Error('net::ERR_BLOCKED_BY_CLIENT')
  // The listener's headers replace the whole set, so one that it leaves out isn't sent.
  const final = new Headers()
  for (const [name, value] of Object.entries(
    answer.requestHeaders ?? Object.fromEntries(headers),
  )) {
    final.set(name, String(value))
  }

  // A cookie header from the caller or the listener takes the place of the stored cookies.
  const stored =
    usesCookies && !final.get('cookie') ? await session.cookies.get({ url: request.url }) : []
  if (stored.length > 0) {
    final.set('cookie', stored.map(({ name, value }) => `${name}=${value}`).join('; '))
  }
  return final
}
