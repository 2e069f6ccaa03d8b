import { startTransition, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { LapTrace } from '../../../../shared/telemetry/lapTrace.ts'
import type { LapTelemetry } from './useLapTelemetry.ts'

/** "unavailable": the lap hasn't been driven yet. "missing": it has, but there is no trace of it. */
export type LapTraceStatus = 'idle' | 'unavailable' | 'loading' | 'ready' | 'missing'

export interface LapTraceState {
  /** While another lap is loading, this is still the one before. */
  readonly trace?: LapTrace
  readonly status: LapTraceStatus
}

const PAUSED_TICK_MS = 500

/**
 * One car's lap, fetched again and again for as long as it can still change. `wasDriven` tells of a lap
 * that the engine doesn't list whether it is over: a lost connection costs the engine all laps before it.
 */
export function useLapTrace(
  telemetry: LapTelemetry,
  driverNumber: string | undefined,
  lap: number | undefined,
  wasDriven: boolean,
): LapTraceState {
  const { laps, seekEpoch, requestLapTrace, cachedLapTrace, traceRefreshDelay } = telemetry
  const [state, setState] = useState<LapTraceState>({ status: 'idle' })
  const refetch = useRef<() => void>(undefined)
  const car = laps?.drivers.find((one) => one.driverNumber === driverNumber)
  const isOpen = lap !== undefined && car?.open?.lap === lap
  const exists = isOpen || !!car?.laps.some((record) => record.lap === lap)
  const absence = exists ? undefined : wasDriven ? 'missing' : 'unavailable'

  useEffect(() => {
    const show = (next: LapTraceState) => setState((old) => (isSameState(old, next) ? old : next))
    if (driverNumber === undefined || lap === undefined) return show({ status: 'idle' })
    if (absence) return show({ status: absence })
    const cached = isOpen ? undefined : cachedLapTrace(driverNumber, lap)
    if (cached) return show({ trace: cached, status: 'ready' })

    let isWanted = true
    let isFetching = false
    const fetchTrace = async () => {
      if (isFetching) return
      isFetching = true
      const trace = await requestLapTrace(driverNumber, lap, isOpen)
      isFetching = false
      // As a transition, drawing the charts is cut into short tasks and lets the pointer through.
      if (isWanted) startTransition(() => show({ trace, status: trace ? 'ready' : 'missing' }))
    }

    setState((old) => ({
      trace: old.trace,
      status: isOfLap(old.trace, driverNumber, lap) ? 'ready' : 'loading',
    }))
    refetch.current = () => void fetchTrace()
    refetch.current()
    return () => {
      isWanted = false
      refetch.current = undefined
    }
  }, [driverNumber, lap, absence, isOpen, seekEpoch, requestLapTrace, cachedLapTrace])

  const isVisible = useSyncExternalStore(
    followVisibility,
    () => document.visibilityState !== 'hidden',
  )
  const isProvisional = !!state.trace?.provisional && isOfLap(state.trace, driverNumber, lap)
  const isRefreshing = exists && isVisible && (isOpen || isProvisional)
  useEffect(() => {
    if (!isRefreshing) return undefined
    let timer = setTimeout(tick, traceRefreshDelay() ?? PAUSED_TICK_MS)
    function tick(): void {
      const delayMs = traceRefreshDelay()
      if (delayMs !== undefined) refetch.current?.()
      timer = setTimeout(tick, delayMs ?? PAUSED_TICK_MS)
    }
    return () => clearTimeout(timer)
  }, [isRefreshing, traceRefreshDelay])

  return state
}

export function isOfLap(trace: LapTrace | undefined, driverNumber?: string, lap?: number): boolean {
  return trace !== undefined && trace.driverNumber === driverNumber && trace.lap === lap
}

/** Whether a refetch has brought nothing that would change the picture. */
function isSameState({ trace: old, status }: LapTraceState, next: LapTraceState): boolean {
  const { trace } = next
  if (status !== next.status) return false
  if (!old || !trace) return old === trace
  return (
    isOfLap(old, trace.driverNumber, trace.lap) &&
    old.elapsed.length === trace.elapsed.length &&
    old.elapsed.at(-1) === trace.elapsed.at(-1) &&
    old.partial === trace.partial &&
    old.provisional === trace.provisional
  )
}

function followVisibility(listener: () => void) {
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}
