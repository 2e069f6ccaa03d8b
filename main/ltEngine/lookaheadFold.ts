import type { LookaheadRequest, LookaheadSlice } from '../../shared/liveTiming/engineProtocol.ts'
import { foldStream } from '../../shared/liveTiming/fold.ts'
import { countUpTo, type LiveTimingPatch } from '../../shared/liveTiming/patches.ts'
import type { LiveTimingTopic } from '../../shared/liveTiming/state.ts'
import type { FeedFold, FoldPosition } from './feedFold.ts'

const MAX_LOOKAHEAD_MS = 30_000
/** A slice without patches only says how far the horizon has come; this often is enough. */
const EMPTY_SLICE_STEP_MS = 500

/** What the derived topics are worked out from, and so is folded whatever was asked for. */
const BASE_TOPICS: readonly LiveTimingTopic[] = [
  'TimingData',
  'PitStop',
  'SessionStatus',
  'SessionInfo',
  'TrackStatus',
]

interface Run extends FoldPosition {
  readonly epoch: number
  readonly playheadTs: number
  readonly sentHorizonTs: number
  readonly lastSentPatchTs: number
}

const NOTHING_SENT = { sentHorizonTs: -Infinity, lastSentPatchTs: -Infinity }

/** Folds ahead of a feed's playhead, for windows that draw what is about to happen. */
export class LookaheadFold {
  #windowMs = 0
  #topics: readonly LiveTimingTopic[] = []
  /** Absent when the next step has to start from the feed's own fold. */
  #run: Run | undefined

  configure(request: LookaheadRequest | undefined): void {
    this.#windowMs = Math.min(request?.windowMs ?? 0, MAX_LOOKAHEAD_MS)
    this.#topics = request?.topics ?? []
    this.#run = undefined
  }

  /** A live feed has put a patch at `index` of its list, perhaps among those already passed. */
  noteInsertion(patch: LiveTimingPatch, index: number): void {
    const run = this.#run
    if (!run) return
    const isPassed = index < run.index
    // A slice replaces all that its receiver holds from its first patch's time on, so the patches
    // of one moment can't be spread over two slices.
    const splitsMoment = patch.ts <= run.lastSentPatchTs
    if (this.#folds(patch) && (isPassed || splitsMoment)) this.#run = undefined
    else if (isPassed) this.#run = { ...run, index: run.index + 1 }
  }

  /** The wanted patches that have come into the window since the last step, if there is anything to tell. */
  advance(feed: FeedFold, epoch: number): LookaheadSlice | undefined {
    if (!(this.#windowMs > 0) || this.#topics.length === 0) return undefined
    const playheadTs = feed.ts
    const last = this.#run
    const start =
      last?.epoch === epoch && last.playheadTs <= playheadTs
        ? last
        : { ...NOTHING_SENT, state: feed.state, index: feed.index }

    const limitTs = playheadTs + this.#windowMs
    const horizonTs = Math.min(limitTs, feed.patches.at(-1)?.ts ?? playheadTs)
    const index = Math.max(start.index, countUpTo(feed.patches, limitTs))
    const ahead = feed.patches.slice(start.index, index).filter((patch) => this.#folds(patch))
    const { nextState: state, appliedPatches } = foldStream(start.state, ahead)
    const patches = appliedPatches.filter(
      ({ ts, topic }) => ts > playheadTs && this.#topics.includes(topic),
    )

    const isDue = patches.length > 0 || horizonTs >= start.sentHorizonTs + EMPTY_SLICE_STEP_MS
    const sentHorizonTs = isDue ? horizonTs : start.sentHorizonTs
    const lastSentPatchTs = patches.at(-1)?.ts ?? start.lastSentPatchTs
    this.#run = { epoch, playheadTs, state, index, sentHorizonTs, lastSentPatchTs }
    return isDue ? { playheadTs, horizonTs, patches } : undefined
  }

  #folds({ topic }: LiveTimingPatch): boolean {
    return BASE_TOPICS.includes(topic) || this.#topics.includes(topic)
  }
}
