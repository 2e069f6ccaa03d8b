/**
 * Names the channel on which a page asks for a base URL, answered as a string.
 */
export enum ApiChannel {
  GET_BASE_URL = 'f1rv:api:get-base-url',
}

export interface ApiRequests {
  [ApiChannel.GET_BASE_URL]: () => string
}
