import { foldPatches } from './fold.ts'
import { countUpTo, type LiveTimingPatch } from './patches.ts'
import type { F1LiveTimingState } from './state.ts'

const DEFAULT_KEYFRAME_INTERVAL_MS = 60_000
const DEFAULT_TARGET_KEYFRAMES = 128
const MIN_KEYFRAME_EVERY_N_PATCHES = 100

/** The state after a timeline's first `index` patches, the last of which has the time `ts`. */
export interface Keyframe {
  readonly ts: number
  readonly index: number
  readonly state: F1LiveTimingState
}

/** How far keyframes lie apart. A count of patches goes before a target, and that before a time. */
export interface TimelineOptions {
  readonly keyframeEveryNPatches?: number
  readonly targetKeyframes?: number
  readonly keyframeIntervalMs?: number
}

export interface BuildHooks {
  readonly onProgress?: (fraction: number) => void
  /** Awaited after every keyframe. */
  readonly yieldTo?: () => Promise<unknown>
}

export function buildTimeline(
  patches: readonly LiveTimingPatch[],
  options?: TimelineOptions,
): PatchTimeline {
  const timeline = new PatchTimeline(patches, options)
  while (timeline.addNextKeyframe());
  return timeline
}

export async function buildTimelineProgressively(
  patches: readonly LiveTimingPatch[],
  options?: TimelineOptions,
  { onProgress, yieldTo }: BuildHooks = {},
): Promise<PatchTimeline> {
  const timeline = new PatchTimeline(patches, options)
  while (timeline.addNextKeyframe()) {
    onProgress?.(timeline.lastKeyframe.index / patches.length)
    await yieldTo?.()
  }
  onProgress?.(1)
  return timeline
}

export function keyframeEveryNForTarget(count: number, target = DEFAULT_TARGET_KEYFRAMES): number {
  return Math.max(MIN_KEYFRAME_EVERY_N_PATCHES, Math.ceil(count / Math.max(1, target)))
}

/**
 * A session's patches in time order, with the folded state at regular points, so that the state at
 * any time is only a short fold away. Keyframes share whatever didn't change between them.
 */
export class PatchTimeline {
  readonly #patches: LiveTimingPatch[]
  readonly #keyframes: [Keyframe, ...Keyframe[]]
  readonly #everyN: number | undefined
  readonly #intervalMs: number

  constructor(patches: readonly LiveTimingPatch[], options: TimelineOptions = {}) {
    const { keyframeEveryNPatches, targetKeyframes, keyframeIntervalMs } = options
    this.#patches = patches.slice()
    this.#keyframes = [{ ts: this.minTs, index: 0, state: {} }]
    this.#intervalMs = keyframeIntervalMs ?? DEFAULT_KEYFRAME_INTERVAL_MS
    this.#everyN = keyframeEveryNPatches
    if (targetKeyframes !== undefined) {
      this.#everyN ??= keyframeEveryNForTarget(patches.length, targetKeyframes)
    }
  }

  get patches(): readonly LiveTimingPatch[] {
    return this.#patches
  }

  get keyframes(): readonly Keyframe[] {
    return this.#keyframes
  }

  get lastKeyframe(): Keyframe {
    return this.#keyframes.at(-1) ?? this.#keyframes[0]
  }

  get minTs(): number {
    return this.#patches[0]?.ts ?? 0
  }

  get maxTs(): number {
    return this.#patches.at(-1)?.ts ?? 0
  }

  /** The latest keyframe at or before `ts`; the first, empty one when there is none. */
  keyframeAt(ts: number): Keyframe {
    return this.#keyframes[countUpTo(this.#keyframes, ts) - 1] ?? this.#keyframes[0]
  }

  /** Inserts a patch behind those of its time, and drops the keyframes that it would change. */
  append(patch: LiveTimingPatch): void {
    const index = countUpTo(this.#patches, patch.ts)
    this.#patches.splice(index, 0, patch)
    while (this.lastKeyframe.index > index) this.#keyframes.pop()
    if (this.#isDue(this.#patches.length, this.maxTs)) {
      this.#addKeyframe(this.#patches.length, this.maxTs)
    }
  }

  /** One step of building; false when no further keyframe is due. */
  addNextKeyframe(): boolean {
    const patches = this.#patches
    for (let index = this.lastKeyframe.index + 1; index <= patches.length; index++) {
      const { ts } = patches[index - 1] as LiveTimingPatch
      // Patches of one moment never lie on both sides of a keyframe.
      if (this.#isDue(index, ts) && patches[index]?.ts !== ts) {
        this.#addKeyframe(index, ts)
        return true
      }
    }
    return false
  }

  #isDue(index: number, ts: number): boolean {
    const last = this.lastKeyframe
    if (this.#everyN === undefined) return ts - last.ts >= this.#intervalMs
    return index - last.index >= this.#everyN
  }

  #addKeyframe(index: number, ts: number): void {
    const last = this.lastKeyframe
    const state = foldPatches(last.state, this.#patches.slice(last.index, index))
    this.#keyframes.push({ ts, index, state })
  }
}
