import type { Remover } from '../../shared/remover.ts'
import type { Update } from './latency/LatencyController.ts'

/**
 * A player as the sync, the main process's commands and the latency dialog see it, whichever engine
 * plays. A page has one from the moment its engine exists, which is before the source has loaded.
 * All times are in seconds.
 */
export interface SteerablePlayer {
  isLive(): boolean
  /** The position on the stream's own timeline. */
  getPosition(): number
  seek(position: number): void
  isPaused(): boolean
  pause(): void
  /** Resolves once playback has started. */
  play(): Promise<void>
  /** Calls the listener when playback starts, when it pauses and when a seek has finished. */
  onPlaybackChange(listener: () => void): Remover

  /** The player limits the volume to the range that it supports. */
  setVolume(percent: number): void
  isMuted(): boolean
  setMuted(isMuted: boolean): void

  /** Returns `undefined` for a recording and while the latency is unknown. */
  getLatency(): number | undefined
  /** For an engine whose distance from its target is judged by another measure than `getLatency`. */
  getComparedLatency?(): number | undefined
  /** Returns `undefined` when the player has no target. */
  getTargetLatency(): number | undefined
  setTargetLatency(seconds: Update<number>): void
  /**
   * Takes on the latency that a live sync asks for, converting it to the engine's own measure. `jumpToLive` then leads
   * to `wantedSeconds`, if the sync came from a player that was further behind than its user wants.
   */
  followLatency(seconds: number, wantedSeconds?: number): void
  jumpToLive(): void
}
