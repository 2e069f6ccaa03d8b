/*
 * Makes the players follow the timing window, by turning the position of its clock into a message
 * for the sync manager. A live window sends how far it is behind the present, a replay sends a
 * position in the video. Neither sends anything without a clock and both keys, or when the
 * computed time is unusable.
 */
import { correctedNow } from '../../../shared/clockOffset.ts'
import { getCurrentTs, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { getOffsetRows, parseSeconds } from '../../../shared/players/syncOffsets.ts'
import { timingStreamData } from '../../../shared/players/syncStreams.ts'
import {
  liveLatencyFromPlayhead,
  replayCurrentTimeFromFeedTs,
} from '../../../shared/players/syncTime.ts'

/** Returns whether players could follow, which they can't without the session's offsets. */
export async function syncPlayersToLiveTiming(
  clock: SeriesClock | undefined,
  meetingKey: string | undefined,
  sessionKey: string | undefined,
): Promise<boolean> {
  if (!clock || !meetingKey || !sessionKey) return false
  const latency = liveLatencyFromPlayhead(correctedNow(), getCurrentTs(clock))
  // A playhead ahead of the present gives a negative latency. It stops here, as do NaN and
  // infinity.
  if (!Number.isFinite(latency) || latency < 0) return false

  const syncData = await window.f1rv.syncManager.liveSync(
    timingStreamData('LIVE_TIMING', { meetingKey, sessionKey }),
    { ts: Date.now(), isLive: true },
    latency,
  )
  // The sync has been sent by now, so an answer without offsets changes only the result.
  return getOffsetRows(syncData).length > 0
}

/** Returns whether a sync was sent. */
export async function syncPlayersToReplayTiming(
  clock: SeriesClock | undefined,
  minTs: number | undefined,
  meetingKey: string | undefined,
  sessionKey: string | undefined,
): Promise<boolean> {
  // `minTs` is compared with undefined, so that a start of 0 passes.
  if (!clock || minTs === undefined || !meetingKey || !sessionKey) return false
  const syncData = await window.f1rv.syncManager.getSyncData(meetingKey, sessionKey)
  const sessionStart = parseSeconds(syncData?.session_start) ?? 0
  // The playhead is read after the request, during which the replay has gone on.
  const currentTime = replayCurrentTimeFromFeedTs(getCurrentTs(clock), minTs, sessionStart)
  if (!Number.isFinite(currentTime)) return false

  await window.f1rv.syncManager.sync(
    timingStreamData('REPLAY_LIVE_TIMING', { meetingKey, sessionKey }),
    { ts: Date.now(), currentTime, paused: clock.paused },
  )
  return true
}
