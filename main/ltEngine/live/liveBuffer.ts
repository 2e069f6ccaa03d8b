import {
  countUpTo,
  type LiveTimingPatch,
  processLivePatch,
} from '../../../shared/liveTiming/patches.ts'
import { buildTimelineSeed } from '../../../shared/liveTiming/seed.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { FeedFold } from '../feedFold.ts'

/** Everything known of one hub subscription: a state as a seed, then the messages since. */
export class LiveBuffer extends FeedFold {
  readonly #patches: LiveTimingPatch[]

  static fromState(state: F1LiveTimingState, seedTs: number): LiveBuffer {
    return new LiveBuffer(buildTimelineSeed(state, seedTs), seedTs)
  }

  /** Takes over `patches`, which are in time order, and folds them up to `ts`. */
  constructor(patches: LiveTimingPatch[], ts: number) {
    super(patches)
    this.#patches = patches
    this.jumpTo(ts)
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
