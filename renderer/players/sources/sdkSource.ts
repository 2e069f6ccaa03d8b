/*
 * Turns a play answer into the source object that the Classic engine loads, for Widevine as well
 * as FairPlay. The token, the result, the DRM part and the manifest are gathered in that order,
 * and a missing token, result or FairPlay certificate rejects the promise. An unknown stream type
 * doesn't: the source then simply has no manifest. The label functions travel with the manifest,
 * and the FairPlay functions with the DRM part.
 */
import type { Config } from '../../../shared/config/config.ts'
import type { ContentPlayResponse, ContentPlayResult } from '../../../shared/f1tv/playbackModel.ts'
import { invariant } from '../../../shared/invariant.ts'
import { getQualityLabel, getTrackLabel } from '../../../shared/players/labels.ts'
import {
  getLicenseHeaders,
  getStartSeconds,
  getWidevineClearKeys,
  type Manifest,
  requirePlayResult,
  requireSubscriptionToken,
  resolveManifest,
} from './sourceParts.ts'

interface LicenseDescription {
  readonly licenseUrl?: string
  readonly headers: Readonly<Record<string, string>>
  readonly clearKeys?: readonly { readonly keyId: string; readonly key: string }[]
}

interface WidevineDescription extends LicenseDescription {
  readonly type: 'widevine'
}

/**
 * The two functions work as a pair: the id that `getContentId` cuts from the key address is what
 * `getLicenseBody` expects as its second argument.
 */
interface FairPlayDescription extends LicenseDescription {
  readonly type: 'fairplay'
  readonly certificateUrl: string
  readonly getContentId: (keyUri: string) => string
  readonly getLicenseBody: (keyRequest: Uint8Array, contentId: string) => string
}

/** What the Classic engine is to play. It carries access tokens: never log it. */
export interface SdkPlayerSource {
  readonly withCredentials: true
  /** Seconds from the start of the stream's timeline. */
  readonly startOffset?: number
  readonly drm?: WidevineDescription | FairPlayDescription
  /** Absent for an unknown stream type, which leaves the engine nothing to load. */
  readonly manifest?: Manifest & {
    readonly getTrackLabel: typeof getTrackLabel
    readonly getQualityLabel: typeof getQualityLabel
  }
}

export async function sdkGetSourceConfig(
  config: Config,
  response: ContentPlayResponse,
  urlPrefix?: string,
  playFromStart = false,
  latencyOffset = 0,
): Promise<SdkPlayerSource> {
  const subscriptionToken = await requireSubscriptionToken()
  const result = requirePlayResult(response)
  const drm = describeDrm(config, result, subscriptionToken)
  const manifest = resolveManifest(config, result, urlPrefix)
  // `manifest &&` keeps an unresolved manifest `undefined` instead of turning it into an object
  // that holds nothing but label functions.
  return {
    withCredentials: true,
    startOffset: playFromStart ? getStartSeconds(latencyOffset) : undefined,
    drm,
    manifest: manifest && { ...manifest, getTrackLabel, getQualityLabel },
  }
}

function describeDrm(
  config: Config,
  result: ContentPlayResult,
  subscriptionToken: string,
): SdkPlayerSource['drm'] {
  const { drmType: type, laURL: licenseUrl, certUrl } = result
  if (type === 'widevine') {
    const clearKeys = getWidevineClearKeys(config)
    const headers = getLicenseHeaders(result, subscriptionToken)
    return { type, licenseUrl, headers, clearKeys: clearKeys && listKeys(clearKeys) }
  }
  if (type !== 'fairplay') return undefined

  invariant(certUrl, 'Missing certUrl')
  // Blanking `drmToken` makes `getLicenseHeaders` leave out `customdata`, which Widevine requests
  // do carry. Unlike Widevine, FairPlay also passes on a single configured clear key, and an empty
  // list if there is none.
  return {
    type,
    licenseUrl,
    certificateUrl: certUrl,
    clearKeys: listKeys(config.clearKeys ?? {}),
    headers: {
      ...getLicenseHeaders({ ...result, drmToken: undefined }, subscriptionToken),
      'Content-Type': 'application/octet-stream',
    },
    getContentId: getFairPlayContentId,
    // Each byte becomes one character with a code of at most 255, the range that `btoa` accepts.
    // The bytes 1, 2, 3 become `spc=AQID`.
    getLicenseBody: (keyRequest, contentId) =>
      `spc=${btoa(String.fromCharCode(...keyRequest))}&assetId=${contentId}`,
  }
}

function listKeys(keys: Readonly<Record<string, string>>): LicenseDescription['clearKeys'] {
  return Object.entries(keys).map(([keyId, key]) => ({ keyId, key }))
}

function getFairPlayContentId(keyUri: string): string {
  invariant(
    keyUri.includes('skd://'),
    'Invalid Content ID format. The format of the Content ID must be the following: skd://xxx where xxx is the Key ID in hex format.',
  )
  // The id begins two characters later than the scheme alone would suggest.
  return keyUri.slice(8, 40)
}
