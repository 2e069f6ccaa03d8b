/*
 * Passes the leader's playback position on to the windows that follow it. Both entry points hand
 * `runSync` a function that turns a follower's offset into its target time or latency; `runSync`
 * fetches the session's sync data, builds a payload per subscriber and sends it over IPC. If no
 * subscriber is the timing window of this mode, it may also steer the timing engine with commands
 * made from the same kind of payload. A module-wide counter lets a newer sync overtake one that is
 * still fetching.
 */
import { BrowserWindow } from 'electron'
import { invariant } from '../../shared/invariant.ts'
import { SyncManagerChannel } from '../../shared/ipc/syncManager.ts'
import type { FeedMode } from '../../shared/liveTiming/clock.ts'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { timingSyncCommands } from '../../shared/liveTiming/syncCommands.ts'
import type { SyncData } from '../../shared/maker/sessionDocument.ts'
import {
  LIVE_TIMING_CHANNEL_ID,
  type PlaybackData,
  type SyncStream,
} from '../../shared/players/records.ts'
import { getDiff } from '../../shared/players/syncOffsets.ts'
import {
  leaderIsLiveTiming,
  MAIN_FEED_TITLE,
  type SyncPayload,
  type SyncSubscriber,
  timingStreamData,
  timingTitleForMode,
} from '../../shared/players/syncStreams.ts'
import { followerLiveLatency, followerReplayCurrentTime } from '../../shared/players/syncTime.ts'
import { globalConfig } from '../config/store.ts'
import { sendToWindow } from '../ipc/events.ts'
import { getEngineSeriesMode, sendEngineCommand } from '../liveTiming/host/feeds.ts'
import { getHeldSeries } from '../liveTiming/host/heldSeries.ts'
import { fetchSyncData } from './fetchSyncData.ts'
import { listSubscribers } from './subscribers.ts'

type Target = Pick<SyncPayload, 'currentTime' | 'isLive' | 'liveLatency'>

/**
 * Replay and live syncs share this count, so either kind supersedes the other.
 */
let newestSync = 0

/** Brings every subscriber to the moment that the leader shows of a recording. */
export function syncReplay(leader: SyncStream, playbackData: PlaybackData) {
  // Taken before the fetch, because a playing leader moves on while the data loads. If the fetch
  // takes 2 seconds, the first follower's `elapsedSeconds` is about 2; for a paused leader it
  // stays 0.
  const arrivedAt = Date.now()
  return runSync('replay', leader, playbackData, (diff) => {
    const elapsedSeconds = playbackData.paused ? 0 : (Date.now() - arrivedAt) / 1000
    return {
      currentTime: followerReplayCurrentTime(playbackData.currentTime, diff, elapsedSeconds),
    }
  })
}

/** Gives every subscriber the latency at which it shows what the leader shows. */
export function syncLive(leader: SyncStream, playbackData: PlaybackData, latencySeconds: number) {
  // A latency is a distance from the live edge and doesn't age during the fetch, so no elapsed
  // time is added here.
  return runSync('live', leader, playbackData, (diff) => ({
    currentTime: playbackData.currentTime,
    isLive: true,
    liveLatency: followerLiveLatency(latencySeconds, diff),
  }))
}

async function runSync(
  mode: FeedMode,
  leader: SyncStream,
  playbackData: PlaybackData,
  getTarget: (diff: number | undefined) => Target,
): Promise<SyncData | undefined> {
  const { meetingKey, sessionKey } = leader
  // A key of 0 fails here too. As the function is async, the caller sees a rejected promise, not a
  // synchronous throw.
  invariant(meetingKey && sessionKey, 'streamData.{meetingKey, sessionKey} is required')
  // Must come before the `await`: only then can a sync that resumes tell that another has begun.
  newestSync += 1
  const thisSync = newestSync
  const syncData = await fetchSyncData(meetingKey, sessionKey)
  // The user has synced again meanwhile, and that sync may already have reached the windows.
  if (thisSync !== newestSync) return syncData

  // Without sync data the session fields are undefined, but the payload still carries the playback
  // data and a target.
  function getPayload(follower: SyncStream): SyncPayload {
    const diff = getDiff(syncData, leader, follower, globalConfig)
    return {
      meetingInfo: syncData?.meeting_info,
      sessionInfo: syncData?.session_info,
      sessionStartOffset: syncData?.session_start,
      syncOffsets: syncData?.sync_offsets,
      playbackData,
      diff,
      ...getTarget(diff),
    }
  }

  const subscribers = listSubscribers()
  for (const subscriber of subscribers) {
    // Building the payload is inside the `try` as well, so one subscriber that fails doesn't keep
    // the rest from being served.
    try {
      serve(subscriber, mode, getPayload(subscriber.streamData))
    } catch (error) {
      console.error(`[sync] Couldn't serve window ${subscriber.browserWindowId}`, error)
    }
  }

  // A timing window steers the engine itself. Without one, panels and headers still have to follow.
  // Offsets are found by channel and title, so it doesn't matter which session the engine holds.
  const timing = timingStreamData(timingTitleForMode(mode), leader)
  const hasTimingWindow = subscribers.some(({ streamData }) => streamData.title === timing.title)
  // The engine gets commands only if it runs in this sync's mode, and not if live timing is the
  // leader, which would make it follow itself.
  if (!hasTimingWindow && !leaderIsLiveTiming(leader) && getEngineSeriesMode(F1_SERIES) === mode) {
    const view = getHeldSeries(F1_SERIES)
    timingSyncCommands(mode, view, getPayload(timing), globalConfig).forEach(sendEngineCommand)
  }
  return syncData
}

function serve(subscriber: SyncSubscriber, mode: FeedMode, payload: SyncPayload): void {
  const { browserWindowId, streamData } = subscriber
  const target = BrowserWindow.fromId(browserWindowId)
  if (!target) {
    console.warn(`[sync] The window of subscriber ${browserWindowId} was not found`)
  } else if (mode === 'live' && !canFollowLive(streamData)) {
    console.warn(`[sync] Skipping ${streamData.title} as it is not supported yet`)
  } else {
    sendToWindow(target, SyncManagerChannel.SYNC, payload)
    // The rest is the same for every subscriber, and would bury these lines in the log.
    const { meetingInfo, sessionInfo, syncOffsets, ...particulars } = payload
    console.info('[sync] Sending sync payload', streamData.title, particulars)
  }
}

function canFollowLive({ channelId, title }: SyncStream): boolean {
  // Other channels can all follow live; of the live timing channel, just these two titles can.
  return channelId !== LIVE_TIMING_CHANNEL_ID || ['LIVE_TIMING', MAIN_FEED_TITLE].includes(title)
}
