import { liveFollowerDelayMs, replayFeedTsFromCurrentTime } from '../players/syncTime.ts'
import { getCurrentTs, type SeriesClock } from './clock.ts'
import type { PageEngineCommand, ReplayBounds } from './engineProtocol.ts'

/** Seconds by which a replay may drift from its leader before it is sought. */
export const REPLAY_SEEK_TOLERANCE = 0.2

/** The commands that hold live timing as far behind the track as a leading player is. */
export function liveSyncCommands(
  series: string,
  latencySeconds: number | undefined,
): PageEngineCommand[] {
  if (!latencySeconds) return []
  return [{ type: 'set-user-delay', series, delayMs: liveFollowerDelayMs(latencySeconds) }]
}

/** The commands that bring a replay to `followerTime`; that and `sessionStart` are seconds of video. */
export function replaySyncCommands(
  series: string,
  clock: SeriesClock | undefined,
  bounds: ReplayBounds | undefined,
  isLeaderPaused: boolean | undefined,
  followerTime: number | undefined,
  sessionStart = '0',
): PageEngineCommand[] {
  const commands: PageEngineCommand[] = []
  const isPaused = clock?.paused ?? false
  if (isLeaderPaused && !isPaused) commands.push({ type: 'replay-pause', series })
  if (!isLeaderPaused && isPaused) commands.push({ type: 'replay-play', series })
  if (followerTime === undefined) return commands

  const toTs = Math.ceil(
    replayFeedTsFromCurrentTime(followerTime, bounds?.minTs, Number.parseFloat(sessionStart)),
  )
  const driftSeconds = Math.abs((clock ? getCurrentTs(clock) : 0) - toTs) / 1000
  if (Number.isFinite(toTs) && (isPaused || driftSeconds > REPLAY_SEEK_TOLERANCE)) {
    commands.push({ type: 'replay-seek', series, toTs })
  }
  return commands
}
