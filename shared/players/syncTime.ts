import { SEEKABLE_LEAD_MS } from '../liveTiming/clock.ts'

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

/** The live-timing delay that matches a player's latency. */
export function liveFollowerDelayMs(latencySeconds: number, extraMs = 0): number {
  return Math.ceil(1000 * latencySeconds) + Math.ceil(extraMs)
}
