/**
 * Types the request with which a page hands over a URL to open; it answers nothing.
 */
export enum DeepLinkChannel {
  OPEN_URL = 'f1rv:deep-link:open-url',
}

export interface DeepLinkRequests {
  [DeepLinkChannel.OPEN_URL]: (url: string) => void
}
