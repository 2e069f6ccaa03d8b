/*
 * Moves a reader back and forth along a patch timeline, holding the folded state for its current
 * time. A seek takes one of three routes: folding on, undoing recent patches from a bounded
 * window, or folding afresh from a keyframe. Folding forward fills the window that steps back then
 * use up, and a step back through it makes the next forward seek start at a keyframe.
 */
import { applyPatchesOptimised, foldPatches, isKeyframeData } from './fold.ts'
import { countLeading, countUpTo, type LiveTimingPatch } from './patches.ts'
import type { F1LiveTimingState } from './state.ts'
import type { PatchTimeline } from './timeline.ts'

const DEFAULT_REVERSE_WINDOW_MAX_PATCHES = 4096

export function createCursor(
  timeline: PatchTimeline,
  startTs = timeline.minTs,
  { reverseWindowMaxPatches = DEFAULT_REVERSE_WINDOW_MAX_PATCHES } = {},
): TimelineCursor {
  // A negative cap would make `slice` cut from the window's end. At zero the window stays empty
  // and steps back refold.
  const cursor = new TimelineCursor(timeline, Math.max(0, reverseWindowMaxPatches))
  cursor.seek(startTs)
  return cursor
}

/** A reader's place on a timeline. Small steps back undo recent patches; others start at a keyframe. */
export class TimelineCursor {
  ts: number
  state: F1LiveTimingState = {}
  /** How many of the timeline's patches `state` holds. */
  index = 0
  lastSeekAppliedCount = 0
  /** An undone state is fit to show, but folding on from it starts at a keyframe again. */
  lastSeekUsedReverseWindow = false
  topicBirthResets = 0

  readonly #timeline: PatchTimeline
  readonly #reverseWindowMaxPatches: number
  /** Newest first. */
  #reverseWindow: readonly LiveTimingPatch[] = []

  constructor(timeline: PatchTimeline, reverseWindowMaxPatches: number) {
    this.#timeline = timeline
    this.#reverseWindowMaxPatches = reverseWindowMaxPatches
    this.ts = timeline.minTs
  }

  get reverseWindowSize(): number {
    return this.#reverseWindow.length
  }

  seek(ts: number): F1LiveTimingState {
    const index = countUpTo(this.#timeline.patches, ts)
    // The oldest undo must be no later than `ts`, or patches to be undone may have dropped out of
    // the window. With undos for 71 to 80, a seek to 75 can unwind and one to 60 can't. An empty
    // window gives Infinity, so it never unwinds.
    const canUnwind = ts < this.ts && (this.#reverseWindow.at(-1)?.ts ?? Infinity) <= ts

    if (canUnwind) this.#unwindTo(ts)
    else if (ts < this.ts) this.#refoldTo(ts, index)
    else this.#foldForwardTo(ts, index)

    // Updated last, because the fold forward still reads the old `index` and
    // `lastSeekUsedReverseWindow`.
    this.ts = ts
    this.index = index
    this.lastSeekUsedReverseWindow = canUnwind
    return this.state
  }

  #foldForwardTo(ts: number, index: number): void {
    const keyframe = this.#timeline.keyframeAt(ts)
    const isContinuing = !this.lastSeekUsedReverseWindow && this.index >= keyframe.index
    const start = isContinuing ? this : keyframe
    const patches = this.#timeline.patches.slice(start.index, index)
    const [state, undos] = applyPatchesOptimised(start.state, 'forward', patches, {
      needReverse: true,
    })

    // No patch can take a topic away again, nor bring back what a keyframe has replaced.
    const hasNewTopic = Object.keys(state).some((topic) => !Object.hasOwn(start.state, topic))
    if (hasNewTopic) this.topicBirthResets++
    if (hasNewTopic || patches.some((patch) => isKeyframeData(patch.data))) {
      this.#reverseWindow = []
    } else {
      const older = isContinuing ? this.#reverseWindow : []
      // New undos go in front, so that the cap drops the oldest ones.
      this.#reverseWindow = undos.concat(older).slice(0, this.#reverseWindowMaxPatches)
    }
    this.state = state
    this.lastSeekAppliedCount = patches.length
  }

  #unwindTo(ts: number): void {
    // Undos of exactly `ts` stay in the window, since the state at `ts` includes that moment's
    // patches.
    const count = countLeading(this.#reverseWindow, (undo) => undo.ts > ts)
    const undos = this.#reverseWindow.slice(0, count)
    this.state = applyPatchesOptimised(this.state, 'reverse', undos)[0]
    this.#reverseWindow = this.#reverseWindow.slice(count)
    this.lastSeekAppliedCount = count
  }

  #refoldTo(ts: number, index: number): void {
    const keyframe = this.#timeline.keyframeAt(ts)
    const patches = this.#timeline.patches.slice(keyframe.index, index)
    this.state = foldPatches(keyframe.state, patches)
    this.#reverseWindow = []
    this.lastSeekAppliedCount = patches.length
  }
}
