/*
 * Publishes made-up stewards' documents for the events up to the current one. The maker's route
 * lists them with addresses on the site, and the site and its mirror answer those paths with a PDF
 * or, for one entry, a web page. Nothing is stored: list and file are both worked out from the
 * event's key on each request, so they agree with each other.
 */
import type { RequestHandler, Router } from 'express'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { noticePage } from '../frame/webPage.ts'
import type { GrandPrix, Programme } from '../programme.ts'
import { HOUR_MS } from '../session/calendar.ts'
import { DRIVERS } from '../session/drivers.ts'
import { writePdf } from './pdf.ts'

interface Document {
  readonly title: string
  /** The file's name on the governing body's site. */
  readonly file: string
  /**
   * Without one, the list leaves out the analysis and the PDF prints the title in its place.
   */
  readonly summary?: string
}

/** Formula 3 has no documents, which shows the empty list. */
const SERIES = ['f1', 'f2']
/**
 * The one entry that is answered with HTML, so that a client also meets a document that is no PDF.
 */
const WEB_PAGE_FILE = 'media-schedule.html'
const SMALL_PRINT =
  'Competitors are reminded that they have the right to appeal certain decisions of the Stewards within the applicable time limits. This document is made up for the simulated weekend.'

/** The governing body's site, the mirror of its documents, and their list on the maker's service. */
export async function startDocuments(frame: Frame, programme: Programme, makerRoutes: Router) {
  const site = await frame.listen('documents')
  const mirror = await frame.listen('documentMirror', { tls: true })
  // Unlike the video catalogue, this includes the current event.
  const held = programme.grandsPrix.filter(({ key }) => key <= programme.current.key).toReversed()

  makerRoutes.get('/api/v1/fia/documents/:series/seasons/:season', ({ params }, response) => {
    // An unknown series or season gives an empty list, not an error.
    const events = SERIES.includes(params.series)
      ? held.filter(({ season }) => String(season) === params.season)
      : []
    // Documents lie 3.3 hours apart, counted back from the latest: the eighth is dated 23.1 hours
    // before the first.
    response.json(
      events.map((grandPrix) => ({
        event: grandPrix.name,
        documents: listDocuments(grandPrix).map(({ title, file, summary }, age) => ({
          title,
          url: `${site.origin}/documents/${params.series}/${grandPrix.key}/${file}`,
          date: new Date(getLastPublicationTs(grandPrix) - age * 3.3 * HOUR_MS).toISOString(),
          analysis: summary && { short_summary: summary },
        })),
      })),
    )
  })

  const sendDocument: RequestHandler = ({ params }, response) => {
    const grandPrix = held.find(({ key }) => String(key) === params.meetingKey)
    // The first match wins, so the address shared by the entry lists leads to the corrected one.
    const document = grandPrix && listDocuments(grandPrix).find(({ file }) => file === params.file)
    if (!document) throw new Refusal(404)
    const { title, file, summary = title } = document
    if (file === WEB_PAGE_FILE) return response.send(noticePage(title, 'This document is no PDF.'))
    const paragraphs = ['From: The Stewards', 'To: All Teams, All Officials', summary, SMALL_PRINT]
    response
      .attachment(file)
      .send(writePdf(`${grandPrix.season} ${grandPrix.name}`, title, paragraphs))
  }
  // Both hosts serve the same paths, so swapping the origin of an address is enough to reach the
  // mirror.
  for (const { routes } of [site, mirror]) {
    routes.get('/documents/:series/:meetingKey/:file', sendDocument)
  }

  return {
    services: { fiaWebsite: site.origin, fiaDocumentMirror: mirror.origin },
    calls: {
      /** The seasons that have documents, newest first: a value for the setting `fiaSeasons`. */
      getDocumentSeasons: () => [...new Set(held.map(({ season }) => String(season)))],
    },
  }
}

function getLastPublicationTs({ broadcasts }: GrandPrix): number {
  // `findLast` gives the latest broadcast only if they are in order of time. The newest document
  // is dated a quarter of an hour before it started, or before the present if none has begun.
  const begun = broadcasts.findLast(({ state }) => state !== 'upcoming')
  return (begun?.startTs ?? Date.now()) - HOUR_MS / 4
}

/** Newest first. The two entry lists share one address, as corrections on the real site can. */
function listDocuments({ key }: GrandPrix): Document[] {
  // The key picks the cars, so an event names the same three every time. With twenty drivers, key
  // 1230 gives the indexes 10, 17 and 3.
  const [first, second, third] = [0, 7, 13].map(
    (step) => DRIVERS[(key + step) % DRIVERS.length]?.number,
  )
  // The order sets both number and date, so a new document belongs at the top, where it leaves the
  // older numbers unchanged.
  const documents: [title: string, file: string, summary?: string][] = [
    [
      `Infringement - Car ${first} - Unsafe release`,
      'unsafe-release.pdf',
      `Car ${first} was released into the path of car ${second}. The team is fined 5,000 euros.`,
    ],
    [
      `Decision - Car ${second} - Impeding at Turn 4`,
      'impeding.pdf',
      `Car ${second} impeded car ${third} on a fast lap and drops three places on the grid.`,
    ],
    [`Summons - Car ${second} - Alleged impeding`, 'summons.pdf'],
    [
      `Infringement - Car ${third} - Pit lane speeding`,
      'speeding.pdf',
      `Car ${third} was measured at 84.2 km/h in the pit lane. The team is fined 500 euros.`,
    ],
    ['Entry List (corrected)', 'entry-list.pdf', 'Twenty cars of ten teams are entered.'],
    [
      "Race Director's Event Notes",
      'event-notes.pdf',
      'Track limits are watched at Turns 4 and 9. Practice starts are allowed at the pit exit only.',
    ],
    ['Media Schedule', WEB_PAGE_FILE],
    ['Entry List', 'entry-list.pdf'],
  ]
  // Numbers count down: of eight documents, the first becomes `Doc 8` and the original entry list
  // `Doc 1`.
  return documents.map(([title, file, summary], age) => ({
    title: `Doc ${documents.length - age} - ${title}`,
    file,
    summary,
  }))
}
