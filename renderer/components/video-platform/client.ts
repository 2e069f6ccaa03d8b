import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { toQueryString } from '../../../shared/queryString.ts'
import { fetchJson } from '../../../shared/request.ts'
import { requireService } from '../../../shared/services.ts'

// The video platform of IndyCar and FIA WEC+. Responses are handed on whatever their status.

/** In a refusal, `message` is a text or absent. */
export type PlatformResponse<Message> =
  | { readonly success: true; readonly message: Message }
  | { readonly success?: false; readonly message?: unknown }

export interface VideoPlatformItem {
  readonly id: number
  readonly name: string
  /** The handle by which routes and requests name the item. */
  readonly seo_string: string
  readonly thumbnail: string
  readonly channelid: number
  /** Of a video. */
  readonly created_at?: string
  /** Of a video, such as "01:02:03". */
  readonly duration?: string
  /** Of a livestream. */
  readonly start?: string
}

export interface PlayableItem extends VideoPlatformItem {
  readonly playback_url?: string
  readonly geo_restricted?: { readonly allowed: boolean; readonly currentCountry: string }
}

export interface PlatformChannel {
  readonly id: number
  readonly name: string
}

export type Feed = PlatformResponse<readonly VideoPlatformItem[]>

export const INDYCAR_CHANNEL_IDS = ['4172', '4173', '6368']

export const fetchVideosFeed = feedReader('videos')
export const fetchLivestreamsFeed = feedReader('livestreams')
export const fetchVideo = itemReader('videos')
export const fetchLivestream = itemReader('livestreams')

export function fetchPlatformByDomain(domain: string) {
  return get<{ channels?: readonly PlatformChannel[] }>(
    `/platforms/by-domain/${encodePathSegment(domain)}`,
  )
}

function feedReader(kind: string) {
  return (channelIds: readonly string[], page = 1, limit = 24): Promise<Feed> =>
    get(`/${kind}/feed?${toQueryString({ limit, page })}`, {
      'x-staylive-channels': channelIds.join(','),
    })
}

function itemReader(kind: string) {
  return (handle: string, token: string) =>
    get<PlayableItem>(`/${kind}/${encodePathSegment(handle)}`, { Authorization: `Bearer ${token}` })
}

async function get<Message>(path: string, headers?: HeadersInit) {
  const body = await fetchJson(requireService('stayLiveAPI') + path, { headers })
  return body as PlatformResponse<Message>
}
