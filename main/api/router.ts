import cors from 'cors'
import type { ErrorRequestHandler, Express, RequestHandler } from 'express'
import { errorMessage } from '../../shared/errors.ts'
import { globalConfig } from '../config/store.ts'
import { getAppVersion, getColorCustomizations } from './rest/application.ts'
import { f1tvAuthComplete, f1tvAuthInit, refuseForeignCallers } from './rest/handshake.ts'
import {
  getLiveTimingClock,
  getLiveTimingIndex,
  getLiveTimingLapTimeSeriesAsCSV,
  getLiveTimingTopics,
  getLiveTimingTopicV1,
  getRelayFuseTelemetry,
} from './rest/liveTiming.ts'
import { getPlayers, postPlayerFullscreen, postPlayerPaused } from './rest/players.ts'

const PREFLIGHT_LIFETIME_SECONDS = 86_400
const EXPLORER_PAGE = '/api_explorer'

/** Installs the interface that other programs on this machine use. JSON bodies are parsed already. */
export function buildAPIRouter(server: Express): void {
  server.use(crossOriginPolicy)

  server.get('/api/graphql', sendBrowsersToExplorer)
  server.all('/api/graphql', loadOnFirstRequest(startGraphQL))

  server.get('/api/v1/app/version', getAppVersion)
  server.get('/api/v1/config/color-customizations', getColorCustomizations)
  server.get('/api/v1/players', getPlayers)
  server.post('/api/v1/player/fullscreen', postPlayerFullscreen)
  server.post('/api/v1/player/paused', postPlayerPaused)
  server.get('/api/v1/live-timing/lap-time-series.csv', getLiveTimingLapTimeSeriesAsCSV)
  server.get('/api/v1/live-timing{/:topic}', getLiveTimingTopicV1)

  server.get('/api/v2/live-timing/state/:topic', getLiveTimingTopics)
  server.get('/api/v2/live-timing/state', getLiveTimingIndex)
  server.get('/api/v2/live-timing/clock', getLiveTimingClock)
  server.get('/api/v2/live-timing/relay/fuse-events', getRelayFuseTelemetry)

  server.get('/api/v1/f1tv/auth/handshake/init', refuseForeignCallers, f1tvAuthInit)
  server.post('/api/v1/f1tv/auth/handshake/complete', refuseForeignCallers, f1tvAuthComplete)

  server.use(answerFailure)
}

// Decided for each request, so that the setting takes effect at once. It answers preflights too.
const allowAllOrigins = cors({ origin: true, maxAge: PREFLIGHT_LIFETIME_SECONDS })
const crossOriginPolicy: RequestHandler = (request, response, next) => {
  if (globalConfig.f1rvAPIAllowAllOrigins === true) allowAllOrigins(request, response, next)
  else next()
}

/** The explorer is one of the page files, which are served after this router. */
const sendBrowsersToExplorer: RequestHandler = (request, _response, next) => {
  const wantsPage = request.accepts(['json', 'html']) === 'html'
  if (wantsPage && request.query.query === undefined) request.url = EXPLORER_PAGE
  next()
}

// The GraphQL server is more than twice the size of the main script, and most runs never need it.
async function startGraphQL(): Promise<RequestHandler> {
  const { createGraphQLHandler } = await import('./graphql/server.ts')
  return createGraphQLHandler()
}

function loadOnFirstRequest(load: () => Promise<RequestHandler>): RequestHandler {
  let loading: Promise<RequestHandler> | undefined
  return async (request, response, next) => {
    loading ??= load()
    return (await loading)(request, response, next)
  }
}

const answerFailure: ErrorRequestHandler = (failure, _request, response, next) => {
  if (response.headersSent) return next(failure)
  response
    .status(failure.status ?? failure.statusCode ?? 500)
    .json({ success: false, error: errorMessage(failure) })
}
