import { FEED_LEAD_MS, type Session } from '../calendar.ts'
import { countUpTo } from '../lists.ts'
import type { Plan } from '../plan.ts'
import { preparePlan } from '../plans.ts'
import { Standings } from '../standings.ts'
import { runInTurns, type Steps } from '../steps.ts'
import { withLateLapCounts } from './lateLapCounts.ts'
import {
  type Dating,
  type FeedMessage,
  FeedWriter,
  type Fields,
  isCompressed,
  mergeInto,
  type PlannedMessage,
  TOPICS,
  type Topic,
} from './messages.ts'
import { OrderTopics } from './orderTopics.ts'
import { PitTopics } from './pitTopics.ts'
import { SessionTopics, writeHeartbeatsAndWeather } from './sessionTopics.ts'
import { StintTopic } from './stintTopic.ts'
import { Telemetry } from './telemetry.ts'
import { TimingTopics } from './timingTopics.ts'

/** How the feed tells a session. No option changes what happens in it. */
export interface FeedOptions {
  /** Car data and positions share one even grid, with true times and no missing readings. */
  readonly exactFrames?: boolean
  /** Each lap is counted 0.2 to 1.5 s after the car has crossed the line. */
  readonly lateLapCounts?: boolean
}

export async function prepareFeed(
  session: Session,
  seed: number,
  wallTsAt: Dating,
  options: FeedOptions = {},
): Promise<Feed> {
  const plan = await preparePlan(session.kind, seed)
  const messages = await runInTurns(writeMessages(plan, session))
  return new Feed(
    options.lateLapCounts ? withLateLapCounts(messages) : messages,
    new Telemetry(plan, options.exactFrames),
    wallTsAt,
  )
}

/** A session as the timing service tells it. */
export class Feed {
  readonly #messages: readonly PlannedMessage[]
  readonly #telemetry: Telemetry
  readonly #wallTsAt: Dating

  constructor(messages: readonly PlannedMessage[], telemetry: Telemetry, wallTsAt: Dating) {
    this.#messages = messages
    this.#telemetry = telemetry
    this.#wallTsAt = wallTsAt
  }

  /** One topic's messages from the beginning to the end. */
  *ofTopic(topic: Topic): Generator<FeedMessage> {
    if (isCompressed(topic)) {
      yield* this.#telemetry.between(topic, -Infinity, Infinity, this.#wallTsAt)
      return
    }
    for (const message of this.#messages) if (message.topic === topic) yield this.#finish(message)
  }

  /** The messages of all topics after `fromMs`, up to and with `toMs`, earliest first. */
  between(fromMs: number, toMs: number): FeedMessage[] {
    const planned = this.#messages.slice(this.#countUpTo(fromMs), this.#countUpTo(toMs))
    const telemetry = TOPICS.filter(isCompressed).flatMap((topic) => [
      ...this.#telemetry.between(topic, fromMs, toMs, this.#wallTsAt),
    ])
    return [...planned.map((message) => this.#finish(message)), ...telemetry].sort(
      (a, b) => a.atMs - b.atMs,
    )
  }

  /** The value of every topic that has had a message by `atMs`. */
  stateAt(atMs: number): Partial<Record<Topic, Fields | string>> {
    const states = new Map<Topic, Fields>()
    for (const message of this.#messages.slice(0, this.#countUpTo(atMs))) {
      const state = states.get(message.topic) ?? { _kf: true }
      mergeInto(state, this.#finish(message).data)
      states.set(message.topic, state)
    }
    const telemetry = TOPICS.filter(isCompressed).flatMap((topic) => {
      const message = this.#telemetry.latest(topic, atMs, this.#wallTsAt)
      return message ? [[topic, message.data]] : []
    })
    return Object.fromEntries([...states, ...telemetry])
  }

  #finish({ atMs, topic, change }: PlannedMessage) {
    return { atMs, topic, data: typeof change === 'function' ? change(this.#wallTsAt) : change }
  }

  #countUpTo(atMs: number): number {
    return countUpTo(this.#messages, atMs)
  }
}

function* writeMessages(plan: Plan, session: Session): Steps<PlannedMessage[]> {
  const feed = new FeedWriter(-FEED_LEAD_MS)
  const standings = new Standings(plan)
  const writers = [
    new SessionTopics(feed, standings, session),
    new TimingTopics(feed, standings, plan),
    new PitTopics(feed, standings),
    new StintTopic(feed, standings, plan),
    new OrderTopics(feed, standings),
  ]
  for (const event of plan.events) {
    feed.nowMs = event.atMs
    standings.apply(event)
    for (const writer of writers) writer.write(event)
    yield
  }
  writeHeartbeatsAndWeather(feed, plan)
  return feed.messages.sort((a, b) => a.atMs - b.atMs)
}
