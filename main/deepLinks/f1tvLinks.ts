/*
 * Follows links to F1 TV pages and videos. A page opens in the main window straight from the
 * number in the path, whereas a video's details are fetched first, because they decide between a
 * player window and the list of feeds in the main window.
 */
import type { F1TVContentContainer } from '../../shared/f1tv/contentModel.ts'
import { encodePathSegment } from '../../shared/pathSegment.ts'
import { getF1TVPlayerUrl } from '../../shared/players/playerRoute.ts'
import { globalConfig } from '../config/store.ts'
import { getContentDetails } from '../f1tv/contentClient.ts'
import { createMainWindow, openInMainWindow } from '../navigation/mainWindow.ts'
import { showError } from '../windows/messageBox.ts'
import { openInOwnWindow } from './screenLinks.ts'

export function handleOpenF1TVPage(_link: URL, match: RegExpExecArray): Promise<void> {
  return openInMainWindow(`/page/${match.groups?.pageId}`)
}

export async function handleOpenF1TVContent(_link: URL, match: RegExpExecArray): Promise<void> {
  const linkedId = match.groups?.contentId ?? ''
  // Opened before the lookup, so the main window is there even if the video turns out to be
  // unknown.
  await createMainWindow()
  const query = { contentId: linkedId, format: globalConfig.f1tvFormat }
  const { contentDetails } = await getContentDetails(query)
  if (!contentDetails) {
    return showError(
      'Failed to load video from URL',
      `Couldn't load content details for video with id ${linkedId}`,
    )
  }
  await openContent(contentDetails, linkedId)
}

/** Plays a video; a session with on-board cameras shows its list of feeds instead. */
export async function openContent(
  contentDetails: F1TVContentContainer,
  linkedId: string,
): Promise<void> {
  // The id in the metadata wins; the link's own id only fills in when the metadata has none.
  const { contentId = linkedId, emfAttributes } = contentDetails.metadata ?? {}
  if (emfAttributes?.OBC) await openInMainWindow(`/content/${encodePathSegment(contentId)}`)
  else openInOwnWindow(getF1TVPlayerUrl(undefined, contentId, globalConfig))
}
