import { defaultConfig } from '../config/defaultConfig.ts'
import { clamp } from '../numbers.ts'

/** How often the telemetry comparison asks for the list of laps. No trace is refetched more slowly. */
export const LAPS_POLL_MS = 4000
export const TRACE_REFRESH_MIN_MS = 100

export function clampTraceRefreshMs(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value)
    ? clamp(value, TRACE_REFRESH_MIN_MS, LAPS_POLL_MS)
    : defaultConfig.liveTimingTelemetryTraceRefreshMs
}
