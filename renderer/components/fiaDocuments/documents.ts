import { withDeadline } from '../../../shared/deadline.ts'
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { isRecord } from '../../../shared/records.ts'
import { services } from '../../../shared/services.ts'

export interface FIADocument {
  readonly title: string
  /** The document's address on the governing body's site. Two documents may share one. */
  readonly url: string
  readonly date: string
  readonly analysis?: { readonly short_summary?: string }
}

export interface FIADocumentEvent {
  readonly event: string
  readonly documents: readonly FIADocument[]
}

const REQUEST_TIMEOUT_MS = 20_000
const VIEWER_PARAMETERS = new URLSearchParams({ toolbar: '0', navpanes: '0', view: 'FitV' })
/** Viewers accept a file whose signature stands anywhere in its first kilobyte. */
const SIGNATURE_SEARCH_BYTES = 1024

export function fetchFIADocuments({
  season,
  series,
  baseUrl,
}: Record<'season' | 'series' | 'baseUrl', string>): Promise<FIADocumentEvent[]> {
  return withDeadline(REQUEST_TIMEOUT_MS, async (signal) => {
    const path = `/api/v1/fia/documents/${encodePathSegment(series)}/seasons/${encodePathSegment(season)}`
    const response = await fetch(new URL(path, baseUrl), { signal })
    if (!response.ok) throw new Error(`The service answered with status ${response.status}`)
    return readEvents(await response.json())
  })
}

/** Only http and https addresses are previewed or handed to the system. */
export function isWebAddress(address: string): boolean {
  return /^https?:$/.test(URL.parse(address)?.protocol ?? '')
}

/** The document's address on the mirror, with the viewer's parameters as its fragment. */
export function buildFIADocumentPreviewUrl(documentUrl: string): URL {
  if (!isWebAddress(documentUrl)) throw new Error('The document has no web address')
  const { pathname, search } = new URL(documentUrl)
  const hash = String(VIEWER_PARAMETERS)
  return Object.assign(new URL(services.fiaDocumentMirror), { pathname, search, hash })
}

/**
 * A blob runs with the origin of our pages, so its type is always PDF, whatever the mirror says:
 * as HTML it could reach the bridge.
 */
export function fetchPdf(address: URL, cancel: AbortSignal): Promise<Blob> {
  return withDeadline(REQUEST_TIMEOUT_MS, async (deadline) => {
    const response = await fetch(address, { signal: AbortSignal.any([cancel, deadline]) })
    if (!response.ok) throw new Error(`The service answered with status ${response.status}`)
    const pdf = new Blob([await response.arrayBuffer()], { type: 'application/pdf' })
    const beginning = await pdf.slice(0, SIGNATURE_SEARCH_BYTES).text()
    if (!beginning.includes('%PDF-')) throw new Error("The document isn't a PDF")
    return pdf
  })
}

function readEvents(answer: unknown): FIADocumentEvent[] {
  if (!Array.isArray(answer) || !answer.every(isEvent)) {
    throw new Error("The service's answer isn't a list of events")
  }
  return answer.map(({ event, documents }) => ({
    event: readText(event),
    documents: documents.filter(isRecord).map(({ title, url, date, analysis }) => ({
      title: readText(title),
      url: readText(url),
      date: readText(date),
      analysis: isRecord(analysis)
        ? { short_summary: readText(analysis.short_summary) }
        : undefined,
    })),
  }))
}

function isEvent(value: unknown): value is { event: unknown; documents: unknown[] } {
  return isRecord(value) && Array.isArray(value.documents)
}

function readText(value: unknown): string {
  return typeof value === 'string' ? value : ''
}
