import { bisect } from '../numbers.ts'
import { isRecord } from '../records.ts'
import type { LiveTimingTopic } from './state.ts'

/** One timed change of one topic. */
export interface LiveTimingPatch {
  /** When the change takes effect, in feed time: wall-clock ms live, ms into a recording in replay. */
  readonly ts: number
  /** The source's own time stamp, before car data and positions are shifted. */
  readonly originalTs: number
  readonly topic: LiveTimingTopic
  /** The change: see `merge.ts`. Readers never see it compressed. */
  readonly data: unknown
  /** Made by us rather than received: derived patches and seeds. Nothing is derived from these. */
  readonly generated?: boolean
}

/** The sport's own messages have seven. One with thousands can't be copied to another process. */
const MAX_LEVELS = 100

/** Whether a received value can change a topic. Lists and `null` are valid only within it. */
export function isTopicChange(value: unknown): value is Record<string, unknown> {
  return isRecord(value) && hasAtMostLevels(value, MAX_LEVELS)
}

function hasAtMostLevels(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || value === null) return true
  return levels > 0 && Object.values(value).every((inner) => hasAtMostLevels(inner, levels - 1))
}

/**
 * A patch that keeps its data compressed and decompresses them each time they are read: as objects,
 * the car data of a race would take 300 MB. Throws when the payload can't be read.
 */
export function createCompressedPatch(
  fields: Omit<LiveTimingPatch, 'data'>,
  payload: string,
  decompress: (payload: string) => unknown,
): LiveTimingPatch {
  decompress(payload)
  return {
    ...fields,
    get data() {
      return decompress(payload)
    },
  }
}

export type FoldDirection = 'forward' | 'reverse'

/**
 * How many leading patches are reached at `ts`, those exactly at it included; -1 for an empty list.
 * Forward lists are in ascending order, reverse lists in descending order.
 */
export function binarySearchPatches(
  patches: readonly LiveTimingPatch[],
  ts: number,
  direction: FoldDirection,
): number {
  if (patches.length === 0) return -1
  if (direction === 'forward') return countUpTo(patches, ts)
  return countLeading(patches, (patch) => patch.ts >= ts)
}

/** How many items of a list in time order lie at or before `ts`. */
export function countUpTo(items: readonly { readonly ts: number }[], ts: number): number {
  return countLeading(items, (item) => item.ts <= ts)
}

/** Finds by bisection where a test that holds for the first items of a list stops holding. */
export function countLeading<Item>(items: readonly Item[], holds: (item: Item) => boolean): number {
  return bisect(items.length, (index) => holds(items[index] as Item))
}

/** Puts a patch into a buffer in time order, and tells at which position. */
export function processLivePatch(buffer: LiveTimingPatch[], patch: LiveTimingPatch): number {
  const isNewest = patch.ts >= (buffer.at(-1)?.ts ?? -Infinity)
  const index = isNewest ? buffer.length : countLeading(buffer, ({ ts }) => ts < patch.ts)
  buffer.splice(index, 0, patch)
  return index
}

/** One list in time order; patches of equal time keep the order in which they were given. */
export function mergeSortPatches(
  lists: readonly (readonly LiveTimingPatch[])[],
): LiveTimingPatch[] {
  return ([] as LiveTimingPatch[]).concat(...lists).sort((a, b) => a.ts - b.ts)
}
