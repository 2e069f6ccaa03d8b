import { foldPatches, foldStream } from '../../shared/liveTiming/fold.ts'
import { countUpTo, type LiveTimingPatch } from '../../shared/liveTiming/patches.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'

/** The state after the first `index` patches of a list. */
export interface FoldPosition {
  readonly state: F1LiveTimingState
  readonly index: number
}

/** A feed's patches in time order, folded up to its playhead. */
export class FeedFold implements FoldPosition {
  /** The feed may insert into the list, but only at or behind `index`. */
  readonly patches: readonly LiveTimingPatch[]
  state: F1LiveTimingState = {}
  index = 0
  /** The playhead that `state` stands for. */
  ts = -Infinity

  constructor(patches: readonly LiveTimingPatch[]) {
    this.patches = patches
  }

  /** Folds on, and gives the patches that take a receiver along. */
  advanceTo(ts: number): readonly LiveTimingPatch[] {
    const index = countUpTo(this.patches, ts)
    this.ts = ts
    if (index <= this.index) return []

    const folded = foldStream(this.state, this.patches.slice(this.index, index))
    this.state = folded.nextState
    this.index = index
    return folded.appliedPatches
  }

  /** Goes anywhere, by folding from a position at or before it. Receivers need the whole state then. */
  jumpTo(ts: number, from: FoldPosition = { state: {}, index: 0 }): void {
    const index = countUpTo(this.patches, ts)
    this.state = foldPatches(from.state, this.patches.slice(from.index, index))
    this.index = index
    this.ts = ts
  }
}
