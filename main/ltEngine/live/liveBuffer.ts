import {
  countUpTo,
  type LiveTimingPatch,
  processLivePatch,
} from '../../../shared/liveTiming/patches.ts'
import { buildTimelineSeed } from '../../../shared/liveTiming/seed.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { FeedFold, type FoldPosition } from '../feedFold.ts'

/** A longer delay then folds some 20 ms of patches again, instead of the whole session. */
const KEYFRAME_EVERY_N_PATCHES = 2000

/** Everything known of one hub subscription: a state as a seed, then the messages since. */
export class LiveBuffer extends FeedFold {
  readonly #patches: LiveTimingPatch[]
  /**
   * States to fold on from after a jump back, in order. All lie at or before the playhead. A late patch is
   * inserted behind it, so these states never miss one.
   */
  #keyframes: readonly FoldPosition[] = []

  static fromState(state: F1LiveTimingState, seedTs: number): LiveBuffer {
    return new LiveBuffer(buildTimelineSeed(state, seedTs), seedTs)
  }

  /** Takes over `patches`, which are in time order, and folds them up to `ts`. */
  constructor(patches: LiveTimingPatch[], ts: number) {
    super(patches)
    this.#patches = patches
    this.jumpTo(ts)
  }

  override advanceTo(ts: number): readonly LiveTimingPatch[] {
    const patches = super.advanceTo(ts)
    const { state, index } = this
    const lastIndex = this.#keyframes.at(-1)?.index ?? 0
    if (index - lastIndex >= KEYFRAME_EVERY_N_PATCHES) {
      this.#keyframes = [...this.#keyframes, { state, index }]
    }
    return patches
  }

  override jumpTo(ts: number, from?: FoldPosition): void {
    const index = countUpTo(this.#patches, ts)
    this.#keyframes = this.#keyframes.filter((keyframe) => keyframe.index <= index)
    super.jumpTo(ts, from ?? this.#keyframes.at(-1))
  }

  /**
   * Returns the patch's index. A patch that arrives after later ones were folded gets the time of the
   * last folded patch. It is then folded once, at the next step, and at the same place in every refold.
   */
  insert(patch: LiveTimingPatch): number {
    const foldedTs = this.#patches[this.index - 1]?.ts ?? -Infinity
    if (patch.ts > foldedTs) return processLivePatch(this.#patches, patch)

    const index = countUpTo(this.#patches, foldedTs)
    this.#patches.splice(index, 0, { ...patch, ts: foldedTs })
    return index
  }
}
