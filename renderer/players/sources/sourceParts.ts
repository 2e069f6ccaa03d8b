import type { Config } from '../../../shared/config/config.ts'
import type { ContentPlayResponse, ContentPlayResult } from '../../../shared/f1tv/playbackModel.ts'
import { buildUrl, resolveOverrides } from '../../../shared/f1tv/requestOverrides.ts'
import { dashStreamTypes, hlsStreamTypes } from '../../../shared/f1tv/streamTypes.ts'
import { invariant } from '../../../shared/invariant.ts'

// What the sources of both engines are made of.

export interface Manifest {
  readonly kind: 'dash' | 'hls'
  readonly url: string
}

export const MIME_TYPES = { dash: 'application/dash+xml', hls: 'application/x-mpegurl' }

export const WIDEVINE_KEY_SYSTEM = 'com.widevine.alpha'

/** How far into its timeline a stream that plays from the start begins. */
const START_MARGIN_SECONDS = 10

export async function requireSubscriptionToken(): Promise<string> {
  const { subscriptionToken } = await window.f1rv.f1tvAuth.getTokens()
  invariant(subscriptionToken, 'subscriptionToken is missing')
  return subscriptionToken
}

export function requirePlayResult({ resultObj }: ContentPlayResponse): ContentPlayResult {
  invariant(resultObj, 'The play answer holds no stream')
  return resultObj
}

export function getStartSeconds(latencyOffset: number): number {
  return START_MARGIN_SECONDS - latencyOffset
}

export function getLicenseHeaders(
  { entitlementToken = '', drmToken }: ContentPlayResult,
  subscriptionToken: string,
): Record<string, string> {
  return {
    ascendontoken: subscriptionToken,
    entitlementtoken: entitlementToken,
    ...(drmToken && { customdata: drmToken }),
  }
}

/** A single configured key isn't used beside Widevine. */
export function getWidevineClearKeys({ clearKeys = {} }: Config): Config['clearKeys'] {
  return Object.keys(clearKeys).length > 1 ? clearKeys : undefined
}

/** Returns `undefined` for a stream type that is neither DASH nor HLS. */
export function resolveManifest(
  config: Config,
  { url, streamType, channelId }: ContentPlayResult,
  urlPrefix = '',
): Manifest | undefined {
  if (config.streamTestServer) {
    const path = `/stream/${channelId}/manifest.mpd`
    return { kind: 'dash', url: new URL(path, config.streamTestServer).href }
  }
  const kind = getManifestKind(config, streamType)
  if (!kind) return undefined

  const address = new URL(urlPrefix + url).href
  const { query } = resolveOverrides(config, `/f1tv/manifest/${kind}`)
  // Setting a parameter escapes the colons of the whole query, which the service sent plain.
  return { kind, url: buildUrl(address, address, {}, query).replaceAll('%3A', ':') }
}

function getManifestKind(config: Config, streamType: string): Manifest['kind'] | undefined {
  const dashTypes: readonly string[] = config.f1tvDASHStreamTypes ?? dashStreamTypes
  const hlsTypes: readonly string[] = config.f1tvHLSStreamTypes ?? hlsStreamTypes
  if (dashTypes.includes(streamType)) return 'dash'
  return hlsTypes.includes(streamType) ? 'hls' : undefined
}
