/*
 * Turns a loaded recording into events: snapshots for jumps, deltas for ordinary progress, and a
 * clock when readers can't work out the playhead themselves. Each tick moves the clock, brings the
 * fold to the playhead, passes the fold to telemetry and then advances the lookahead. Seeks,
 * pauses and rate changes touch only the clock and announce it at once; the fold follows at the
 * next tick. Deltas and slices carry the epoch of the snapshot they build on.
 */
import { countLeading, countUpTo } from '../../../shared/liveTiming/patches.ts'
import type { EmitFeedEvent } from '../feed.ts'
import { FeedFold } from '../feedFold.ts'
import type { LookaheadFold } from '../lookaheadFold.ts'
import type { TelemetryService } from '../telemetry/telemetryService.ts'
import type { Recording } from './recording.ts'
import { ReplayClockSource } from './replayClockSource.ts'

const START_LEAD_MS = 60_000

/** Moves a playhead over a loaded recording, from a minute before the session's start. */
export class ReplayPlayback {
  readonly #recording: Recording
  readonly #lookahead: LookaheadFold
  readonly #telemetry: TelemetryService
  readonly #emit: EmitFeedEvent
  readonly #clock: ReplayClockSource
  readonly #fold: FeedFold
  #epoch = 0
  /**
   * Lets the next tick tell a forward seek, which jumps, from ordinary progress, which sends
   * deltas.
   */
  #isSeekPending = false
  /** The wall-clock time of feed time 0, which drifts a little over a recording. */
  #startTime: number

  /** Announces the recording at once: snapshot, bounds and clock. */
  constructor(
    recording: Recording,
    rate: number,
    lookahead: LookaheadFold,
    telemetry: TelemetryService,
    emit: EmitFeedEvent,
  ) {
    const { timeline, sessionStartTs, minTs, maxTs, endTs, wallClockStarts } = recording
    const startTs = sessionStartTs - START_LEAD_MS
    const now = Date.now()
    this.#recording = recording
    this.#lookahead = lookahead
    this.#telemetry = telemetry
    this.#emit = emit
    // The clock is bounded by endTs, where playback pauses itself, while readers are told maxTs.
    this.#clock = new ReplayClockSource(startTs, rate, { minTs, maxTs: endTs }, now)
    this.#fold = new FeedFold(timeline.patches)
    this.#fold.jumpTo(startTs, timeline.keyframeAt(startTs))
    telemetry.startAt(this.#fold)
    // If no entry has begun by the start, the index is -1, the lookup gives undefined and the
    // recording's fallback is used.
    this.#startTime =
      wallClockStarts[countUpTo(wallClockStarts, startTs) - 1]?.startTime ??
      recording.fallbackStartTime

    emit({ type: 'snapshot', epoch: this.#epoch, state: this.#fold.state })
    emit({ type: 'replay-bounds', minTs, maxTs, startWallClock: this.#startTime })
    this.#emitClock(now)
  }

  /** The fold waits for the next tick, so that of a burst of seeks only the last one costs anything. */
  seek(ts: number): void {
    this.#isSeekPending = true
    this.#changeClock((clock) => clock.seek(ts))
  }

  setPaused(isPaused: boolean): void {
    this.#changeClock((clock) => {
      clock.isPaused = isPaused
    })
  }

  setRate(rate: number): void {
    this.#changeClock((clock) => {
      clock.rate = rate
    })
  }

  tick(): void {
    const now = Date.now()
    // Readers let the last clock run on, so they hear of every moment at which the playhead doesn't.
    const wasBeforeStart = this.#clock.isBeforeStart
    // moveTo stands on the left so that the clock moves even when it was before the start.
    const hasRunOn = this.#clock.moveTo(now) && !wasBeforeStart
    const target = this.#clock.playheadTs
    const startTimeBefore = this.#startTime

    // A playhead behind the fold needs a jump with or without a seek. One ahead is jumped to only
    // after a seek, and a seek to the fold's own time ends up in #advanceTo.
    if (target < this.#fold.ts) this.#jumpTo(target)
    else if (target > this.#fold.ts && this.#isSeekPending) this.#jumpTo(target)
    else this.#advanceTo(target)
    this.#isSeekPending = false
    // A changed start time also calls for a new clock, since the track time is derived from it.
    if (!hasRunOn || this.#startTime !== startTimeBefore) this.#emitClock(now)

    const slice = this.#lookahead.advance(this.#fold, this.#epoch)
    if (slice) this.#emit({ type: 'slice', epoch: this.#epoch, ...slice })
    // This sends one more clock, now paused. Later ticks find the clock paused and don't repeat
    // it.
    if (!this.#clock.isPaused && target >= this.#recording.endTs) this.setPaused(true)
  }

  #advanceTo(target: number): void {
    const starts = this.#recording.wallClockStarts
    const latest = starts[countUpTo(starts, target) - 1]
    // Must run before the fold advances, because it compares with the fold's old time. With the
    // fold at 1000 and a target of 1250, an entry at 1200 takes effect, while one at 900 is passed
    // over.
    if (latest && latest.ts > this.#fold.ts) this.#startTime = latest.startTime

    const patches = this.#fold.advanceTo(target)
    this.#telemetry.ingestApplied(this.#fold)
    if (patches.length > 0) this.#emit({ type: 'delta', epoch: this.#epoch, patches })
  }

  #jumpTo(target: number): void {
    const { timeline, wallClockStarts: starts } = this.#recording
    const latest = starts[countLeading(starts, ({ ts }) => ts < target) - 1]
    if (latest) this.#startTime = latest.startTime

    const fold = this.#fold
    const keyframe = timeline.keyframeAt(target)
    const indexBefore = fold.index
    // Going on from the fold is possible only forwards, and pays only if no keyframe lies further
    // along. With the fold at index 500, a keyframe at 400 means continuing, and one at 800 means
    // starting from that keyframe.
    const isContinuing = target > fold.ts && indexBefore >= keyframe.index
    fold.jumpTo(target, isContinuing ? fold : keyframe)
    this.#telemetry.catchUp(fold)
    // No patch lay in between, so the readers' state still holds and they need no new snapshot or
    // epoch.
    if (isContinuing && fold.index === indexBefore) return
    this.#epoch++
    this.#emit({ type: 'snapshot', epoch: this.#epoch, state: fold.state })
  }

  #changeClock(change: (clock: ReplayClockSource) => void): void {
    const now = Date.now()
    // Settles the time up to now under the old rate and pause state, so that the change counts
    // only from here on.
    this.#clock.moveTo(now)
    change(this.#clock)
    this.#emitClock(now)
  }

  #emitClock(now: number): void {
    // Both clocks describe the same moment. With a start time of 1,000,000 and an offset of
    // 60,000, the legacy trackTime is 1,060,000, while its startTime is the current wall-clock
    // time.
    const offset = this.#clock.playheadTs
    const startTime = this.#startTime
    const motion = { paused: this.#clock.isPaused, speed: this.#clock.rate, systemTime: now }
    this.#emit({
      type: 'clock',
      clock: { ...motion, mode: 'replay', offset, startTime },
      legacyClock: {
        ...motion,
        startTime: now,
        delay: offset,
        trackTime: startTime + offset,
        liveTimingStartTime: startTime,
      },
    })
  }
}
