import type { Config } from '../../../shared/config/config.ts'
import type { ContentId, F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { getF1TVPlayerUrl } from '../../../shared/players/playerRoute.ts'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { openInNewWindow } from '../../main_window/kit/openInNewWindow.ts'
import { getFeedKey } from './feeds.ts'

/** In a selection, stands for all timing rows at once. */
export const TIMING_KEY = 'livetiming'

/** Players that start together compete for the network and the decoder. */
const OPENING_GAP_MS = 1000

interface Session {
  readonly contentId: ContentId
  /** In the order in which they open. */
  readonly feeds: readonly F1TVAdditionalStream[]
  readonly timingRoute: string | undefined
}

/** An empty selection means everything. Every window opens, even if the user leaves the page. */
export function openSelection(
  selection: ReadonlySet<string>,
  { contentId, feeds, timingRoute }: Session,
  config: Pick<Config, 'playerType'>,
): void {
  const isWanted = (key: string) => selection.size === 0 || selection.has(key)
  const openInTurn = (route: string, turn: number) =>
    setTimeout(() => openInNewWindow(route), turn * OPENING_GAP_MS)

  trackFeature('f1tv.content.bulk_open', {
    value: selection.size,
    has_live_timing: isWanted(TIMING_KEY),
  })
  for (const [turn, feed] of feeds.filter((one) => isWanted(getFeedKey(one))).entries()) {
    openInTurn(getF1TVPlayerUrl(feed, contentId, config), turn)
  }
  // Last of a selection; with all feeds, right after the first.
  if (timingRoute && isWanted(TIMING_KEY)) openInTurn(timingRoute, Math.max(selection.size - 1, 0))
}
