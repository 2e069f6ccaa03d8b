/*
 * Carries out the two watch-party deep links, joining and hosting, with keys decoded from the
 * named groups of the link's match. No key is stored and no window is shown until the user has
 * agreed in a dialog. Joining first fetches the party by its public key, so that the question can
 * name it, and ends by opening the video named in the party's state. Hosting stores the two keys
 * and shows the main window.
 */
import { withDeadline } from '../../shared/deadline.ts'
import { errorMessage } from '../../shared/errors.ts'
import { invariant } from '../../shared/invariant.ts'
import { globalConfig } from '../config/store.ts'
import { getContentDetails } from '../f1tv/contentClient.ts'
import { mainWindow } from '../mainWindowHolder.ts'
import { showMainWindow } from '../navigation/mainWindow.ts'
import { fetchWatchParty } from '../watchParty/fetchParty.ts'
import {
  joinWatchParty,
  setWatchPartyPrivateKey,
  setWatchPartyPublicKey,
} from '../watchParty/keyPair.ts'
import { showError } from '../windows/messageBox.ts'
import { confirm, cutToSize } from './confirm.ts'
import { openContent } from './f1tvLinks.ts'

const CONTENT_TIMEOUT_MS = 10_000

export async function handleJoinWatchParty(_link: URL, match: RegExpExecArray): Promise<void> {
  try {
    // Decoding sits inside the try, so a malformed percent escape is reported to the user just
    // like a failed fetch.
    await join(decodeURIComponent(match.groups?.publicKey ?? ''))
  } catch (error) {
    console.error(`[watch-party] could not join: ${errorMessage(error)}`)
    showError("Couldn't join the watch party", errorMessage(error))
  }
}

export async function handleHostWatchParty(_link: URL, match: RegExpExecArray): Promise<void> {
  const publicKey = decodeURIComponent(match.groups?.publicKey ?? '')
  const privateKey = decodeURIComponent(match.groups?.privateKey ?? '')
  const isConfirmed = await confirm({
    title: 'Host Watch Party',
    message: `Do you want to host the watch party with the public key "${cutToSize(publicKey)}"?`,
    confirmLabel: 'Host Watch Party',
  })
  if (!isConfirmed) return

  setWatchPartyPublicKey(publicKey)
  setWatchPartyPrivateKey(privateKey)
  await showMainWindow()
}

async function join(publicKey: string): Promise<void> {
  const { title = '', state } = await fetchWatchParty(publicKey)
  const isConfirmed = await confirm({
    title: 'Join Watch Party',
    message: `Do you want to join the '${cutToSize(title)}' watch party?`,
    confirmLabel: 'Join Watch Party',
  })
  if (!isConfirmed) return

  // The party is joined before its video is looked up, so a timeout or missing details below shows
  // an error without undoing the join.
  joinWatchParty(publicKey)
  await showMainWindow()
  // A host who hasn't played anything yet leaves nothing to open.
  const contentId = state?.contentId
  if (!mainWindow || !contentId) return

  const { contentDetails } = await withDeadline(CONTENT_TIMEOUT_MS, () =>
    getContentDetails({ contentId, format: globalConfig.f1tvFormat }),
  )
  invariant(contentDetails, `Couldn't load content details for video with id ${contentId}`)
  await openContent(contentDetails, contentId)
}
