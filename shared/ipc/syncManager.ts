export enum SyncManagerChannel {
  GET_SYNC_DATA = 'sync-manager:get-sync-data',
  LIST_SUBSCRIBERS = 'sync-manager:list-subscribers',
  LIVE_SYNC = 'sync-manager:live-sync',
  SUBSCRIBE = 'sync-manager:subscribe',
  SYNC = 'sync-manager:sync',
}

export interface SyncManagerRequests {
  [SyncManagerChannel.GET_SYNC_DATA]: (meetingKey: unknown, sessionKey: unknown) => unknown
  [SyncManagerChannel.LIST_SUBSCRIBERS]: () => unknown
  [SyncManagerChannel.LIVE_SYNC]: (
    leader: unknown,
    playbackData: unknown,
    liveLatency: number,
  ) => unknown
  [SyncManagerChannel.SUBSCRIBE]: (streamData: unknown) => void
  [SyncManagerChannel.SYNC]: (leader: unknown, playbackData: unknown) => unknown
}

export interface SyncManagerEvents {
  [SyncManagerChannel.SYNC]: (payload: unknown) => void
}
