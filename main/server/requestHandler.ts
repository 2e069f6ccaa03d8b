import { IncomingMessage, ServerResponse } from 'node:http'
import express, { type Express, type RequestHandler } from 'express'
import { buildAPIRouter } from '../api/router.ts'
import { appFilePath } from '../appFiles.ts'
import { servePageFiles } from './pageFiles.ts'

const LOOPBACK_HOST = /^(?:localhost|127(?:\.\d{1,3}){3}|\[::1\])(?::\d+)?$/i

/** The steps that a request passes, in order; the first that answers ends it. */
export function createRequestHandler(): Express {
  // An ETag means hashing every answer, and never matches while timing runs. Files keep their own.
  const server = express().disable('x-powered-by').disable('etag')
  server.use(refuseForeignHosts)
  server.use(express.json())
  buildAPIRouter(server)
  server.use(servePageFiles(appFilePath('pages')))
  server.use((_request, response) => {
    response.status(404).type('text').send('Not found')
  })
  return server
}

/**
 * Options for an HTTP server, whose requests and responses then have Express's prototypes from the start. Express
 * would otherwise exchange them for each request, which took a tenth of the time that a polled answer takes.
 */
export function getMessageClasses({ request, response }: Express) {
  return {
    IncomingMessage: withPrototype(IncomingMessage, request),
    ServerResponse: withPrototype(ServerResponse, response),
  }
}

function withPrototype<Class extends typeof IncomingMessage | typeof ServerResponse>(
  base: Class,
  prototype: object,
): Class {
  function Message(...parameters: unknown[]): object {
    return Reflect.construct(base, parameters, Message)
  }
  Message.prototype = prototype
  return Message as unknown as Class
}

// A web site can point its own name at this machine, and would then count as the same origin.
const refuseForeignHosts: RequestHandler = (request, response, next) => {
  if (LOOPBACK_HOST.test(request.headers.host ?? '')) next()
  else response.status(403).type('text').send('Forbidden host')
}
