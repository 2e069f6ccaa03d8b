import { AdditionalStreamType } from '../f1tv/enumerations.ts'
import {
  type DriverData,
  LIVE_TIMING_CHANNEL_ID,
  type PlaybackData,
  type StreamData,
} from './records.ts'

/** A stream as the sync knows it. The pseudo streams of the timing windows have no content. */
export type SyncStream = Omit<StreamData, 'contentId'> & { readonly contentId?: string }

export interface SessionKeys {
  readonly meetingKey: string
  readonly sessionKey: string
}

/**
 * How far a stream is from the main feed, in seconds. With an offset of 3, a moment comes 3 s
 * earlier in the stream's recording than in the main feed's, and is dated 3 s earlier when live.
 */
export interface SyncOffset {
  readonly streamData: Partial<SyncStream>
  readonly driverData?: DriverData
  /** The offset when the stream is played from a version-1 manifest. */
  readonly diff?: number
  /** The offset when it is played from a version-2 manifest. */
  readonly diffV2?: number
  /** The time between the channel's two manifests. */
  readonly diffToManifestV2?: number
}

/** A session's sync document, as our service stores it. Seconds come as decimal text. */
export interface SyncData {
  readonly meeting_info?: object
  readonly session_info?: { readonly Name?: string; readonly Type?: string }
  /** Where the session starts in the main feed's recording. */
  readonly session_start?: string
  readonly sync_offsets?: { readonly sync_offsets?: readonly SyncOffset[] }
  readonly live_timing_sync_offset?: string
  readonly live_timing_availability_start?: string
  readonly live_timing_availability_end?: string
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
