import { setTimeout as delay } from 'node:timers/promises'
import type { Protocol, ProtocolSession } from '../browser/protocol.ts'
import type { ResponseHeaders } from '../session/WebRequest.ts'
import { RecentMap } from './RecentMap.ts'

/** An answer from the cache has no such report, so it isn't awaited for long. */
const RAW_REPORT_WAIT_MS = 30

export function toEntries(headers: ResponseHeaders): Protocol.Fetch.HeaderEntry[] {
  return Object.entries(headers).flatMap(([name, values]) =>
    [values].flat().map((value) => ({ name, value })),
  )
}

export function fromEntries(
  entries: readonly Protocol.Fetch.HeaderEntry[],
): Record<string, string[]> {
  const headers: Record<string, string[]> = Object.create(null)
  for (const { name, value } of entries) {
    headers[name.toLowerCase()] = [...(headers[name.toLowerCase()] ?? []), value]
  }
  return headers
}

/** Chromium puts the referrer and the cookies back when they are only left out. */
export function blankRemoved(headers: ResponseHeaders, sent: Headers): ResponseHeaders {
  const kept = new Set(Object.keys(headers).map((name) => name.toLowerCase()))
  const removed = ['Referer', 'Cookie'].filter(
    (name) => sent.has(name) && !kept.has(name.toLowerCase()),
  )
  return { ...headers, ...Object.fromEntries(removed.map((name) => [name, ''])) }
}

export function grantRead(headers: ResponseHeaders, origin: string): ResponseHeaders {
  return {
    ...headers,
    'access-control-allow-origin': origin,
    'access-control-allow-credentials': 'true',
    'access-control-expose-headers': Object.keys(headers).join(),
  }
}

export function grantPreflight(asked: Headers, origin: string): ResponseHeaders {
  return {
    ...grantRead({}, origin),
    'access-control-allow-methods': asked.get('access-control-request-method') ?? '',
    'access-control-allow-headers': asked.get('access-control-request-headers') ?? '',
    'access-control-max-age': '7200',
  }
}

/** A held answer doesn't show its "set-cookie" lines. They come in a report of the raw headers, as a rule just before. */
export function collectSetCookies(
  page: ProtocolSession,
): (networkId?: string) => Promise<string[]> {
  const linesById = new RecentMap<string[]>()
  page.on('Network.responseReceivedExtraInfo', ({ requestId, headers }) => {
    const [, lines] = Object.entries(headers).find(([name]) => /^set-cookie$/i.test(name)) ?? []
    linesById.set(requestId, lines?.split('\n') ?? [])
  })

  return async (networkId = '') => {
    if (!linesById.has(networkId)) await delay(RAW_REPORT_WAIT_MS)
    const lines = linesById.get(networkId) ?? []
    linesById.delete(networkId)
    return lines
  }
}
