/*
 * Shares the watch-party key pair of the main process with the components below the provider. The
 * provider fetches and follows the pair, and the hook hands it out along with the setters, which
 * go straight to the main process.
 */
import { createContext, type PropsWithChildren, useContext } from 'react'
import { WatchPartyChannel, type WatchPartyKeyPair } from '../../../shared/ipc/watchParty.ts'
import { type MainProcessValue, useMainProcessValue } from './useMainProcessValue.ts'

export const KEY_PAIR_SOURCE: MainProcessValue<WatchPartyKeyPair> = {
  name: 'the watch-party keys',
  get: () => window.f1rv.watchParty.getKeyPair(),
  subscribe: (listener) => window.f1rv.watchParty.on(WatchPartyChannel.CHANGE, listener),
}

/**
 * A component outside the provider gets this empty pair instead of an error.
 */
const WatchPartyContext = createContext<WatchPartyKeyPair>({})

/** Renders nothing until the key pair has arrived. */
export function WatchPartyProvider({ children }: PropsWithChildren) {
  const keyPair = useMainProcessValue(KEY_PAIR_SOURCE)
  // An empty pair is still an object and so passes this check: a user without keys sees the
  // children too.
  return keyPair ? <WatchPartyContext value={keyPair}>{children}</WatchPartyContext> : null
}

/** Setting a key to undefined clears it. */
export function useWatchPartyKeys() {
  const { setPublicKey, setPrivateKey } = window.f1rv.watchParty
  return { keyPair: useContext(WatchPartyContext), setPublicKey, setPrivateKey }
}
