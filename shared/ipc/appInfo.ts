/**
 * Names the channel on which a page asks for the version, answered as a string.
 */
export enum AppInfoChannel {
  GET_VERSION = 'app:get-version',
}

export interface AppInfoRequests {
  [AppInfoChannel.GET_VERSION]: () => string
}
