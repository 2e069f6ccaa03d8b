/*
 * Plays IndyCar's live timing: a CDN hands out the configuration and the on-board videos, and a
 * GraphQL service over WebSockets streams the frames. The configuration gives a client the address
 * and the key from which it builds its authorization, which is checked at the handshake and again
 * at the subscription. Accepted sockets enter a shared map, and one timer publishes to all that
 * are in it. The realtime port opens first, because the configuration needs its address.
 */
import { type WebSocket, WebSocketServer } from 'ws'
import type { Frame } from '../frame/frame.ts'
import { refuseUpgrade } from '../frame/listen.ts'
import { servePosters } from '../frame/poster.ts'
import { deriveApiKey } from '../frame/secrets.ts'
import { preparePlan } from '../session/plans.ts'
import type { Stage } from '../session/stage.ts'
import { getStreamAddress, ON_BOARD_CAMERAS, type OrderStream } from '../video/otherSeries.ts'
import { encodeStandings, encodeTelemetry } from './frames.ts'

const DOCUMENTS = '/data/2.0.0/prod'
const GRAPHQL_PATH = '/graphql'
/**
 * Compared as text, so spacing counts too.
 */
const QUERY = 'subscription subscribe { subscribe (name: "telemetry") { data } }'
/**
 * Telemetry goes out four times a second, standings twice, and a keep-alive every 40 * 250 ms = 10
 * seconds.
 */
const TICK_MS = 250
const TICKS_PER_STANDINGS = 2
const TICKS_PER_KEEP_ALIVE = 40
const ON_BOARD_COUNT = 8

/** IndyCar's mobile CDN, and the realtime service that its configuration document names. */
export async function startIndycar(frame: Frame, stage: Stage, orderStream: OrderStream) {
  const apiKey = deriveApiKey(frame.secrets, 'indycar realtime key')
  const sockets = new WebSocketServer({ noServer: true })
  /** The id that each subscriber gave its subscription. */
  const subscribers = new Map<WebSocket, string>()

  const realtime = await frame.listen('indycarRealtime', {
    tls: true,
    onUpgrade(request, socket, head) {
      const { pathname, searchParams } = new URL(request.url ?? '', realtime.origin)
      // A parameter that is absent decodes to an empty text, which fails the comparisons below.
      const decode = (name: string) =>
        Buffer.from(searchParams.get(name) ?? '', 'base64').toString()
      if (pathname !== GRAPHQL_PATH) return refuseUpgrade(socket, 404)
      if (
        request.headers['sec-websocket-protocol'] !== 'graphql-ws' ||
        decode('payload') !== '{}'
      ) {
        return refuseUpgrade(socket, 400)
      }
      if (decode('header') !== authorization) return refuseUpgrade(socket, 401)
      sockets.handleUpgrade(request, socket, head, serve)
    },
  })
  // Needs the port, so it can only be made after listening; `onUpgrade` reads it when a request
  // comes. It is compared as text, so a client must send the host before the key.
  const authorization = JSON.stringify({ host: new URL(realtime.origin).host, 'x-api-key': apiKey })

  function serve(socket: WebSocket): void {
    // Kept for each socket, as every connection has to send its own `connection_init` before
    // `start`.
    let isInitialised = false
    function answer(text: string): object {
      const { type, id, payload } = JSON.parse(text)
      if (type === 'connection_init') {
        isInitialised = true
        return { type: 'connection_ack', payload: { connectionTimeoutMs: 300_000 } }
      }
      if (type !== 'start' || !isInitialised || !id) throw new Error('Unexpected message')
      if (JSON.stringify(payload.extensions.authorization) !== authorization)
        throw new Error('Not authorised')
      if (JSON.parse(payload.data).query !== QUERY) throw new Error('Unknown subscription')
      // A socket holds one subscription: a second `start` replaces the id of the first.
      subscribers.set(socket, id)
      return { type: 'start_ack', id }
    }
    // Terminating leads to "close", which takes the socket out of the map, so that nothing more is
    // published to it.
    socket.on('error', () => socket.terminate()).on('close', () => subscribers.delete(socket))
    socket.on('message', (data) => {
      // Text that isn't JSON ends up here as well. The client is told of the error and the socket
      // stays open, so it can try again.
      try {
        socket.send(JSON.stringify(answer(String(data))))
      } catch (error) {
        socket.send(
          JSON.stringify({ type: 'error', payload: { errors: [{ message: String(error) }] } }),
        )
      }
    })
  }

  function publish(data: string): void {
    for (const [socket, id] of subscribers) {
      socket.send(JSON.stringify({ id, type: 'data', payload: { data: { subscribe: { data } } } }))
    }
  }

  let ticks = 0
  const ticker = setInterval(async () => {
    // Ticks without subscribers do no work and aren't counted.
    if (subscribers.size === 0) return
    // Asked for at every tick, because the running session may have changed. The clock is read
    // after the wait, so the time is current.
    const plan = await preparePlan(stage.calendar.running.kind, stage.seed)
    publish(encodeTelemetry(plan, stage.clock.now()))
    // Raises the count on every tick, whether or not standings are due; the keep-alive below
    // relies on that.
    if (++ticks % TICKS_PER_STANDINGS === 0) publish(encodeStandings(plan, stage.clock.now()))
    if (ticks % TICKS_PER_KEEP_ALIVE === 0) {
      for (const socket of subscribers.keys()) socket.send('{"type":"ka"}')
    }
  }, TICK_MS)
  // Stops run last to first, so the timer ends before the realtime port closes.
  frame.onStop(() => clearInterval(ticker))

  const { origin, routes } = await frame.listen('indycarCDN', { cors: true })
  const poster = servePosters(origin, routes)
  routes.get(`${DOCUMENTS}/ApiConfiguration.json`, (_request, response) => {
    response.json({ data: { APPSYNC_URI: realtime.origin + GRAPHQL_PATH, APPSYNC_APIKEY: apiKey } })
  })
  routes.get(`${DOCUMENTS}/video/live/LiveVideo.json`, (_request, response) => {
    // The eighth camera gets no thumbnail, so clients also meet an empty address; with fewer than
    // eight cameras all have one.
    const items = ON_BOARD_CAMERAS.slice(0, ON_BOARD_COUNT).map(({ driver, channelId }, index) => ({
      id: `onboard-${driver.number}`,
      title: `#${driver.number} ${driver.firstName} ${driver.lastName}`,
      mediaUrl: getStreamAddress(orderStream, true, channelId),
      thumbnailUrl: index === ON_BOARD_COUNT - 1 ? '' : poster(driver.number, driver.team.colour),
    }))
    response.json({ data: { items } })
  })

  return {
    services: { indycarMobileCDN: origin },
    calls: { countIndycarSubscribers: () => subscribers.size, getIndycarApiKey: () => apiKey },
  }
}
