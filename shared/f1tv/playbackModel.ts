import type { F1TVContentContainer, F1TVResponse } from './contentModel.ts'
import type { StreamType } from './streamTypes.ts'

/** A request that the service wants made on its behalf. */
export interface APICallReference {
  readonly uri: string
  readonly httpMethod: string
  readonly body?: string
}

export type ContentDetailsResponse = F1TVResponse<{
  /** The first one is the item. */
  readonly containers?: readonly F1TVContentContainer[]
  readonly steering?: APICallReference
}>

/** The players that the service would like used. */
export type SteeringResponse = F1TVResponse<{ readonly players?: readonly string[] }>

/** The addresses of all feeds of a session. */
export interface TMEManifest {
  readonly metadata?: { readonly content_id?: number }
  /** "SWITCHER" marks a manifest that must not be cached. */
  readonly channel?: string
  readonly feeds?: readonly {
    readonly metadata?: { readonly channel_id?: number }
    readonly url: string
  }[]
}

export interface ContentPlayResult {
  readonly url: string
  readonly streamType: StreamType
  readonly channelId?: number
  readonly tme?: TMEManifest
  readonly drmType?: 'widevine' | 'fairplay'
  /** The licence server. */
  readonly laURL?: string
  readonly certUrl?: string
  readonly entitlementToken?: string
  readonly drmToken?: string
}

/** Its `message` is "200" on success. */
export type ContentPlayResponse = F1TVResponse<ContentPlayResult>

export interface F1TVPlaybackResult {
  readonly contentDetails?: F1TVContentContainer
  readonly playbackData: ContentPlayResponse
  /** The address in `playbackData` is that of a feed in a TME manifest. */
  readonly manifestV2: boolean
}
