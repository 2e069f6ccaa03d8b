import { PATH_UNITS_PER_METRE } from '../../../shared/telemetry/circuitCorners.ts'
import type { DistanceKnot, DriverTelemetry } from './telemetryStore.ts'
import { TrackCursor, type TrackPolyline } from './trackCursor.ts'

const MAX_KNOTS = 16
const MAX_POSITION_GAP_MS = 3000
const MAX_OFF_LINE_METRES = 500

/** Turns one car's positions into the two distances of its samples. */
export class PositionTrack {
  /** Car data can arrive after the positions around it, so the last few of those are kept. */
  readonly #knots: DistanceKnot[] = []
  #x = 0
  #y = 0
  #cursor: TrackCursor | undefined
  #nextSample = 0

  /** Takes the feed's coordinates. A position that is late or repeated is dropped. */
  add(
    ts: number,
    feedX: number,
    feedY: number,
    track: TrackPolyline | undefined,
    samples: DriverTelemetry | undefined,
  ): void {
    const previous = this.#knots.at(-1)
    if (previous && ts <= previous.ts) return

    const x = feedX / PATH_UNITS_PER_METRE
    const y = feedY / PATH_UNITS_PER_METRE
    const measured = !!previous && ts - previous.ts <= MAX_POSITION_GAP_MS
    const metres = (previous?.metres ?? 0) + (measured ? Math.hypot(x - this.#x, y - this.#y) : 0)
    this.#x = x
    this.#y = y

    let trackMetres = Number.NaN
    if (track) {
      this.#cursor ??= new TrackCursor(track, samples?.lastTrackDistance())
      if (this.#cursor.advance(x, y).lateral <= MAX_OFF_LINE_METRES)
        trackMetres = this.#cursor.total
    }
    if (this.#knots.push({ ts, metres, trackMetres, measured }) > MAX_KNOTS) this.#knots.shift()
    if (samples) this.#nextSample = samples.fillDistance(this.#nextSample, this.#knots)
  }

  /** The next position is sought on the whole line, and continues the samples' count of laps. */
  forgetCursor(): void {
    this.#cursor = undefined
  }
}
