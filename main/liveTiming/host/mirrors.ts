// Copies what the host holds to the stores whose readers don't speak to the engine.

import type { SeriesEvent } from '../../../shared/ipc/ltEngine.ts'
import { F1_SERIES } from '../../../shared/liveTiming/engineProtocol.ts'
import { globalConfig } from '../../config/store.ts'
import {
  clearRelayState,
  liveTimingState,
  setRelayClock,
  setRelayDelay,
  updateRelayState,
} from '../legacyRelay.ts'
import {
  setUniversalLiveTiming,
  setUniversalLiveTimingClock,
  setUniversalLiveTimingDelay,
} from '../universalStore.ts'
import { getHeldSeries } from './heldSeries.ts'

/** Call it once the event is held. */
export function mirrorFeedEvent(event: SeriesEvent): void {
  const { series } = event
  const { state } = getHeldSeries(series)
  switch (event.type) {
    case 'snapshot':
      // Notify every subscriber, even one whose topics were only removed.
      setUniversalLiveTiming(series, state)
      break
    case 'delta':
      setUniversalLiveTiming(series, state, [...new Set(event.patches.map(({ topic }) => topic))])
      break
    case 'clock':
      setUniversalLiveTimingClock(series, event.clock)
      if (series === F1_SERIES && !event.clock) {
        clearRelayState()
        setRelayClock(undefined)
      }
      break
    case 'delay':
      if (event.delayMs !== undefined) setUniversalLiveTimingDelay(series, event.delayMs)
      break
    default:
      return
  }
  if (series === F1_SERIES) mirrorToLegacyRelay()
}

/** Does nothing while `experimentalLiveTimingEngine` is on, or while no feed has given a state. */
export function mirrorToLegacyRelay(): void {
  const { state, legacyClock, delay } = getHeldSeries(F1_SERIES)
  if (globalConfig.experimentalLiveTimingEngine || !legacyClock) return
  if (state !== liveTimingState) updateRelayState(state)
  setRelayClock(legacyClock)
  setRelayDelay(delay)
}
