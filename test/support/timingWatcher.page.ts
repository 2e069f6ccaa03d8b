// Runs inside a window: see timingWatcher.ts.

import { F1_SERIES, type FeedStatus } from '../../shared/liveTiming/engineProtocol.ts'
import { emptyEngineView, reduceEngineEvent } from '../../shared/liveTiming/engineView.ts'

declare global {
  var watchedTiming: typeof watched
}

const SUBSCRIPTION_ID = 'watcher'

const watched = {
  view: emptyEngineView(),
  statuses: [] as { readonly at: number; readonly status: FeedStatus }[],
  /** For the live deltas whose tick also moved the clock, when that tick began and when this page had folded them. */
  folds: [] as { readonly tickAt: number; readonly foldedAt: number }[],
}
globalThis.watchedTiming = watched

let foldedAt = 0

const { ltEngine } = window.f1rv
ltEngine.on(SUBSCRIPTION_ID, (event) => {
  watched.view = reduceEngineEvent(watched.view, event)
  if (event.type === 'status') watched.statuses.push({ at: Date.now(), status: event.status })
  if (event.type === 'delta') foldedAt = Date.now()
  // The clock comes after the delta of its tick, and holds the time at which the tick began.
  if (event.type === 'clock' && event.clock && foldedAt >= event.clock.systemTime) {
    watched.folds.push({ tickAt: event.clock.systemTime, foldedAt })
  }
})
ltEngine.connect()
ltEngine.subscribe(SUBSCRIPTION_ID, F1_SERIES)
