// What may be shown of each series (see `SpoilerGate`). It outlives feeds and engine processes.

import type { SeriesEvent } from '../../../shared/ipc/ltEngine.ts'
import { type FeedStatus, NO_FEED_STATUS } from '../../../shared/liveTiming/engineProtocol.ts'
import {
  type EngineView,
  emptyEngineView,
  reduceEngineEvent,
} from '../../../shared/liveTiming/engineView.ts'

/**
 * An entry appears with a series' first event, and nothing here removes one.
 */
const views = new Map<string, EngineView>()

/**
 * The fallback isn't stored, so a series without events gives an empty view here but undefined
 * from the getters below.
 */
export function getHeldSeries(series: string): EngineView {
  return views.get(series) ?? { ...emptyEngineView(), status: NO_FEED_STATUS }
}

export function holdFeedEvent(event: SeriesEvent): void {
  const next = reduceEngineEvent(getHeldSeries(event.series), event)
  // The clean-up needs the reduced view, and runs on status events because mode and buffering
  // arrive with them.
  views.set(event.series, event.type === 'status' ? withoutLeftovers(next, event.status) : next)
}

export const getEngineSeriesState = (series: string) => views.get(series)?.state
export const getEngineSeriesClock = (series: string) => views.get(series)?.clock
export const getEngineSeriesLegacyClock = (series: string) => views.get(series)?.legacyClock
export const getEngineSeriesDelay = (series: string) => views.get(series)?.delay
export const getEngineSeriesStatus = (series: string) => views.get(series)?.status
export const getEngineSeriesBounds = (series: string) => views.get(series)?.bounds
export const getEngineSeriesProgress = (series: string) => views.get(series)?.progress

/** Bounds are a replay's, and progress is a load's: neither outlasts what it belongs to. */
function withoutLeftovers(view: EngineView, { mode, buffering }: FeedStatus): EngineView {
  // The two tests aren't opposites. A status without a mode keeps the bounds but drops the
  // progress, and a replay that stops buffering, say at fraction 0.5, loses its progress and keeps
  // its bounds.
  return {
    ...view,
    bounds: mode === 'live' ? undefined : view.bounds,
    progress: mode === 'replay' && buffering ? view.progress : undefined,
  }
}
