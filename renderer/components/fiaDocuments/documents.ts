import {
  type FIADocumentEvent,
  getFIADocumentsPath,
  readFIADocuments,
} from '../../../shared/maker/fiaDocuments.ts'
import { request } from '../../../shared/request.ts'
import { services } from '../../../shared/services.ts'

const VIEWER_PARAMETERS = new URLSearchParams({ toolbar: '0', navpanes: '0', view: 'FitV' })
/** Viewers accept a file whose signature stands anywhere in its first kilobyte. */
const SIGNATURE_SEARCH_BYTES = 1024

export async function fetchFIADocuments({
  season,
  series,
  baseUrl,
}: Record<'season' | 'series' | 'baseUrl', string>): Promise<FIADocumentEvent[]> {
  const url = new URL(getFIADocumentsPath(series, season), baseUrl)
  return request(url, {}, async (response) => {
    if (!response.ok) throw new Error(`The service answered with status ${response.status}`)
    return readFIADocuments(await response.json())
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
export function fetchPdf(address: URL, signal: AbortSignal): Promise<Blob> {
  return request(address, { signal }, async (response) => {
    if (!response.ok) throw new Error(`The service answered with status ${response.status}`)
    const pdf = new Blob([await response.arrayBuffer()], { type: 'application/pdf' })
    const beginning = await pdf.slice(0, SIGNATURE_SEARCH_BYTES).text()
    if (!beginning.includes('%PDF-')) throw new Error("The document isn't a PDF")
    return pdf
  })
}
