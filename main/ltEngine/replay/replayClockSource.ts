import { clamp } from '../../../shared/numbers.ts'

export interface PlayheadBounds {
  readonly minTs: number
  readonly maxTs: number
}

/** The playhead of a recording. It keeps no timer: every call says what time it is. */
export class ReplayClockSource {
  readonly #bounds: PlayheadBounds
  #anchorTs: number
  #anchorWallMs: number
  #rate: number
  #isPaused = false

  constructor(startTs: number, rate: number, bounds: PlayheadBounds, now: number) {
    this.#anchorTs = startTs
    this.#anchorWallMs = now
    this.#rate = rate
    this.#bounds = bounds
  }

  get isPaused(): boolean {
    return this.#isPaused
  }

  get rate(): number {
    return this.#rate
  }

  sample(now: number): number {
    return clamp(this.#rawPosition(now), this.#bounds.minTs, this.#bounds.maxTs)
  }

  /** A time before the bounds is kept, so that a video which starts earlier is met at the right moment. */
  seek(ts: number, now: number): void {
    this.#anchorTs = ts
    this.#anchorWallMs = now
  }

  setPaused(isPaused: boolean, now: number): void {
    this.seek(this.#rawPosition(now), now)
    this.#isPaused = isPaused
  }

  setRate(rate: number, now: number): void {
    this.seek(this.#rawPosition(now), now)
    this.#rate = rate
  }

  #rawPosition(now: number): number {
    return this.#anchorTs + (this.#isPaused ? 0 : (now - this.#anchorWallMs) * this.#rate)
  }
}
