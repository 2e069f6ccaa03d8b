/*
 * Turns a play answer into the source object that the open-source engine loads. The sign-in token
 * is awaited first, then the result is unwrapped, its DRM part described and its manifest
 * resolved, and a failure in any of these steps rejects the promise. The DRM part is spread into
 * the returned object, so a stream that is neither Widevine nor FairPlay yields a source without
 * DRM fields.
 */
import type { Config } from '../../../shared/config/config.ts'
import type { ContentPlayResponse, ContentPlayResult } from '../../../shared/f1tv/playbackModel.ts'
import {
  getLicenseHeaders,
  getStartSeconds,
  getWidevineClearKeys,
  MIME_TYPES,
  requirePlayResult,
  requireSubscriptionToken,
  resolveManifest,
  WIDEVINE_KEY_SYSTEM,
} from './sourceParts.ts'

/** What `OpenVideoPlayer` plays. It carries access tokens: never log it. */
export interface OpenPlayerSource {
  readonly src: string
  readonly mimeType?: string
  /** Seconds. Without it a live stream starts at its edge. */
  readonly startTime?: number
  readonly drmType?: 'widevine'
  readonly drmConfig?: {
    /** Licence servers by key system. */
    readonly servers?: Readonly<Record<string, string>>
    readonly clearKeys?: Readonly<Record<string, string>>
  }
  /** May change every licence request before it is sent. */
  readonly onLicenseRequest?: (request: { headers: Record<string, string> }) => void
}

export async function openPlayerGetSourceConfig(
  config: Config,
  response: ContentPlayResponse,
  urlPrefix?: string,
  playFromStart = false,
  latencyOffset = 0,
): Promise<OpenPlayerSource> {
  const subscriptionToken = await requireSubscriptionToken()
  const result = requirePlayResult(response)
  const drm = describeDrm(config, result, subscriptionToken)
  const manifest = resolveManifest(config, result, urlPrefix)
  if (!manifest) throw new Error(`Unsupported stream type: ${result.streamType}`)

  // Spreading `false` adds nothing, so `startTime` is absent unless the stream plays from its
  // start. An offset of 3 then gives 10 - 3 = 7 seconds.
  return {
    ...drm,
    src: manifest.url,
    mimeType: MIME_TYPES[manifest.kind],
    ...(playFromStart && { startTime: getStartSeconds(latencyOffset) }),
  }
}

function describeDrm(
  config: Config,
  result: ContentPlayResult,
  subscriptionToken: string,
): Partial<OpenPlayerSource> {
  if (result.drmType === 'fairplay') {
    throw new Error('FairPlay is not yet supported on the open-source engine')
  }
  if (result.drmType !== 'widevine') return {}

  const clearKeys = getWidevineClearKeys(config)
  return {
    drmType: 'widevine',
    drmConfig: {
      servers: { [WIDEVINE_KEY_SYSTEM]: result.laURL ?? '' },
      ...(clearKeys && { clearKeys }),
    },
    // The callback returns nothing, so the headers must be written into the object it receives.
    // They carry the token read when the source was built; a newer token needs a new source.
    onLicenseRequest: ({ headers }) => {
      Object.assign(headers, getLicenseHeaders(result, subscriptionToken))
    },
  }
}
