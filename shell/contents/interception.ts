import { STATUS_CODES } from 'node:http'
import type { Target } from '../browser/Browser.ts'
import type { Protocol } from '../browser/protocol.ts'
import type { Session } from '../session/Session.ts'
import {
  blankRemoved,
  collectSetCookies,
  fromEntries,
  grantPreflight,
  grantRead,
  toEntries,
} from './headers.ts'
import type { Navigation } from './Navigation.ts'
import { RecentMap } from './RecentMap.ts'

type Paused = Protocol.Fetch.requestPausedPayload

interface Options {
  readonly webContentsId: number
  readonly session: Session
  readonly navigation: Navigation
  /** The main frame may read every other origin's answers, as under `webSecurity: false`. */
  readonly readsAnyOrigin: boolean
}

const REQUEST_GONE = /Invalid InterceptionId|Invalid state|target closed|not found|Not attached/i
const NO_BODIES = { maxTotalBufferSize: 0, maxResourceBufferSize: 0 }
const REMEMBERED_REQUESTS = 1000
const RESOURCE_TYPES: Record<string, string> = { Fetch: 'xhr', CSPViolationReport: 'cspReport' }

/**
 * Holds a page's requests for the navigation events and the session's `webRequest` listeners. Chromium's
 * switch for cross-origin reads would cover sign-in pages too, so those are granted here, answer by answer.
 */
export function interceptRequests({ session: page, info }: Target, options: Options): void {
  const { webContentsId, session, navigation, readsAnyOrigin } = options
  const { webRequest, cookies, certificateCheck } = session
  /** The origin that waits for an answer, by request: a listener may have replaced the header. */
  const readers = new RecentMap<string>()
  const takeSetCookies = collectSetCookies(page)

  function enable(): void {
    const readTypes = readsAnyOrigin ? (['XHR', 'Fetch', 'Media', 'Image'] as const) : []
    const patterns = [
      ...(['Document', ...readTypes] as const).map((resourceType) => ({ resourceType })),
      ...webRequest.wildcards().map((urlPattern) => ({ urlPattern })),
      ...(certificateCheck.isActive ? [{ urlPattern: 'https://*' }] : []),
    ]
    page.post('Fetch.enable', { patterns })
    if (webRequest.watchesResponses || certificateCheck.isActive)
      page.post('Network.enable', NO_BODIES)
  }

  function describe({ request, resourceType, frameId }: Paused) {
    const frameType = frameId === info.targetId ? 'mainFrame' : 'subFrame'
    const otherType = RESOURCE_TYPES[resourceType] ?? resourceType.toLowerCase()
    const { url, method } = request
    return {
      url,
      method,
      webContentsId,
      resourceType: resourceType === 'Document' ? frameType : otherType,
    }
  }

  function refuse({ requestId, resourceType }: Paused): void {
    readers.delete(requestId)
    // An aborted navigation leaves the page as it was; any other failure shows an error page.
    const errorReason = resourceType === 'Document' ? 'Aborted' : 'BlockedByClient'
    page.post('Fetch.failRequest', { requestId, errorReason })
  }

  function refuseCertificate(paused: Paused): void {
    const { requestId, resourceType, frameId } = paused
    readers.delete(requestId)
    if (resourceType === 'Document') {
      navigation.allowsResponse(
        { ...paused, responseErrorReason: 'Failed' },
        frameId === info.targetId,
      )
    }
    page.post('Fetch.failRequest', { requestId, errorReason: 'Failed' })
  }

  /** Chromium knows an origin's certificate only once the page has had an answer from it. */
  async function allowsCertificateOfAnswer({ request, resourceType }: Paused): Promise<boolean> {
    // A page answers no question while its next document is being held.
    if (resourceType === 'Document' || !certificateCheck.covers(request.url)) return true
    const { origin } = new URL(request.url)
    const { tableNames } = await page.send('Network.getCertificate', { origin })
    const chain = tableNames.map((text) => Buffer.from(text, 'base64'))
    return certificateCheck.allowsAnswer(request.url, chain)
  }

  async function onRequest(paused: Paused): Promise<void> {
    const { requestId, request, resourceType, frameId, redirectedRequestId } = paused
    const isDocument = resourceType === 'Document'
    const isMainFrame = frameId === info.targetId
    const address = request.url + (request.urlFragment ?? '')
    if (isDocument && isMainFrame && !redirectedRequestId && !navigation.allowsRequest(address)) {
      return refuse(paused)
    }

    const checksCertificate = certificateCheck.covers(request.url)
    if (checksCertificate && !(await certificateCheck.allowsHost(request.url))) {
      return refuseCertificate(paused)
    }

    const sent = new Headers(request.headers)
    const origin = readsAnyOrigin && isMainFrame && !isDocument ? sent.get('origin') : null
    if (origin && request.method === 'OPTIONS' && sent.has('access-control-request-method')) {
      const responseHeaders = toEntries(grantPreflight(sent, origin))
      return page.post('Fetch.fulfillRequest', { requestId, responseCode: 204, responseHeaders })
    }
    if (origin && origin !== new URL(request.url).origin) readers.set(requestId, origin)

    const answer = await webRequest.beforeSendHeaders(describe(paused), request.headers)
    if (answer.cancel) return refuse(paused)
    await page.send('Fetch.continueRequest', {
      requestId,
      headers: answer.requestHeaders && toEntries(blankRemoved(answer.requestHeaders, sent)),
      interceptResponse:
        isDocument ||
        checksCertificate ||
        readers.has(requestId) ||
        webRequest.watchesResponse(request.url),
    })
  }

  async function onResponse(paused: Paused): Promise<void> {
    const { requestId, request, resourceType, responseStatusCode: statusCode } = paused
    const reader = readers.get(requestId)
    readers.delete(requestId)
    const isMainFrame = paused.frameId === info.targetId
    if (resourceType === 'Document' && !navigation.allowsResponse(paused, isMainFrame)) {
      return refuse(paused)
    }
    if (!statusCode) return page.post('Fetch.continueRequest', { requestId })
    if (!(await allowsCertificateOfAnswer(paused))) {
      return refuseCertificate(paused)
    }

    const received = fromEntries(paused.responseHeaders ?? [])
    const setCookie = webRequest.watchesResponse(request.url)
      ? await takeSetCookies(paused.networkId)
      : []
    const shown = setCookie.length > 0 ? { ...received, 'set-cookie': setCookie } : received
    const answer = await webRequest.headersReceived({ ...describe(paused), statusCode }, shown)
    if (answer.cancel) return refuse(paused)

    // Chromium has dealt with the cookies by now, so changed ones are stored by hand.
    const { 'set-cookie': answeredCookies = [], ...answered } = answer.responseHeaders ?? shown
    const changedCookies = [answeredCookies].flat().filter((line) => !setCookie.includes(line))
    await cookies.storeFromResponse(request.url, changedCookies)

    const responseHeaders = toEntries(reader ? grantRead(answered, reader) : answered)
    if (JSON.stringify(responseHeaders) === JSON.stringify(toEntries(received))) {
      return page.post('Fetch.continueRequest', { requestId })
    }
    // Without a body this lets the real one stream on. Chromium needs a phrase for codes it doesn't know.
    await page.send('Fetch.fulfillRequest', {
      requestId,
      responseHeaders,
      responseCode: statusCode,
      responsePhrase: paused.responseStatusText || STATUS_CODES[statusCode] || 'Unknown',
    })
  }

  page.on('Fetch.requestPaused', (paused) => {
    const isResponse = paused.responseStatusCode !== undefined || paused.responseErrorReason
    const handling = isResponse ? onResponse(paused) : onRequest(paused)
    handling.catch((error) => {
      refuse(paused)
      if (!REQUEST_GONE.test(String(error))) console.error('[shell] a held request failed:', error)
    })
  })
  // The page keeps a record of each request that it has reported, for as long as it reports.
  let reported = 0
  page.on('Network.loadingFinished', () => {
    if (++reported % REMEMBERED_REQUESTS > 0) return
    page.post('Network.disable')
    page.post('Network.enable', NO_BODIES)
  })
  for (const source of [webRequest, certificateCheck]) {
    source.on('change', enable)
    page.once('detached', () => source.off('change', enable))
  }
  enable()
}
