import { FIAWEC_SERIES, type FIAWECLiveTimingState } from '../../shared/fiawec/state.ts'
import { useUniversalLiveTiming } from '../components/timing/useUniversalLiveTiming.ts'

/** The delayed state and its delay. The main process runs the ingest while a window calls this. */
export function useFIAWECTiming(keys: readonly (keyof FIAWECLiveTimingState)[]) {
  const [state, delayMs = 0] = useUniversalLiveTiming<FIAWECLiveTimingState>(FIAWEC_SERIES, keys)
  return { state, delayMs }
}
