/*
 * Builds a full-text index over the titles and event names of documents, then uses it to filter
 * the events and to suggest queries. The address links the two sides: it is the id in the index
 * and the key by which scores find their way back to documents.
 */
import MiniSearch from 'minisearch'
import type { FIADocumentEvent } from '../../../shared/maker/fiaDocuments.ts'

export type FIADocumentIndex = MiniSearch<Record<'url' | 'title' | 'event', string>>

/**
 * Allows edits up to a fifth of a word's length, rounded: "impedng" has 7 letters, 7 × 0.2 = 1.4,
 * so one edit is allowed and "impeding" is found.
 */
const MATCHING = { fuzzy: 0.2, boost: { title: 5, event: 3 } }

/** The index refuses a repeated id, so documents that share an address share one entry. */
export function buildFIADocumentIndex(events: readonly FIADocumentEvent[]): FIADocumentIndex {
  const index: FIADocumentIndex = new MiniSearch({ idField: 'url', fields: ['event', 'title'] })
  const entries = events.flatMap(({ event, documents }) =>
    documents.map((document) => ({ ...document, event })),
  )
  for (const [url, sharing] of Map.groupBy(entries, (entry) => entry.url)) {
    const join = (field: 'title' | 'event') =>
      [...new Set(sharing.map((entry) => entry[field]))].join(' ')
    index.add({ url, title: join('title'), event: join('event') })
  }
  return index
}

/** The events keep their order, while the documents of each are ordered by how well they match. */
export function filterFIADocuments(
  events: readonly FIADocumentEvent[],
  index: FIADocumentIndex,
  query: string,
): readonly FIADocumentEvent[] {
  // Only a truly empty query shows everything. One of blanks is searched for and finds nothing.
  if (query === '') return events
  const results = index.search(query, { ...MATCHING, prefix: true })
  const scores = new Map<string, number>(results.map(({ id, score }) => [id, score]))
  // `filter` makes a new array, so sorting it leaves the caller's events as they were.
  return events
    .map(({ event, documents }) => ({
      event,
      documents: documents
        .filter(({ url }) => scores.has(url))
        .sort((a, b) => (scores.get(b.url) ?? 0) - (scores.get(a.url) ?? 0)),
    }))
    .filter(({ documents }) => documents.length > 0)
}

export function suggestQueries(index: FIADocumentIndex, text: string): string[] {
  return index.autoSuggest(text, MATCHING).map(({ suggestion }) => suggestion)
}
