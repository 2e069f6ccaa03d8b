import type { WebSocket } from 'ws'
import { FEED_LEAD_MS } from '../session/calendar.ts'
import { type Feed, prepareFeed } from '../session/feed/feed.ts'
import { type FeedMessage, type Topic, utcText } from '../session/feed/messages.ts'
import type { Stage } from '../session/stage.ts'
import { HubConnection } from './hubConnection.ts'
import { HubFaults } from './hubFaults.ts'

const TICK_MS = 50
/** Longer than the pause between two messages of car data. */
const LONGEST_SILENCE_MS = 1500
/** More than are sent in the ten minutes that the relay reaches back. */
const REMEMBERED_STAMPS = 20_000

/** Tells the running session to its subscribers as it happens. */
export class TimingHub {
  readonly faults = new HubFaults()
  answerDelayMs = 0
  readonly #stage: Stage
  readonly #subscriptions = new Map<HubConnection, Set<string>>()
  readonly #lateDeliveries = new Set<NodeJS.Timeout>()
  readonly #stopFollowingMoves: () => void
  /** The stamps of the latest messages by their session time, and those of idle heartbeats. */
  readonly #stamps = new Map<number, number>()
  #heartbeatStamps: number[] = []
  #feed: Promise<Feed> | undefined
  #ticker: NodeJS.Timeout | undefined
  /** Subscribers have everything up to this session time. */
  #toldUpToMs = 0
  #lastTickTs = 0
  #lastMessageTs = 0

  constructor(stage: Stage) {
    this.#stage = stage
    // No message can take a subscriber's state to another point of the session.
    this.#stopFollowingMoves = stage.clock.onMove(() => {
      this.#dropSubscribers()
      this.#stamps.clear()
      this.#heartbeatStamps = []
    })
  }

  get subscriberCount(): number {
    return this.#subscriptions.size
  }

  /** The first client waits for the feed to be written; a subscription is then answered at once. */
  getFeed(): Promise<Feed> {
    const { seed, calendar, clock, feedOptions } = this.#stage
    this.#feed ??= prepareFeed(calendar.running, seed, (ms) => clock.wallTsAt(ms), feedOptions)
    return this.#feed
  }

  accept(socket: WebSocket, feed: Feed): void {
    const handleCall = (caller: HubConnection, target: string, args: unknown[]) => {
      if (target.toLowerCase() !== 'subscribe') throw new Error('Method does not exist.')
      return this.#subscribe(caller, args, feed)
    }
    const connection = new HubConnection(socket, handleCall, this.answerDelayMs)
    socket.on('close', () => this.#forget(connection))
  }

  /**
   * The state of `delayMs` ago and the messages since, for the relay. Those that were sent keep their
   * stamps; the others get the ones that they would have had at the present speed.
   */
  async recall(delayMs: number) {
    const feed = await this.getFeed()
    const { clock } = this.#stage
    const ts = Date.now() - delayMs
    const toMs = this.#ticker ? this.#toldUpToMs : this.#nowMs()
    const fromMs = Math.min(toMs, Math.max(-FEED_LEAD_MS, clock.sessionMsAt(ts)))
    const told = feed.between(fromMs, toMs).map(({ topic, data, atMs }) => ({
      topic,
      data,
      originalTs: this.#stamps.get(atMs) ?? clock.wallTsAt(atMs),
    }))
    const heartbeats = this.#heartbeatStamps
      .filter((originalTs) => originalTs > ts)
      .map((originalTs) => ({ topic: 'Heartbeat', data: heartbeatAt(originalTs), originalTs }))
    const patches = [...told, ...heartbeats].sort((a, b) => a.originalTs - b.originalTs)
    return { keyframe: { ts, state: feed.stateAt(fromMs) }, patches }
  }

  stop(): void {
    this.#stopFollowingMoves()
    this.#dropSubscribers()
    for (const timer of this.#lateDeliveries) clearTimeout(timer)
  }

  /** Names that are no topics are passed over, as the derived topics that clients ask for are. */
  #subscribe(connection: HubConnection, args: unknown[], feed: Feed): object {
    const [topics] = args
    if (
      args.length !== 1 ||
      !Array.isArray(topics) ||
      topics.some((one) => typeof one !== 'string')
    ) {
      throw new Error('It takes one argument, a list of topic names.')
    }
    if (this.#ticker) this.#tick(feed)
    else {
      this.#toldUpToMs = this.#nowMs()
      this.#lastTickTs = Date.now()
      this.#lastMessageTs = Date.now()
      this.#ticker = setInterval(() => this.#tick(feed), TICK_MS)
    }
    this.#subscriptions.set(
      connection,
      new Set([...(this.#subscriptions.get(connection) ?? []), ...topics]),
    )
    const state = Object.entries(feed.stateAt(this.#toldUpToMs))
    return Object.fromEntries(state.filter(([topic]) => topics.includes(topic)))
  }

  #tick(feed: Feed): void {
    const nowTs = Date.now()
    const nowMs = this.#nowMs()
    for (const { topic, data, atMs } of feed.between(this.#toldUpToMs, nowMs)) {
      // A change of speed dates the past anew, but stamps never run backwards.
      const stamp = Math.max(this.#lastTickTs, this.#stage.clock.wallTsAt(atMs))
      this.#stamps.set(atMs, stamp)
      this.#publish(topic, data, stamp)
    }
    for (const atMs of this.#stamps.keys()) {
      if (this.#stamps.size <= REMEMBERED_STAMPS) break
      this.#stamps.delete(atMs)
    }
    this.#toldUpToMs = nowMs
    this.#lastTickTs = nowTs

    // Clients start playing at their first message, also when the session is over or held still.
    if (nowTs - this.#lastMessageTs > LONGEST_SILENCE_MS) {
      this.#heartbeatStamps = [...this.#heartbeatStamps.slice(-REMEMBERED_STAMPS), nowTs]
      this.#publish('Heartbeat', heartbeatAt(nowTs), nowTs)
    }
  }

  #publish(topic: Topic, data: FeedMessage['data'], wallTs: number): void {
    this.#lastMessageTs = Date.now()
    const receivers = [...this.#subscriptions]
      .filter(([, topics]) => topics.has(topic))
      .map(([connection]) => connection)
    if (receivers.length === 0) return
    const deliver = () => {
      for (const receiver of receivers) receiver.invoke('feed', [topic, data, utcText(wallTs)])
    }

    const fault = this.faults.take(topic)
    switch (fault?.type) {
      case undefined:
        deliver()
        break
      case 'drop':
        break
      case 'repeat':
        deliver()
        deliver()
        break
      case 'late': {
        const timer = setTimeout(() => {
          this.#lateDeliveries.delete(timer)
          deliver()
        }, fault.delayMs)
        this.#lateDeliveries.add(timer)
        break
      }
      case 'notJson':
        for (const receiver of receivers) receiver.sendRecord('<html>Bad gateway</html>')
    }
  }

  #dropSubscribers(): void {
    for (const connection of this.#subscriptions.keys()) {
      connection.cut()
      this.#forget(connection)
    }
  }

  #forget(connection: HubConnection): void {
    this.#subscriptions.delete(connection)
    if (this.#subscriptions.size > 0) return
    clearInterval(this.#ticker)
    this.#ticker = undefined
  }

  /** Before the feed begins, the hub shows its opening state. */
  #nowMs(): number {
    return Math.max(-FEED_LEAD_MS, this.#stage.clock.now())
  }
}

function heartbeatAt(wallTs: number) {
  return { Utc: utcText(wallTs), _kf: true }
}
