/*
 * Looks up a watch party by its public key: builds the address from the configured endpoint,
 * requests it with a limit of ten seconds and reads the JSON answer into a typed value.
 */
import {
  getWatchPartyUrl,
  readWatchPartyMeta,
  type WatchPartyMeta,
} from '../../shared/maker/watchParty.ts'
import { request } from '../../shared/request.ts'
import { globalConfig } from '../config/store.ts'
import { makerClient } from '../network/makerClient.ts'

const REQUEST_TIMEOUT_MS = 10_000

export async function fetchWatchParty(publicKey: string): Promise<WatchPartyMeta> {
  const url = getWatchPartyUrl(globalConfig.f1rvAPIEndpoint, publicKey, 'meta')
  const options = { client: makerClient, timeoutMs: REQUEST_TIMEOUT_MS }
  return request(url, options, async (response) => {
    // An answer outside 200 to 299 becomes an error here, before its body could be read as party
    // data.
    if (!response.ok) {
      // HTTP/2 has no status texts.
      throw new Error(`Failed to get watch party: ${response.statusText || response.status}`)
    }
    return readWatchPartyMeta(await response.json())
  })
}
