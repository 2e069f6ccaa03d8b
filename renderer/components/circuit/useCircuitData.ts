import useSWR from 'swr'
import type { SessionInfo } from '../../../shared/liveTiming/state.ts'
import {
  type CircuitId,
  fetchCircuitData,
  getCircuitId,
} from '../../../shared/maker/circuitData.ts'
import { pollEvery } from '../../main_window/kit/polling.ts'

// A circuit hardly ever changes, but a map without one is empty, so failures are retried every minute.
const SCHEDULE = { ...pollEvery(60_000), refreshInterval: 3_600_000, revalidateOnFocus: false }

/** The circuit of a session. Nothing is requested until the session names circuit and season. */
export function useCircuitData(sessionInfo: SessionInfo | undefined, baseUrl: string) {
  return useCircuitDataById(getCircuitId(sessionInfo), baseUrl)
}

export function useCircuitDataById(id: CircuitId | undefined, baseUrl: string) {
  return useSWR(
    id && (['circuit', id, baseUrl] as const),
    ([, circuitId, base]) => fetchCircuitData(circuitId, base),
    SCHEDULE,
  )
}
