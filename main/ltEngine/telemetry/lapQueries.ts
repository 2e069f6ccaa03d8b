/*
 * Answers which laps a driver has, and what the car data of one lap looks like, as of a given
 * time. Both queries go through driverLapsAt, which splits the laps into finished ones and at most
 * one open lap, so the list and the traces agree. A counted lap is treated as open until its last
 * samples are in or the wait for them is over.
 */
import { measureLapAtLine } from '../../../shared/telemetry/lapAtLine.ts'
import type { DriverLaps, LapRecord, LapTraceResult } from '../../../shared/telemetry/queries.ts'
import { at, last } from '../../../shared/telemetry/series.ts'
import { mapSignals, TRACE_SIGNALS } from '../../../shared/telemetry/signals.ts'
import {
  interpolateLapEdges,
  LAP_LEAD_MS,
  LAP_TRAIL_MS,
} from '../../../shared/telemetry/traceSamples.ts'
import type { TelemetryIngest } from './telemetryIngest.ts'
import type { DriverTelemetry } from './telemetryStore.ts'

const MAX_TAIL_WAIT_MS = 5000
const MIN_OPEN_LAP_MS = 3000
/** A lap that lasts this many times the previous one is a car in its garage. */
const MAX_OPEN_LAP_RATIO = 3
/**
 * Stands in for the ratio while there is no finished lap to compare with; it equals six minutes.
 */
const MAX_FIRST_OPEN_LAP_MS = 360_000

/**
 * Drivers come from the telemetry store, so one without an entry there isn't listed, even if laps
 * were counted.
 */
export function queryLaps(ingest: TelemetryIngest, upToTs: number): DriverLaps[] {
  return [...ingest.store.keys()]
    .map((driverNumber) => driverLapsAt(ingest, driverNumber, upToTs))
    .filter(({ laps, open }) => laps.length > 0 || open)
}

export function queryTrace(
  ingest: TelemetryIngest,
  driverNumber: string,
  lap: number,
  upToTs: number,
  trackLapMetres: number | undefined,
): LapTraceResult {
  const notFound = { driverNumber, lap, found: false, ts: new Float64Array(), values: {} }
  const samples = ingest.store.get(driverNumber)
  const { laps, open } = driverLapsAt(ingest, driverNumber, upToTs)
  const settled = laps.find((record) => record.lap === lap)
  const bounds = settled ?? open
  // Also turns down an open lap with another number than the one asked for.
  if (!samples || bounds?.lap !== lap) return notFound

  const fromTs = bounds.startTs - LAP_LEAD_MS
  const trailEndTs = bounds.endTs + LAP_TRAIL_MS
  // An open lap gets no trail. It ends at upToTs or, if it is held back for its tail, at its
  // crossing.
  const toTs = settled ? Math.min(trailEndTs, upToTs) : bounds.endTs
  const around = samples.window(fromTs, toTs, TRACE_SIGNALS, 1)
  const cut =
    around &&
    interpolateLapEdges({ startTs: Math.min(fromTs, at(around.ts, 0)), endTs: toTs }, around)
  // Fewer than two samples make no trace.
  if (!cut || cut.ts.length < 2) return notFound

  // The series are copied into arrays of their own. A finished lap is provisional until upToTs
  // reaches the end of its trail; an open one is partial and takes its expected lengths from the
  // last finished lap.
  return {
    driverNumber,
    lap,
    found: true,
    bounds,
    ts: Float64Array.from(cut.ts),
    values: mapSignals(cut.values, (series) => Float64Array.from(series)),
    distance: cut.distance && Float64Array.from(cut.distance),
    trackDistance: cut.trackDistance && Float64Array.from(cut.trackDistance),
    partial: !settled,
    ...(settled && upToTs < trailEndTs && { provisional: true }),
    ...(!settled && expectedLengths(samples, laps.at(-1), trackLapMetres)),
    trackLapMetres,
  }
}

function driverLapsAt(ingest: TelemetryIngest, driverNumber: string, upToTs: number): DriverLaps {
  const index = ingest.lapsOf(driverNumber)
  const laps = index?.lapsUpTo(upToTs) ?? []
  const latest = laps.at(-1)
  // The lap keeps its endTs while held back, and the lap after it isn't reported yet.
  if (latest && !hasTailArrived(ingest.store.get(driverNumber), latest, upToTs)) {
    return { driverNumber, laps: laps.slice(0, -1), open: latest }
  }

  const open = index?.openLapAt(upToTs)
  // After a lap of 90,000 ms, an open lap is dropped once it exceeds 270,000 ms.
  const longestMs = latest ? MAX_OPEN_LAP_RATIO * durationOf(latest) : MAX_FIRST_OPEN_LAP_MS
  const isRunning = open && durationOf(open) >= MIN_OPEN_LAP_MS && durationOf(open) <= longestMs
  return isRunning ? { driverNumber, laps, open } : { driverNumber, laps }
}

/** Car data lags behind the timing, so a lap can be counted before its last samples are in. */
function hasTailArrived(
  samples: DriverTelemetry | undefined,
  lap: LapRecord,
  upToTs: number,
): boolean {
  // For a lap ending at 100,000, a query at 105,001 stops waiting, whatever the samples look like.
  if (upToTs - lap.endTs > MAX_TAIL_WAIT_MS) return true
  if (!samples) return false
  const after = samples.ts.lowerBound(lap.endTs + 1)
  // There must be a sample on both sides of the lap's end for a value at the line to be
  // interpolated.
  if (after === 0 || after === samples.ts.length) return false
  // If the lap has no sample of its own, the last one before its end is used.
  const first = Math.min(samples.ts.lowerBound(lap.startTs), after - 1)
  // A column that is NaN at the lap's start isn't waited for; otherwise it needs a value after the
  // end too.
  return [samples.distance, samples.trackDistance].every(
    (column) => Number.isNaN(column.at(first)) || !Number.isNaN(column.at(after)),
  )
}

function expectedLengths(
  samples: DriverTelemetry,
  lap: LapRecord | undefined,
  trackLapMetres: number | undefined,
): Pick<LapTraceResult, 'expectedLapLength' | 'expectedLapLengths'> {
  const around =
    lap && samples.window(lap.startTs - LAP_LEAD_MS, lap.endTs + LAP_TRAIL_MS, ['speed'], 1)
  const measured = around && measureLapAtLine(lap, around, trackLapMetres, true).measured
  if (!measured) return {}
  // The last distance on each axis is the lap's full length as measured on that axis.
  const lengths = Object.entries(measured.offers).map(([axis, distance]) => [axis, last(distance)])
  return {
    expectedLapLength: last(measured.distance),
    expectedLapLengths: Object.fromEntries(lengths),
  }
}

function durationOf({ startTs, endTs }: LapRecord): number {
  return endTs - startTs
}
