export enum TMEManifestCacheChannel {
  GET = 'f1rv:f1tv:tme:get',
  GET_ALL = 'f1rv:f1tv:tme:get-all',
  RESET = 'f1rv:f1tv:tme:reset',
  SET = 'f1rv:f1tv:tme:set',
}

export interface TMEManifestCacheRequests {
  [TMEManifestCacheChannel.GET]: (
    contentId: unknown,
    streamType: unknown,
    videoType?: unknown,
  ) => unknown
  [TMEManifestCacheChannel.GET_ALL]: () => unknown
  [TMEManifestCacheChannel.RESET]: () => void
  [TMEManifestCacheChannel.SET]: (
    contentId: unknown,
    streamType: unknown,
    manifest: unknown,
    videoType?: unknown,
  ) => void
}
