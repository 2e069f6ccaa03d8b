// A recording's telemetry as the engine keeps it, and its laps as the comparison window builds them.

import { setTimeout } from 'node:timers/promises'
import { inflateTimeSeries } from '../../main/ltEngine/inflate.ts'
import { TelemetryService } from '../../main/ltEngine/telemetry/telemetryService.ts'
import { parseReplayPatches, stripBom } from '../../shared/liveTiming/archiveFormat.ts'
import { mergeSortPatches } from '../../shared/liveTiming/patches.ts'
import type { SessionInfo } from '../../shared/liveTiming/state.ts'
import { buildLapTraceFromSamples, type LapTrace } from '../../shared/telemetry/lapTrace.ts'
import type { LapTraceResult } from '../../shared/telemetry/queries.ts'

/** `texts` are the archive's files by name. The circuit is fetched from `apiBaseUrl`. */
export async function catchUpRecording(
  texts: Readonly<Record<string, string>>,
  apiBaseUrl: string,
) {
  // Takes the plain file if there is one, otherwise the ".z" one. A topic with neither is parsed
  // as empty text.
  const read = (topic: 'SessionInfo' | 'TimingData' | 'CarData' | 'Position') => {
    const text = texts[`${topic}.jsonStream`] ?? texts[`${topic}.z.jsonStream`] ?? ''
    return parseReplayPatches(topic, stripBom(text), inflateTimeSeries)
  }
  const patches = mergeSortPatches([read('TimingData'), read('CarData'), read('Position')])
  // Only the first session entry is used, as state; this topic isn't among the merged patches.
  const state = { SessionInfo: read('SessionInfo')[0]?.data as SessionInfo }
  // Relies on the merge leaving the latest patch last; without patches the end is 0.
  const endTs = patches.at(-1)?.ts ?? 0

  const telemetry = new TelemetryService(apiBaseUrl)
  // The index is one past the last patch: with three patches it is 3, so the whole recording
  // counts as played.
  telemetry.catchUp({ patches, index: patches.length, ts: endTs, state })
  // Catching up goes on after the call returns, so this asks every 20 ms until the service reports
  // that it has finished.
  while (telemetry.laps(-Infinity).catchingUp) await setTimeout(20)
  return { telemetry, endTs }
}

/**
 * The result itself serves as the samples. Missing bounds skip the builder, and end in the same
 * error as a builder that returns nothing.
 */
export function traceOf(result: LapTraceResult): LapTrace {
  const { driverNumber, lap, bounds, expectedLapLength, partial, trackLapMetres } = result
  const trace =
    bounds &&
    buildLapTraceFromSamples(
      driverNumber,
      bounds,
      result,
      expectedLapLength,
      undefined,
      partial,
      trackLapMetres,
    )
  if (!trace) throw new Error(`Car ${driverNumber} has no trace of lap ${lap}.`)
  return trace
}
