import { type LiveTimingPatch, mergeSortPatches } from '../../../shared/liveTiming/patches.ts'
import { buildTimelineSeed, seedAnchorTs } from '../../../shared/liveTiming/seed.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { isRecord } from '../../../shared/records.ts'
import { readInitialState, readPatch } from './hubMessages.ts'

export const MIN_OVERLAP_MATCHES = 1

/** A state of the session and the messages since, with the hub's own time stamps. */
export interface RelayBackfill {
  readonly keyframe: { readonly ts: number; readonly state: F1LiveTimingState }
  readonly patches: readonly LiveTimingPatch[]
  readonly delayMs?: number
  readonly headTs?: number
  readonly telemetry?: unknown
}

export type FuseResult =
  | {
      readonly fused: true
      /** In time order, the keyframe first. */
      readonly patches: readonly LiveTimingPatch[]
      readonly matched: number
      readonly ownKept: number
      readonly ownDropped: number
    }
  | {
      readonly fused: false
      readonly matched: number
      readonly reason: 'empty-backfill' | 'insufficient-overlap'
    }

/** Throws for an answer that could not be folded. One without patches needs no keyframe. */
export function readBackfill(answer: unknown): RelayBackfill {
  if (!isRecord(answer) || !Array.isArray(answer.patches)) {
    throw new Error("The relay's answer has no list of patches.")
  }
  const patches = answer.patches.map(({ topic, data, originalTs }) =>
    readPatch(topic, data, originalTs),
  )
  const { ts, state } = isRecord(answer.keyframe) ? answer.keyframe : { ts: undefined, state: {} }
  if (patches.length > 0 && !(Number.isFinite(ts) && isRecord(state))) {
    throw new Error("The relay's answer has no keyframe.")
  }
  const numberOf = (value: unknown) => (typeof value === 'number' ? value : undefined)
  return {
    keyframe: { ts: Number(ts), state: readInitialState(state) },
    patches,
    delayMs: numberOf(answer.delayMs),
    headTs: numberOf(answer.headTs),
    telemetry: answer.telemetry,
  }
}

/**
 * Joins a backfill and the patches that the feed has received itself. Those that both have prove that
 * nothing is missing between the two.
 */
export function fuseBackfill(
  { keyframe, patches: relayed }: RelayBackfill,
  own: readonly LiveTimingPatch[],
  { minOverlapMatches = MIN_OVERLAP_MATCHES } = {},
): FuseResult {
  if (relayed.length === 0) return { fused: false, matched: 0, reason: 'empty-backfill' }

  // Several patches can share topic and time, and the backfill may end among them. So each of its
  // patches stands for only one of ours.
  const unmatched = Map.groupBy(relayed, keyOf)
  const kept = own
    .toSorted((a, b) => a.originalTs - b.originalTs)
    .filter((patch) => !unmatched.get(keyOf(patch))?.pop())
  const matched = own.length - kept.length
  if (matched < minOverlapMatches) return { fused: false, matched, reason: 'insufficient-overlap' }

  const merged = mergeSortPatches([relayed, kept])
  const anchorTs = seedAnchorTs(Math.min(keyframe.ts, merged[0]?.ts ?? Infinity))
  const patches = [...buildTimelineSeed(keyframe.state, anchorTs), ...merged]
  return { fused: true, patches, matched, ownKept: kept.length, ownDropped: matched }
}

function keyOf({ topic, originalTs }: LiveTimingPatch): string {
  return `${topic}@${originalTs}`
}
