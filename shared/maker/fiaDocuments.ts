/*
 * Builds the path for a season's documents and turns the service's untyped answer into events with
 * plain text fields. Reading is strict outside and lenient inside: isEvent must accept each entry
 * before the mapping filters its documents, while a field of the wrong type becomes empty text.
 */
import { encodePathSegment } from '../pathSegment.ts'
import { isRecord } from '../records.ts'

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

export function getFIADocumentsPath(series: string, season: string): string {
  return `/api/v1/fia/documents/${encodePathSegment(series)}/seasons/${encodePathSegment(season)}`
}

export function readFIADocuments(answer: unknown): FIADocumentEvent[] {
  // One entry without a documents array rejects the whole answer; an empty list passes and gives
  // an empty result.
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
