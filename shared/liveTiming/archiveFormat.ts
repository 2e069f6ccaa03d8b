import { createCompressedPatch, isTopicChange, type LiveTimingPatch } from './patches.ts'
import type { LiveTimingTopic } from './state.ts'
import { compressedTopics } from './topics.ts'

const TIME_LENGTH = '00:00:00.000'.length
const CAR_TOPICS_SHIFT_MS = -1800

export function stripBom(text: string): string {
  return text.startsWith('\uFEFF') ? text.slice(1) : text
}

/**
 * The patches of an archive file, in its order. One bad line fails the whole file.
 *
 * What follows the last line end is dropped: the file may have been read while it was written.
 */
export function parseReplayPatches(
  topic: LiveTimingTopic,
  text: string,
  decompress: (payload: string) => unknown,
): LiveTimingPatch[] {
  const lines = text.split('\r\n')
  lines.pop()
  const patches = lines.map((line) => parseReplayPatch(topic, line, decompress))
  // The archive records every message that was sent, also those that a live feed passes over.
  return compressedTopics.includes(topic)
    ? patches
    : patches.filter(({ data }) => isTopicChange(data))
}

/** A line is its time in the recording, followed at once by the change as JSON. */
function parseReplayPatch(
  topic: LiveTimingTopic,
  line: string,
  decompress: (payload: string) => unknown,
): LiveTimingPatch {
  const originalTs = parseHHMMSSmmm(line.slice(0, TIME_LENGTH))
  // A patch without a time has no place in the order, and would misplace its neighbours too.
  if (Number.isNaN(originalTs)) throw new SyntaxError(`A line of ${topic} begins with no time`)

  const value = JSON.parse(line.slice(TIME_LENGTH))
  if (!compressedTopics.includes(topic)) return { ts: originalTs, originalTs, topic, data: value }
  const ts = originalTs + CAR_TOPICS_SHIFT_MS
  return createCompressedPatch({ ts, originalTs, topic }, value, decompress)
}

/** The milliseconds of "01:02:03.456". */
export function parseHHMMSSmmm(text: string): number {
  const digits = (from: number, to: number) => Number.parseInt(text.slice(from, to), 10)
  return 1000 * (3600 * digits(0, 2) + 60 * digits(3, 5) + digits(6, 8)) + digits(9, 12)
}
