import { SEEKABLE_LEAD_MS } from '../liveTiming/clock.ts'

/** The frame rate of the broadcast. */
export const FRAMES_PER_SECOND = 50

/** A playing follower this close to its target stays put, because a seek would cost it more. */
const SEEK_TOLERANCE_FRAMES = 3

/** The feed time at which a recorded session starts, given the lower bound of its replay. */
export function sessionStartTs(minTs: number | undefined): number {
  return (minTs ?? 0) + SEEKABLE_LEAD_MS
}

/** The feed time that a video shows; `currentTime` and `sessionStart` are seconds of that video. */
export function replayFeedTsFromCurrentTime(
  currentTime: number,
  minTs: number | undefined,
  sessionStart: number,
): number {
  return sessionStartTs(minTs) + Math.ceil(1000 * (currentTime - sessionStart))
}

/** The second of a video that shows a feed time; `sessionStart` is a second of that video too. */
export function replayCurrentTimeFromFeedTs(
  feedTs: number,
  minTs: number | undefined,
  sessionStart: number,
): number {
  return sessionStart + (feedTs - sessionStartTs(minTs)) / 1000
}

export function liveLatencyFromPlayhead(nowMs: number, playheadMs: number): number {
  return (nowMs - playheadMs) / 1000
}

/** The live-timing delay that matches a player's latency. */
export function liveFollowerDelayMs(latencySeconds: number, extraMs = 0): number {
  return Math.ceil(1000 * latencySeconds) + Math.ceil(extraMs)
}

/** Where a follower of a recording belongs, `elapsed` seconds after the leader reported its time. */
export function followerReplayCurrentTime(
  leaderTime: number | undefined,
  diff: number | undefined,
  elapsed = 0,
): number | undefined {
  return leaderTime === undefined ? undefined : leaderTime - (diff ?? 0) + elapsed
}

export function followerLiveLatency(latency: number, diff: number | undefined): number | undefined {
  return diff === undefined ? undefined : latency + diff
}

export function shouldSeekVideo(
  currentTime: number,
  targetTime: number,
  paused: boolean,
  fps = FRAMES_PER_SECOND,
): boolean {
  return paused || Math.abs(currentTime - targetTime) > SEEK_TOLERANCE_FRAMES / fps
}

/** Returns `undefined` for anything but a finite number. */
export function nonNegativeTime(value: number | undefined): number | undefined {
  return value !== undefined && Number.isFinite(value) ? Math.max(0, value) : undefined
}
