/*
 * Connects the watch party channels to the one key pair that the main process holds. The getters
 * read from that pair, and each setter changes one key and leaves the other as it was. Setters
 * ignore which window asked, because the pair belongs to all windows together.
 */
import { WatchPartyChannel } from '../../shared/ipc/watchParty.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'
import { getWatchPartyKeyPair, setWatchPartyPrivateKey, setWatchPartyPublicKey } from './keyPair.ts'

export function registerWatchPartyIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(WatchPartyChannel.KEYPAIR_GET, () => getWatchPartyKeyPair()),
    handleRequest(
      WatchPartyChannel.PUBLIC_KEY_GET,
      () => getWatchPartyKeyPair().watchPartyPublicKey,
    ),
    handleRequest(
      WatchPartyChannel.PRIVATE_KEY_GET,
      () => getWatchPartyKeyPair().watchPartyPrivateKey,
    ),
    handleRequest(WatchPartyChannel.PUBLIC_KEY_SET, (_caller, key) => setWatchPartyPublicKey(key)),
    handleRequest(WatchPartyChannel.PRIVATE_KEY_SET, (_caller, key) =>
      setWatchPartyPrivateKey(key),
    ),
  )
}
