import { toFilter } from '../../shared/hostSet.ts'
import { outsideHosts } from './outsideHosts.ts'

type ResponseHeaders = Record<string, string[]>

export const RESPONSE_FILTER = toFilter(
  outsideHosts.video,
  outsideHosts.timing,
  outsideHosts.documents,
)

/** The headers that a page gets with an answer from one of the hosts of `RESPONSE_FILTER`. */
export function rewriteResponseHeaders(url: string, headers: ResponseHeaders): ResponseHeaders {
  return outsideHosts.documents.has(new URL(url))
    ? changeHeader(headers, 'content-disposition', showInline)
    : changeHeader(headers, 'set-cookie', (lines) => lines.map(allowAcrossSites))
}

/** Our pages are another site to these hosts, and would otherwise never send the cookie back. */
function allowAcrossSites(cookie: string): string {
  return cookie.includes('SameSite=None') ? cookie : `${cookie}; SameSite=None; Secure=false`
}

function showInline(values: string[]): string[] {
  const [first = ''] = values
  return /attachment/i.test(first) ? [first.replace(/attachment/i, 'inline')] : values
}

function changeHeader(
  headers: ResponseHeaders,
  lowerCaseName: string,
  change: (values: string[]) => string[],
): ResponseHeaders {
  return Object.fromEntries(
    Object.entries(headers).map(([name, values]) => [
      name,
      name.toLowerCase() === lowerCaseName ? change(values) : values,
    ]),
  )
}
