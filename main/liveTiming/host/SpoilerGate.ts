import type { SeriesEvent } from '../../../shared/ipc/ltEngine.ts'
import type { FeedMode } from '../../../shared/liveTiming/clock.ts'
import type { FeedEvent, FeedStatus } from '../../../shared/liveTiming/engineProtocol.ts'
import { emptyEngineView } from '../../../shared/liveTiming/engineView.ts'
import { applyDeltaPatches } from '../../../shared/liveTiming/fold.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { getHeldSeries } from './heldSeries.ts'

type Snapshot = Extract<FeedEvent, { type: 'snapshot' }>

/** No feed uses the epoch of an empty view. */
const EMPTY_EPOCH = emptyEngineView().epoch

/**
 * Decides what of one series may be shown. All windows, stores and accessors are behind it.
 *
 * The hub's answer to a subscription is newer than the delayed video, and the engine sends it before
 * the status that says so. So a live snapshot is withheld unless the feed is playing, and readers
 * keep what they last saw, provided that it is of the same session. Otherwise they only learn the
 * session's key, with which the radio's transcriptions are subscribed to ahead of the picture.
 */
export class SpoilerGate {
  readonly #series: string
  #mode: FeedMode | undefined
  #isPlaying = false
  #withheld: Snapshot | undefined
  #stateAtFailure: F1LiveTimingState | undefined

  constructor(series: string) {
    this.#series = series
  }

  /** What a live feed last showed, even if that feed has given up since. */
  get lastLiveState(): F1LiveTimingState | undefined {
    if (this.#mode !== 'live') return undefined
    const { epoch, state } = getHeldSeries(this.#series)
    return epoch === EMPTY_EPOCH ? this.#stateAtFailure : state
  }

  /** Returns the events to publish as a feed starts. Only a live feed can continue a live feed. */
  start(mode: FeedMode): SeriesEvent[] {
    const continues = mode === 'live' && this.#mode === 'live'
    this.#mode = mode
    this.#withheld = undefined
    if (continues) return []
    this.#stateAtFailure = undefined
    return this.#clear()
  }

  /** Returns the events to publish for one of the feed's own. */
  pass(event: FeedEvent): SeriesEvent[] {
    if (event.type === 'status') return this.#passStatus(event, event.status)
    if (this.#mode !== 'live') return [event]
    if (event.type === 'snapshot' && !this.#isPlaying) return this.#withhold(event)

    const withheld = this.#withheld
    if (!withheld || event.type === 'delay') return [event]
    if (event.type === 'delta' && event.epoch === withheld.epoch) {
      this.#withheld = { ...withheld, state: applyDeltaPatches(withheld.state, event.patches) }
    }
    return []
  }

  #passStatus(event: FeedEvent, { connected, buffering, error }: FeedStatus): SeriesEvent[] {
    this.#isPlaying = connected && !buffering
    if (error) {
      this.#stateAtFailure = this.lastLiveState
      const { state } = getHeldSeries(this.#series)
      return [event, ...this.#clear(this.#mode === 'live' ? state.SessionInfo?.Key : undefined)]
    }
    const released = this.#withheld
    if (!this.#isPlaying || !released) return [event]
    this.#withheld = undefined
    return [released, event]
  }

  #withhold(snapshot: Snapshot): SeriesEvent[] {
    this.#withheld = snapshot
    const { Path, Key } = snapshot.state.SessionInfo ?? {}
    const shownPath = getHeldSeries(this.#series).state.SessionInfo?.Path
    return shownPath === Path ? [] : this.#clear(Key)
  }

  /** Leaves nothing but the key of a live session. */
  #clear(Key?: number): SeriesEvent[] {
    const series = this.#series
    const { epoch, state } = getHeldSeries(series)
    if (epoch === EMPTY_EPOCH && state.SessionInfo?.Key === Key) return []
    // A second snapshot of this epoch changes only the topics that it names, so a missing key is named too.
    const SessionInfo = Key === undefined ? undefined : { Key }
    return [
      { type: 'clock', series },
      { type: 'snapshot', series, epoch: EMPTY_EPOCH, state: { SessionInfo } },
    ]
  }
}
