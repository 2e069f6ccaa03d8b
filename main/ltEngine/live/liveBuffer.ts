import {
  countUpTo,
  type LiveTimingPatch,
  processLivePatch,
} from '../../../shared/liveTiming/patches.ts'
import { buildTimelineSeed } from '../../../shared/liveTiming/seed.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { FeedFold } from '../feedFold.ts'

/** Everything that one hub subscription has brought: its answer as a seed, then its messages. */
export class LiveBuffer extends FeedFold {
  readonly #patches: LiveTimingPatch[]

  constructor(initialState: F1LiveTimingState, seedTs: number) {
    const patches = buildTimelineSeed(initialState, seedTs)
    super(patches)
    this.#patches = patches
    this.jumpTo(seedTs)
  }

  /**
   * Tells where the patch went. One so late that later ones are folded already takes the time of the
   * last of those: it is then folded once, at the next step, and at the same place in every refold.
   */
  insert(patch: LiveTimingPatch): number {
    const foldedTs = this.#patches[this.index - 1]?.ts ?? -Infinity
    if (patch.ts > foldedTs) return processLivePatch(this.#patches, patch)

    const index = countUpTo(this.#patches, foldedTs)
    this.#patches.splice(index, 0, { ...patch, ts: foldedTs })
    return index
  }
}
