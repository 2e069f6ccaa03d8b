/*
 * Brings a saved layout back on screen for one content. Each saved window is matched to a stream
 * of that content, then an open player with the same stream is moved, or a new one is created, and
 * the address is loaded. The windows are handled in order, each waiting a limited time for the one
 * before. Streams that can't be found are gathered and reported in one box at the end.
 */
import type { BrowserWindow } from 'electron'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import type { LayoutWindow } from '../../shared/ipc/player.ts'
import { getF1TVPlayerUrl } from '../../shared/players/playerRoute.ts'
import { findF1TVStreamForPlayer, findSameStream } from '../../shared/players/streamMatching.ts'
import { globalConfig } from '../config/store.ts'
import { setWindowFullScreen } from '../windows/fullScreen.ts'
import { showError } from '../windows/messageBox.ts'
import { toReachableBounds } from '../windows/reachableBounds.ts'
import { addressOf, loadAddressAndWait } from '../windows/windowAddress.ts'
import { createPlayerWindow } from './playerWindow.ts'
import { type PlayerRecord, players } from './registry.ts'

/** The content that a layout is restored for, and the page that asked. */
interface LayoutTarget {
  readonly pageAddress: string
  readonly contentId: string
  readonly streams: readonly F1TVAdditionalStream[]
}

/**
 * The longest that one slow page can hold up the next window. Its loading goes on after that.
 */
const MAX_LOAD_WAIT_MS = 1000

/** Opens a layout's players one after another. A player that already shows the stream is moved instead. */
export async function restoreLayout(
  windows: readonly LayoutWindow[],
  target: LayoutTarget,
): Promise<void> {
  // Taken once before the loop, so a player that this restore opens is never reused for a later
  // window.
  const openPlayers = [...players.values()]
  const missing: string[] = []
  for (const saved of windows) {
    // The catch is inside the loop so that one window's failure doesn't stop the others.
    try {
      const stream = findF1TVStreamForPlayer(target.streams, saved)
      if (stream) await restoreWindow(saved, stream, target, openPlayers)
      else missing.push(saved.streamData.title)
    } catch (error) {
      console.error('[layouts] could not restore a window:', error)
    }
  }
  if (missing.length > 0) {
    showError('Stream not found', `Couldn't find stream for: \n${missing.join('\n')}`)
  }
}

async function restoreWindow(
  saved: LayoutWindow,
  stream: F1TVAdditionalStream,
  { pageAddress, contentId }: LayoutTarget,
  openPlayers: readonly PlayerRecord[],
): Promise<void> {
  // Starts from the address of the asking page and replaces its hash, so the player loads the same
  // page at another route.
  const address = new URL(pageAddress)
  address.hash = getF1TVPlayerUrl(stream, contentId, globalConfig)
  if (saved.playerData) address.searchParams.set('playerData', JSON.stringify(saved.playerData))
  // Only an explicit false is passed on. True and an absent value both leave the parameter out.
  if (saved.maintainAspectRatio === false) address.searchParams.set('maintainAspectRatio', 'false')

  const player = placePlayer(
    saved,
    findSameStream(openPlayers, ({ data }) => data, saved),
  )
  player.setAlwaysOnTop(saved.isAlwaysOnTop ?? false, globalConfig.alwaysOnTopLevel)
  // The whole address is compared, with the saved preferences in it. A player that already has it
  // keeps playing without a reload, while the same stream with other preferences is loaded again.
  if (addressOf(player) === address.href) return
  // Ends with the load or after a second, whichever comes first. A later resolve has no effect.
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, MAX_LOAD_WAIT_MS)
    void loadAddressAndWait(player, address.href).then(() => {
      clearTimeout(timer)
      resolve()
    })
  })
}

function placePlayer(saved: LayoutWindow, match: PlayerRecord | undefined): BrowserWindow {
  const bounds = toReachableBounds(saved.bounds)
  if (!match) {
    return createPlayerWindow({
      ...bounds,
      alwaysOnTop: saved.isAlwaysOnTop,
      // An explicit false would take the window's full-screen button away on macOS.
      ...(saved.isFullScreen && { fullscreen: true }),
    })
  }
  // A window ignores new bounds while it is full screen.
  setWindowFullScreen(match.browserWindow, false)
  match.browserWindow.setBounds(bounds)
  // Full screen comes last, after the bounds have been set, so the window has its saved place to
  // return to.
  setWindowFullScreen(match.browserWindow, saved.isFullScreen)
  return match.browserWindow
}
