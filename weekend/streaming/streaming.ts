/*
 * Sets up the streaming service on an origin of its own and answers for location, entitlement and
 * pages. One catalogue is made at the start and handed to My List and playback, which add their
 * routes to the same router, so the path checks registered here hold for them too. A client trades
 * its subscription token for an entitlement token here. The result holds the service's origin and
 * the calls that steer or inspect it from outside.
 */
import type { UserLocation } from '../accounts/accountService.ts'
import type { Tokens } from '../accounts/tokens.ts'
import { requireFields } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { noticePage } from '../frame/webPage.ts'
import type { Programme } from '../programme.ts'
import type { Calendar, Session } from '../session/calendar.ts'
import type { GetStream } from '../video/video.ts'
import { failure, requireAccount, success } from './answers.ts'
import { createCatalogue, getSessionContentId } from './catalogue.ts'
import { serveMyList } from './myList.ts'
import { getPage, getSearchPage, SEARCH_PAGE_ID } from './pages.ts'
import { servePlayback } from './playback.ts'

interface Surroundings {
  readonly tokens: Tokens
  readonly calendar: Calendar
  readonly programme: Programme
  readonly getStream: GetStream
  /**
   * Read from `surroundings` on each request, so a change to this object shows in the next answer.
   */
  readonly location: UserLocation
}

/** What the named places of every path may hold. */
const PATH_PARAMETERS = {
  format: /^(BIG_SCREEN|MOBILE|TABLET|WEB)_(DASH|HLS)$/,
  language: /^[A-Z]{3}$/,
  entitlement: /^(OPS|VIP|PREMIUM|PRO|ACCESS|REG|ANONYMOUS)$/,
  groupId: /^\d+$/,
}

export async function startStreaming(frame: Frame, surroundings: Surroundings) {
  const { tokens, calendar, programme, getStream } = surroundings
  const { origin, routes } = await frame.listen('streaming', { cors: true })
  const catalogue = createCatalogue(programme, calendar.recordedRace)

  // Express runs such a check for each route on this router that names the parameter, before its
  // handler. A format of 'WEB' is thus refused with 400. Parameters outside the table, such as
  // `pageId` and `contentId`, are left to the handlers.
  for (const [name, pattern] of Object.entries(PATH_PARAMETERS)) {
    routes.param(name, (request, _response, next) => {
      requireFields(request.params, { [name]: pattern })
      next()
    })
  }

  routes.get(['/', '/detail/*rest', '/page/*rest'], (_request, response) => {
    response.send(noticePage('Streaming service', 'This simulated site is watched in Ravelton.'))
  })

  routes.get('/1.0/R/:language/:format/ALL/USER/LOCATION', (request, response) => {
    // The account may be undefined here. The answer then says ANONYMOUS and has no registered
    // country.
    const account = tokens.check('entitlement', request.get('entitlementtoken'))
    const location = {
      detectedCountryIsoCode: surroundings.location.countryCodeAlpha3,
      registeredCountryIsoCode: account?.country,
      entitlement: account?.tier ?? 'ANONYMOUS',
      groupId: 2,
    }
    response.json(success({ userLocation: [location] }))
  })

  routes.get('/2.0/R/ENG/:format/ALL/USER/ENTITLEMENT', (request, response) => {
    const account = requireAccount(request, tokens, 'subscription')
    response.json(success({ entitlementToken: tokens.issue('entitlement', account) }))
  })

  routes.get(
    '/2.0/R/ENG/:format/ALL/PAGE/:pageId/:entitlement/:groupId',
    ({ params, query }, response) => {
      // Text that is no number becomes NaN, which is never equal to the search page's id and so
      // goes to `getPage`.
      const pageId = Number(params.pageId)
      const isSearch = pageId === SEARCH_PAGE_ID
      // Asks for three characters in a row: 'mon' will do, 'mo' won't.
      if (isSearch) requireFields(query, { search: /.{3}/ })
      const rows = isSearch
        ? getSearchPage(catalogue, String(query.search))
        : getPage(catalogue, pageId)
      // Only a missing page is refused. An empty list is truthy, so a search without matches is
      // answered with a total of 0.
      if (!rows) throw new Refusal(404, failure('ACN_3050', `PageId - ${params.pageId} not found`))
      response.json(success({ total: rows.length, containers: rows }))
    },
  )

  serveMyList(routes, tokens, catalogue)
  // Picked once, at the start. A running practice or qualifying is left out, and its play answers
  // then hold a single address.
  const withFeedManifest = [calendar.recordedRace, calendar.running].filter(
    ({ kind }) => kind === 'race',
  )
  const playbackCalls = servePlayback(routes, { tokens, catalogue, getStream, withFeedManifest })

  return {
    services: { streaming: origin },
    calls: {
      ...playbackCalls,
      /** The ids under which the simulated sessions are found. */
      getContent: () => ({
        running: identify(calendar.running),
        recordedRace: identify(calendar.recordedRace),
        sessions: calendar.sessions.map(identify),
      }),
    },
  }
}

/**
 * Takes the content id from the same function that the catalogue's module offers, so that callers
 * can play what they are told about.
 */
function identify(session: Session) {
  const { kind, state, key, meeting } = session
  return {
    kind,
    state,
    contentId: getSessionContentId(session),
    meetingKey: meeting.key,
    sessionKey: key,
  }
}
