/*
 * Turns the messages of a hub subscription into snapshots, deltas and clock events at a chosen
 * delay. Received patches go through #ingest into the buffer and give the clock source its latency
 * samples; independently, a timer runs #tick, which asks the clock source for the playhead and
 * moves the buffer there. A hub answer replaces buffer and clock through #reset, and the relay can
 * replace the buffer through #rebuildFromFused. Both end in a snapshot with a new epoch, to which
 * the following deltas belong.
 */
import type { LiveTimingClock } from '../../../shared/liveTiming/clock.ts'
import { historyUpTo, pickHistory } from '../../../shared/liveTiming/derived/history.ts'
import type {
  FeedStatus,
  LookaheadRequest,
  StartLiveCommand,
} from '../../../shared/liveTiming/engineProtocol.ts'
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import { buildTimelineSeed, seedAnchorTs } from '../../../shared/liveTiming/seed.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import type { Remover } from '../../../shared/remover.ts'
import { type EmitFeedEvent, type EngineFeed, TICK_MS } from '../feed.ts'
import { LookaheadFold } from '../lookaheadFold.ts'
import { TelemetryService } from '../telemetry/telemetryService.ts'
import { type HubListener, MAX_CONNECT_ATTEMPTS, subscribeToHub } from './hubSubscription.ts'
import { LiveBuffer } from './liveBuffer.ts'
import { LiveClockSource } from './liveClockSource.ts'
import { liveClocks } from './liveClocks.ts'
import { RelayFuse } from './relayFuse.ts'

const SESSION_CHANGE_WAIT_MS = 5000
const BUFFERING_FRACTION_STEP = 0.01

const CONNECTING = { connected: false, buffering: true, bufferingPhase: 'connecting' } as const

/** Plays a running session: buffers what the hub sends, and folds it as far as the delay allows. */
export class LiveFeed implements EngineFeed {
  readonly telemetry: TelemetryService
  readonly #start: Pick<StartLiveCommand, 'config' | 'authToken'>
  readonly #emit: EmitFeedEvent
  readonly #lookahead = new LookaheadFold()
  readonly #fuse: RelayFuse
  #userDelayMs = 0
  /**
   * Below zero until the hub has first answered, which #connect reads as never having worked; the
   * first snapshot gets epoch 0.
   */
  #epoch = -1
  #status: FeedStatus = CONNECTING

  #unsubscribe: Remover | undefined
  #tickTimer: NodeJS.Timeout | undefined
  #restartTimer: NodeJS.Timeout | undefined

  // These are reset whenever the hub answers a subscription.
  #buffer = LiveBuffer.fromState({}, 0)
  #clock = new LiveClockSource(0)
  #legacyClock: LiveTimingClock | undefined
  #sessionPath: string | undefined
  /** The lap times, pit stops and gaps of this session from earlier connections. */
  #history: F1LiveTimingState = {}

  constructor(start: Pick<StartLiveCommand, 'config' | 'authToken'>, emit: EmitFeedEvent) {
    this.telemetry = new TelemetryService(start.config.f1rvAPIEndpoint)
    this.#start = start
    this.#emit = emit
    // The callbacks read the buffer field at each call, because the buffer is replaced during the
    // life of the fuse.
    this.#fuse = new RelayFuse(start.config, {
      getUserDelayMs: () => this.#userDelayMs,
      getReceivedPatches: () => this.#buffer.patches.filter(({ generated }) => !generated),
      rebuildFromFused: (patches, keyframeTs) => this.#rebuildFromFused(patches, keyframeTs),
      onEvent: (event) => emit({ type: 'relay-fuse', event }),
    })
    // Comes last because the listener uses the fuse and the telemetry.
    this.#connect()
  }

  /**
   * Only stores the value; the playhead moves at the next tick.
   */
  setUserDelay(delayMs: number): void {
    this.#userDelayMs = delayMs
    this.#emit({ type: 'delay', delayMs })
  }

  setLookahead(request: LookaheadRequest | undefined): void {
    this.#lookahead.configure(request)
  }

  dispose(): void {
    this.#fuse.dispose()
    clearTimeout(this.#restartTimer)
    this.telemetry.dispose()
    this.#disconnect()
  }

  #connect(): void {
    const listener: HubListener = {
      onConnecting: (connectAttempt) => {
        const count = connectAttempt && { connectAttempt, connectMaxAttempts: MAX_CONNECT_ATTEMPTS }
        this.#report({ ...CONNECTING, ...count })
      },
      onSubscribed: (state) => this.#reset(state),
      onPatch: (patch, receivedAt) => this.#ingest(patch, receivedAt),
      onFailed: (errorDetail) => {
        // Stops the tick first, so that no later status can cover the error.
        this.#disconnect()
        this.#report({ connected: false, buffering: true, error: 'connection', errorDetail })
      },
    }
    const hasWorked = this.#epoch >= 0
    this.#unsubscribe = subscribeToHub(this.#start, listener, hasWorked)
  }

  #disconnect(): void {
    this.#unsubscribe?.()
    clearInterval(this.#tickTimer)
    // Cleared so that the next answer starts a new timer.
    this.#tickTimer = undefined
  }

  #reset(state: F1LiveTimingState): void {
    const now = Date.now()
    this.#fuse.arm(state.SessionInfo?.Path)
    // Must run while the buffer and the path are still those of the earlier connection.
    this.#history = this.#takeHistoryFor(state.SessionInfo?.Path)
    // A topic in the answer replaces the whole topic from the history. The time is the local
    // clock's until the first message corrects it.
    this.#buffer = LiveBuffer.fromState({ ...this.#history, ...state }, now)
    this.#clock = new LiveClockSource(now, this.#start.config.minEdgeDelayMs)
    this.telemetry.startAt(this.#buffer)
    this.#legacyClock = undefined
    this.#sessionPath = state.SessionInfo?.Path
    // A running timer is kept when the hub answers again after a reconnect.
    this.#tickTimer ??= setInterval(() => this.#tick(), TICK_MS)

    this.#emitSnapshot()
    this.#emitClock(now, now)
    this.#emit({ type: 'delay', delayMs: this.#userDelayMs })
    this.#report({ connected: true, buffering: true })
  }

  /** Includes what was received but not yet played, which would otherwise go with the old buffer. */
  #takeHistoryFor(path: string | undefined): F1LiveTimingState {
    if (!path || path !== this.#sessionPath) return {}
    this.#buffer.jumpTo(Infinity, this.#buffer)
    return pickHistory(this.#buffer.state)
  }

  #rebuildFromFused(patches: readonly LiveTimingPatch[], keyframeTs: number): void {
    const floorTs = patches[0]?.ts ?? keyframeTs
    // What follows the keyframe is derived again, when the playhead gets there.
    const history = buildTimelineSeed(historyUpTo(this.#history, keyframeTs), floorTs)
    // Keeps the playhead where it was, but not before the first patch. Before the first sample the
    // target is minus infinity, so the floor wins.
    const ts = Math.max(floorTs, this.#clock.currentTarget)
    this.#buffer = new LiveBuffer([...history, ...patches], ts)
    this.telemetry.reset()
    this.telemetry.catchUp(this.#buffer)
    // The earlier floor is what ends the buffering: a target 15 s back counts as playing once the
    // floor is 20 s back.
    this.#clock.floorTs = floorTs
    this.#emitSnapshot()
  }

  #ingest(patch: LiveTimingPatch, receivedAt: number): void {
    // The answer came without a time; the first message tells where it lies on the server's clock.
    if (this.#clock.floorTs === undefined) {
      // Must precede pushSample, which sets the floor and so makes this happen once per answer.
      this.#buffer = LiveBuffer.fromState(this.#buffer.state, seedAnchorTs(patch.originalTs))
    }
    this.#clock.pushSample(patch.originalTs, receivedAt)
    const index = this.#buffer.insert(patch)
    // The lookahead and the telemetry learn the index, since an insertion shifts the patches
    // behind it.
    this.#lookahead.noteInsertion(patch, index)
    this.telemetry.noteInsertion(patch, index)
    this.#fuse.countMessage()
  }

  #tick(): void {
    const now = Date.now()
    const playhead = this.#clock.sample(now, this.#userDelayMs)
    // While the connection is being mended the playhead goes on, but the status must not look well.
    const { connected, buffering } = this.#status
    if (playhead.state === 'buffering') {
      if (connected) this.#reportBuffering(playhead.fraction)
      return
    }
    if (connected && buffering) this.#report({ connected: true, buffering: false })
    if (playhead.state === 'silent') {
      this.#emitClock(now, playhead.target)
      return
    }

    // Deltas cannot take anything back, so a step back needs a snapshot. A target equal to the
    // buffer's time goes the other way.
    if (playhead.target < this.#buffer.ts) {
      this.#buffer.jumpTo(playhead.target)
      this.#emitSnapshot()
    } else {
      const patches = this.#buffer.advanceTo(playhead.target)
      // Checked before anything is passed on, so that the step with the new session's path reaches
      // neither the telemetry nor the view.
      if (this.#restartOnSessionChange()) return
      this.telemetry.ingestApplied(this.#buffer)
      if (patches.length > 0) this.#emit({ type: 'delta', epoch: this.#epoch, patches })
    }

    const slice = this.#lookahead.advance(this.#buffer, this.#epoch)
    if (slice) this.#emit({ type: 'slice', epoch: this.#epoch, ...slice })
    this.#emitClock(now, playhead.target)
  }

  /** The hub goes on to the next session without clearing the last; only a new answer gives a clean state. */
  #restartOnSessionChange(): boolean {
    const path = this.#buffer.state.SessionInfo?.Path
    // An answer without a path gets it from a later message, which is not a change of session.
    this.#sessionPath ||= path
    if (!path || path === this.#sessionPath) return false

    console.info('[lt-engine] session path changed, restarting live feed', this.#sessionPath, path)
    this.#disconnect()
    this.#report(CONNECTING)
    // The old path stays in place until the next answer, so that #reset sees the difference and
    // drops the history.
    this.#restartTimer = setTimeout(() => this.#connect(), SESSION_CHANGE_WAIT_MS)
    return true
  }

  #emitSnapshot(): void {
    this.#epoch++
    this.#emit({ type: 'snapshot', epoch: this.#epoch, state: this.#buffer.state })
  }

  #emitClock(now: number, target: number): void {
    const clocks = liveClocks(
      now,
      target,
      this.#clock.floorTs ?? this.#clock.connectTs,
      this.#legacyClock,
    )
    this.#legacyClock = clocks.legacyClock
    this.#emit({ type: 'clock', ...clocks })
  }

  #reportBuffering(catchUpFraction: number): void {
    const fuseFraction = this.#fuse.progress
    const bufferingPhase = fuseFraction === undefined ? 'catching-up' : 'fuse'
    const bufferingFraction = fuseFraction ?? catchUpFraction
    // Compares with the last reported fraction, so small steps add up: after 0.4, a 0.405 is held
    // back and 0.42 is sent. Without an earlier fraction the step is infinite and passes.
    const step = Math.abs(bufferingFraction - (this.#status.bufferingFraction ?? -Infinity))
    if (bufferingPhase === this.#status.bufferingPhase && step < BUFFERING_FRACTION_STEP) return
    this.#report({ connected: true, buffering: true, bufferingPhase, bufferingFraction })
  }

  #report(status: FeedStatus): void {
    // Replaces the whole status, so an old attempt count, fraction or error does not linger.
    this.#status = { mode: 'live', ...status }
    this.#emit({ type: 'status', status: this.#status })
  }
}
