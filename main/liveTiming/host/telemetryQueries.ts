/*
 * Turns a telemetry query into a promise that is settled by the engine's answer with the same
 * request id or by a ten-second timer, whichever comes first.
 */
import type { TelemetryQuery, TelemetryResult } from '../../../shared/telemetry/queries.ts'
import { postToEngine } from './engineProcess.ts'

const TELEMETRY_QUERY_TIMEOUT_MS = 10_000

const pendingQueries = new Map<string, (result?: TelemetryResult) => void>()
let queryCount = 0

/** Never fails: a query that the engine doesn't answer in time gives nothing. */
export function queryTelemetry(
  series: string,
  upToTs: number,
  query: TelemetryQuery,
): Promise<TelemetryResult | undefined> {
  const requestId = `t${++queryCount}`
  return new Promise((resolve) => {
    const timer = setTimeout(() => settleTelemetryQuery(requestId), TELEMETRY_QUERY_TIMEOUT_MS)
    pendingQueries.set(requestId, (result) => {
      clearTimeout(timer)
      resolve(result)
    })
    postToEngine({ type: 'telemetry-query', series, requestId, upToTs, query })
  })
}

/**
 * A later call for the same id, such as an answer after the timeout, finds no entry and does
 * nothing.
 */
export function settleTelemetryQuery(requestId: string, result?: TelemetryResult): void {
  pendingQueries.get(requestId)?.(result)
  pendingQueries.delete(requestId)
}
