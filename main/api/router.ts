import cors from 'cors'
import { app } from 'electron'
import type { ErrorRequestHandler, Express } from 'express'
import { errorMessage } from '../../shared/errors.ts'
import { globalConfig } from '../config/store.ts'

const PREFLIGHT_LIFETIME_SECONDS = 86_400

/** Installs the interface that other programs on this machine use. */
export function buildAPIRouter(server: Express): void {
  server.use(crossOriginPolicy)
  server.get('/api/v1/app/version', (_request, response) => {
    response.json({ version: app.getVersion(), arch: process.arch, platform: process.platform })
  })
  server.use(answerFailure)
}

// Decided for each request, so that the setting takes effect at once. It answers preflights too.
const crossOriginPolicy = cors((_request, decide) => {
  const origin = globalConfig.f1rvAPIAllowAllOrigins === true
  decide(null, { origin, maxAge: PREFLIGHT_LIFETIME_SECONDS })
})

const answerFailure: ErrorRequestHandler = (failure, _request, response, next) => {
  if (response.headersSent) return next(failure)
  response
    .status(failure.status ?? failure.statusCode ?? 500)
    .json({ success: false, error: errorMessage(failure) })
}
