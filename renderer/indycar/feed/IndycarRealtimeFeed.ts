/*
 * Sits between the socket and the window: frames are stamped on arrival and queued, and a ticker
 * applies them once they are older than the delay. Connecting and playing are separate calls that
 * meet in the queue, so frames already received play on after a lost connection, and a new delay
 * needs no new socket. A caller needs both, and each returns its own remover.
 */
import type { ErpMessage, IndycarTimingState } from '../../../shared/indycar/state.ts'
import type { Remover } from '../../../shared/remover.ts'
import { type IndycarApiConfiguration, maskApiKey } from '../mobileCDN.ts'
import { subscribe } from './subscription.ts'

interface FeedListeners {
  onState(state: IndycarTimingState): void
  onGiveUp(): void
}

export const DEFAULT_DELAY_MS = 45_000

const TICK_MS = 1000 / 30
const MAX_CLOSES_IN_A_ROW = 10
const FIRST_WAIT_MS = 1000
const LONGEST_WAIT_MS = 30_000

/** Receives IndyCar's frames, holds each back by the delay, and folds it into one state. */
export class IndycarRealtimeFeed {
  readonly #listeners: FeedListeners
  /**
   * In order of arrival, which the search for the due frames relies on.
   */
  readonly #buffer: { readonly receivedAt: number; readonly frame: ErpMessage }[] = []
  #state: IndycarTimingState | undefined

  constructor(listeners: FeedListeners) {
    this.#listeners = listeners
  }

  /** Connects, and again after each close, until too many closes in a row make it give up. */
  connect(configuration: IndycarApiConfiguration | undefined): Remover {
    const endpoint = URL.parse(configuration?.APPSYNC_URI ?? '')
    const apiKey = configuration?.APPSYNC_APIKEY
    if (!endpoint || !apiKey) {
      console.info('[indycar] No API configuration available', maskApiKey(configuration))
      return () => {}
    }

    let closes = 0
    let retry: ReturnType<typeof setTimeout> | undefined
    const attempt = (): Remover =>
      subscribe(endpoint, apiKey, {
        onSubscribed() {
          closes = 0
        },
        onFrame: (frame) => this.#buffer.push({ receivedAt: Date.now(), frame }),
        onClose: () => {
          console.warn('[indycar] Connection closed')
          // The tenth close in a row still plans a retry; the eleventh gives up.
          if (++closes > MAX_CLOSES_IN_A_ROW) {
            console.error('[indycar] Too many retries, giving up')
            return this.#listeners.onGiveUp()
          }
          // Waits 1, 2, 4, 8 and 16 s; the sixth would be 32 s and is cut to 30.
          const waitMs = Math.min(FIRST_WAIT_MS * 2 ** (closes - 1), LONGEST_WAIT_MS)
          retry = setTimeout(() => {
            // Keeps the remover pointed at the current socket instead of the first one.
            unsubscribe = attempt()
          }, waitMs)
        },
      })
    let unsubscribe = attempt()
    return () => {
      clearTimeout(retry)
      unsubscribe()
    }
  }

  /** Applies frames as they become due, whatever the connection does. The buffer outlasts the remover. */
  play(delayMs: number): Remover {
    const ticker = setInterval(() => this.#applyFramesUntil(Date.now() - delayMs), TICK_MS)
    return () => clearInterval(ticker)
  }

  #applyFramesUntil(cutoffTs: number): void {
    // -1 means that no frame is newer than the cutoff, so the whole queue is due.
    const firstHeld = this.#buffer.findIndex(({ receivedAt }) => receivedAt > cutoffTs)
    const due = this.#buffer.splice(0, firstHeld < 0 ? this.#buffer.length : firstHeld)
    if (due.length === 0) return
    // A new object per batch makes the change visible by reference. Frames replace whole fields,
    // so arrays aren't merged.
    const state = { ...this.#state }
    for (const { frame } of due) Object.assign(state, frame)
    this.#state = state
    this.#listeners.onState(state)
  }
}
