import { correctedNow } from '../clockOffset.ts'
import type { Config } from '../config/config.ts'
import type { SyncPayload } from '../players/syncStreams.ts'
import { liveFollowerDelayMs, replayFeedTsFromCurrentTime } from '../players/syncTime.ts'
import { type FeedMode, getCurrentTs, type SeriesClock } from './clock.ts'
import { F1_SERIES, type PageEngineCommand, type ReplayBounds } from './engineProtocol.ts'
import type { EngineView } from './engineView.ts'

type FollowedView = Pick<EngineView, 'status' | 'clock' | 'delay' | 'bounds'>
type DriftSettings = Pick<
  Config,
  'experimentalLiveSyncCorrectLiveTimingDrift' | 'liveTimingMinEdgeDelay'
>

/** Seconds by which a replay may drift from its leader before it is sought. */
export const REPLAY_SEEK_TOLERANCE = 0.2

/** The commands with which the timing follows a sync, whether its window or the sync manager steers. */
export function timingSyncCommands(
  mode: FeedMode,
  view: FollowedView,
  payload: SyncPayload,
  settings: DriftSettings,
): PageEngineCommand[] {
  const { playbackData, currentTime, isLive, liveLatency, sessionStartOffset } = payload
  if (mode === 'live') {
    // Only live timing leads without a position, and a leader keeps the delay that it has.
    if (playbackData.currentTime === undefined) return []
    return liveSyncCommands(F1_SERIES, liveLatency, measureDriftMs(view, settings))
  }
  const clock = getPlayingClock(mode, view)
  if (isLive || !clock) return []
  const { paused } = playbackData
  return replaySyncCommands(F1_SERIES, clock, view.bounds, paused, currentTime, sessionStartOffset)
}

/** Returns `undefined` while the feed is connecting or buffering, when its clock means nothing. */
export function getPlayingClock(
  mode: FeedMode,
  { status, clock }: FollowedView,
): SeriesClock | undefined {
  return status?.mode === mode && status.connected && !status.buffering ? clock : undefined
}

/** The commands that hold live timing as far behind the track as a leading player is. */
export function liveSyncCommands(
  series: string,
  latencySeconds: number | undefined,
  driftMs = 0,
): PageEngineCommand[] {
  if (!latencySeconds) return []
  return [{ type: 'set-user-delay', series, delayMs: liveFollowerDelayMs(latencySeconds, driftMs) }]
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

/** The engine adds the feed's own latency to the delay. This is the correction that takes it out again. */
function measureDriftMs(view: FollowedView, settings: DriftSettings): number {
  const clock = getPlayingClock('live', view)
  if (!clock || !settings.experimentalLiveSyncCorrectLiveTimingDrift) return 0
  const effectiveDelayMs = Math.max(view.delay ?? 0, settings.liveTimingMinEdgeDelay)
  return effectiveDelayMs - (correctedNow() - getCurrentTs(clock))
}
