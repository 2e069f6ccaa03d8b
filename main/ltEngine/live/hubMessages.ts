import { createCompressedPatch, type LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { compressedTopics, liveTimingTopics } from '../../../shared/liveTiming/topics.ts'
import { isRecord } from '../../../shared/records.ts'
import { inflateTimeSeries } from '../inflate.ts'

const COMPRESSED_SUFFIX = '.z'
const CAR_TOPICS_SHIFT_MS = -1000

/** The hub ignores the derived topics among them. */
export const HUB_TOPICS = liveTimingTopics.map((topic) =>
  compressedTopics.includes(topic) ? topic + COMPRESSED_SUFFIX : topic,
)

/** The state in the hub's answer to "Subscribe". */
export function readInitialState(answer: unknown): F1LiveTimingState {
  const topics = Object.entries(answer ?? {}).map(([name, payload]) => {
    const topic = topicOf(name)
    const data = isCompressed(name) ? inflateTimeSeries(String(payload)) : payload
    if (!isRecord(data)) return [topic, data]
    const { _kf, ...value } = data
    return [topic, value]
  })
  return Object.fromEntries(topics)
}

/** The patch in one message. Throws for one without a time, which would break the order. */
export function readPatch(name: string, payload: unknown, originalTs: number): LiveTimingPatch {
  if (!Number.isFinite(originalTs)) throw new Error(`A message of ${name} has no readable time`)

  const topic = topicOf(name)
  const ts = compressedTopics.includes(topic) ? originalTs + CAR_TOPICS_SHIFT_MS : originalTs
  if (!isCompressed(name)) return { ts, originalTs, topic, data: payload }
  return createCompressedPatch({ ts, originalTs, topic }, String(payload), inflateTimeSeries)
}

const isCompressed = (name: string) => name.endsWith(COMPRESSED_SUFFIX)

function topicOf(name: string): LiveTimingTopic {
  return (isCompressed(name) ? name.slice(0, -COMPRESSED_SUFFIX.length) : name) as LiveTimingTopic
}
