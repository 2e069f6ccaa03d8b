const DEFAULT_LATENCY_WINDOW = 50

/** The latest latencies of a feed. Their median ignores the odd late message. */
export class LatencyWindow {
  readonly #samples: number[] = []
  #median: number | undefined

  push(latencyMs: number): void {
    this.#samples.push(latencyMs)
    if (this.#samples.length > DEFAULT_LATENCY_WINDOW) this.#samples.shift()
    this.#median = undefined
  }

  /** Of an even number of samples, the upper middle one. */
  get median(): number | undefined {
    this.#median ??= this.#samples.toSorted((a, b) => a - b)[this.#samples.length >> 1]
    return this.#median
  }
}
