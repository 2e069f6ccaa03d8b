import { pickKeys } from '../../records.ts'
import type { F1LiveTimingState, PitStopEntry } from '../state.ts'
import { derivedTopics } from '../topics.ts'

/** The derived topics of a state, which no service can send again. */
export function pickHistory(state: F1LiveTimingState): F1LiveTimingState {
  return pickKeys(
    state,
    derivedTopics.filter((topic) => state[topic]),
  )
}

/** A history without what happened after `ts`, for a fold that derives that part again. */
export function historyUpTo(history: F1LiveTimingState, ts: number): F1LiveTimingState {
  const { LapTimeSeries, PitStopTimeCollection, SegmentGapTimeSeries, SegmentDeltaFIFO } = history
  const isPast = (entry: { readonly ts?: number }) => (entry.ts ?? Infinity) <= ts
  return pickHistory({
    LapTimeSeries: revise(LapTimeSeries, (laps) => keep(laps, isPast)),
    SegmentDeltaFIFO: revise(SegmentDeltaFIFO, (samples) => keep(samples, isPast)),
    PitStopTimeCollection: PitStopTimeCollection && {
      PitStops: revise(PitStopTimeCollection.PitStops, (stops) =>
        revise(stops, (stop) => stopUpTo(stop, ts)),
      ),
    },
    SegmentGapTimeSeries: revise(SegmentGapTimeSeries, (bucket) => {
      // A car that stopped has no time of its own in its last mini-sector.
      const Drivers = keep(bucket.Drivers, (car) => isPast({ ts: car.ts ?? bucket.ReferenceTs }))
      if (Drivers && Object.keys(Drivers).length > 0) return { ...bucket, Drivers }
      const { Drivers: _, ...reference } = bucket
      return isPast({ ts: bucket.ReferenceTs }) ? reference : undefined
    }),
  })
}

function stopUpTo(stop: PitStopEntry, ts: number): PitStopEntry | undefined {
  if ((stop.InPitTime ?? Infinity) > ts) return undefined
  if ((stop.PitOutTime ?? Infinity) <= ts) return stop
  return pickKeys(stop, ['LapNumber', 'InPitTime', 'InPitPosition'])
}

/** Replaces each value, and drops those for which `change` returns `undefined`. */
function revise<Value>(
  record: Readonly<Record<string, Value>> | undefined,
  change: (value: Value) => Value | undefined,
): Record<string, Value> | undefined {
  if (!record) return undefined
  const revised: Record<string, Value> = {}
  for (const [key, value] of Object.entries(record)) {
    const next = change(value)
    if (next !== undefined) revised[key] = next
  }
  return revised
}

function keep<Value>(
  record: Readonly<Record<string, Value>> | undefined,
  isKept: (value: Value) => boolean,
) {
  return revise(record, (value) => (isKept(value) ? value : undefined))
}
