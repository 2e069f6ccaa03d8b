import type { LiveTimingPatch } from './patches.ts'
import type { F1LiveTimingState, LiveTimingTopic } from './state.ts'

/** More than car data and positions are shifted by, so that a seed sorts ahead of those too. */
export const SEED_ANCHOR_MARGIN_MS = 2000

/** A whole state as patches of one moment, one for each topic. */
export function buildTimelineSeed(
  initialState: F1LiveTimingState | undefined,
  ts: number,
): LiveTimingPatch[] {
  return Object.entries(initialState ?? {}).map(([topic, data]) => ({
    ts,
    originalTs: ts,
    generated: true,
    topic: topic as LiveTimingTopic,
    data,
  }))
}

/** The time for a seed whose first following message has the time `ts`. */
export function seedAnchorTs(ts: number): number {
  return ts - SEED_ANCHOR_MARGIN_MS
}
