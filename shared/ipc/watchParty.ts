export enum WatchPartyChannel {
  KEYPAIR_GET = 'f1rv:watch-party:keypair:get',
  PRIVATE_KEY_GET = 'f1rv:watch-party:private-key:get',
  PRIVATE_KEY_SET = 'f1rv:watch-party:private-key:set',
  PUBLIC_KEY_GET = 'f1rv:watch-party:public-key:get',
  PUBLIC_KEY_SET = 'f1rv:watch-party:public-key:set',
  CHANGE = 'f1rv:watch-party:change',
}

export interface WatchPartyRequests {
  [WatchPartyChannel.KEYPAIR_GET]: () => unknown
  [WatchPartyChannel.PRIVATE_KEY_GET]: () => unknown
  [WatchPartyChannel.PRIVATE_KEY_SET]: (key: unknown) => void
  [WatchPartyChannel.PUBLIC_KEY_GET]: () => unknown
  [WatchPartyChannel.PUBLIC_KEY_SET]: (key: unknown) => void
}

export interface WatchPartyEvents {
  [WatchPartyChannel.CHANGE]: (keyPair: unknown) => void
}
