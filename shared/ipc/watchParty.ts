/** The public key names a watch party; its host also holds the private one. */
export interface WatchPartyKeyPair {
  /**
   * Both keys are optional, so a pair can also be empty or hold the public key alone.
   */
  readonly watchPartyPublicKey?: string
  readonly watchPartyPrivateKey?: string
}

export enum WatchPartyChannel {
  KEYPAIR_GET = 'f1rv:watch-party:keypair:get',
  PRIVATE_KEY_GET = 'f1rv:watch-party:private-key:get',
  PRIVATE_KEY_SET = 'f1rv:watch-party:private-key:set',
  PUBLIC_KEY_GET = 'f1rv:watch-party:public-key:get',
  PUBLIC_KEY_SET = 'f1rv:watch-party:public-key:set',
  CHANGE = 'f1rv:watch-party:change',
}

export interface WatchPartyRequests {
  [WatchPartyChannel.KEYPAIR_GET]: () => WatchPartyKeyPair
  [WatchPartyChannel.PRIVATE_KEY_GET]: () => string | undefined
  /**
   * The argument may be `undefined` but can't be left out, so a caller has to pass a missing key
   * explicitly.
   */
  [WatchPartyChannel.PRIVATE_KEY_SET]: (key: string | undefined) => void
  [WatchPartyChannel.PUBLIC_KEY_GET]: () => string | undefined
  [WatchPartyChannel.PUBLIC_KEY_SET]: (key: string | undefined) => void
}

export interface WatchPartyEvents {
  /**
   * The payload has the shape that `KEYPAIR_GET` answers with, so one handler can take both.
   */
  [WatchPartyChannel.CHANGE]: (keyPair: WatchPartyKeyPair) => void
}
