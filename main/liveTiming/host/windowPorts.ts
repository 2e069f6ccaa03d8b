// Each window's own message port to the host, and the subscriptions made through it.

import { type BrowserWindow, MessageChannelMain, type MessagePortMain } from 'electron'
import {
  type EnginePortEvent,
  type EnginePortMessage,
  LTEngineChannel,
  type SeriesEvent,
  type SubscriptionEvent,
} from '../../../shared/ipc/ltEngine.ts'
import {
  isPageEngineCommand,
  type LookaheadRequest,
  type RadioEvent,
} from '../../../shared/liveTiming/engineProtocol.ts'
import { redactValue } from '../../../shared/redaction/redactValue.ts'
import { PageRegistry } from '../../ipc/PageRegistry.ts'
import { sendEngineCommand } from './feeds.ts'
import { getHeldSeries } from './heldSeries.ts'
import { updateLookahead } from './lookaheadUnions.ts'
import { forgetRadioSessions, openRadioSession, releaseRadioSession } from './radioSessions.ts'
import {
  createSliceTrimmer,
  type SliceTrimmer,
  type Subscription,
  subscribeToDriver,
  subscribeToState,
} from './subscriptions.ts'

/**
 * `lookahead` and `trimSlice` are set together or not at all, since the trimmer is made from the
 * request.
 */
interface SeriesSubscription extends Subscription {
  readonly series: string
  readonly lookahead?: LookaheadRequest
  readonly trimSlice?: SliceTrimmer
}

/**
 * The page picks the ids. They are looked up only within its own connection, so two windows may
 * use the same one.
 */
interface Connection {
  readonly port: MessagePortMain
  readonly subscriptions: Map<string, SeriesSubscription>
  /** Session keys by subscription id. */
  readonly radioSubscriptions: Map<string, string>
}

/** A page that goes may only be reloading, and the transcription service sends no history. */
const RELOAD_GRACE_MS = 30_000

/**
 * The callback tidies up after a page that goes away without having unsubscribed.
 */
const connections = new PageRegistry<Connection>(closeConnection)

/** Hands the window's page a new port, in place of any that it had. */
export function connectWindow(target: BrowserWindow): void {
  const { port1: port, port2: pagePort } = new MessageChannelMain()
  const connection: Connection = { port, subscriptions: new Map(), radioSubscriptions: new Map() }
  const replaced = connections.get(target)
  // The new connection takes the slot before the old one is closed, so what the old page had asked
  // for no longer counts as in use while it is torn down.
  connections.set(target, connection)
  if (replaced) closeConnection(replaced)

  // An error in one message is logged here and doesn't escape the listener, so later messages
  // still get through.
  port.on('message', ({ data }) => {
    try {
      handlePortMessage(connection, data)
    } catch (error) {
      console.error('[lt-engine host] failed handling renderer message', error)
    }
  })
  // A port queues its messages until it is started, so the listener has to be in place first.
  port.start()
  target.webContents.postMessage(LTEngineChannel.PORT, null, [pagePort])
}

export function disconnectAllWindows(): void {
  // `allConnections` reads the registry, so clearing that first would leave no ports to close.
  for (const { port } of allConnections()) port.close()
  connections.clear()
  forgetRadioSessions()
}

/** Call it once the event is held. */
export function fanOutFeedEvent(event: SeriesEvent): void {
  const held = getHeldSeries(event.series)
  for (const connection of allConnections()) {
    for (const [id, { series, trimSlice, follow }] of connection.subscriptions) {
      if (series !== event.series) continue
      // A slice passes through the trimmer made from the subscription's own lookahead, so a
      // subscription without one gets no slices. Other events go to `follow` together with the
      // held series. An empty result means that this id is sent nothing.
      const own = event.type === 'slice' ? trimSlice?.(event) : follow(event, held)
      if (own) post(connection, id, own)
    }
  }
}

export function fanOutRadioEvent(event: RadioEvent): void {
  for (const connection of allConnections()) {
    for (const [id, sessionKey] of connection.radioSubscriptions) {
      if (sessionKey === event.sessionKey) post(connection, id, event)
    }
  }
}

function handlePortMessage(connection: Connection, message: EnginePortMessage): void {
  switch (message.type) {
    case 'subscribe':
      subscribe(connection, message)
      break
    case 'unsubscribe':
      unsubscribe(connection, message.id)
      break
    case 'command': {
      const { type } = message.command
      // Only commands that pass this check reach the engine. For the rest the type alone is
      // logged, not the content.
      if (isPageEngineCommand(message.command)) sendEngineCommand(message.command)
      else console.warn('[lt-engine host] a page may not send the command', type)
      break
    }
    case 'radio-subscribe': {
      const { id, sessionKey, config } = message
      connection.radioSubscriptions.set(id, sessionKey)
      // The events returned here go to the new id alone; later ones reach it through
      // `fanOutRadioEvent`.
      for (const event of openRadioSession(sessionKey, config)) post(connection, id, event)
      break
    }
    case 'radio-unsubscribe':
      unsubscribeFromRadio(connection, message.id)
      break
    default:
      // `satisfies never` stops the build when a message type has no case above. A page can still
      // send anything at run time, so the value is redacted before it is logged.
      console.warn(
        '[lt-engine host] unknown renderer message',
        redactValue(message satisfies never),
      )
  }
}

function subscribe(
  connection: Connection,
  { id, series, topics, driver, lookahead }: Extract<EnginePortMessage, { type: 'subscribe' }>,
): void {
  // An id that is used again replaces its subscription. Overwriting the map entry alone would
  // leave the old lookahead counted for its series.
  unsubscribe(connection, id)
  // With a driver given, `topics` plays no part.
  const subscription =
    driver === undefined ? subscribeToState(series, topics) : subscribeToDriver(series, driver)
  const trimSlice = lookahead && createSliceTrimmer(lookahead)
  connection.subscriptions.set(id, { ...subscription, series, lookahead, trimSlice })
  for (const event of subscription.greet(getHeldSeries(series))) post(connection, id, event)
  // This has to follow the `set` above, because `lookaheadsOf` collects from the maps and would
  // otherwise miss the new request.
  if (lookahead) updateLookahead(series, lookaheadsOf(series), true)
}

function unsubscribe({ subscriptions }: Connection, id: string): void {
  const ended = subscriptions.get(id)
  // Deleted before the lookaheads are collected again, so the ended one is left out. An unknown id
  // changes nothing.
  subscriptions.delete(id)
  if (ended?.lookahead) updateLookahead(ended.series, lookaheadsOf(ended.series))
}

function unsubscribeFromRadio({ radioSubscriptions }: Connection, id: string, graceMs = 0): void {
  const sessionKey = radioSubscriptions.get(id)
  if (sessionKey === undefined) return
  radioSubscriptions.delete(id)
  // Sessions are shared between windows. If two follow the same key, the first to leave changes
  // nothing and the second releases it.
  const keysInUse = allConnections().flatMap((other) => [...other.radioSubscriptions.values()])
  if (!keysInUse.includes(sessionKey)) releaseRadioSession(sessionKey, graceMs)
}

function closeConnection(connection: Connection): void {
  connection.port.close()
  // Each call deletes the key just visited, which a Map's iterator allows without skipping the
  // next.
  for (const id of connection.subscriptions.keys()) unsubscribe(connection, id)
  for (const id of connection.radioSubscriptions.keys()) {
    unsubscribeFromRadio(connection, id, RELOAD_GRACE_MS)
  }
}

function lookaheadsOf(series: string): LookaheadRequest[] {
  // The empty array makes `flatMap` drop subscriptions to other series and those without a
  // lookahead.
  return allConnections()
    .flatMap(({ subscriptions }) => [...subscriptions.values()])
    .flatMap((other) => (other.series === series && other.lookahead) || [])
}

function allConnections(): Connection[] {
  return connections.entries().map(([, connection]) => connection)
}

function post({ port }: Connection, id: string, event: SubscriptionEvent): void {
  // All subscriptions of a window share one port, so the id tells the page which of them an event
  // is for.
  port.postMessage({ id, ...event } satisfies EnginePortEvent)
}
