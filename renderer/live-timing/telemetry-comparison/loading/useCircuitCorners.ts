import { useDeferredValue, useEffect, useMemo, useSyncExternalStore } from 'react'
import { seasonFromSessionInfo } from '../../../../shared/liveTiming/sessionInfo.ts'
import type { SessionInfo } from '../../../../shared/liveTiming/topics/session.ts'
import { circuitGeometry } from '../../../../shared/telemetry/circuitCorners.ts'
import type { CircuitCorners } from '../../../../shared/telemetry/cornerConsensus.ts'
import { useCircuitData } from '../../../components/circuit/useCircuitData.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { CornerSurvey } from './CornerSurvey.ts'
import type { LapTelemetry } from './useLapTelemetry.ts'

/** The circuit's turns and sectors, with what the session's laps have shown about them so far. */
export function useCircuitCorners(
  { laps, requestLapTrace }: LapTelemetry,
  sessionInfo: SessionInfo | undefined,
): CircuitCorners {
  const { data } = useCircuitData(sessionInfo, useConfig().config.f1rvAPIEndpoint)
  const season = Number(seasonFromSessionInfo(sessionInfo)) || undefined
  const geometry = useMemo(() => circuitGeometry(data, season), [data, season])

  const sessionKey = getSessionKey(sessionInfo)
  const survey = useMemo(() => new CornerSurvey(), [sessionKey])
  const findings = useSyncExternalStore(survey.subscribe, survey.getFindings)
  useEffect(() => {
    if (!laps || laps.catchingUp) return undefined
    // The first laps also bring the pickers, whose task is long enough without this.
    const timer = setTimeout(() => void survey.update(laps.drivers, geometry, requestLapTrace))
    return () => clearTimeout(timer)
  }, [survey, laps, geometry, requestLapTrace])

  return useDeferredValue(useMemo(() => ({ ...geometry, ...findings }), [geometry, findings]))
}

/** Tells sessions apart; `undefined` until the session names its circuit. */
export function getSessionKey(sessionInfo: SessionInfo | undefined): string | undefined {
  const circuitKey = sessionInfo?.Meeting?.Circuit?.Key
  if (circuitKey === undefined) return undefined
  return `${circuitKey}|${sessionInfo?.Key ?? sessionInfo?.Path ?? ''}`
}
