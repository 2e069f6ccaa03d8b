import type { FeedEvent } from '../../../shared/liveTiming/engineProtocol.ts'
import { postToEngine } from './engineProcess.ts'

/** Where a replay was when its engine died. */
export interface ReplayPlace {
  readonly ts: number
  readonly isPaused: boolean
  readonly rate: number
}

/** A seek is folded at the engine's next tick, but one that changes nothing brings no snapshot. */
const SEEK_PATIENCE_MS = 1000

/**
 * Takes a replay that loads again back to its place. It can't be sought until it has announced
 * the session's start, so that announcement is kept from the windows.
 */
export class ReplayReturn {
  readonly #place: ReplayPlace
  readonly #onArrival: (events: readonly FeedEvent[]) => void
  readonly #withheld: FeedEvent[] = []
  #timer: NodeJS.Timeout | undefined

  /** `onArrival` is given the events that announce the replay at its place. */
  constructor(place: ReplayPlace, onArrival: (events: readonly FeedEvent[]) => void) {
    this.#place = place
    this.#onArrival = onArrival
  }

  /** False for the events of the load, which windows may hear. */
  withholds(event: FeedEvent): boolean {
    const isLoaded = this.#withheld.length > 0
    if (!isLoaded && event.type !== 'snapshot') return false

    this.#withheld.push(event)
    if (!isLoaded) this.#seek(event.series)
    else if (event.type === 'snapshot') this.#arrive(latestOfEachType(this.#withheld))
    return true
  }

  cancel(): void {
    clearTimeout(this.#timer)
  }

  #seek(series: string): void {
    const { ts, isPaused, rate } = this.#place
    if (isPaused) postToEngine({ type: 'replay-pause', series })
    postToEngine({ type: 'replay-set-rate', series, rate })
    postToEngine({ type: 'replay-seek', series, toTs: ts })
    this.#timer = setTimeout(() => this.#arrive(this.#withheld), SEEK_PATIENCE_MS)
  }

  #arrive(events: readonly FeedEvent[]): void {
    this.cancel()
    this.#onArrival(events)
  }
}

/** In the order in which the types first came. Deltas and slices belong to the state that was left. */
function latestOfEachType(events: readonly FeedEvent[]): FeedEvent[] {
  const lasting = events.filter(({ type }) => type !== 'delta' && type !== 'slice')
  return [...new Map(lasting.map((event) => [event.type, event])).values()]
}
