import { F1_SERIES, type LookaheadRequest } from '../../../shared/liveTiming/engineProtocol.ts'
import { type EngineView, emptyLookaheadView } from '../../../shared/liveTiming/engineView.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { useUniversalLiveTiming } from '../../components/timing/useUniversalLiveTiming.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useLtEngine } from './useLtEngine.ts'

export type F1LiveTiming = Pick<EngineView, 'state' | 'delay' | 'clock' | 'lookahead'>

const NO_LOOKAHEAD = emptyLookaheadView()

/**
 * The F1 timing at the playhead, for a widget that only reads it. It comes from the engine with
 * `experimentalLiveTimingEngine` on, else from the universal store, which has no lookahead.
 */
export function useF1LiveTiming(
  topics?: readonly LiveTimingTopic[],
  lookahead?: LookaheadRequest,
  alwaysReadsEngine = false,
): F1LiveTiming {
  const readsEngine = useConfig().config.experimentalLiveTimingEngine || alwaysReadsEngine
  const { view } = useLtEngine(F1_SERIES, topics, readsEngine, lookahead)
  const [state, delay, clock] = useUniversalLiveTiming<F1LiveTimingState>(
    F1_SERIES,
    topics,
    !readsEngine,
  )

  if (!readsEngine) return { state, delay, clock, lookahead: NO_LOOKAHEAD }
  return { state: view.state, delay: view.delay, clock: view.clock, lookahead: view.lookahead }
}
