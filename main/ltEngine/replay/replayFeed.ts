/*
 * Downloads a recorded session, prepares it, then drives a playback on a timer, sending progress,
 * status and playback events through one emit callback. Loading starts in the constructor; a
 * playback exists only once both stages have succeeded, and from then on seeks, pauses and rate
 * changes are forwarded to it. The rate, user delay and lookahead request are kept from the start,
 * so choices made during loading still count when playback begins. One abort signal covers the
 * whole load, and both disposal and a failed load fire it.
 */
import type {
  FeedStatus,
  LoadProgress,
  LookaheadRequest,
} from '../../../shared/liveTiming/engineProtocol.ts'
import { describeFeedError } from '../../../shared/liveTiming/feedErrors.ts'
import { type EmitFeedEvent, type EngineFeed, TICK_MS } from '../feed.ts'
import { LookaheadFold } from '../lookaheadFold.ts'
import { TelemetryService } from '../telemetry/telemetryService.ts'
import { downloadArchive, type ReplaySource } from './downloadArchive.ts'
import { prepareRecording, type Recording } from './recording.ts'
import { ReplayPlayback } from './replayPlayback.ts'

/** Loads a recorded session and plays it. Until it has loaded, seeks and pauses are dropped. */
export class ReplayFeed implements EngineFeed {
  readonly telemetry: TelemetryService
  readonly #emit: EmitFeedEvent
  readonly #lookahead = new LookaheadFold()
  readonly #loading = new AbortController()
  #playback: ReplayPlayback | undefined
  #tickTimer: NodeJS.Timeout | undefined
  #rate = 1
  /** Only passed on: a replay's playhead doesn't use it. */
  #userDelayMs = 0

  constructor(source: ReplaySource, emit: EmitFeedEvent) {
    this.telemetry = new TelemetryService(source.config.f1rvAPIEndpoint)
    this.#emit = emit
    // Not awaited, so the constructor returns while loading goes on, and a rejection has to be
    // handled here.
    this.#load(source).catch((error) => {
      // Disposal has already aborted the load, so its rejection is no failure to report.
      if (this.#loading.signal.aborted) return
      // The other downloads would go on reporting progress behind the failure.
      this.#loading.abort()
      console.error('[lt-engine] replay load failed', error)
      this.#report({ error: 'load-failed', errorDetail: describeFeedError(error) })
    })
  }

  seek(ts: number): void {
    this.#playback?.seek(ts)
  }

  play(): void {
    this.#playback?.setPaused(false)
  }

  pause(): void {
    this.#playback?.setPaused(true)
  }

  setRate(rate: number): void {
    // Kept as well as forwarded, because the playback is built with this rate when loading ends.
    this.#rate = rate
    this.#playback?.setRate(rate)
  }

  setUserDelay(delayMs: number): void {
    this.#userDelayMs = delayMs
    this.#emit({ type: 'delay', delayMs })
  }

  setLookahead(request: LookaheadRequest | undefined): void {
    this.#lookahead.configure(request)
  }

  dispose(): void {
    // A load still under way then stops at its next throwIfAborted, so no playback or timer is
    // created after disposal.
    this.#loading.abort()
    clearInterval(this.#tickTimer)
    this.telemetry.dispose()
  }

  async #load(source: ReplaySource): Promise<void> {
    const { signal } = this.#loading
    const reportProgress = (phase: LoadProgress['phase']) => (fraction: number) =>
      this.#emit({ type: 'load-progress', phase, fraction })

    this.#report({ buffering: true })
    const archive = await downloadArchive(source, reportProgress('download'), signal)
    // Disposal can happen during the await, so the signal is checked before anything more is
    // emitted.
    signal.throwIfAborted()
    if ('failure' in archive) {
      this.#report({ error: 'connection', errorDetail: archive.failure })
      return
    }

    const recording = await prepareRecording(archive.patches, reportProgress('process'), signal)
    signal.throwIfAborted()
    if (typeof recording === 'string') this.#report({ error: recording })
    else this.#startPlaying(recording)
  }

  #startPlaying(recording: Recording): void {
    // The constructor emits the snapshot, bounds and clock, so readers have these before the
    // connected status.
    const playback = new ReplayPlayback(
      recording,
      this.#rate,
      this.#lookahead,
      this.telemetry,
      this.#emit,
    )
    this.#playback = playback
    this.#tickTimer = setInterval(() => playback.tick(), TICK_MS)
    this.#emit({ type: 'delay', delayMs: this.#userDelayMs })
    this.#report({ connected: true })
  }

  #report(fields: Partial<FeedStatus>): void {
    // Fields left out fall back to false, so an error report also ends the buffering state set at
    // the start of the load.
    const status: FeedStatus = { mode: 'replay', connected: false, buffering: false, ...fields }
    this.#emit({ type: 'status', status })
  }
}
