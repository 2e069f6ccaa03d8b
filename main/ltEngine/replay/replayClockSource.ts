import { clamp } from '../../../shared/numbers.ts'

export interface PlayheadBounds {
  readonly minTs: number
  readonly maxTs: number
}

/**
 * The feed steps many times a second. After a longer pause the computer has slept or its clock was
 * changed, and the videos have stood still meanwhile.
 */
const LONGEST_STEP_MS = 2000

/** The playhead of a recording. It keeps no timer, and moves only when it is told the time. */
export class ReplayClockSource {
  rate: number
  isPaused = false
  readonly #bounds: PlayheadBounds
  /** A time before the bounds is kept, so that a video which starts earlier is met at the right moment. */
  #ts: number
  #wallMs: number

  constructor(startTs: number, rate: number, bounds: PlayheadBounds, now: number) {
    this.#ts = startTs
    this.#wallMs = now
    this.rate = rate
    this.#bounds = bounds
  }

  get playheadTs(): number {
    return clamp(this.#ts, this.#bounds.minTs, this.#bounds.maxTs)
  }

  /** Whether it runs, but the playhead stands until the recording's first moment is reached. */
  get isBeforeStart(): boolean {
    return !this.isPaused && this.#ts < this.#bounds.minTs
  }

  seek(ts: number): void {
    this.#ts = ts
  }

  /** Returns false if the time since the last call doesn't count, so that the playhead stayed. */
  moveTo(now: number): boolean {
    const elapsedMs = now - this.#wallMs
    this.#wallMs = now
    if (elapsedMs < 0 || elapsedMs > LONGEST_STEP_MS) return false
    if (!this.isPaused) this.#ts += elapsedMs * this.rate
    return true
  }
}
