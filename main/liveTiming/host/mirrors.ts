// Copies what the host holds to the stores whose readers don't speak to the engine.

import { F1_SERIES, type FeedEvent } from '../../../shared/liveTiming/engineProtocol.ts'
import { globalConfig } from '../../config/store.ts'
import { liveTimingState, setRelayClock, setRelayDelay, updateRelayState } from '../legacyRelay.ts'
import {
  setUniversalLiveTiming,
  setUniversalLiveTimingClock,
  setUniversalLiveTimingDelay,
} from '../universalStore.ts'
import { getHeldSeries } from './heldSeries.ts'

/** Call it once the event is held. */
export function mirrorFeedEvent(event: FeedEvent): void {
  const { series } = event
  const { state } = getHeldSeries(series)
  switch (event.type) {
    case 'snapshot':
      // To everyone, also to those whose topics have only gone.
      setUniversalLiveTiming(series, state)
      break
    case 'delta':
      setUniversalLiveTiming(series, state, [...new Set(event.patches.map(({ topic }) => topic))])
      break
    case 'clock':
      setUniversalLiveTimingClock(series, event.clock)
      break
    case 'delay':
      setUniversalLiveTimingDelay(series, event.delayMs)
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
