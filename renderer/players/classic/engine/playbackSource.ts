/*
 * Splits one source description between two stages. The stream address, start and DRM settings
 * become a playback source, while the request filter keeps the same source in its closure and
 * edits requests as they are made. The DRM type steers both: it picks the key system here and
 * decides whether a licence body is rewritten there.
 */
import { shaka } from '../../engine/shaka.ts'
import type { OpenPlayerSource } from '../../sources/openPlayerSource.ts'
import type { SdkPlayerSource } from '../../sources/sdkSource.ts'
import { MIME_TYPES, WIDEVINE_KEY_SYSTEM } from '../../sources/sourceParts.ts'

type Drm = NonNullable<SdkPlayerSource['drm']>

const FAIRPLAY_KEY_SYSTEM = 'com.apple.fps'

/** Translates the Classic engine's source for the `Playback` beneath it. */
export function toPlaybackSource({
  manifest,
  startOffset,
  drm,
}: SdkPlayerSource): OpenPlayerSource {
  return {
    src: manifest?.url ?? '',
    mimeType: manifest && MIME_TYPES[manifest.kind],
    startTime: startOffset,
    drmConfig: drm && getDrmSettings(drm),
  }
}

/** Gives every request what the source asks for: cookies, and a licence request's headers and body. */
export function createRequestFilter({ withCredentials, drm }: SdkPlayerSource) {
  return (type: shaka.net.NetworkingEngine.RequestType, request: shaka.extern.Request): void => {
    request.allowCrossSiteCredentials = withCredentials
    // Credentials are already set for all request types; what follows touches licence requests
    // only.
    if (!drm || type !== shaka.net.NetworkingEngine.RequestType.LICENSE) return

    Object.assign(request.headers, drm.headers)
    if (drm.type === 'fairplay' && request.body && request.initData) {
      const contentId = drm.getContentId(new TextDecoder().decode(request.initData))
      // The body is viewed as bytes for `getLicenseBody`, whose result is encoded back into bytes.
      const keyRequest = shaka.util.BufferUtils.toUint8(request.body)
      request.body = new TextEncoder().encode(drm.getLicenseBody(keyRequest, contentId))
    }
  }
}

function getDrmSettings(drm: Drm) {
  const keySystem = drm.type === 'fairplay' ? FAIRPLAY_KEY_SYSTEM : WIDEVINE_KEY_SYSTEM
  // Servers and advanced settings must share this key, so the certificate applies to the chosen
  // system.
  return {
    servers: { [keySystem]: drm.licenseUrl ?? '' },
    clearKeys: Object.fromEntries(drm.clearKeys?.map(({ keyId, key }) => [keyId, key]) ?? []),
    ...(drm.type === 'fairplay' && {
      advanced: { [keySystem]: { serverCertificateUri: drm.certificateUrl } },
    }),
  }
}
