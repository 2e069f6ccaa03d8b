import { once } from 'node:events'
import { createServer, type IncomingMessage, type Server, STATUS_CODES } from 'node:http'
import { createServer as createTlsServer } from 'node:https'
import type { AddressInfo, Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import cors from 'cors'
import express, { type ErrorRequestHandler, type Router } from 'express'
import type { Certificate } from './certificate.ts'
import type { Exchange, Faults } from './faults.ts'
import type { RequestLog } from './requestLog.ts'

/** What faults and the request log call the services. */
export type ServiceName =
  | 'timing'
  | 'timingMirror'
  | 'relay'
  | 'maker'
  | 'makerReserve'
  | 'makerWebsite'
  | 'shortLinks'
  | 'diagnostics'
  | 'accountSession'
  | 'sportAPI'
  | 'accountSite'
  | 'identity'
  | 'consent'
  | 'streaming'
  | 'video'
  | 'licence'
  | 'poll'
  | 'fiawecTiming'
  | 'fiawecTimingSite'
  | 'indycarCDN'
  | 'indycarRealtime'
  | 'nascar'
  | 'videoPlatform'
  | 'videoPlatformOAuth'
  | 'indycarVideoSite'
  | 'fiawecVideoSite'
  | 'radio'
  | 'documents'
  | 'documentMirror'
  | 'videoAssets'
  | 'clipPlayback'
  | 'clipMedia'
  | 'embeds'
  | 'twitchWebsite'
  | 'unplayed'
  | 'control'

export interface ListenOptions {
  readonly tls?: boolean
  /** Lets pages of every origin read the answers, refusals included. */
  readonly cors?: boolean
  /** Taken when it is free. */
  readonly preferredPort?: number
  /** Gets the WebSocket requests that no fault stopped. */
  readonly onUpgrade?: (request: IncomingMessage, socket: Duplex, head: Buffer) => void
}

export interface Listener {
  /** Such as "http://localhost:40123". */
  readonly origin: string
  /** Add the service's routes here; what none of them answers gets 404. */
  readonly routes: Router
}

interface Surroundings {
  readonly certificate: Certificate
  readonly faults: Faults
  readonly log: RequestLog
}

/** Thrown by a route, it becomes the answer: a text as it is, anything else as JSON. */
export class Refusal extends Error {
  readonly status: number
  readonly body: unknown

  constructor(status: number, body: unknown = STATUS_CODES[status]) {
    super(`Refused with ${status}`)
    this.status = status
    this.body = body
  }
}

/** Opens a port for one service. Every request is logged and passes the faults before a route sees it. */
export async function listen(
  service: ServiceName,
  options: ListenOptions,
  { certificate, faults, log }: Surroundings,
): Promise<Listener & { close(): Promise<void> }> {
  const routes = express.Router({ caseSensitive: true })
  const app = express().disable('x-powered-by').disable('etag')
  if (options.cors) {
    app.use(cors({ origin: true, credentials: true, exposedHeaders: ['date', 'retry-after'] }))
  }
  app.use(async (request, response, next) => {
    const entry = log.add(service, request)
    const exchange: Exchange = {
      service,
      url: request.url,
      answer: (status, headers, body) => response.writeHead(status, headers).end(body),
      cut: () => request.socket.destroy(),
      hold: () => hold(request.socket),
    }
    response.on('finish', () => {
      entry.status = response.statusCode
    })
    response.on('close', () => faults.forget(exchange))
    if (await faults.admit(exchange)) next()
  })
  app.use(routes, answerRefusal)

  const server = options.tls ? createTlsServer(certificate, app) : createServer(app)
  // Clients close idle connections first; otherwise a request could meet one that is just closing.
  server.keepAliveTimeout = 10 * 60_000
  server.on('upgrade', async (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const exchange: Exchange = {
      service,
      url: log.add(service, request).url,
      answer: (status, headers, body) => refuseUpgrade(socket, status, headers, body),
      cut: () => socket.destroy(),
      hold: () => hold(socket),
    }
    socket.on('error', () => socket.destroy()).on('close', () => faults.forget(exchange))
    if (!(await faults.admit(exchange))) return
    if (options.onUpgrade) options.onUpgrade(request, socket, head)
    else refuseUpgrade(socket, 404)
  })

  const sockets = new Set<Socket>()
  server.on('connection', (socket: Socket) => {
    sockets.add(socket.on('close', () => sockets.delete(socket)))
  })

  const port = await bind(server, options.preferredPort ?? 0).catch(() => bind(server, 0))
  return {
    origin: `${options.tls ? 'https' : 'http'}://localhost:${port}`,
    routes,
    async close() {
      const closed = once(server.close(), 'close')
      for (const socket of sockets) socket.destroy()
      await closed
    },
  }
}

/** Answers a WebSocket request with a plain status instead of switching protocols. */
export function refuseUpgrade(
  socket: Duplex,
  status: number,
  headers: Readonly<Record<string, string>> = {},
  body = '',
): void {
  const fields = { ...headers, connection: 'close', 'content-length': Buffer.byteLength(body) }
  const lines = Object.entries(fields).map(([name, value]) => `${name}: ${value}\r\n`)
  socket.end(`HTTP/1.1 ${status} ${STATUS_CODES[status] ?? ''}\r\n${lines.join('')}\r\n${body}`)
}

async function bind(server: Server, port: number): Promise<number> {
  await once(server.listen(port, '127.0.0.1'), 'listening')
  return (server.address() as AddressInfo).port
}

function hold(socket: Duplex): () => void {
  socket.cork()
  return () => socket.uncork()
}

const answerRefusal: ErrorRequestHandler = (error, _request, response, next) => {
  if (!(error instanceof Refusal)) return next(error)
  response.status(error.status)
  if (typeof error.body === 'string') response.type('text').send(error.body)
  else response.json(error.body)
}
