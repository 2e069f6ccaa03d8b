/*
 * Types the requests to a cache of TME manifests, which are looked up by content id, stream type
 * and an optional video type.
 */
import type { TMEManifest } from '../f1tv/playbackModel.ts'

export enum TMEManifestCacheChannel {
  GET = 'f1rv:f1tv:tme:get',
  GET_ALL = 'f1rv:f1tv:tme:get-all',
  RESET = 'f1rv:f1tv:tme:reset',
  SET = 'f1rv:f1tv:tme:set',
}

export interface TMEManifestCacheRequests {
  [TMEManifestCacheChannel.GET]: (
    contentId: string,
    streamType: string,
    videoType?: string,
  ) => TMEManifest | undefined
  [TMEManifestCacheChannel.GET_ALL]: () => Record<string, TMEManifest>
  [TMEManifestCacheChannel.RESET]: () => void
  /**
   * The optional `videoType` has to come last, so it stands fourth here but third in `GET`.
   */
  [TMEManifestCacheChannel.SET]: (
    contentId: string,
    streamType: string,
    manifest: TMEManifest,
    videoType?: string,
  ) => void
}
