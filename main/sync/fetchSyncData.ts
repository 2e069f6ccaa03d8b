import { net } from 'electron'
import { withDeadline } from '../../shared/deadline.ts'
import { errorMessage } from '../../shared/errors.ts'
import type { SyncData } from '../../shared/players/syncData.ts'
import {
  getSyncDocumentUrl,
  readSyncData,
  SYNC_DOCUMENT_TIMEOUT_MS,
} from '../../shared/players/syncDocument.ts'
import { globalConfig } from '../config/store.ts'
import { getIdentityHeaders } from '../network/identity.ts'

/**
 * A session's sync document, or `undefined` when it has none or the service can't be reached.
 * It is never cached, because the offsets are corrected while a session runs.
 */
export async function fetchSyncData(
  meetingKey: string,
  sessionKey: string,
): Promise<SyncData | undefined> {
  try {
    return await withDeadline(SYNC_DOCUMENT_TIMEOUT_MS, async (signal) => {
      const url = getSyncDocumentUrl(globalConfig.f1rvAPIEndpoint, { meetingKey, sessionKey })
      const headers = getIdentityHeaders()
      const response = await net.fetch(url, { headers, signal, credentials: 'omit' })
      return response.ok ? readSyncData(await response.json()) : undefined
    })
  } catch (error) {
    console.error(`[sync] Couldn't fetch the sync document: ${errorMessage(error)}`)
    return undefined
  }
}
