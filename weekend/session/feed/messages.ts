export const TOPICS = [
  'ArchiveStatus',
  'AudioStreams',
  'CarData.z',
  'ChampionshipPrediction',
  'ContentStreams',
  'DriverList',
  'ExtrapolatedClock',
  'Heartbeat',
  'LapCount',
  'LapSeries',
  'PitLaneTimeCollection',
  'PitStop',
  'Position.z',
  'RaceControlMessages',
  'SessionData',
  'SessionInfo',
  'SessionStatus',
  'TeamRadio',
  'TimingAppData',
  'TimingData',
  'TimingStats',
  'TopThree',
  'TrackStatus',
  'WeatherData',
  'WeatherDataSeries',
  'DriverTracker',
] as const

export type Topic = (typeof TOPICS)[number]
export type CompressedTopic = Extract<Topic, `${string}.z`>
export type PlainTopic = Exclude<Topic, CompressedTopic>

export type Fields = { [key: string]: unknown }

/** Gives the wall-clock time of a session time. */
export type Dating = (sessionMs: number) => number

/** A change that holds times of day is finished only when sent: the running session can be moved. */
export type Change = Fields | ((wallTsAt: Dating) => Fields)

export interface PlannedMessage {
  readonly atMs: number
  readonly topic: PlainTopic
  readonly change: Change
}

export interface FeedMessage {
  readonly atMs: number
  readonly topic: Topic
  /** For a compressed topic, base64 text. */
  readonly data: Fields | string
}

export function isCompressed(topic: Topic): topic is CompressedTopic {
  return topic.endsWith('.z')
}

export function utcText(wallTs: number): string {
  return new Date(wallTs).toISOString()
}

/** To the second and without a zone, as race control and the schedule write their times. */
export function bareTimeText(wallTs: number): string {
  return utcText(wallTs).slice(0, 19)
}

/** Collects the messages of a feed, and leaves out of each what its receivers know already. */
export class FeedWriter {
  readonly messages: PlannedMessage[] = []
  /** The time of the messages that follow. */
  nowMs: number
  readonly #states = new Map<PlainTopic, Fields>()
  readonly #listLengths = new Map<string, number>()

  constructor(nowMs: number) {
    this.nowMs = nowMs
  }

  /** The whole value of a topic, as a keyframe. */
  open(topic: PlainTopic, value: Fields): void {
    this.#states.set(topic, copyOf(value))
    this.send(topic, { ...value, _kf: true })
  }

  /** Sends those of `fields` that differ from the opened topic's value, if any do. */
  update(topic: PlainTopic, fields: Fields): void {
    const state = this.#states.get(topic)
    if (!state) throw new Error(`${topic} hasn't been opened.`)
    const change = mergeInto(state, fields)
    if (change) this.send(topic, change)
  }

  send(topic: PlainTopic, change: Change, atMs = this.nowMs): void {
    this.messages.push({ atMs, topic, change })
  }

  /** The first item goes as a list, every later one as a record under its index. */
  append(topic: PlainTopic, list: string, item: (wallTsAt: Dating) => Fields): void {
    const index = this.#listLengths.get(`${topic}.${list}`) ?? 0
    this.#listLengths.set(`${topic}.${list}`, index + 1)
    this.send(topic, (wallTsAt) => ({
      [list]: index === 0 ? [item(wallTsAt)] : { [index]: item(wallTsAt) },
    }))
  }
}

/** Changes `state` in place, and gives the part of `change` that made a difference. */
export function mergeInto(state: Fields, change: Fields): Fields | undefined {
  let difference: Fields | undefined
  for (const key in change) {
    let value = change[key]
    const old = state[key]
    if (value === undefined || value === old) continue

    if (key === '_deleted') {
      for (const name of value as string[]) delete state[name]
    } else if (isObject(value) && isObject(old) && !Array.isArray(value)) {
      value = mergeInto(old, value)
      if (!value) continue
    } else {
      state[key] = isObject(value) ? copyOf(value) : value
    }
    difference ??= {}
    difference[key] = value
  }
  return difference
}

/** A list as a change to a list: a record with the indexes as keys. */
export function byIndex(items: readonly unknown[]): Fields {
  return Object.fromEntries(items.entries())
}

function isObject(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null
}

/** Unlike a structured clone, it makes separate objects of one that stands in several places. */
function copyOf(value: Fields): Fields {
  return JSON.parse(JSON.stringify(value))
}
