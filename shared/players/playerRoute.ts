import type { Config } from '../config/config.ts'
import { PlayerType } from '../config/enumerations.ts'
import type { ContentId } from '../f1tv/contentModel.ts'
import { encodePathSegment } from '../pathSegment.ts'

/** The route, without "#", of the player for a content's feed; without one, for its main feed. */
export function getF1TVPlayerUrl(
  stream: { readonly channelId: number | string } | undefined,
  contentId: ContentId,
  config: Pick<Config, 'playerType'>,
): string {
  const page = config.playerType === PlayerType.OPEN ? '/player-v2' : '/player'
  const ids = stream ? [contentId, stream.channelId] : [contentId]
  return [page, ...ids.map(encodePathSegment)].join('/')
}

// These match a route from its start, since a Twitch channel or a stream's address can contain "/play" too.

/** Whether a route plays video in a player window, whatever the series. */
export function isPlayerRoute(route: string): boolean {
  return /^\/(?:play|fiawec\/player\/|(?:indycar|fiawec\/plus)\/(?:video|livestream)\/)/i.test(
    route,
  )
}

/** Whether a route is a player of F1 TV's own content, on either engine. */
export function isF1TVPlayerRoute(route: string): boolean {
  return /^\/player(?:-v2)?\//i.test(route)
}

/** Whether a player may be kept out of screen captures: those of F1 TV and of FIA WEC's cameras. */
export function isProtectedPlayerRoute(route: string): boolean {
  return /^\/(?:fiawec\/)?player/i.test(route)
}

export function isRadioPlayerRoute(route: string): boolean {
  return /^\/radio-player/i.test(route)
}

/** Whether a route has the players' keys, as videos of every series and the page that syncs streams do. */
export function hasPlayerKeys(route: string): boolean {
  return isPlayerRoute(route) || /^\/(?:admin\/sync|.+\/(?:video|livestream)\/)/i.test(route)
}
