import { FEED_LEAD_MS, MINUTE_MS } from '../calendar.ts'
import { FRAME_MS } from '../plan.ts'
import type { Random } from '../random.ts'

export interface Frame {
  /** The session time of the readings. */
  readonly atMs: number
  /** The session time that the frame claims. */
  readonly stampMs: number
}

/** One message of car data or positions. It leaves with its last frame. */
export interface FrameBatch {
  readonly atMs: number
  readonly frames: readonly Frame[]
}

/** In every session, neither car data nor positions are measured during this time. */
export const TELEMETRY_HOLE = { fromMs: 14 * MINUTE_MS + 20_000, toMs: 14 * MINUTE_MS + 24_000 }

const EXACT_FRAMES_PER_MESSAGE = 4

/** The simulation's own frames, four to a message. */
export function exactGrid(endMs: number): FrameBatch[] {
  const sizeOf = () => EXACT_FRAMES_PER_MESSAGE
  const frames: Frame[] = []
  for (let atMs = -FEED_LEAD_MS; atMs <= endMs; atMs += FRAME_MS) {
    frames.push({ atMs, stampMs: atMs })
  }
  return inBatches(frames, sizeOf)
}

/** Frames about 240 ms apart, one to six in a message, whose stamps are off by up to `jitterMs`. */
export function roughGrid(endMs: number, random: Random, jitterMs: number): FrameBatch[] {
  const nextGapMs = () => {
    if (random.chance(0.01)) return random.wholeNumber(500, 1000)
    return random.chance(0.02) ? random.wholeNumber(20, 120) : random.wholeNumber(160, 320)
  }
  const frames: Frame[] = []
  for (let atMs = -FEED_LEAD_MS; atMs <= endMs; atMs += nextGapMs()) {
    if (atMs > TELEMETRY_HOLE.fromMs && atMs < TELEMETRY_HOLE.toMs) continue
    const earliestMs = (frames.at(-1)?.stampMs ?? -Infinity) + 20
    const stampMs = Math.max(earliestMs, atMs + random.wholeNumber(-jitterMs, jitterMs))
    frames.push({ atMs, stampMs })
  }
  return inBatches(frames, () => random.pick([1, 3, 4, 4, 4, 5, 5, 6]))
}

function inBatches(frames: readonly Frame[], nextSize: () => number): FrameBatch[] {
  const batches: FrameBatch[] = []
  let waiting: Frame[] = []
  let size = nextSize()
  for (const [index, frame] of frames.entries()) {
    waiting.push(frame)
    // Frames don't wait through the hole, or through another long pause.
    const pauseMs = (frames[index + 1]?.atMs ?? Infinity) - frame.atMs
    if (waiting.length < size && pauseMs < 500) continue
    batches.push({ atMs: frame.atMs, frames: waiting })
    waiting = []
    size = nextSize()
  }
  return batches
}
