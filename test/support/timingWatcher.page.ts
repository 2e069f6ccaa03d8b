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
  /** For each live delta, when the engine's tick began and when this page had folded it. */
  folds: [] as { readonly tickAt: number; readonly foldedAt: number }[],
}
globalThis.watchedTiming = watched

let foldedAt: number | undefined

const { ltEngine } = window.f1rv
ltEngine.on(SUBSCRIPTION_ID, (event) => {
  watched.view = reduceEngineEvent(watched.view, event)
  if (event.type === 'status') watched.statuses.push({ at: Date.now(), status: event.status })
  if (event.type === 'delta') foldedAt = Date.now()
  // A live tick ends with a clock, which holds the time at which the tick began.
  if (event.type === 'clock' && event.clock && foldedAt) {
    watched.folds.push({ tickAt: event.clock.systemTime, foldedAt })
    foldedAt = undefined
  }
})
ltEngine.connect()
ltEngine.subscribe(SUBSCRIPTION_ID, F1_SERIES)
