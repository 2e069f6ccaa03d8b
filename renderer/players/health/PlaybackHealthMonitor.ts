/*
 * Turns player samples and reported incidents into health events and one summary per window. Each
 * sample is compared with the one before it, and the resulting intervals and counters collect in a
 * window that is summarised and replaced once it spans the configured time. A wait or tracker seek
 * reported between two samples marks their interval as disturbed, which leaves it without a speed.
 * Events pass through a cooldown per kind, while the counters go up before that check, so a
 * summary can count more than was reported. Calls must come in time order, with all times from the
 * same clock.
 */
import type {
  PlaybackHealthEvent,
  PlaybackHealthSummary,
  PlaybackInterval,
  PlaybackSample,
  RefusedSeek,
} from './healthRecords.ts'
import { MAX_INTERVAL_SECONDS, measure, startWindow, summarise } from './healthSummary.ts'

type Events = PlaybackHealthEvent[]

const MIN_CLOCK_CHANGE_MS = 50
const MIN_MAPPING_SHIFT_SECONDS = 0.05
const MIN_SPLIT_SECONDS = 1
/** A player that waits with less than this in its buffer is waiting for the network. */
const EMPTY_BUFFER_SECONDS = 0.5
/**
 * Media seconds played per second requested. At rate 1.1, a playhead that gains 0.95 s in 1 s has
 * a speed of about 0.86 and counts as slow.
 */
const STALL_SPEED = 0.9
const CONFIRMATION_MS = 1000
const KEPT_SEEK_DIFFS = 3

/** Compares a live player's samples and tells what went wrong. It changes nothing in the player. */
export class PlaybackHealthMonitor {
  readonly #windowMs: number
  readonly #cooldownsMs: Readonly<Record<PlaybackHealthEvent['kind'], number>>
  /**
   * When an event of each kind was last let through. Suppressed events leave it as it is.
   */
  readonly #lastEventMs = new Map<PlaybackHealthEvent['kind'], number>()
  #window = startWindow([])
  #latest?: PlaybackSample
  /**
   * Speed of the last measured interval; undefined if that interval was paused, disturbed or
   * otherwise unfit to judge.
   */
  #latestSpeed?: number
  /** The player waited, or the tracker made it seek, since the latest sample. */
  #disturbed = false
  #slowRun = 0
  #slowRunDroppedFrames = 0
  /** A "waiting" with media buffered. It is a stall only if the playhead then falls behind. */
  #pendingWaiting?: { wallMs: number; bufferAhead: number; currentTime?: number }

  constructor(windowMs = 30_000, stallCooldownMs = 10_000) {
    this.#windowMs = windowMs
    // A cooldown of 0 lets each clock change through, because the time since the last one is not
    // below 0.
    this.#cooldownsMs = {
      'decoder-stall': stallCooldownMs,
      'tracker-seek': 10_000,
      'tracker-seek-refused': 30_000,
      'clock-offset': 0,
      'latency-split': 10_000,
      'pdt-mapping': 10_000,
    }
  }

  /** Returns the events that the sample raises, and a summary if it closes a window. */
  addSample(sample: PlaybackSample): { events: Events; summary?: PlaybackHealthSummary } {
    this.#window.samples.push(sample)
    // Both steps need the state from before this sample: #compare reads #latest and #disturbed,
    // which are overwritten just below. #compare goes first, so #latestSpeed already belongs to
    // the new interval when a waiting is confirmed.
    const events = [
      ...(this.#latest ? this.#compare(this.#latest, sample) : []),
      ...this.#confirmWaiting(sample),
    ]
    this.#disturbed = false
    this.#latest = sample

    const windowStartMs = (this.#window.samples[0] ?? sample).wallMs
    if (sample.wallMs - windowStartMs < this.#windowMs) return { events }
    const summary = summarise(this.#window)
    // The closing sample also opens the next window, so the windows join without a gap. Its
    // interval belongs to the window just closed and isn't counted twice.
    this.#window = startWindow([sample])
    return { events, summary }
  }

  /** The media element reported "waiting". */
  recordWaiting(
    wallMs: number,
    bufferAhead: number,
    currentTime = this.#latest?.currentTime,
  ): Events {
    this.#disturbed = true
    if (bufferAhead < EMPTY_BUFFER_SECONDS) {
      this.#window.counters.networkStalls++
      return []
    }
    // If the playhead was already lagging, the stall needs no confirmation. An unknown speed
    // counts as 1 and so leads to the pending check.
    if ((this.#latestSpeed ?? 1) < STALL_SPEED) return this.#decodeStall(wallMs, bufferAhead)
    // Keeps the first of several waitings, so that repeated ones can't keep pushing the
    // confirmation back.
    this.#pendingWaiting ??= { wallMs, bufferAhead, currentTime }
    return []
  }

  recordTrackerSeek(wallMs: number, latencyDiff: number): Events {
    const { counters } = this.#window
    this.#disturbed = true
    // The seek moves the playhead, so the distance covered since the waiting would no longer tell
    // whether it stalled.
    this.#pendingWaiting = undefined
    counters.trackerSeeks++
    // Builds a new array instead of pushing, because summaries share this one by reference and an
    // earlier summary must not change. After 1, 2 and 3, a diff of 4 leaves 2, 3 and 4.
    counters.trackerSeekDiffs = [...counters.trackerSeekDiffs, latencyDiff].slice(-KEPT_SEEK_DIFFS)
    const { latency, targetLatency } = this.#latest ?? {}
    return this.#raise(wallMs, { kind: 'tracker-seek', latencyDiff, latency, targetLatency })
  }

  /** The tracker wanted to seek, but its target lay outside the seek range. */
  recordRefusedSeek(wallMs: number, details: RefusedSeek): Events {
    this.#window.counters.refusedSeeks++
    return this.#raise(wallMs, { kind: 'tracker-seek-refused', ...details })
  }

  /** The summary of the current window so far. */
  peek(): PlaybackHealthSummary | undefined {
    return summarise(this.#window)
  }

  #compare(previous: PlaybackSample, current: PlaybackSample): Events {
    const move = getMappingMove(previous, current)
    const events = [
      ...this.#checkClockOffset(previous, current),
      ...this.#checkLatencySplit(previous, current, move !== undefined),
    ]
    if (move) {
      this.#window.counters.pdtMappingChanges++
      events.push(...this.#raise(current.wallMs, move))
    }
    const interval = measure(previous, current, this.#disturbed)
    // Without a usable interval, #latestSpeed and the slow run keep their earlier values.
    if (!interval) return events
    this.#window.intervals.push(interval)
    this.#latestSpeed = interval.speed
    return [...events, ...this.#trackSlowRun(interval, current)]
  }

  #checkClockOffset(previous: PlaybackSample, current: PlaybackSample): Events {
    if (Math.abs(current.clockOffsetMs - previous.clockOffsetMs) < MIN_CLOCK_CHANGE_MS) return []
    this.#window.counters.clockOffsetChanges++
    return this.#raise(current.wallMs, {
      kind: 'clock-offset',
      fromMs: previous.clockOffsetMs,
      toMs: current.clockOffsetMs,
      latencyBefore: previous.latency,
      latencyAfter: current.latency,
    })
  }

  /** A split is a jump of the date-time latency that neither the playhead nor the clock explains. */
  #checkLatencySplit(
    previous: PlaybackSample,
    current: PlaybackSample,
    mappingMoved: boolean,
  ): Events {
    const wall = (current.wallMs - previous.wallMs) / 1000
    const pdtChange = difference(previous.pdtLatency, current.pdtLatency)
    const edgeDelta = difference(previous.edgeLatency, current.edgeLatency)
    if (previous.paused || current.paused || wall > MAX_INTERVAL_SECONDS) return []
    if (pdtChange === undefined || edgeDelta === undefined) return []

    // A changed clock offset shifts the date-time latency by itself. If the offset grows by 2000
    // ms and the latency by 2 s, nothing is left to explain.
    const pdtDelta = pdtChange - (current.clockOffsetMs - previous.clockOffsetMs) / 1000
    const drift = wall - (current.currentTime - previous.currentTime)
    // The change must be large both on its own and after subtracting what the playhead lost. A
    // playhead that stands still for 3 s has a drift of 3 and a latency change of 3, so the
    // smaller value is 0 and there is no split. With normal playback the drift is 0, and the same
    // change of 3 is a split.
    const isSplit = Math.min(Math.abs(pdtDelta), Math.abs(pdtDelta - drift)) > MIN_SPLIT_SECONDS
    if (!isSplit) return []
    this.#window.counters.latencySplits++
    // The mapping's own event tells the cause.
    if (mappingMoved) return []
    return this.#raise(current.wallMs, {
      kind: 'latency-split',
      pdtDelta,
      edgeDelta,
      mappingBefore: previous.pdtMapping,
      mappingAfter: current.pdtMapping,
      currentTime: current.currentTime,
      seekRangeStart: current.seekRangeStart,
      seekRangeEnd: current.seekRangeEnd,
    })
  }

  #trackSlowRun({ speed, droppedFrames }: PlaybackInterval, sample: PlaybackSample): Events {
    const { wallMs, playbackRate, bufferAhead, latency } = sample
    // At least 1 s of buffer is required, so that a lack of data isn't taken for slow decoding. An
    // unknown speed ends the run too.
    const isSlow = speed !== undefined && speed < STALL_SPEED && bufferAhead >= 1
    this.#slowRun = isSlow ? this.#slowRun + 1 : 0
    this.#slowRunDroppedFrames = isSlow ? this.#slowRunDroppedFrames + droppedFrames : 0
    // One slow interval may be chance, so two in a row are needed. A longer run tries to raise the
    // event again at each sample, and the cooldown spaces the reports out.
    if (this.#slowRun < 2) return []
    return this.#raise(wallMs, {
      kind: 'decoder-stall',
      reason: 'slow',
      playbackRate,
      speed,
      bufferAhead,
      droppedFrames: this.#slowRunDroppedFrames,
      latency,
    })
  }

  #confirmWaiting(sample: PlaybackSample): Events {
    const pending = this.#pendingWaiting
    if (!pending || sample.wallMs - pending.wallMs < CONFIRMATION_MS) return []
    // Cleared before the checks below, so a waiting is judged once. If the player is paused or
    // seeking by then, it is dropped rather than judged later.
    this.#pendingWaiting = undefined
    if (sample.paused || sample.seeking || pending.currentTime === undefined) return []

    const advanced = sample.currentTime - pending.currentTime
    const expected = ((sample.wallMs - pending.wallMs) / 1000) * sample.playbackRate
    // A waiting at 50 s followed 1.5 s later by a playhead at 50.2 s, at rate 1, is 1.3 s short
    // and counts as a stall. A negative advance means that the playhead jumped back, which proves
    // nothing.
    const hasStalled = advanced >= 0 && expected - advanced >= 1
    return hasStalled ? this.#decodeStall(sample.wallMs, pending.bufferAhead) : []
  }

  #decodeStall(wallMs: number, bufferAhead: number): Events {
    this.#window.counters.decodeStalls++
    return this.#raise(wallMs, {
      kind: 'decoder-stall',
      reason: 'waiting',
      playbackRate: this.#latest?.playbackRate ?? 1,
      speed: this.#latestSpeed,
      bufferAhead,
      latency: this.#latest?.latency,
    })
  }

  /** Returns the event, unless one of its kind was raised too recently. */
  #raise(wallMs: number, event: PlaybackHealthEvent): Events {
    // The cooldown runs from the last event let through. With 10 s, events at 0, 6 and 12 s give
    // reports at 0 and 12. Both reasons for a decoder stall share one cooldown.
    const lastMs = this.#lastEventMs.get(event.kind) ?? -Infinity
    if (wallMs - lastMs < this.#cooldownsMs[event.kind]) return []
    this.#lastEventMs.set(event.kind, wallMs)
    return [event]
  }
}

/**
 * A mapping that appears or disappears is not a move; both samples must have one.
 */
function getMappingMove(
  { pdtMapping: from }: PlaybackSample,
  { pdtMapping: to, currentTime }: PlaybackSample,
): PlaybackHealthEvent | undefined {
  if (from === undefined || to === undefined) return undefined
  // Seconds since the epoch carry rounding errors, which would hide a shift right at the limit.
  const shift = Math.round((to - from) * 1e5) / 1e5
  if (Math.abs(shift) < MIN_MAPPING_SHIFT_SECONDS) return undefined
  return { kind: 'pdt-mapping', from, to, shift, currentTime }
}

function difference(before: number | undefined, after: number | undefined): number | undefined {
  return before === undefined || after === undefined ? undefined : after - before
}
