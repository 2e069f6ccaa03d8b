/*
 * Opens a bare page in the given browser, adds the player package's script to it and loads a
 * stream there, with none of the application's own playback code. The setup runs inside the page,
 * so the stream and the options cross over as one serialisable argument. Player and video element
 * stay on the window, where later evaluations find them through the scope type.
 */
import { createRequire } from 'node:module'
import type { Browser, Page } from 'playwright-core'
import type shakaPlayer from 'shaka-player'
import type { Stream } from '../../weekend/video/video.ts'
import type { Weekend } from '../../weekend/weekend.ts'

/** The globals of a plain player's page. */
export interface PlainPlayerScope {
  readonly shaka: typeof shakaPlayer
  player: shakaPlayer.Player
  video: HTMLVideoElement
}

export interface PlainPlayerOptions {
  /** Settings of the player package. */
  readonly config?: object
  readonly startTime?: number
  readonly licenceHeaders?: Readonly<Record<string, string>>
}

export const PLAYER_SCRIPT = createRequire(import.meta.url).resolve(
  'shaka-player/dist/shaka-player.compiled-es2021.js',
)

/** A page with the player package and none of Ravelton, in which `stream` has loaded. */
export async function openPlainPlayer(
  browser: Browser,
  weekend: Pick<Weekend, 'controlAddress'>,
  stream: Stream,
  options: PlainPlayerOptions = {},
): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 640, height: 360 } })
  // Key systems need a secure origin, and any page of this machine is one.
  await page.goto(`${weekend.controlAddress}/services`)
  // This replaces the document but keeps the origin just visited. Browsers let a video start
  // without a user's gesture only while it is muted.
  await page.setContent('<body style="margin: 0"><video autoplay muted style="width: 100%">')
  await page.addScriptTag({ path: PLAYER_SCRIPT })
  await page.evaluate(
    async ({ url, laURL, config = {}, startTime, licenceHeaders }) => {
      const scope = window as unknown as PlainPlayerScope
      const { Player, net } = scope.shaka
      scope.video = document.getElementsByTagName('video')[0] as HTMLVideoElement
      scope.player = new Player()
      // The licence address is filed under Widevine's name, while the mapping has the browser
      // asked for Clear Key instead.
      scope.player.configure({
        drm: {
          servers: laURL ? { 'com.widevine.alpha': laURL } : {},
          keySystemsMapping: { 'com.widevine.alpha': 'org.w3.clearkey' },
        },
      })
      // Merged in second, so a caller's setting wins over the ones above.
      scope.player.configure(config)
      // Registered before the load, which may already ask for a licence.
      scope.player.getNetworkingEngine()?.registerRequestFilter((type, request) => {
        if (type !== net.NetworkingEngine.RequestType.LICENSE) return
        Object.assign(request.headers, licenceHeaders)
      })
      await scope.player.attach(scope.video)
      await scope.player.load(url, startTime).catch((error: shakaPlayer.util.Error) => {
        throw new Error(`The player failed with code ${error.code}`)
      })
    },
    { ...stream, ...options },
  )
  return page
}
