/*
 * Runs the handshake of a GraphQL subscription over one WebSocket and passes the decoded frames
 * on. `connection_init` goes out when the socket opens, `start` after the reply to it, and
 * `onSubscribed` is called after the reply to that. Nothing here reconnects: the caller hears of a
 * close and decides.
 */
import type { ErpMessage } from '../../../shared/indycar/state.ts'
import { toQueryString } from '../../../shared/queryString.ts'
import type { Remover } from '../../../shared/remover.ts'
import { decodeFrame } from './decodeFrame.ts'

interface SubscriptionListeners {
  /**
   * Passed on as a bare function, so an implementation can't count on `this`.
   */
  onSubscribed(): void
  onFrame(frame: ErpMessage): void
  /** Not called for the close that the remover makes. */
  onClose(): void
}

const QUERY = 'subscription subscribe { subscribe (name: "telemetry") { data } }'
const ERROR_TYPES = ['error', 'connection_error']

/** Opens one socket to the realtime service of a GraphQL endpoint, and subscribes to its frames. */
export function subscribe(
  endpoint: URL,
  apiKey: string,
  listeners: SubscriptionListeners,
): Remover {
  // Names the endpoint's own host, although the socket goes to the realtime one. It is sent twice,
  // in the URL and in the `start` message.
  const authorization = { host: endpoint.host, 'x-api-key': apiKey }
  const host = endpoint.host.replace('appsync-api', 'appsync-realtime-api')
  const query = toQueryString({ header: btoa(JSON.stringify(authorization)), payload: btoa('{}') })
  const socket = new WebSocket(`wss://${host}${endpoint.pathname}?${query}`, 'graphql-ws')

  /** Whichever message comes next counts as the reply to a step of the handshake. */
  let onReply: (() => void) | undefined
  function ask(message: object, thenDo: () => void): void {
    onReply = thenDo
    socket.send(JSON.stringify(message))
  }

  function start(): void {
    const data = JSON.stringify({ query: QUERY, variables: {} })
    const payload = { data, extensions: { authorization }, variables: {} }
    ask({ id: crypto.randomUUID(), type: 'start', payload }, listeners.onSubscribed)
  }

  function handleMessage({ data: text }: MessageEvent): void {
    try {
      const { type, payload } = JSON.parse(text)
      const nextStep = onReply
      // Cleared before the step runs, because the step may call `ask` and set the next one.
      onReply = undefined
      if (nextStep && ERROR_TYPES.includes(type)) {
        console.error('[indycar] The handshake failed:', text.replaceAll(apiKey, '[redacted]'))
      } else nextStep?.()
      if (type === 'data') listeners.onFrame(decodeFrame(payload.data.subscribe.data))
    } catch (error) {
      console.error('[indycar] A message was dropped:', error)
    }
  }

  const listening = new AbortController()
  const { signal } = listening
  socket.addEventListener('open', () => ask({ type: 'connection_init', payload: {} }, start), {
    signal,
  })
  socket.addEventListener('message', handleMessage, { signal })
  socket.addEventListener('close', listeners.onClose, { signal })
  return () => {
    // The listeners go first, so the close below doesn't reach `onClose` and set off a retry.
    listening.abort()
    socket.close()
  }
}
