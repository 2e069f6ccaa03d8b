import useSWR from 'swr'
import { type CircuitId, fetchCircuitData, getCircuitId } from '../../../shared/circuitData.ts'
import type { SessionInfo } from '../../../shared/liveTiming/state.ts'

const REFRESH_INTERVAL_MS = 3_600_000

/** The circuit of a session. Nothing is requested until the session names circuit and season. */
export function useCircuitData(sessionInfo: SessionInfo | undefined, baseUrl: string) {
  return useCircuitDataById(getCircuitId(sessionInfo), baseUrl)
}

export function useCircuitDataById(id: CircuitId | undefined, baseUrl: string) {
  return useSWR(
    id && (['circuit', id, baseUrl] as const),
    ([, circuitId, base]) => fetchCircuitData(circuitId, base),
    { refreshInterval: REFRESH_INTERVAL_MS, revalidateOnFocus: false },
  )
}
