/*
 * Covers the document list from search and address building up to the rendered page. The first
 * tests call the functions directly, with `fetch` replaced where a request is made. The last two
 * render the whole list and act on it like a user, with answers stubbed before the page is drawn,
 * because it asks for them at once.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { UtilsChannel } from '../../../shared/ipc/utils.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { buildFIADocumentIndex, filterFIADocuments } from './documentSearch.ts'
import { buildFIADocumentPreviewUrl, fetchFIADocuments, fetchPdf } from './documents.ts'
import { FIADocumentList } from './FIADocumentList.tsx'

const paper = (title: string, file: string) => ({
  title,
  url: `https://fia.test/${file}`,
  date: '2024-05-26T13:07:00Z',
})
/**
 * Address "c" occurs under both events with different titles, so the two documents share one index
 * entry.
 */
const EVENTS = [
  {
    event: 'Monaco',
    documents: [paper('Summons for impeding', 'a'), paper('Impeding', 'b'), paper('Grid', 'c')],
  },
  { event: 'Canada', documents: [paper('Starting order', 'c'), paper('Notes', 'd')] },
]
const answerWith = (body: unknown) => vi.stubGlobal('fetch', async () => Response.json(body))

// Fake timers or a stubbed `fetch` left in place would leak into the next test.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// "impedng" lists the shorter title first, against the order in `EVENTS`, since the better match
// leads. "starting" also keeps "Grid", whose shared entry contains the words "Starting order".
test.each([
  ['impedng', [['Impeding', 'Summons for impeding']]],
  ['summ notes', [['Summons for impeding'], ['Notes']]],
  ['starting', [['Grid'], ['Starting order']]],
  ['  ', []],
])('the query "%s" keeps %j', (query, titles) => {
  const kept = filterFIADocuments(EVENTS, buildFIADocumentIndex(EVENTS), query)
  expect(kept.map(({ documents }) => documents.map(({ title }) => title))).toEqual(titles)
})

// The second path begins with two slashes. Resolved as a relative address it would name another
// host; the expected result stays on the mirror.
test.each([
  ['http://fia.test:8080/a b.pdf?v=2#page=3', '/a%20b.pdf?v=2'],
  ['https://fia.test//other.test/a.pdf', '//other.test/a.pdf'],
])('%s is previewed from the mirror at %s', (url, path) => {
  expect(buildFIADocumentPreviewUrl(url).href).toBe(
    `https://documents.ravelton.example${path}#toolbar=0&navpanes=0&view=FitV`,
  )
})

test('a file that could also pass for a web page is still given the type of a PDF', async () => {
  const headers = { 'content-type': 'text/html' }
  // The signature follows 17 characters of markup, well within the part that is searched, so the
  // file is accepted although the header says HTML.
  vi.stubGlobal('fetch', async () => new Response('<script></script>%PDF-1.4', { headers }))
  const pdf = await fetchPdf(new URL('https://fia.test/a'), new AbortController().signal)
  expect(pdf.type).toBe('application/pdf')
})

test('series and season stay one segment each, and an answer must be a list of events', async () => {
  const fetch = vi.fn(async (_address: URL) => Response.json([{ event: 'Monaco' }]))
  vi.stubGlobal('fetch', fetch)
  const request = { series: 'a/b', season: '1?c', baseUrl: 'https://api.test' }
  // The answer is valid JSON, but its event has no documents, and that alone must make it fail.
  await expect(fetchFIADocuments(request)).rejects.toThrow("isn't a list of events")
  expect(fetch.mock.lastCall?.[0].pathname).toBe('/api/v1/fia/documents/a%2Fb/seasons/1%3Fc')
})

test('a row shows plain text, offers only web addresses, and confirms only a copy that worked', async () => {
  const analysis = { short_summary: '<b>Fined</b>' }
  answerWith([{ event: 'Monaco', documents: [{ title: 'Odd', url: 'ravelton://a', analysis }] }])
  // The first copy fails and later ones work, so the same row shows both outcomes.
  const copy = vi.fn().mockRejectedValueOnce(new Error('No clipboard'))
  const answers = { [UtilsChannel.COPY_TO_CLIPBOARD]: copy }
  const { main } = await renderPage(<FIADocumentList />, { answers })

  await screen.findByText('<b>Fined</b>')
  screen.getByText('1 document')
  main.changeConfig({ fiaDocumentAnalysisEnabled: false })
  expect(screen.queryByText('<b>Fined</b>')).toBeNull()

  // Waits within `act` for the rejected copy to settle. Otherwise the check below could pass
  // merely because it came too early.
  await act(async () => fireEvent.contextMenu(screen.getByText('Odd')))
  expect(screen.queryByText('Document URL copied to clipboard')).toBeNull()
  fireEvent.contextMenu(screen.getByText('Odd'))
  await screen.findByText('Document URL copied to clipboard')

  fireEvent.click(screen.getByText('Odd'))
  await screen.findByText('The document has no web address')
  // Looks at the whole page with the preview open, so neither the row nor the dialog may offer a
  // link.
  expect(document.querySelector('a[href]')).toBeNull()
})

test('a document stays open while its list fails to refresh', async () => {
  vi.useFakeTimers()
  answerWith(EVENTS)
  await renderPage(<FIADocumentList />)
  // Under fake timers nothing moves by itself, so the clock is advanced until the first answer is
  // drawn.
  await act(() => vi.advanceTimersByTimeAsync(100))
  fireEvent.click(screen.getByText('Grid'))
  screen.getByRole('dialog')

  vi.stubGlobal('fetch', () => Promise.reject(new Error('Offline')))
  // Just past the refresh interval of 30 seconds, so that the request that now fails has been
  // made.
  await act(() => vi.advanceTimersByTimeAsync(31_000))
  screen.getByText('An error occured: Offline')
  screen.getByRole('dialog')
})
