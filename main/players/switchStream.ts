/*
 * Builds the menu entries that let a player window change to another feed of the same content, and
 * carries out the change on a click. The feeds are sorted and grouped under headings, then
 * flattened into one list whose click handlers hold on to the player and the stream. A click makes
 * a new address out of the player's current one and either loads it into the same window or opens
 * another player with it.
 */
import type { BrowserWindow, KeyboardEvent, MenuItemConstructorOptions } from 'electron'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import { compareFeeds } from '../../shared/f1tv/feedOrder.ts'
import { getStreamTitle } from '../../shared/f1tv/titles.ts'
import { invariant } from '../../shared/invariant.ts'
import { SETUP_WINDOW_STATE_PARAMETER } from '../../shared/ipc/setupManager.ts'
import { getF1TVPlayerUrl } from '../../shared/players/playerRoute.ts'
import { globalConfig } from '../config/store.ts'
import { getState } from '../windows/setupRegistry.ts'
import { getTeamIcon } from '../windows/teamIcons.ts'
import { loadAddress } from '../windows/windowAddress.ts'
import { literalLabel, SEPARATOR } from './menuItems.ts'
import { openPlayer } from './playerWindow.ts'

const MAIN_FEEDS = 'Main Feeds'
const WITHOUT_TEAM = 'Other'

/** A content's feeds for a player's menu: the main ones, then the cameras team by team. */
export function getSwitchStreamItems(
  player: BrowserWindow,
  streams: readonly F1TVAdditionalStream[],
  contentId: string | undefined,
): MenuItemConstructorOptions[] {
  const toItem = (stream: F1TVAdditionalStream): MenuItemConstructorOptions => ({
    label: literalLabel(getFeedLabel(stream)),
    click: (_item, _window, keys) => {
      try {
        switchStream(player, stream, contentId, keys)
      } catch (error) {
        console.error('[players] could not switch the stream:', error)
      }
    },
  })

  return groupFeeds(streams).flatMap(([heading, feeds], index) => {
    // The icon is looked up by the first feed's team name and not by the heading, so a group whose
    // first feed has no team gets no icon.
    const teamName = feeds[0]?.teamName
    const icon = teamName ? getTeamIcon(teamName) : undefined
    return [
      ...(index > 0 ? [SEPARATOR] : []),
      { label: literalLabel(heading), enabled: false, icon },
      ...feeds.map(toItem),
    ]
  })
}

function groupFeeds(streams: readonly F1TVAdditionalStream[]) {
  // Sorting comes first because Map.groupBy keeps the order of its input within a group. With `||`
  // an empty team name lands under 'Other' just as a missing one does.
  const groups = Map.groupBy(streams.toSorted(compareFeeds), (stream) =>
    isMainFeed(stream) ? MAIN_FEEDS : stream.teamName || WITHOUT_TEAM,
  )
  // With a = 'Main Feeds' and b = 'Other' the subtraction gives 0 - 1 = -1, so the main feeds come
  // first. Between two other headings it gives 0 and the alphabet decides, which puts 'Other'
  // among the team names.
  return [...groups].sort(
    ([a], [b]) => Number(b === MAIN_FEEDS) - Number(a === MAIN_FEEDS) || a.localeCompare(b),
  )
}

function getFeedLabel(stream: F1TVAdditionalStream): string {
  if (isMainFeed(stream)) return getStreamTitle(stream)
  const { title, driverFirstName = '', driverLastName = '' } = stream
  return `${title}: ${driverFirstName} ${driverLastName}`
}

function isMainFeed({ type }: F1TVAdditionalStream): boolean {
  return type === AdditionalStreamType.Additional
}

/** The address carries the window's state, so that volume and sound output stay as they were. */
function switchStream(
  player: BrowserWindow,
  stream: F1TVAdditionalStream,
  contentId: string | undefined,
  { altKey, ctrlKey }: KeyboardEvent,
): void {
  // Checked at the click and not while the menu is built, so the feeds are listed even without a
  // content id.
  invariant(contentId, 'Missing contentId')
  const address = new URL(player.webContents.getURL())
  // Only this parameter and the hash are replaced. Other query parameters of the current address
  // go along to the new one.
  address.searchParams.set(SETUP_WINDOW_STATE_PARAMETER, JSON.stringify(getState(player)))
  address.hash = getF1TVPlayerUrl(stream, contentId, globalConfig)

  if (altKey || ctrlKey) openPlayer(address.href)
  else loadAddress(player, address.href)
}
