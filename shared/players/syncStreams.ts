import { AdditionalStreamType } from '../f1tv/enumerations.ts'
import type { SyncData } from '../maker/sessionDocument.ts'
import { LIVE_TIMING_CHANNEL_ID, type PlaybackData, type SyncStream } from './records.ts'

export interface SessionKeys {
  readonly meetingKey: string
  readonly sessionKey: string
}

/** What the sync manager tells one subscriber. Times are in seconds. */
export interface SyncPayload {
  readonly meetingInfo?: SyncData['meeting_info']
  readonly sessionInfo?: SyncData['session_info']
  readonly sessionStartOffset?: string
  readonly syncOffsets?: SyncData['sync_offsets']
  /** The leader's report, unchanged. */
  readonly playbackData: PlaybackData
  /** This subscriber's offset minus the leader's; absent when either is unknown. */
  readonly diff?: number
  /** The time that this subscriber is to show or, in a live sync, the leader's own time. */
  readonly currentTime?: number
  readonly isLive?: true
  /** The latency that this subscriber is to adopt in a live sync. */
  readonly liveLatency?: number
}

export interface SyncSubscriber {
  readonly browserWindowId: number
  readonly streamData: SyncStream
}

export const MAIN_FEED_TITLE = 'INTERNATIONAL'

export type TimingTitle = 'LIVE_TIMING' | 'REPLAY_LIVE_TIMING'

/** The pseudo stream under which timing leads and follows a sync. */
export function timingStreamData(
  title: TimingTitle,
  { meetingKey, sessionKey }: SessionKeys,
): SyncStream {
  return {
    manifestV2: false,
    channelId: LIVE_TIMING_CHANNEL_ID,
    type: AdditionalStreamType.Additional,
    title,
    meetingKey,
    sessionKey,
  }
}

export function timingTitleForMode(mode: string): TimingTitle {
  return mode === 'live' ? 'LIVE_TIMING' : 'REPLAY_LIVE_TIMING'
}

export function leaderIsLiveTiming({ channelId }: SyncStream): boolean {
  return channelId === LIVE_TIMING_CHANNEL_ID
}
