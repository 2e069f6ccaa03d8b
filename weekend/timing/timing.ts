/*
 * Puts the timing services on three hosts: one for hub and archive, one for the mirror, one for
 * the relay. Hub connections pass an optional negotiation and then an upgrade, which checks path,
 * token and id before the socket goes to the `TimingHub`. Host and mirror share one `Archive` and
 * differ in their rule on tokens. The returned `calls` change the same hub and the same
 * `needsToken` that the request handlers read, so they work while the hosts are running.
 */
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { join } from 'node:path'
import { WebSocketServer } from 'ws'
import type { Tokens } from '../accounts/tokens.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal, refuseUpgrade } from '../frame/listen.ts'
import type { Stage } from '../session/stage.ts'
import { Archive, archiveRefusal } from './archive.ts'
import { TimingHub } from './hub.ts'
import type { HubFault } from './hubFaults.ts'
import type { ImportedRecording } from './importedRecording.ts'
import { startRelay } from './relay.ts'

export interface TimingOptions {
  /** Whether hub and archive want a subscription token; they do unless this is false. */
  readonly timingAuthorisation?: boolean
}

const HUB_PATH = '/signalrcore'
const ARCHIVE_ROUTE = '/static/{*path}'

/** The sport's timing host with its hub and archive, and the maker's mirror and relay. */
export async function startTiming(
  frame: Frame,
  tokens: Tokens,
  stage: Stage,
  options: TimingOptions,
  imported?: ImportedRecording,
) {
  let needsToken = options.timingAuthorisation ?? true
  // Reads `needsToken` at each request, so a switch counts from the next one on; connections
  // already open aren't checked again.
  const accepts = (token: unknown) => !needsToken || !!tokens.check('subscription', token)
  const mayUseHub = (request: IncomingMessage) => {
    const query = urlOf(request).searchParams
    // The first one present decides, even if it is empty: `?authToken=` is checked as an empty
    // token, and the header isn't looked at.
    return accepts(query.get('authToken') ?? query.get('access_token') ?? bearerToken(request))
  }

  const hub = new TimingHub(stage)
  const archive = new Archive(stage, join(frame.directory, 'recordings'), imported)
  const sockets = new WebSocketServer({ noServer: true })
  // Connection tokens handed out and not yet used; the upgrade takes them out.
  const negotiated = new Set<string>()
  frame.onStop(() => hub.stop())

  const host = await frame.listen('timing', {
    tls: true,
    cors: true,
    async onUpgrade(request, socket, head) {
      const { pathname, searchParams } = urlOf(request)
      const id = searchParams.get('id')
      if (pathname !== HUB_PATH) return refuseUpgrade(socket, 404)
      // Comes before the id is used up, so a refused token leaves the id good for another try.
      if (!mayUseHub(request)) return refuseUpgrade(socket, 401)
      // A client may skip the negotiation, but an id is good for one connection.
      if (id !== null && !negotiated.delete(id)) return refuseUpgrade(socket, 404)
      // The upgrade is answered only when the feed is ready, so until then the client's socket
      // stays in its connecting state.
      const feed = await hub.getFeed()
      sockets.handleUpgrade(request, socket, head, (peer) => hub.accept(peer, feed))
    },
  })

  host.routes.post(`${HUB_PATH}/negotiate`, (request, response) => {
    if (!mayUseHub(request)) throw new Refusal(401)
    const connectionToken = randomUUID()
    // The client sends this value back as `id`; the `connectionId` in the answer isn't kept.
    negotiated.add(connectionToken)
    response.cookie('affinity', randomUUID(), { sameSite: 'none', secure: true }).json({
      negotiateVersion: 1,
      connectionId: randomUUID(),
      connectionToken,
      availableTransports: [{ transport: 'WebSockets', transferFormats: ['Text', 'Binary'] }],
    })
  })

  host.routes.get(ARCHIVE_ROUTE, (request, response) => {
    // Unlike the hub, the archive takes a token from the header only.
    if (!accepts(bearerToken(request))) throw archiveRefusal('signIn')
    return archive.answer(request, response)
  })

  const mirror = await frame.listen('timingMirror', { tls: true, cors: true })
  mirror.routes.get(ARCHIVE_ROUTE, (request, response) => {
    // Refuses a header of whatever scheme, even while authorisation is switched off.
    if (request.headers.authorization) throw new Refusal(400, 'No token may be sent to the mirror.')
    return archive.answer(request, response)
  })

  // The relay begins to listen while this object is built, so the caller gets it only after all
  // three hosts have their addresses.
  return {
    services: {
      liveTiming: host.origin,
      liveTimingRelayBaseURL: await startRelay(frame, stage, hub),
      mockTimingHub: host.origin,
      f1LivetimingProxyBaseURL: `${mirror.origin}/static/`,
    },
    calls: {
      /** For single messages. Connections are refused, cut and stalled with `addFault`. */
      addHubFault: (fault: HubFault) => hub.faults.add(fault),
      clearHubFaults: () => hub.faults.clear(),
      /** On new connections, the messages of this long overtake the answer to "Subscribe". */
      delayHubAnswers: (delayMs: number) => {
        hub.answerDelayMs = delayMs
      },
      /** The archive path of the folder that the option `recording` named. */
      getImportedPath: () => imported?.path,
      countHubSubscribers: () => hub.subscriberCount,
      setTimingAuthorisation: (isOn: boolean) => {
        needsToken = isOn
      },
    },
  }
}

function urlOf(request: IncomingMessage): URL {
  // A request's `url` is only path and query, which `URL` can't parse without a base. The host is
  // a filler that no caller reads.
  return new URL(request.url ?? '/', 'https://localhost')
}

function bearerToken(request: IncomingMessage): string | undefined {
  // Gives `undefined` for a missing header or another scheme, and `accepts` then decides as for no
  // token.
  return request.headers.authorization?.match(/^Bearer (.+)$/)?.[1]
}
