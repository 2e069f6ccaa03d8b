/*
 * Fetches video descriptions from one HTTP service and their streams from another, and picks a
 * stream address out of the second answer. Requests for descriptions go through `askAssetService`,
 * which adds the API key from the config, while a playback request builds its own address and
 * header. Both end in `ask`, where a failed status or an unreadable body becomes an error that
 * starts with the caller's `failure` text. The answers are cast to their types without a look at
 * their fields.
 */
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { isRecord } from '../../../shared/records.ts'
import { request } from '../../../shared/request.ts'
import { requireService } from '../../../shared/services.ts'

// The sport's video-assets service describes the videos of its website, and the playback service
// of a video platform names their streams.

export interface VideoAsset {
  readonly videoId: string | number
  readonly caption?: string
  readonly publishedAt?: string
  readonly videoDurationInSeconds?: number
  readonly thumbnail?: {
    readonly title?: string
    readonly renditions?: { readonly '2col-retina'?: string }
  }
}

export interface VideoAssetDetail extends VideoAsset {
  readonly description?: string
  /** The path of the video's page on the sport's website. */
  readonly url?: string
  readonly related?: readonly VideoAsset[]
}

interface VideoAssetList {
  readonly videos?: readonly VideoAsset[]
}

export interface VideoPlayback {
  readonly name?: string
  readonly long_description?: string
  readonly published_at?: string
  readonly sources?: readonly { readonly type?: string; readonly src?: string }[]
}

export function fetchVideoAssets({ limit = 100, offset = 0, tag = '' }): Promise<VideoAssetList> {
  return askAssetService('', { limit: String(limit), offset: String(offset), tag })
}

export async function fetchVideoAsset({ videoId }: { videoId: string }): Promise<VideoAssetDetail> {
  return askAssetService(`/${encodePathSegment(videoId)}`, { include: 'related,freewall' })
}

export async function fetchVideoPlayback({ videoId }: { videoId: string }): Promise<VideoPlayback> {
  const account = `${requireService('clipPlaybackAPI')}/playback/v1/accounts/${requireService('clipAccountId')}`
  // The policy key travels as a parameter of the Accept header, not in the address.
  const accept = `application/json;pk=${requireService('clipPolicyKey')}`
  const address = `${account}/videos/${encodePathSegment(videoId)}`
  return ask(address, { accept }, 'Failed to get video asset')
}

/** The address of the first HLS source that is served over https. */
export function findPlayableSource(playback: VideoPlayback | undefined): string | undefined {
  // A source without an address fails the test like one of another type. With an HLS source over
  // http before one over https, the second is returned.
  return playback?.sources?.find(
    ({ type, src }) => type === 'application/x-mpegURL' && src?.startsWith('https://'),
  )?.src
}

export function getVideoRoute(videoId: string | number): string {
  return `/f1/videos/${encodeURIComponent(videoId)}`
}

async function askAssetService<Answer>(path: string, query: Record<string, string>) {
  // The key is read anew for each request, so a changed setting counts from the next call on.
  const { f1tvMediaAPIKey: apikey } = await window.f1rv.config.get()
  // Without a key this fails before anything is sent, and the message names the setting to fill
  // in.
  if (!apikey) throw new Error('"f1tvMediaAPIKey" isn\'t set up on this installation.')
  const address = `${requireService('videoAssetsAPI')}/v1/video-assets/videos${path}?${new URLSearchParams(query)}`
  return ask<Answer>(address, { apikey, locale: 'en' }, 'Failed to get video assets')
}

function ask<Answer>(address: string, headers: HeadersInit, failure: string): Promise<Answer> {
  return request(address, { headers }, async (response) => {
    // HTTP/2 has no status text.
    if (!response.ok) throw new Error(`${failure}: ${response.statusText || response.status}`)
    const body: unknown = await response.json()
    // This is the only check of the body's shape before the cast below.
    if (!isRecord(body)) throw new Error(`${failure}: the answer can't be read`)
    return body as Answer
  })
}
