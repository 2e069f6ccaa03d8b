import { encodePathSegment } from '../pathSegment.ts'
import { stripBom } from './archiveFormat.ts'
import type { EngineFeedConfig } from './engineProtocol.ts'
import { ArchiveFetchError, hasBlockMarker, SILENCE_LIMIT_MS } from './feedErrors.ts'
import { archiveAuthHeaders, browserRequestHeaders } from './requestHeaders.ts'
import { timingOrigin } from './sources.ts'
import type { LiveTimingTopic } from './state.ts'
import { topicToFileName } from './topics.ts'

/** A download brought no bytes for too long. Unlike a missing file, it may well hold data. */
export class ArchiveStallError extends Error {
  override readonly name = 'ArchiveStallError'
}

type BodyReader<Body> = (response: Response) => Promise<Body>

export interface ArchiveAccess {
  readonly domain?: string
  /** Begins the log line that says that the mirror is tried. */
  readonly warning: string
  readonly getMirrorBaseURL: () => string | Promise<string>
  readonly headers?: Readonly<Record<string, string>>
  /** Goes to the sport's own hosts only. */
  readonly authToken?: string
  readonly signal?: AbortSignal
}

/** The engine's download of one topic's file of a recorded session. */
export function fetchArchive(
  sessionPath: string,
  topic: LiveTimingTopic,
  config: Pick<EngineFeedConfig, 'userAgent' | 'f1LivetimingProxyBaseURL'>,
  domain?: string,
  authToken?: string,
  signal?: AbortSignal,
): Promise<string> {
  return fetchTopicFile(sessionPath, topic, {
    domain,
    warning: '[lt-engine] failed to fetch',
    getMirrorBaseURL: () => config.f1LivetimingProxyBaseURL,
    headers: browserRequestHeaders(config.userAgent),
    authToken,
    signal,
  })
}

/** The text of one topic's file. */
export async function fetchTopicFile(
  sessionPath: string,
  topic: LiveTimingTopic,
  access: ArchiveAccess,
): Promise<string> {
  const fileName = topicToFileName[topic]
  if (!fileName) throw new Error(`Skipping fetching virtual topic ${JSON.stringify(topic)}`)
  return stripBom(await fetchArchiveFile(sessionPath, fileName, access, (file) => file.text()))
}

/** A file below a session's folder, from the archive or else from its mirror. */
export async function fetchArchiveFile<Body>(
  sessionPath: string,
  fileName: string,
  { domain, warning, getMirrorBaseURL, headers, authToken, signal }: ArchiveAccess,
  read: BodyReader<Body>,
): Promise<Body> {
  // The path may come from a link, and the request carries the token: it stays inside the archive.
  const segments = `${sessionPath}/${fileName}`.split('/').filter(Boolean)
  const path = segments.map(encodePathSegment).join('/')
  const url = `${timingOrigin(domain || undefined)}/static/${path}`

  const authorised = { ...headers, ...archiveAuthHeaders(url, authToken) }
  const answer = await download(url, authorised, read, signal)
  if (answer.ok) return answer.body

  if (shouldFallBackToMirror(answer.status, answer.text)) {
    console.warn(warning, sessionPath, fileName, 'trying backup proxy...')
    try {
      const mirrored = await download((await getMirrorBaseURL()) + path, headers, read, signal)
      if (mirrored.ok) return mirrored.body
    } catch {
      // The archive's own answer says more than the mirror's failure.
    }
  }
  throw new ArchiveFetchError(path, answer.status, answer.text)
}

/** The archive's storage answers "AccessDenied" for a file that it lacks; a firewall's refusal is final. */
export function shouldFallBackToMirror(status: number, body: string | undefined): boolean {
  if (status === 404) return true
  return status === 403 && body?.includes('AccessDenied') === true && !hasBlockMarker(body)
}

/** A slow download may take as long as it needs; only a silent one is given up. */
async function download<Body>(
  url: string,
  headers: ArchiveAccess['headers'],
  read: BodyReader<Body>,
  outerSignal?: AbortSignal,
) {
  const stall = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  function waitAgain(): void {
    clearTimeout(timer)
    const message = `No data for ${SILENCE_LIMIT_MS / 1000} s from ${url}`
    timer = setTimeout(() => stall.abort(new ArchiveStallError(message)), SILENCE_LIMIT_MS)
  }

  waitAgain()
  try {
    const signal = AbortSignal.any([stall.signal, ...(outerSignal ? [outerSignal] : [])])
    const { ok, status, body } = await fetch(url, { headers, signal })
    const watch = new TransformStream({
      transform(chunk, controller) {
        waitAgain()
        controller.enqueue(chunk)
      },
    })
    const watched = new Response(body?.pipeThrough(watch))
    if (ok) return { ok, body: await read(watched) }
    return { ok, status, text: await watched.text().catch(() => '') }
  } finally {
    clearTimeout(timer)
  }
}
