/*
 * Keeps a page's subscriptions to the engine host and passes the host's events to listeners by id.
 * `connect` asks the main process for a port, which arrives later as an event of its own. Until
 * then commands and unsubscribes queue up, while subscriptions are only remembered. Each port that
 * arrives replaces the last one and first gets the remembered subscriptions.
 */
import { ipcRenderer } from 'electron'
import {
  type EnginePortEvent,
  type EnginePortMessage,
  LTEngineChannel,
} from '../../shared/ipc/ltEngine.ts'
import type { Remover } from '../../shared/remover.ts'
import type { TelemetryQuery, TelemetryResult } from '../../shared/telemetry/queries.ts'
import { ask, fire } from './operations.ts'

type Message<Type> = Extract<EnginePortMessage, { type: Type }>
type Subscribe = Message<'subscribe'>
type RadioSubscribe = Message<'radio-subscribe'>
type Listener = (event: EnginePortEvent) => void

/** Resolves with `undefined` when the series has no feed or the engine doesn't answer in time. */
type AskTelemetry = <Query extends TelemetryQuery>(
  series: string,
  upToTs: number,
  query: Query,
) => Promise<TelemetryResult<Query> | undefined>

/** The page's end of its port to the engine host. Messages wait until the port has arrived. */
export function createEnginePortClient() {
  // Holds the latest message for each id. Timing and radio subscriptions share this map, so an id
  // used for one replaces the other.
  const subscriptions = new Map<string, Subscribe | RadioSubscribe>()
  const listeners = new Map<string, Set<Listener>>()
  let waiting: EnginePortMessage[] = []
  let port: MessagePort | undefined
  let hasConnected = false

  ipcRenderer.on(LTEngineChannel.PORT, ({ ports: [arrived] }) => {
    if (!arrived) return
    port = arrived
    port.onmessage = ({ data }) => dispatch(data)
    port.start()
    // The host knows nothing of a new port, so every live subscription goes first.
    for (const message of [...subscriptions.values(), ...waiting]) port.postMessage(message)
    // Without this, the next port would get the same commands a second time.
    waiting = []
  })

  function send(message: EnginePortMessage): void {
    if (port) port.postMessage(message)
    else waiting.push(message)
  }

  function remember(message: Subscribe | RadioSubscribe): void {
    subscriptions.set(message.id, message)
    // Without a port nothing is queued, because the arrival handler posts the message from the
    // map. Queueing it as well would send it twice.
    port?.postMessage(message)
  }

  function forget(message: Message<'unsubscribe' | 'radio-unsubscribe'>): void {
    // Deleted first, so that a later port isn't given this subscription again.
    subscriptions.delete(message.id)
    send(message)
  }

  function dispatch(event: EnginePortEvent): void {
    // The loop runs over a copy, so a listener added during an event first hears the next one.
    for (const listener of [...(listeners.get(event.id) ?? [])]) {
      try {
        listener(event)
      } catch (error) {
        console.error('[lt-engine] listener failed', error)
      }
    }
  }

  return {
    connect(): void {
      if (hasConnected) return
      hasConnected = true
      fire(LTEngineChannel.CONNECT)()
    },
    telemetry: ask(LTEngineChannel.TELEMETRY) as AskTelemetry,
    subscribe: (
      id: string,
      series: Subscribe['series'],
      topics?: Subscribe['topics'],
      driver?: Subscribe['driver'],
      lookahead?: Subscribe['lookahead'],
    ) => remember({ type: 'subscribe', id, series, topics, driver, lookahead }),
    unsubscribe: (id: string) => forget({ type: 'unsubscribe', id }),
    command: (command: Message<'command'>['command']) => send({ type: 'command', command }),
    radioSubscribe: (
      id: string,
      sessionKey: RadioSubscribe['sessionKey'],
      config: RadioSubscribe['config'],
    ) => remember({ type: 'radio-subscribe', id, sessionKey, config }),
    radioUnsubscribe: (id: string) => forget({ type: 'radio-unsubscribe', id }),
    on(id: string, listener: Listener): Remover {
      // The set keeps a function once per id, however often it is added.
      listeners.set(id, (listeners.get(id) ?? new Set<Listener>()).add(listener))
      return () => {
        listeners.get(id)?.delete(listener)
        // Empty sets are dropped, so ids that are no longer used don't pile up. Calling the
        // remover twice does no harm.
        if (listeners.get(id)?.size === 0) listeners.delete(id)
      }
    },
  }
}
