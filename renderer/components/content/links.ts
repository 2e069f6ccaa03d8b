import type { Config } from '../../../shared/config/config.ts'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import type { ContentId, F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { encodePathSegment, isUsableId } from '../../../shared/pathSegment.ts'
import { getF1TVPlayerUrl } from '../../../shared/players/playerRoute.ts'

type PlayerChoice = Pick<Config, 'playerType'>

/** The props of a router link. */
export interface ContentLink {
  readonly to: string
  readonly target?: '_blank'
}

export function getPageRoute(pageId: ContentId): string {
  return `/page/${encodePathSegment(pageId)}`
}

/** A video with on-board cameras leads to the list of its feeds, any other straight to a player. */
export function getWatchLink(
  { metadata }: F1TVContentContainer,
  config: PlayerChoice,
): ContentLink | undefined {
  const contentId = metadata?.contentId
  if (!isUsableId(contentId)) return undefined
  return metadata?.emfAttributes?.OBC
    ? { to: `/content/${encodePathSegment(contentId)}` }
    : { to: getF1TVPlayerUrl(undefined, contentId, config), target: '_blank' }
}

/** A right-click plays on the engine that the settings don't name. */
export function withOtherEngine({ playerType }: PlayerChoice): PlayerChoice {
  return {
    playerType: playerType === PlayerType.COMMERCIAL ? PlayerType.OPEN : PlayerType.COMMERCIAL,
  }
}
