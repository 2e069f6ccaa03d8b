import type { LapTrace } from '../../../../shared/telemetry/lapTrace.ts'

type Load = Promise<LapTrace | undefined>

const CAPACITY = 24

export function lapTraceKey(driverNumber: string, lap: number): string {
  return `${driverNumber}|${lap}`
}

/** Whether the trace will never change again. */
export function isFinalTrace(trace: LapTrace | undefined): trace is LapTrace {
  return trace !== undefined && !trace.partial && !trace.provisional
}

/** Keeps the final traces that were used last, and lets all callers share a load that is under way. */
export function createLapTraceCache() {
  // A map keeps its keys in the order in which they were set: the least recently used comes first.
  const traces = new Map<string, LapTrace>()
  const loads = new Map<string, Load>()

  function keep(key: string, trace: LapTrace): void {
    traces.delete(key)
    traces.set(key, trace)
    const [oldest = key] = traces.keys()
    if (traces.size > CAPACITY) traces.delete(oldest)
  }

  function get(key: string): LapTrace | undefined {
    const trace = traces.get(key)
    if (trace) keep(key, trace)
    return trace
  }

  async function fetchAndKeep(key: string, fetchTrace: () => Load): Load {
    const trace = await fetchTrace()
    if (isFinalTrace(trace)) keep(key, trace)
    return trace
  }

  function load(key: string, fetchTrace: () => Load): Load {
    const cached = get(key)
    if (cached) return Promise.resolve(cached)
    const loading = loads.get(key) ?? fetchAndKeep(key, fetchTrace).finally(() => loads.delete(key))
    loads.set(key, loading)
    return loading
  }

  return { get, load }
}
