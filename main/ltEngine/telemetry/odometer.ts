import { lerp } from '../../../shared/telemetry/series.ts'
import { KPH_PER_METRE_PER_SECOND } from '../../../shared/telemetry/traceSamples.ts'
import { Column } from './column.ts'
import type { DriverTelemetry } from './telemetryStore.ts'

/** Over a longer time without samples, the speed says nothing about the distance. */
const MAX_GAP_MS = 2000

/** The metres that a car has driven, from its speed alone. It catches up with new samples when asked. */
export class Odometer {
  readonly #ts: Column
  readonly #speed: Column
  readonly #metres = new Column(Float64Array)

  constructor({ ts, signals }: DriverTelemetry) {
    this.#ts = ts
    this.#speed = signals.speed
  }

  /** NaN before the first sample, and long after the last. */
  metresAt(ts: number): number {
    this.#extend()
    const index = this.#ts.upperBound(ts) - 1
    const sinceMs = ts - this.#ts.at(index)
    if (index === this.#ts.length - 1) {
      return sinceMs > MAX_GAP_MS
        ? Number.NaN
        : this.#metres.at(index) + metresIn(sinceMs, this.#speed.at(index))
    }
    return lerp(
      this.#metres.at(index),
      this.#metres.at(index + 1),
      sinceMs / (this.#ts.at(index + 1) - this.#ts.at(index)),
    )
  }

  /** How long the car needed for its first `metres` after `startTs`; `undefined` if it hadn't covered them by `endTs`. */
  timeToCover(startTs: number, endTs: number, metres: number): number | undefined {
    const startMetres = this.metresAt(startTs)
    const target = startMetres + metres
    if (!(target <= this.metresAt(endTs))) return undefined
    if (metres <= 0) return 0

    const after = Math.min(this.#metres.lowerBound(target), this.#ts.length - 1)
    const beforeTs = Math.max(this.#ts.at(after - 1), startTs)
    const beforeMetres = Math.max(this.#metres.at(after - 1), startMetres)
    const factor = (target - beforeMetres) / (this.#metres.at(after) - beforeMetres)
    return Math.min(lerp(beforeTs, this.#ts.at(after), factor), endTs) - startTs
  }

  #extend(): void {
    for (let index = this.#metres.length; index < this.#ts.length; index++) {
      const stepMs = this.#ts.at(index) - this.#ts.at(index - 1)
      const meanKph = (this.#speed.at(index - 1) + this.#speed.at(index)) / 2
      this.#metres.append(
        (this.#metres.last() ?? 0) + (stepMs <= MAX_GAP_MS ? metresIn(stepMs, meanKph) : 0),
      )
    }
  }
}

function metresIn(ms: number, kph: number): number {
  return ((kph / KPH_PER_METRE_PER_SECOND) * ms) / 1000
}
