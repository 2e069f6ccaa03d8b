import {
  createCompressedPatch,
  isTopicChange,
  type LiveTimingPatch,
} from '../../../shared/liveTiming/patches.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { compressedTopics, liveTimingTopics } from '../../../shared/liveTiming/topics.ts'
import { inflateTimeSeries } from '../inflate.ts'

const COMPRESSED_SUFFIX = '.z'
const CAR_TOPICS_SHIFT_MS = -1000

/** The hub ignores the derived topics among them. */
export const HUB_TOPICS = liveTimingTopics.map((topic) =>
  compressedTopics.includes(topic) ? topic + COMPRESSED_SUFFIX : topic,
)

/** The state in the hub's answer to "Subscribe", without topics of the wrong kind. */
export function readInitialState(answer: unknown): F1LiveTimingState {
  const topics = Object.entries(answer ?? {}).flatMap(([name, payload]) => {
    const data = isCompressed(name) ? inflateTimeSeries(String(payload)) : payload
    if (!isTopicChange(data)) return []
    const { _kf, ...value } = data
    return [[topicOf(name), value]]
  })
  return Object.fromEntries(topics)
}

/** The patch in one message. Throws for one that can't be folded, or whose missing time would break the order. */
export function readPatch(name: string, payload: unknown, originalTs: number): LiveTimingPatch {
  if (!Number.isFinite(originalTs)) throw new Error(`A message of ${name} has no readable time`)

  const topic = topicOf(name)
  const ts = compressedTopics.includes(topic) ? originalTs + CAR_TOPICS_SHIFT_MS : originalTs
  const patch = isCompressed(name)
    ? createCompressedPatch({ ts, originalTs, topic }, String(payload), inflateTimeSeries)
    : { ts, originalTs, topic, data: payload }
  // A topic that has once become a list could take in no further change.
  if (!isTopicChange(patch.data)) throw new Error(`A message of ${name} can't change its topic`)
  return patch
}

const isCompressed = (name: string) => name.endsWith(COMPRESSED_SUFFIX)

function topicOf(name: string): LiveTimingTopic {
  return (isCompressed(name) ? name.slice(0, -COMPRESSED_SUFFIX.length) : name) as LiveTimingTopic
}
