import { countUpTo } from '../../../shared/liveTiming/patches.ts'
import { sum } from '../../../shared/numbers.ts'

/** Any record with a time at the track, such as a frame of car data. */
export interface TimedFrame {
  readonly Utc: string
}

export interface ReceivedFrame<Frame> {
  readonly frame: Frame
  /** The frame's `Utc` in milliseconds. */
  readonly ts: number
  readonly addedAt: number
}

export interface Timeframe<Frame> extends ReceivedFrame<Frame> {
  /** How long a widget should take to move to this frame, in milliseconds. */
  readonly duration: number
}

const DEFAULT_DURATION_MS = 600
/** Frames this far apart belong to different moments: a seek, a stall or a new session. */
const MAX_GAP_MS = 4000
const DELAY_MARGIN_MS = 1000
const MAX_LATENCY_SAMPLES = 51
const BUFFER_SPAN_MS = 30_000

/** The last frame at or before `ts`, or else the first. `frames` are in time order. */
export function frameAtTime<Frame>(
  frames: readonly ReceivedFrame<Frame>[],
  ts: number,
): Timeframe<Frame> | undefined {
  const index = Math.max(countUpTo(frames, ts) - 1, 0)
  const current = frames[index]
  if (!current) return undefined
  const gapMs = (frames[index + 1] ?? current).ts - current.ts
  return { ...current, duration: gapMs > 0 ? gapMs : DEFAULT_DURATION_MS }
}

/** The last half minute of frames in time order. After a jump only the batch remains. */
export function mergeFrames<Frame>(
  buffer: readonly ReceivedFrame<Frame>[],
  batch: readonly ReceivedFrame<Frame>[],
): ReceivedFrame<Frame>[] {
  const batchEndTs = Math.max(...batch.map(({ ts }) => ts))
  const hasJumped = Math.abs(batchEndTs - (buffer.at(-1)?.ts ?? batchEndTs)) > MAX_GAP_MS
  const byTs = new Map([...(hasJumped ? [] : buffer), ...batch].map((frame) => [frame.ts, frame]))
  const newestTs = Math.max(...byTs.keys())
  return [...byTs.values()]
    .filter(({ ts }) => newestTs - ts <= BUFFER_SPAN_MS)
    .sort((a, b) => a.ts - b.ts)
}

/** Takes frames in batches and hands them out at their own pace, behind their measured lateness. */
export class FrameQueue<Frame> {
  #frames: readonly ReceivedFrame<Frame>[] = []
  #latenciesMs: readonly number[] = []
  #lastApplied: { readonly ts: number; readonly appliedAt: number } | undefined

  get frames(): readonly ReceivedFrame<Frame>[] {
    return this.#frames
  }

  push(batch: readonly ReceivedFrame<Frame>[], now: number): void {
    const [first] = batch
    if (!first) return
    if (this.#isAfterGap(first.ts, now)) {
      console.warn('Gap in timeframes detected, resetting queue')
      this.#frames = []
      this.#latenciesMs = []
      this.#lastApplied = undefined
    }
    this.#latenciesMs = [now - first.ts, ...this.#latenciesMs].slice(0, MAX_LATENCY_SAMPLES)
    this.#frames = [...this.#frames, ...batch]
  }

  /** The frame to show from `now` on; nothing while the one shown is still right. */
  advance(now: number): Timeframe<Frame> | undefined {
    const [oldest] = this.#frames
    if (!oldest) return undefined
    if (!this.#lastApplied) {
      console.debug('[useTimeframes] lastApplied is undefined')
      this.#frames = this.#frames.slice(1)
      return this.#apply(oldest, DEFAULT_DURATION_MS, now)
    }

    const shownTs = now - this.#delayMs()
    const index = this.#frames.findIndex(({ ts }) => ts > shownTs)
    const next = this.#frames[index]
    if (oldest.ts >= shownTs || !next) return undefined
    // The frame stays at the head, so that its successor's duration is measured from it.
    this.#frames = this.#frames.slice(index)
    return this.#apply(next, next.ts - oldest.ts, now)
  }

  #apply(frame: ReceivedFrame<Frame>, duration: number, now: number): Timeframe<Frame> {
    this.#lastApplied = { ts: frame.ts, appliedAt: now }
    return { ...frame, duration }
  }

  #isAfterGap(ts: number, now: number): boolean {
    const last = this.#lastApplied
    return !!last && (Math.abs(ts - last.ts) > MAX_GAP_MS || now - last.appliedAt > MAX_GAP_MS)
  }

  #delayMs(): number {
    const totalMs = sum(this.#latenciesMs)
    return totalMs / this.#latenciesMs.length + DELAY_MARGIN_MS
  }
}
