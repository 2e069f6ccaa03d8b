import { WatchPartyChannel, type WatchPartyKeyPair } from '../../shared/ipc/watchParty.ts'
import { broadcastToAllWindows } from '../ipc/events.ts'

// In memory only: a restart leaves the party.
let keyPair: WatchPartyKeyPair = {}

export function getWatchPartyKeyPair(): WatchPartyKeyPair {
  return keyPair
}

export function setWatchPartyPublicKey(watchPartyPublicKey: string | undefined): void {
  changeKeyPair({ watchPartyPublicKey })
}

export function setWatchPartyPrivateKey(watchPartyPrivateKey: string | undefined): void {
  changeKeyPair({ watchPartyPrivateKey })
}

/** The private key of another party would make this user count as the host of this one. */
export function joinWatchParty(watchPartyPublicKey: string): void {
  if (watchPartyPublicKey === keyPair.watchPartyPublicKey) changeKeyPair({})
  else changeKeyPair({ watchPartyPublicKey, watchPartyPrivateKey: undefined })
}

function changeKeyPair(change: WatchPartyKeyPair): void {
  keyPair = { ...keyPair, ...change }
  broadcastToAllWindows(WatchPartyChannel.CHANGE, keyPair)
}
