import { isRecord } from '../records.ts'
import { processAdditionalPatches } from './derived/processAdditionalPatches.ts'
import { mergeChange, undoOfChange } from './merge.ts'
import type { FoldDirection, LiveTimingPatch } from './patches.ts'
import type { F1LiveTimingState, LiveTimingTopic } from './state.ts'
import { compressedTopics } from './topics.ts'

export interface FoldOptions {
  readonly needReverse?: boolean
  /** Hears of every patch, derived ones included, just before it is applied. */
  readonly onPatch?: (patch: LiveTimingPatch) => void
}

export interface FoldedStream {
  readonly nextState: F1LiveTimingState
  /** In the order applied: derived patches stand ahead of the patch that they come from. */
  readonly appliedPatches: readonly LiveTimingPatch[]
}

/** The state after received patches, with the topics derived from them. */
export function foldPatches(
  state: F1LiveTimingState,
  patches: readonly LiveTimingPatch[],
): F1LiveTimingState {
  return applyPatchesOptimised(state, 'forward', withoutOverwritten(patches))[0]
}

/** Each patch of a compressed topic replaces the whole topic, so only the last one needs unpacking. */
function withoutOverwritten(patches: readonly LiveTimingPatch[]): readonly LiveTimingPatch[] {
  const lastPatches = compressedTopics.map((topic) =>
    patches.findLast((patch) => patch.topic === topic),
  )
  return patches.filter(
    (patch) => !compressedTopics.includes(patch.topic) || lastPatches.includes(patch),
  )
}

/** As `foldPatches`, and tells what a receiver has to apply to get the same state. */
export function foldStream(
  state: F1LiveTimingState,
  patches: readonly LiveTimingPatch[],
): FoldedStream {
  const appliedPatches: LiveTimingPatch[] = []
  const onPatch = (patch: LiveTimingPatch) => appliedPatches.push(patch)
  const [nextState] = applyPatchesOptimised(state, 'forward', patches, { onPatch })
  return { nextState, appliedPatches }
}

/**
 * The state after the patches of a delta or a slice, which already hold their derived patches.
 *
 * A topic that didn't change keeps its object, so a view sees by identity that it has nothing to draw.
 */
export function applyDeltaPatches(
  state: F1LiveTimingState,
  patches: readonly LiveTimingPatch[],
): F1LiveTimingState {
  const fold = new Fold(state)
  for (const patch of patches) fold.apply(patch)
  return fold.state
}

/** The new state and, on request, the patches that undo it, last change first. Only forward derives. */
export function applyPatchesOptimised(
  state: F1LiveTimingState,
  direction: FoldDirection,
  patches: readonly LiveTimingPatch[],
  options?: FoldOptions,
): [state: F1LiveTimingState, reversePatches: LiveTimingPatch[]] {
  const fold = new Fold(state, options)
  for (const patch of patches) {
    if (direction === 'forward') {
      for (const derived of processAdditionalPatches(fold.state, patch)) fold.apply(derived)
    }
    fold.apply(patch)
  }
  return [fold.state, fold.reversePatches.reverse()]
}

/** The value of the patch's topic after the patch, and the patch that undoes it. */
export function applySingle(
  state: F1LiveTimingState,
  patch: LiveTimingPatch,
): [value: unknown, reversePatch: LiveTimingPatch | undefined] {
  const fold = new Fold(state, { needReverse: true })
  fold.apply(patch)
  return [fold.state[patch.topic], fold.reversePatches[0]]
}

/** Whether a patch replaces its topic instead of changing it. Its undo can't bring the old one back. */
export function isKeyframeData(data: unknown): data is Record<string, unknown> {
  return isRecord(data) && Boolean(data._kf)
}

/** A state in the making. The state that it starts from, and the patches, stay as they are. */
class Fold {
  readonly state: F1LiveTimingState
  readonly reversePatches: LiveTimingPatch[] = []
  readonly #options: FoldOptions
  readonly #drafts: Set<unknown> | undefined

  constructor(state: F1LiveTimingState, options: FoldOptions = {}) {
    this.state = { ...state }
    this.#options = options
    // Reverse patches hold on to old values, which then may not change under them.
    this.#drafts = options.needReverse ? undefined : new Set()
  }

  apply(patch: LiveTimingPatch): void {
    this.#options.onPatch?.(patch)
    const topics = this.state as Record<LiveTimingTopic, unknown>
    const current = topics[patch.topic]

    let base = current
    let change = patch.data
    if (isKeyframeData(change)) {
      const { _kf, ...fields } = change
      base = emptiedByKeyframe(current)
      change = fields
    }

    if (this.#options.needReverse) {
      const undo = undoOfChange(base, change)
      if (undo) this.reversePatches.push({ ...patch, data: undo })
    }
    const value = mergeChange(base, change, this.#drafts)
    if (value !== current) topics[patch.topic] = value
  }
}

function emptiedByKeyframe(value: unknown): unknown {
  if (Array.isArray(value)) return []
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).filter(([key]) => key.startsWith('_')))
}
