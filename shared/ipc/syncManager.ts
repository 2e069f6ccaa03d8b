/*
 * Types the sync requests, the answers they get and the event that follows the same naming, so
 * that both ends agree on one signature per channel.
 */
import type { SyncData } from '../maker/sessionDocument.ts'
import type { PlaybackData, SyncStream } from '../players/records.ts'
import type { SyncPayload, SyncSubscriber } from '../players/syncStreams.ts'

export enum SyncManagerChannel {
  GET_SYNC_DATA = 'sync-manager:get-sync-data',
  LIST_SUBSCRIBERS = 'sync-manager:list-subscribers',
  LIVE_SYNC = 'sync-manager:live-sync',
  SUBSCRIBE = 'sync-manager:subscribe',
  /**
   * This name serves twice: as a request it takes the leading stream and its playback data, as an
   * event it carries a `SyncPayload`. A change to the string moves both.
   */
  SYNC = 'sync-manager:sync',
}

/** Both syncs reply with the document that they used, or `undefined` when there was none. */
export interface SyncManagerRequests {
  [SyncManagerChannel.GET_SYNC_DATA]: (
    meetingKey: string,
    sessionKey: string,
  ) => SyncData | undefined
  [SyncManagerChannel.LIST_SUBSCRIBERS]: () => readonly SyncSubscriber[]
  /**
   * Unlike `SYNC`, this takes a latency as well, in seconds.
   */
  [SyncManagerChannel.LIVE_SYNC]: (
    leader: SyncStream,
    playbackData: PlaybackData,
    latencySeconds: number,
  ) => SyncData | undefined
  [SyncManagerChannel.SUBSCRIBE]: (streamData: SyncStream) => void
  [SyncManagerChannel.SYNC]: (
    leader: SyncStream,
    playbackData: PlaybackData,
  ) => SyncData | undefined
}

export interface SyncManagerEvents {
  [SyncManagerChannel.SYNC]: (payload: SyncPayload) => void
}
