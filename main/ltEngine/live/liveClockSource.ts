import { LatencyWindow } from './latencyWindow.ts'

/** Leaves room for car data, which arrive a second after their time. */
const MIN_LIVE_EDGE_DELAY_MS = 1800
/** Jitter in the latency may hold the playhead for this long, but not move it back. */
const HYSTERESIS_MS = 750

export type LivePlayhead =
  | { readonly state: 'playing'; readonly target: number }
  | { readonly state: 'buffering'; readonly fraction: number }

/** Places the playhead of one hub subscription behind its newest messages. */
export class LiveClockSource {
  /** The time of the first message: nothing is known of the session before it. */
  floorTs: number | undefined
  readonly #latencies = new LatencyWindow()
  #target = -Infinity

  /** The two times are of different clocks, so the latency takes up the difference between those too. */
  pushSample(sentTs: number, receivedAt: number): void {
    this.floorTs ??= sentTs
    this.#latencies.push(receivedAt - sentTs)
  }

  sample(now: number, userDelayMs: number): LivePlayhead {
    const latencyMs = this.#latencies.median
    if (latencyMs === undefined || this.floorTs === undefined) {
      return { state: 'buffering', fraction: 0 }
    }

    const delayMs = Math.max(userDelayMs, MIN_LIVE_EDGE_DELAY_MS)
    this.#target = advanceTarget(this.#target, now - latencyMs - delayMs)
    if (this.#target >= this.floorTs) return { state: 'playing', target: this.#target }
    return {
      state: 'buffering',
      fraction: Math.max(0, 1 - (this.floorTs - this.#target) / delayMs),
    }
  }
}

function advanceTarget(previous: number, candidate: number): number {
  return previous - candidate <= HYSTERESIS_MS ? Math.max(previous, candidate) : candidate
}
