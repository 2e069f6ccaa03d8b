import { countUpTo } from '../../../shared/liveTiming/patches.ts'
import type { PositionEntry, PositionFrame } from '../../../shared/liveTiming/state.ts'
import { lerp, lowerMedian } from '../../../shared/telemetry/series.ts'
import type { MapPoint } from '../../components/circuit/mapLayout.ts'
import { mergeFrames, type ReceivedFrame } from './timeframes.ts'

/** The times of positions jitter, so a car is drawn at a weighted mean of the places around a moment. */
const SMOOTHING_WEIGHTS = [1, 2, 3, 4, 5, 4, 3, 2, 1]
const SMOOTHING_STEP_MS = 160
const SMOOTHING_REACH_MS = 4 * SMOOTHING_STEP_MS
/** The usual wait for the next message, with a margin. */
const MESSAGE_INTERVAL_MS = 1300
const LAG_SAMPLES = 7
/** A larger change of the lag means a seek or a stall, and is followed at once. */
const LAG_JUMP_MS = 4000
/** While the lag adapts, cars run at most this much faster or slower. */
const LAG_SLEW = 0.05

/** The cars' recent positions, from which their places at any moment between frames follow. */
export class PositionTrail {
  #frames: readonly ReceivedFrame<PositionFrame>[] = []
  #measuredNewestTs: number | undefined
  #neededLagsMs: readonly number[] = []
  #lagMs = 0
  #lastTrackTime = 0

  push(frames: readonly PositionFrame[]): void {
    const addedAt = Date.now()
    const batch = frames
      .map((frame) => ({ frame, ts: Date.parse(frame.Timestamp), addedAt }))
      .filter(({ ts }) => !Number.isNaN(ts))
    if (batch.length > 0) this.#frames = mergeFrames(this.#frames, batch)
  }

  /** Whether there are frames on both sides of a time at the track. */
  covers(trackTime: number): boolean {
    const count = countUpTo(this.#frames, trackTime)
    return count > 0 && count < this.#frames.length
  }

  /**
   * The moment to draw while the playhead runs. It trails the playhead by just enough that the
   * frames don't run out between two messages, and not at all when they are known in advance.
   */
  follow(trackTime: number): number {
    const newestTs = this.#frames.at(-1)?.ts
    if (newestTs === undefined) return trackTime
    if (newestTs !== this.#measuredNewestTs) {
      this.#measuredNewestTs = newestTs
      const neededMs = Math.max(0, trackTime - newestTs + MESSAGE_INTERVAL_MS + SMOOTHING_REACH_MS)
      const hasJumped = Math.abs(neededMs - this.#lagMs) > LAG_JUMP_MS
      this.#neededLagsMs = [...(hasJumped ? [] : this.#neededLagsMs), neededMs].slice(-LAG_SAMPLES)
    }
    const isSettled = this.#neededLagsMs.length > 2
    const maxStepMs = isSettled ? LAG_SLEW * Math.abs(trackTime - this.#lastTrackTime) : Infinity
    const stepMs = lowerMedian(this.#neededLagsMs) - this.#lagMs
    this.#lagMs += Math.max(-maxStepMs, Math.min(maxStepMs, stepMs))
    this.#lastTrackTime = trackTime
    return trackTime - this.#lagMs
  }

  /** Looks up cars at a time at the track. Beyond the frames, a car stays at its nearest place. */
  placesAt(trackTime: number): (driverNumber: string) => MapPoint | undefined {
    const frames = this.#frames
    const samples = SMOOTHING_WEIGHTS.map((weight, index) => {
      const ts = trackTime - SMOOTHING_REACH_MS + index * SMOOTHING_STEP_MS
      const count = countUpTo(frames, ts)
      const [before, after] = [frames[count - 1] ?? frames[0], frames[count] ?? frames.at(-1)]
      const share =
        before && after && before !== after ? (ts - before.ts) / (after.ts - before.ts) : 0
      return { weight, share, before: before?.frame.Entries, after: after?.frame.Entries }
    })

    return (driverNumber) => {
      let [x, y, total] = [0, 0, 0]
      for (const { weight, share, before, after } of samples) {
        const from = before?.[driverNumber]
        const to = after?.[driverNumber]
        if (!isPlaced(from) || !isPlaced(to)) continue
        x += weight * lerp(from.X, to.X, share)
        y += weight * lerp(from.Y, to.Y, share)
        total += weight
      }
      return total > 0 ? { x: x / total, y: y / total } : undefined
    }
  }
}

/** A car that hasn't run yet is reported at (0, 0, 0), and as being on track. */
function isPlaced(entry: PositionEntry | undefined): entry is PositionEntry {
  return Boolean(entry && (entry.X || entry.Y || entry.Z))
}
