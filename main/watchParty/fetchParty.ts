import { net } from 'electron'
import { withDeadline } from '../../shared/deadline.ts'
import {
  getWatchPartyUrl,
  readWatchPartyMeta,
  type WatchPartyMeta,
} from '../../shared/watchParty.ts'
import { globalConfig } from '../config/store.ts'
import { getIdentityHeaders } from '../network/identity.ts'

const REQUEST_TIMEOUT_MS = 10_000

export function fetchWatchParty(publicKey: string): Promise<WatchPartyMeta> {
  return withDeadline(REQUEST_TIMEOUT_MS, async (signal) => {
    const url = getWatchPartyUrl(globalConfig.f1rvAPIEndpoint, publicKey, 'meta')
    const headers = getIdentityHeaders()
    const response = await net.fetch(url, { headers, signal, credentials: 'omit' })
    if (!response.ok) {
      // HTTP/2 has no status texts.
      throw new Error(`Failed to get watch party: ${response.statusText || response.status}`)
    }
    return readWatchPartyMeta(await response.json())
  })
}
