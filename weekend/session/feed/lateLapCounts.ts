import { Random } from '../random.ts'
import type { Fields, PlannedMessage } from './messages.ts'

const EARLIEST_MS = 200
const LATEST_MS = 1500

/** Delays each message that counts a lap at the line, with the lap's time that it carries. */
export function withLateLapCounts(messages: readonly PlannedMessage[]): PlannedMessage[] {
  const random = new Random(3)
  return messages
    .map((message) =>
      countsLap(message)
        ? { ...message, atMs: message.atMs + random.wholeNumber(EARLIEST_MS, LATEST_MS) }
        : message,
    )
    .sort((a, b) => a.atMs - b.atMs)
}

function countsLap({ topic, change }: PlannedMessage): boolean {
  if (topic !== 'TimingData' || typeof change === 'function') return false
  const lines = Object.values((change.Lines ?? {}) as Record<string, Fields>)
  // Outside races the count also rises at the pit exit.
  return lines.some((line) => 'NumberOfLaps' in line && !('PitOut' in line))
}
