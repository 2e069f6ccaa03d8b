import type { CarDataEntry } from '../../../shared/liveTiming/state.ts'
import { lastKnownIndex, lerp } from '../../../shared/telemetry/series.ts'
import {
  SIGNAL_KEYS,
  SIGNALS,
  type Signal,
  type SignalKey,
} from '../../../shared/telemetry/signals.ts'
import type { TraceSamples } from '../../../shared/telemetry/traceSamples.ts'
import { Column } from './column.ts'

/** Where a car was when one of its positions was taken. */
export interface DistanceKnot {
  readonly ts: number
  /** Along the car's own path. */
  readonly metres: number
  /** Along the circuit's line; NaN if unknown. */
  readonly trackMetres: number
  /** False if the previous position is too long ago to tell how the car got here. */
  readonly measured: boolean
}

/** One driver's car data. Every column has one value for each sample, and times strictly increase. */
export class DriverTelemetry {
  readonly ts = new Column(Float64Array)
  readonly signals = Object.fromEntries(
    SIGNAL_KEYS.map((key) => [key, new Column(SIGNALS[key].storage)]),
  ) as Readonly<Record<SignalKey, Column>>
  /** Both distances are NaN until positions have filled them in. */
  readonly distance = new Column(Float32Array)
  readonly trackDistance = new Column(Float32Array)

  readonly #channels = SIGNAL_KEYS.map((key) => {
    const { channel, normalise }: Signal = SIGNALS[key]
    return { channel, normalise, column: this.signals[key] }
  })

  /** Returns false for a sample that is late or repeated. A missing reading repeats the last one. */
  append(ts: number, channels: CarDataEntry['Channels']): boolean {
    if (ts <= (this.ts.last() ?? -Infinity)) return false
    this.ts.append(ts)
    for (const { channel, normalise, column } of this.#channels) {
      const reading = channels[channel]
      const value = typeof reading === 'number' && normalise ? normalise(reading) : reading
      column.append(value ?? column.last() ?? 0)
    }
    this.distance.append(Number.NaN)
    this.trackDistance.append(Number.NaN)
    return true
  }

  /** Interpolates the distances of the samples from `cursor` up to the newest knot, and returns where it stopped. */
  fillDistance(cursor: number, knots: readonly DistanceKnot[]): number {
    let index = cursor
    let before: DistanceKnot | undefined
    for (const after of knots) {
      for (; this.ts.at(index) <= after.ts; index++) {
        if (!before) continue
        const factor = (this.ts.at(index) - before.ts) / (after.ts - before.ts)
        if (after.measured) this.distance.set(index, lerp(before.metres, after.metres, factor))
        this.trackDistance.set(index, lerp(before.trackMetres, after.trackMetres, factor))
      }
      before = after
    }
    return index
  }

  /**
   * The samples between two times and `pad` more on each side, or `undefined` if none lies between.
   * The result shares the columns' storage: a caller copies what it keeps.
   */
  window(
    fromTs: number,
    toTs: number,
    signals: readonly SignalKey[],
    pad = 0,
  ): Required<TraceSamples> | undefined {
    const first = this.ts.lowerBound(fromTs)
    const end = this.ts.upperBound(toTs)
    if (end <= first) return undefined
    const view = (column: Column) => column.view(Math.max(0, first - pad), end + pad)
    return {
      ts: view(this.ts),
      values: Object.fromEntries(signals.map((key) => [key, view(this.signals[key])])),
      distance: view(this.distance),
      trackDistance: view(this.trackDistance),
    }
  }

  /** NaN if the car has never been placed on the circuit's line. */
  lastTrackDistance(): number {
    return this.trackDistance.at(lastKnownIndex(this.trackDistance.view()))
  }
}

/** By racing number, in the order of the drivers' first samples. */
export type TelemetryStore = ReadonlyMap<string, DriverTelemetry>
