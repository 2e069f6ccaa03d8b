import type { ContentId, F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import { feedOrder } from '../../../shared/f1tv/feedOrder.ts'
import type { SetupWindowEntry } from '../../../shared/ipc/setupManager.ts'
import type { PlayerWindowState } from '../../../shared/players/records.ts'
import { isSameKey } from '../items.ts'

/** Names a feed in the selection and among the open windows. */
export function getFeedKey({
  type,
  channelId,
}: Pick<F1TVAdditionalStream, 'type' | 'channelId'>): string {
  return `${type}-${channelId}`
}

/** The main feeds, other feeds without a team, then the drivers team by team. */
export function sortFeeds(feeds: readonly F1TVAdditionalStream[]): F1TVAdditionalStream[] {
  return feeds.toSorted(
    (a, b) =>
      feedOrder.indexOf(b.title) - feedOrder.indexOf(a.title) ||
      compareCodes(a.teamName, b.teamName) ||
      (a.teamName
        ? compareCodes(a.driverFirstName, b.driverFirstName)
        : compareCodes(a.title, b.title)),
  )
}

/** The keys of this content's feeds that play in a window. */
export function getOpenFeedKeys(
  windows: readonly SetupWindowEntry[],
  contentId: ContentId,
): Set<string> {
  return new Set(
    windows.flatMap(({ type, state }) => {
      const stream = type === 'f1tv.player' && (state as PlayerWindowState | undefined)?.streamData
      return stream && isSameKey(stream.contentId, contentId) ? getFeedKey(stream) : []
    }),
  )
}

function compareCodes(a = '', b = ''): number {
  return a === b ? 0 : a < b ? -1 : 1
}
