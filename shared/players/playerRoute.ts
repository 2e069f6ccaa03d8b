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
