/*
 * Connects the sync channels to the list of subscribers, the fetch of sync documents and the sync
 * manager. Each request except the listing must come from a window, and this is checked before its
 * work begins.
 */
import { invariant } from '../../shared/invariant.ts'
import { SyncManagerChannel } from '../../shared/ipc/syncManager.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest, requireCallerWindow } from '../ipc/requests.ts'
import { fetchSyncData } from './fetchSyncData.ts'
import { listSubscribers, subscribe } from './subscribers.ts'
import { syncLive, syncReplay } from './syncManager.ts'

export function registerSyncManagerIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(SyncManagerChannel.SUBSCRIBE, (caller, streamData) =>
      subscribe(requireCallerWindow(caller), streamData),
    ),
    handleRequest(SyncManagerChannel.LIST_SUBSCRIBERS, listSubscribers),
    handleRequest(SyncManagerChannel.GET_SYNC_DATA, (caller, meetingKey, sessionKey) => {
      requireCallerWindow(caller)
      // An empty key fails here as well, before a path is built from it.
      invariant(meetingKey && sessionKey, 'meetingKey, sessionKey are required')
      return fetchSyncData(meetingKey, sessionKey)
    }),
    handleRequest(SyncManagerChannel.SYNC, (caller, streamData, playbackData) => {
      requireCallerWindow(caller)
      return syncReplay(streamData, playbackData)
    }),
    handleRequest(
      SyncManagerChannel.LIVE_SYNC,
      async (caller, streamData, playbackData, liveLatency) => {
        requireCallerWindow(caller)
        // Read before the wait, because the calling page may be gone by the time the sync ends. A
        // sync that fails isn't logged here.
        const senderId = caller.sender.id
        const syncData = await syncLive(streamData, playbackData, liveLatency)
        console.info('[sync] Live sync from', { senderId, streamData, playbackData, liveLatency })
        return syncData
      },
    ),
  )
}
