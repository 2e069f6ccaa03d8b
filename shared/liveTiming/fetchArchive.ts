import { encodePathSegment } from '../pathSegment.ts'
import { stripBom } from './archiveFormat.ts'
import type { EngineFeedConfig } from './engineProtocol.ts'
import { ArchiveFetchError, hasBlockMarker } from './feedErrors.ts'
import { archiveAuthHeaders, browserRequestHeaders } from './requestHeaders.ts'
import { timingOrigin } from './sources.ts'
import type { LiveTimingTopic } from './state.ts'
import { topicToFileName } from './topics.ts'

/** The text of one topic's file of a recorded session, from the archive or else from its mirror. */
export async function fetchArchive(
  sessionPath: string,
  topic: LiveTimingTopic,
  config: Pick<EngineFeedConfig, 'userAgent' | 'f1LivetimingProxyBaseURL'>,
  domain?: string,
  authToken?: string,
  signal?: AbortSignal,
): Promise<string> {
  const fileName = topicToFileName[topic]
  if (!fileName) throw new Error(`Skipping fetching virtual topic ${JSON.stringify(topic)}`)

  // The path may come from a link, and the request carries the token: it stays inside the archive.
  const folders = sessionPath.split('/').filter(Boolean).map(encodePathSegment)
  const path = [...folders, fileName].join('/')
  const url = `${timingOrigin(domain || undefined)}/static/${path}`
  const headers = browserRequestHeaders(config.userAgent)

  const response = await fetch(url, {
    headers: { ...headers, ...archiveAuthHeaders(url, authToken) },
    signal,
  })
  if (response.ok) return stripBom(await response.text())

  const body = await response.text().catch(() => undefined)
  if (shouldFallBackToMirror(response.status, body)) {
    console.warn('[lt-engine] failed to fetch', sessionPath, fileName, 'trying backup proxy...')
    const text = await fetchFromMirror(config.f1LivetimingProxyBaseURL + path, { headers, signal })
    if (text !== undefined) return text
  }
  throw new ArchiveFetchError(path, response.status, body)
}

/** The archive's storage answers "AccessDenied" for a file that it lacks; a firewall's refusal is final. */
export function shouldFallBackToMirror(status: number, body: string | undefined): boolean {
  if (status === 404) return true
  return status === 403 && body?.includes('AccessDenied') === true && !hasBlockMarker(body)
}

async function fetchFromMirror(url: string, request: RequestInit) {
  try {
    const response = await fetch(url, request)
    if (response.ok) return stripBom(await response.text())
    await response.body?.cancel()
  } catch {
    // The caller reports the archive's own answer, which says more than the mirror's failure.
  }
  return undefined
}
