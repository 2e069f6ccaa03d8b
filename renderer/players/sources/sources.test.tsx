/*
 * Checks the source builders of both engines against a fake bridge that answers the token request.
 * `given` prepares the bridge and returns the builder's first two arguments, so each test spreads
 * its result straight into the call. The first tests cover the address, MIME type, start time and
 * failures through the open-source engine's builder. The last two cover the DRM parts, with
 * FairPlay going through the other builder, as the first one rejects it.
 */
import { expect, test } from 'vitest'
import type { Config } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import type { ContentPlayResult } from '../../../shared/f1tv/playbackModel.ts'
import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { installBridge } from '../../../test/support/pages.tsx'
import { openPlayerGetSourceConfig } from './openPlayerSource.ts'
import { sdkGetSourceConfig } from './sdkSource.ts'

/**
 * The colon in the query matters: adding a parameter escapes it, so the override case shows that
 * it is turned back.
 */
const ADDRESS = 'https://video.test/a/index?hdnea=exp:1'
const DASH = 'application/dash+xml'
const HLS = 'application/x-mpegurl'
const PROTECTED = { laURL: 'https://licence.test', entitlementToken: 'entitled' }

/**
 * Installing the bridge is a side effect that must come before the builder asks for tokens. It
 * does, because arguments are evaluated before the call. The fields in `result` replace the
 * defaults, which describe an HLS stream without DRM.
 */
function given(result: Partial<ContentPlayResult>, config?: Partial<Config>, token = 'signed-in') {
  const tokens = { subscriptionToken: token } as F1TVAuthTokens
  installBridge({ answers: { [F1TVAuthChannel.GET_TOKENS]: () => tokens } })
  const resultObj = { url: ADDRESS, streamType: 'HLS', channelId: 1025, ...result } as const
  return [{ ...defaultConfig, ...config }, { resultObj }] as const
}

// DASH is looked up first, so a type named in both lists becomes DASH. The override for the exact
// path beats the one under `all`, which gives `b=2:3` but keeps `a=1`. The test server's own path
// `/x` is dropped, since the manifest path starts at the root.
test.each<[string, Partial<ContentPlayResult>, Partial<Config>, src: string, mimeType: string]>([
  ['HLS', {}, {}, ADDRESS, HLS],
  ['DASH', { streamType: 'SDR_HD_DASHWV_SINGLE' }, {}, ADDRESS, DASH],
  ['a type that both lists name', {}, { f1tvDASHStreamTypes: ['HLS'] }, ADDRESS, DASH],
  [
    'a query that is overridden',
    {},
    { f1tvOverrideQuery: { all: { a: '1', b: '1' }, '/f1tv/manifest/hls': { b: '2:3' } } },
    `${ADDRESS}&a=1&b=2:3`,
    HLS,
  ],
  [
    'the test server',
    {},
    { streamTestServer: 'http://localhost:8000/x' },
    'http://localhost:8000/stream/1025/manifest.mpd',
    DASH,
  ],
])('the source for %s', async (_name, result, config, src, mimeType) => {
  expect(await openPlayerGetSourceConfig(...given(result, config))).toEqual({ src, mimeType })
})

// The prefix goes in front of the whole address, which stays unescaped.
test('a source can go through a proxy and play from the start', async () => {
  const source = await openPlayerGetSourceConfig(...given({}), 'http://proxy.test/', true, 3)
  expect(source).toMatchObject({ src: `http://proxy.test/${ADDRESS}`, startTime: 7 })
})

// Each row fails at another step: reading the token, resolving the kind of manifest, describing
// the DRM part and parsing the address.
test.each<[Partial<ContentPlayResult>, token: string, message: string]>([
  [{}, '', 'subscriptionToken is missing'],
  [{ streamType: 'SMOOTH' as 'HLS' }, 'signed-in', 'Unsupported stream type: SMOOTH'],
  [{ drmType: 'fairplay' }, 'signed-in', 'FairPlay is not yet supported'],
  [{ url: '/relative' }, 'signed-in', 'Invalid URL'],
])('no source is built from %j with the token "%s"', async (result, token, message) => {
  await expect(openPlayerGetSourceConfig(...given(result, {}, token))).rejects.toThrow(message)
})

test('Widevine gets its headers, and clear keys only when there are several', async () => {
  const widevine = { ...PROTECTED, drmType: 'widevine' } as const
  const one = await openPlayerGetSourceConfig(...given(widevine, { clearKeys: { a: '1' } }))
  // The callback writes into this object, so the test has to keep hold of it. No `customdata` is
  // expected, as the result has no `drmToken`.
  const request = { headers: {} }
  one.onLicenseRequest?.(request)
  expect(request.headers).toEqual({ ascendontoken: 'signed-in', entitlementtoken: 'entitled' })
  expect(one.drmConfig).toEqual({ servers: { 'com.widevine.alpha': PROTECTED.laURL } })

  const clearKeys = { a: '1', b: '2' }
  const two = await openPlayerGetSourceConfig(...given(widevine, { clearKeys }))
  expect(two.drmConfig?.clearKeys).toEqual(clearKeys)
})

test("the commercial engine's FairPlay source forms its licence request", async () => {
  const fairPlay = { ...PROTECTED, drmType: 'fairplay', drmToken: 'unused' } as const
  // Without a certificate address the builder rejects before it resolves the manifest.
  await expect(sdkGetSourceConfig(...given(fairPlay))).rejects.toThrow('Missing certUrl')

  const { drm, manifest } = await sdkGetSourceConfig(
    ...given({ ...fairPlay, certUrl: 'https://licence.test/cert' }, { clearKeys: { a: '1' } }),
  )
  // The check narrows the union type, without which the FairPlay functions below couldn't be
  // called.
  if (drm?.type !== 'fairplay') throw new Error('The source is no FairPlay source')
  // 16 characters twice make the 32 that a content id has.
  const keyId = '0123456789abcdef'.repeat(2)
  expect(manifest).toMatchObject({ kind: 'hls', url: ADDRESS })
  expect(drm.clearKeys).toEqual([{ keyId: 'a', key: '1' }])
  // `customdata` is missing although the result has a `drmToken`.
  expect(Object.keys(drm.headers)).toEqual(['ascendontoken', 'entitlementtoken', 'Content-Type'])
  expect(drm.getLicenseBody(Uint8Array.of(1, 2, 3), drm.getContentId(`skd://xx${keyId}:iv`))).toBe(
    `spc=AQID&assetId=${keyId}`,
  )
  expect(() => drm.getContentId(keyId)).toThrow('Invalid Content ID format')
})
