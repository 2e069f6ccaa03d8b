// The F1 timing that windows show, for readers in the main process that don't care where it is kept.

import type { LiveTimingClock } from '../../shared/liveTiming/clock.ts'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { globalConfig } from '../config/store.ts'
import { getEngineSeriesMode } from './host/feeds.ts'
import {
  getEngineSeriesLegacyClock,
  getEngineSeriesState,
  getEngineSeriesStatus,
} from './host/heldSeries.ts'
import { liveTimingClock, liveTimingState } from './legacyRelay.ts'

/** While a feed catches up, what was last shown of its session; `undefined` if nothing is shown. */
export function getActiveF1LiveTimingState(): F1LiveTimingState | undefined {
  if (!globalConfig.experimentalLiveTimingEngine) return liveTimingState
  // A feed's first clock comes with its first state.
  return getActiveF1LiveTimingClock() && getEngineSeriesState(F1_SERIES)
}

/** Returns `undefined` whenever the state is. */
export function getActiveF1LiveTimingClock(): LiveTimingClock | undefined {
  if (!globalConfig.experimentalLiveTimingEngine) return liveTimingClock
  return getEngineSeriesMode(F1_SERIES) && getEngineSeriesLegacyClock(F1_SERIES)
}

/** With the engine this is true as soon as the feed is connected, so also while it still catches up. */
export function isF1LiveTimingAvailable(): boolean {
  if (!globalConfig.experimentalLiveTimingEngine) return liveTimingState !== undefined
  return getEngineSeriesStatus(F1_SERIES)?.connected ?? false
}
