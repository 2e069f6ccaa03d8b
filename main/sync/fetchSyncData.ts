import { errorMessage } from '../../shared/errors.ts'
import {
  getSessionPath,
  readSyncData,
  SYNC_DOCUMENT_TIMEOUT_MS,
  type SyncData,
} from '../../shared/maker/sessionDocument.ts'
import { request } from '../../shared/request.ts'
import { globalConfig } from '../config/store.ts'
import { makerClient } from '../network/makerClient.ts'

/**
 * A session's sync document, or `undefined` when it has none or the service can't be reached.
 * It is never cached, because the offsets are corrected while a session runs.
 */
export async function fetchSyncData(
  meetingKey: string,
  sessionKey: string,
): Promise<SyncData | undefined> {
  try {
    const url = new URL(getSessionPath(meetingKey, sessionKey), globalConfig.f1rvAPIEndpoint)
    const options = { client: makerClient, timeoutMs: SYNC_DOCUMENT_TIMEOUT_MS }
    return await request(url, options, async (response) =>
      response.ok ? readSyncData(await response.json()) : undefined,
    )
  } catch (error) {
    console.error(`[sync] Couldn't fetch the sync document: ${errorMessage(error)}`)
    return undefined
  }
}
