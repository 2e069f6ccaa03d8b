/*
 * Fills the start of a live feed from a relay. Arming opens a waiting period, each message then
 * raises a count, and the first message that finds both thresholds met ends the period and sends
 * the request. The answer is matched against the patches the feed itself received, and only a
 * successful match makes the feed rebuild. An arming yields at most one event: its request's
 * result, or a note that it never fired. Disposal silences a request that is still under way.
 */
import { errorMessage } from '../../../shared/errors.ts'
import { atLeastOne } from '../../../shared/liveTiming/atLeastOne.ts'
import type { EngineFeedConfig } from '../../../shared/liveTiming/engineProtocol.ts'
import { SILENCE_LIMIT_MS } from '../../../shared/liveTiming/feedErrors.ts'
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import {
  RELAY_FUSE_SUCCESS,
  type RelayFuseEvent,
  relayBackfillURL,
} from '../../../shared/liveTiming/relay.ts'
import { browserRequestHeaders } from '../../../shared/liveTiming/requestHeaders.ts'
import { request } from '../../../shared/request.ts'
import { fuseBackfill, MIN_OVERLAP_MATCHES, readBackfill } from './backfill.ts'

const DEFAULT_MIN_BUFFERED_EVENTS = 10
const DEFAULT_MIN_BUFFERED_MS = 2000

/** What the fuse needs of its feed. */
interface FusedFeed {
  getUserDelayMs(): number
  getReceivedPatches(): readonly LiveTimingPatch[]
  rebuildFromFused(patches: readonly LiveTimingPatch[], keyframeTs: number): void
  onEvent(event: RelayFuseEvent): void
}

interface Arming {
  readonly sessionPath: string
  readonly armedAt: number
  ownEventCount: number
}

/**
 * Only the outcome is certain; which details come with it depends on how far the attempt got.
 */
type Result = Pick<RelayFuseEvent, 'outcome'> & Partial<RelayFuseEvent>

/** Asks the relay for a backfill once after each connect, when the feed has enough to match it with. */
export class RelayFuse {
  readonly #config: EngineFeedConfig
  readonly #feed: FusedFeed
  readonly #disposal = new AbortController()
  #arming: Arming | undefined

  constructor(config: EngineFeedConfig, feed: FusedFeed) {
    this.#config = config
    this.#feed = feed
  }

  /** From 0 to 1 while the fuse is armed, otherwise `undefined`. */
  get progress(): number | undefined {
    // The slower of the two measures decides. With divisors of 10 and 2000, 5 messages after 3000
    // ms give min(1, 0.5, 1.5) = 0.5. The lower limit of 0 covers a system clock that was set back
    // after arming.
    if (!this.#arming) return undefined
    const { relayMinBufferedEvents: events, relayMinBufferedMs: ms } = this.#config
    const ofEvents = this.#arming.ownEventCount / atLeastOne(events, DEFAULT_MIN_BUFFERED_EVENTS)
    const ofTime = (Date.now() - this.#arming.armedAt) / atLeastOne(ms, DEFAULT_MIN_BUFFERED_MS)
    return Math.max(0, Math.min(1, ofEvents, ofTime))
  }

  /** Called for every answer to "Subscribe". */
  arm(sessionPath: string | undefined): void {
    // Comes before the early return, so an arming from the previous connect is reported and
    // cleared even if no new one follows.
    this.#reportUnfired()
    const { relayEnabled, timelineEngineEnabled } = this.#config
    if (!relayEnabled || !timelineEngineEnabled || !sessionPath) return
    this.#arming = { sessionPath, armedAt: Date.now(), ownEventCount: 0 }
  }

  /** Called for every message, once it is in the feed's buffer. */
  countMessage(): void {
    const arming = this.#arming
    if (!arming) return
    arming.ownEventCount++
    // Progress is checked only when a message comes, so elapsed time alone fires nothing. The
    // upper limit in the getter makes the comparison with exactly 1 work.
    if (this.progress !== 1) return
    // Cleared before the request starts, or the next message would fire again and a reconnect
    // would report this arming as unfired.
    this.#arming = undefined
    void this.#fire(arming)
  }

  dispose(): void {
    this.#reportUnfired()
    this.#disposal.abort()
  }

  async #fire(arming: Arming): Promise<void> {
    const sub = this.#config.relaySubscriptionTier ?? 'none'
    // Taken before the request, so that the waiting time doesn't include the time of the fetch.
    const attempt = this.#describe(arming)
    const result = await this.#fuseWithRelay(arming.sessionPath, sub)
    if (!this.#disposal.signal.aborted) this.#record({ ...attempt, sub, ...result })
  }

  /** Never rejects. */
  async #fuseWithRelay(sessionPath: string, tier: string): Promise<Result> {
    const { liveTimingRelayBaseURL, userAgent, relayMinOverlapMatches } = this.#config
    const baseURL = liveTimingRelayBaseURL?.replace(/\/+$/, '')
    if (!baseURL) return { outcome: 'no-base-url' }

    const delayMs = this.#feed.getUserDelayMs()
    const url = relayBackfillURL({ baseURL, sessionPath, delayMs, tier })
    const askedAt = Date.now()
    try {
      const { signal } = this.#disposal
      const { backfill, httpStatus, fetchMs } = await fetchBackfill(url, userAgent, signal)
      // Disposal may come after the answer has been read. Throwing here keeps a disposed feed from
      // being rebuilt, and #fire then drops the result made in the catch block.
      signal.throwIfAborted()
      if (!backfill) return { outcome: 'http-error', fetchMs, httpStatus }

      // Read only now, so that the messages that came during the request take part.
      const own = this.#feed.getReceivedPatches()
      const minOverlapMatches = atLeastOne(relayMinOverlapMatches, MIN_OVERLAP_MATCHES)
      const result = fuseBackfill(backfill, own, { minOverlapMatches })
      const details = {
        fetchMs,
        telemetry: backfill.telemetry,
        backfillDelayMs: backfill.delayMs,
        headTs: backfill.headTs,
        relayPatches: backfill.patches.length,
        ownPatches: own.length,
        matched: result.matched,
        minOverlapMatches,
      }
      // Without a match the feed keeps its own patches untouched, and the reason becomes the
      // outcome.
      if (!result.fused) return { outcome: result.reason, ...details }

      this.#feed.rebuildFromFused(result.patches, backfill.keyframe.ts)
      const { ownKept, ownDropped } = result
      return { outcome: RELAY_FUSE_SUCCESS, ...details, ownKept, ownDropped }
    } catch (error) {
      return { outcome: 'unreachable', fetchMs: Date.now() - askedAt, error: errorMessage(error) }
    }
  }

  #reportUnfired(): void {
    if (this.#arming) this.#record({ outcome: 'never-fired', ...this.#describe(this.#arming) })
    this.#arming = undefined
  }

  /**
   * For an arming that never fired, `armToFireMs` is the time until it was given up.
   */
  #describe({ sessionPath, armedAt, ownEventCount }: Arming) {
    return {
      sessionPath,
      requestedDelayMs: Math.round(this.#feed.getUserDelayMs()),
      armToFireMs: Date.now() - armedAt,
      bufferedOwnEvents: ownEventCount,
    }
  }

  #record(fields: Omit<RelayFuseEvent, 'ok' | 'at'>): void {
    this.#feed.onEvent({ ...fields, ok: fields.outcome === RELAY_FUSE_SUCCESS, at: Date.now() })
  }
}

/** The result has no backfill when the relay refuses. */
function fetchBackfill(url: string, userAgent: string | undefined, signal: AbortSignal) {
  const askedAt = Date.now()
  const options = { headers: browserRequestHeaders(userAgent), signal, timeoutMs: SILENCE_LIMIT_MS }
  return request(url, options, async (response) => {
    // Taken when the response arrives, before its body is read.
    const fetchMs = Date.now() - askedAt
    if (response.ok) return { fetchMs, backfill: readBackfill(await response.json()) }
    // The body of a refusal isn't read, so it is cancelled to let go of the connection.
    void response.body?.cancel()
    return { fetchMs, httpStatus: response.status }
  })
}
