/*
 * Serves a timing provider over HTTP and WebSocket from one feed that its clients share. A client
 * finds the session in the schedule, negotiates a token, opens the hub with it and joins the
 * session's group, while the bootstrap request creates the feed if there is none. From then on a
 * ticker takes the feed's news and sends it to the group's members. When the stage's clock is
 * moved, the feed is dropped and the clients are disconnected, so they have to begin again.
 */
import { randomUUID } from 'node:crypto'
import { type WebSocket, WebSocketServer } from 'ws'
import { requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal, refuseUpgrade } from '../frame/listen.ts'
import { CIRCUIT } from '../session/circuit.ts'
import { preparePlan } from '../session/plans.ts'
import type { Stage } from '../session/stage.ts'
import { type BatchItem, type ProviderFeed, SimulatedFeed } from './feed.ts'
import { encodeInvocation, serveHub } from './messagePackHub.ts'

export interface FIAWECOptions {
  /** Plays in place of the simulated session, as a benchmark's larger field does. */
  readonly fiawecFeed?: ProviderFeed
}

const SID = 18_204
/** A session of another series, which has more viewers and so is looked at first. */
const OTHER_SID = 18_377
const HUB_PATH = '/live-session-stream'
const TICK_MS = 100

/** The provider of FIA WEC timing: its schedule, bootstraps, track map and hub. */
export async function startFIAWECTiming(frame: Frame, stage: Stage, options: FIAWECOptions) {
  const sockets = new WebSocketServer({ noServer: true })
  // Tokens that were handed out and not yet used to connect.
  const negotiated = new Set<string>()
  const members = new Set<WebSocket>()
  let feed = options.fiawecFeed
  let isListed = true

  // The batch is encoded once for all members. Without members it is dropped, and whoever comes
  // later gets its content from the bootstrap.
  function send(items: readonly BatchItem[]): void {
    if (items.length === 0 || members.size === 0) return
    const message = encodeInvocation('ReceiveBatch', { items })
    for (const member of members) member.send(message)
  }

  // What is thrown here reaches the client as the failed result of its call, and the connection
  // stays open.
  function joinGroup(socket: WebSocket, target: string, [group]: unknown[]): void {
    if (target !== 'JoinGroup') throw new Error('Method does not exist.')
    if (group !== `SID-${SID}`) throw new Error(`There is no group "${group}".`)
    members.add(socket.on('close', () => members.delete(socket)))
  }

  // Nothing is taken while nobody listens, so those events wait for the next bootstrap or for the
  // first tick with a member.
  const ticker = setInterval(() => members.size > 0 && send(feed?.takeItems() ?? []), TICK_MS)
  frame.onStop(() => clearInterval(ticker))
  // No batch can take a client's state to another point of the session.
  frame.onStop(
    stage.clock.onMove(() => {
      // The simulated feed can't go back, so the next bootstrap builds a new one from the
      // beginning. A feed given in the options is kept.
      feed = options.fiawecFeed
      for (const socket of sockets.clients) socket.terminate()
    }),
  )

  const { origin, routes } = await frame.listen('fiawecTiming', {
    tls: true,
    onUpgrade(request, socket, head) {
      const { pathname, searchParams } = new URL(request.url ?? '', origin)
      // `delete` tells whether the token was known and uses it up at once, so each one opens a
      // single connection, and is spent even on a wrong path.
      const isNegotiated = negotiated.delete(searchParams.get('id') ?? '')
      if (pathname !== HUB_PATH || !isNegotiated) return refuseUpgrade(socket, 404)
      sockets.handleUpgrade(request, socket, head, (peer) =>
        serveHub(peer, (target, args) => joinGroup(peer, target, args)),
      )
    },
  })
  const site = await frame.listen('fiawecTimingSite')

  routes.post(`${HUB_PATH}/negotiate`, (_request, response) => {
    const connectionToken = randomUUID()
    negotiated.add(connectionToken)
    response.json({
      negotiateVersion: 1,
      connectionId: randomUUID(),
      connectionToken,
      availableTransports: [{ transport: 'WebSockets', transferFormats: ['Text', 'Binary'] }],
    })
  })

  // The rest is served only to the series' own timing site.
  routes.use((request, _response, next) => {
    const accept = 'application/json, text/plain, */*'
    requireHeaders(request, { accept, origin: site.origin, referer: `${site.origin}/` }, 403)
    next()
  })

  routes.get('/meta/sessions-schedule-live', (_request, response) => {
    const own = isListed ? [{ sid: SID, currentViewersCount: 512 }] : []
    response.json([...own, { sid: OTHER_SID, currentViewersCount: 2048 }])
  })

  routes.get('/api/v2/public/live/session/:sid/bootstrap', async ({ params }, response) => {
    // The other session reports a different series id, which tells a client to look further.
    if (Number(params.sid) === OTHER_SID) return response.json({ sessionInfo: { seriesId: 31 } })
    if (Number(params.sid) !== SID) throw new Refusal(404)
    const plan = await preparePlan(stage.calendar.running.kind, stage.seed)
    // Tested after the wait for the plan, so that requests arriving together share one feed.
    feed ??= new SimulatedFeed(plan, stage)
    // Taking the items removes them from the feed, so present members must be sent them. No tick
    // can come between this and the snapshot, which therefore matches the stream exactly.
    send(feed.takeItems())
    response.json(feed.getBootstrap())
  })

  routes.get(`/live/track-map/${SID}`, (_request, response) => {
    const { line } = CIRCUIT
    // With four points the distances are 0, 0.25, 0.5 and 0.75. The end of the lap is the first
    // point again.
    const points = line.map((point, index) => ({ ...point, relativeDistance: index / line.length }))
    response.json({ points })
  })

  return {
    services: { fiawecTimingAPI: origin, fiawecOfficialTiming: site.origin },
    calls: {
      countFIAWECSubscribers: () => members.size,
      sendFIAWECBatch: (items: readonly BatchItem[]) => send(items),
      /** Takes the session off the provider's schedule, or puts it back. */
      listFIAWECSession: (isLive: boolean) => {
        // Affects the schedule alone: the bootstrap and the hub go on answering for the session.
        isListed = isLive
      },
    },
  }
}
