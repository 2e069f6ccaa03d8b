import { LatencyWindow } from './latencyWindow.ts'

/** Leaves room for car data, which arrive a second after their time. */
const MIN_LIVE_EDGE_DELAY_MS = 1800
/** Jitter in the latency may hold the playhead for this long, but not move it back. */
const HYSTERESIS_MS = 750

export type LivePlayhead =
  | { readonly state: 'playing'; readonly target: number }
  /** No message has followed the hub's answer, and by now that answer is as old as the picture. */
  | { readonly state: 'silent'; readonly target: number }
  | { readonly state: 'buffering'; readonly fraction: number }

/** Places the playhead of one hub subscription behind its newest messages. */
export class LiveClockSource {
  /** Nothing is known of the session before this: the first message, or the start of a backfill. */
  floorTs: number | undefined
  readonly connectTs: number
  readonly #minEdgeDelayMs: number
  readonly #latencies = new LatencyWindow()
  #target = -Infinity

  constructor(connectTs: number, minEdgeDelayMs = MIN_LIVE_EDGE_DELAY_MS) {
    this.connectTs = connectTs
    this.#minEdgeDelayMs = minEdgeDelayMs
  }

  /** Of the last sample, also while buffering; minus infinity before the first message. */
  get currentTarget(): number {
    return this.#target
  }

  /** The two times are of different clocks, so the latency takes up the difference between those too. */
  pushSample(sentTs: number, receivedAt: number): void {
    this.floorTs ??= sentTs
    this.#latencies.push(receivedAt - sentTs)
  }

  sample(now: number, userDelayMs: number): LivePlayhead {
    const delayMs = Math.max(userDelayMs, this.#minEdgeDelayMs)
    const bufferingFor = (ms: number) =>
      ({ state: 'buffering', fraction: delayMs > 0 ? Math.max(0, 1 - ms / delayMs) : 0 }) as const

    const latencyMs = this.#latencies.median
    if (latencyMs === undefined || this.floorTs === undefined) {
      const target = now - delayMs
      if (target >= this.connectTs) return { state: 'silent', target }
      return bufferingFor(this.connectTs - target)
    }

    this.#target = advanceTarget(this.#target, now - latencyMs - delayMs)
    if (this.#target >= this.floorTs) return { state: 'playing', target: this.#target }
    return bufferingFor(this.floorTs - this.#target)
  }
}

function advanceTarget(previous: number, candidate: number): number {
  return previous - candidate <= HYSTERESIS_MS ? Math.max(previous, candidate) : candidate
}
