import { session } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { REQUEST_FILTER, rewriteRequestHeaders } from './requestRules.ts'
import { RESPONSE_FILTER, rewriteResponseHeaders } from './responseRules.ts'

/**
 * Rewrites the headers between our pages and the outside services, for every window of the default
 * session. The shell keeps one listener for each event, so all rules of an event share it.
 */
export function registerNetworkInterceptors(): Remover {
  const { webRequest } = session.defaultSession

  webRequest.onBeforeSendHeaders(REQUEST_FILTER, async (request, answer) => {
    answer({ requestHeaders: await rewriteRequestHeaders(request) })
  })
  webRequest.onHeadersReceived(RESPONSE_FILTER, ({ url, responseHeaders = {} }, answer) => {
    answer({ responseHeaders: rewriteResponseHeaders(url, responseHeaders) })
  })

  return () => {
    webRequest.onBeforeSendHeaders(REQUEST_FILTER, null)
    webRequest.onHeadersReceived(RESPONSE_FILTER, null)
  }
}
