import { useMemo } from 'react'
import type { SessionInfo } from '../../../shared/liveTiming/state.ts'
import type { CircuitFeatures } from '../../../shared/maker/circuitData.ts'
import { TrackPath } from '../../components/circuit/TrackPath.ts'
import { useCircuitData } from '../../components/circuit/useCircuitData.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

export interface RingCircuit {
  readonly path: TrackPath
  readonly features: CircuitFeatures
  /** The distances at which the mini-sectors begin, followed by that of the first on the next lap. */
  readonly boundaries: readonly number[]
}

/** The ring works without a circuit, but has no corners, pit lane or smooth motion then. */
export function useRingCircuit(sessionInfo: SessionInfo | undefined): RingCircuit | undefined {
  const { data } = useCircuitData(sessionInfo, useConfig().config.f1rvAPIEndpoint)
  return useMemo(() => {
    const path = TrackPath.of(data)
    const features = data?.features ?? {}
    const [first = 0, ...others] = (features.sectors ?? []).flatMap(({ segments }) =>
      segments.map(({ length }) => length),
    )
    return path && { path, features, boundaries: [first, ...others, first + path.lapLength] }
  }, [data])
}
