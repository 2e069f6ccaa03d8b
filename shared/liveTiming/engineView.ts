import type { SubscriptionEvent } from '../ipc/ltEngine.ts'
import type { LiveTimingClock, SeriesClock } from './clock.ts'
import type { FeedStatus, LoadProgress, LookaheadSlice, ReplayBounds } from './engineProtocol.ts'
import { applyDeltaPatches } from './fold.ts'
import type { LiveTimingPatch } from './patches.ts'
import type { F1LiveTimingState } from './state.ts'

/** One series as of its playhead, folded from the engine's events. The host and each page keep one. */
export interface EngineView {
  readonly state: F1LiveTimingState
  readonly epoch: number
  readonly lookahead: LookaheadView
  readonly clock?: SeriesClock
  readonly legacyClock?: LiveTimingClock
  /** The user's delay in milliseconds. */
  readonly delay?: number
  readonly status?: FeedStatus
  readonly bounds?: ReplayBounds
  /** Present from the start of a replay's load until the next snapshot, so also after a failed load. */
  readonly progress?: LoadProgress
}

/** The patches ahead of the playhead in time order, complete up to `horizonTs`. */
export interface LookaheadView {
  readonly horizonTs: number
  readonly patches: readonly LiveTimingPatch[]
}

export function emptyLookaheadView(): LookaheadView {
  return { horizonTs: -Infinity, patches: [] }
}

export function emptyEngineView(): EngineView {
  return { state: {}, epoch: 0, lookahead: emptyLookaheadView() }
}

/** The view after an event; the same view when the event isn't for it. Slices are not folded here. */
export function reduceEngineEvent(view: EngineView, event: SubscriptionEvent): EngineView {
  switch (event.type) {
    case 'snapshot': {
      const base = event.epoch === view.epoch ? view : emptyEngineView()
      const state = { ...base.state, ...event.state }
      return { ...view, epoch: event.epoch, state, lookahead: base.lookahead, progress: undefined }
    }
    case 'delta':
      if (event.epoch !== view.epoch) return view
      return { ...view, state: applyDeltaPatches(view.state, event.patches) }
    case 'load-progress': {
      const progress = { phase: event.phase, fraction: event.fraction }
      if (view.progress) return { ...view, progress }
      const { epoch, delay, status } = view
      return { ...emptyEngineView(), epoch, delay, status, progress }
    }
    case 'clock':
      return { ...view, clock: event.clock, legacyClock: event.legacyClock }
    case 'delay':
      return { ...view, delay: event.delayMs }
    case 'status':
      return { ...view, status: event.status }
    case 'replay-bounds': {
      const { minTs, maxTs, startWallClock } = event
      return { ...view, bounds: { minTs, maxTs, startWallClock } }
    }
    default:
      return view
  }
}

/** A slice replaces what the view held from its first patch on; what the playhead has passed goes. */
export function reduceSliceEvent(
  view: EngineView,
  slice: LookaheadSlice & { readonly epoch: number },
): EngineView {
  if (slice.epoch !== view.epoch) return view
  const firstTs = slice.patches[0]?.ts ?? Infinity
  const kept = view.lookahead.patches.filter(({ ts }) => ts > slice.playheadTs && ts < firstTs)
  return {
    ...view,
    lookahead: { horizonTs: slice.horizonTs, patches: [...kept, ...slice.patches] },
  }
}
