// What the engine last reported of each series. It outlives feeds and engine processes.

import { type FeedEvent, NO_FEED_STATUS } from '../../../shared/liveTiming/engineProtocol.ts'
import {
  type EngineView,
  emptyEngineView,
  reduceEngineEvent,
} from '../../../shared/liveTiming/engineView.ts'

const views = new Map<string, EngineView>()

export function getHeldSeries(series: string): EngineView {
  return views.get(series) ?? { ...emptyEngineView(), status: NO_FEED_STATUS }
}

export function holdFeedEvent(event: FeedEvent): void {
  const held = getHeldSeries(event.series)
  const next = reduceEngineEvent(held, event)
  // Bounds are those of a replay, which a live feed may have replaced.
  const isLive = event.type === 'clock' && event.clock.mode === 'live'
  views.set(event.series, isLive ? { ...next, bounds: undefined } : next)
}

export const getEngineSeriesState = (series: string) => views.get(series)?.state
export const getEngineSeriesClock = (series: string) => views.get(series)?.clock
export const getEngineSeriesLegacyClock = (series: string) => views.get(series)?.legacyClock
export const getEngineSeriesDelay = (series: string) => views.get(series)?.delay
export const getEngineSeriesStatus = (series: string) => views.get(series)?.status
export const getEngineSeriesBounds = (series: string) => views.get(series)?.bounds
export const getEngineSeriesProgress = (series: string) => views.get(series)?.progress
