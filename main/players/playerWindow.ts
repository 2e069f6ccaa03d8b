/*
 * Creates player windows, either empty for a caller that sets the place and address itself, or
 * cascaded and loaded at once. The cascaded way first holds the number of open players against the
 * configured limit.
 */
import { BrowserWindow, screen } from 'electron'
import { notNull } from '../../shared/notNull.ts'
import { isF1TVPlayerRoute } from '../../shared/players/playerRoute.ts'
import { globalConfig } from '../config/store.ts'
import { markSimpleFullScreenWindow, setWindowFullScreen } from '../windows/fullScreen.ts'
import { showError } from '../windows/messageBox.ts'
import { addressOf, loadAddress, routeOf } from '../windows/windowAddress.ts'
import { playerWindowDefaults, type WindowOptions } from '../windows/windowDefaults.ts'

export const DEFAULT_PLAYER_SIZE = { width: 720, height: 405 } as const

const CASCADE_STEP = 20

/** Opens a player below and to the right of the last one. Returns `undefined` once the limit is reached. */
export function openPlayer(address: string): BrowserWindow | undefined {
  const windows = BrowserWindow.getAllWindows()
  // Players are recognised by the route they show, so other windows don't use up the limit.
  const players = windows.filter((opened) => isF1TVPlayerRoute(routeOf(addressOf(opened))))
  const limit = globalConfig.openPlayerLimit
  if (notNull(limit) && players.length >= limit) {
    showError(
      'Too many open players',
      `Due to issues at the origin, Ravelton currently imposes a limit of ${limit} open players.`,
    )
    return undefined
  }

  const { workArea } = screen.getPrimaryDisplay()
  // Every open window moves the next player on by 20 pixels, not just players. The caps below keep
  // it inside the work area: once the offset exceeds the free width or height, that coordinate
  // stays at the far edge.
  const offset = CASCADE_STEP * (windows.length + 1)
  const player = createPlayerWindow({
    x: workArea.x + Math.min(offset, workArea.width - DEFAULT_PLAYER_SIZE.width),
    y: workArea.y + Math.min(offset, workArea.height - DEFAULT_PLAYER_SIZE.height),
    ...DEFAULT_PLAYER_SIZE,
  })
  loadAddress(player, address)
  return player
}

/** An empty player window; the caller loads its address. */
export function createPlayerWindow(options: WindowOptions = {}): BrowserWindow {
  const { platform } = process
  const hasSquareCorners =
    globalConfig.squarePlayerCorners && ['darwin', 'win32'].includes(platform)
  const needsSimpleFullScreen = hasSquareCorners && platform === 'darwin'

  // Later spreads win. The last one turns off a fullscreen that the caller asked for, because on
  // macOS a square player uses simple full screen instead.
  const player = new BrowserWindow({
    ...playerWindowDefaults,
    ...options,
    ...(hasSquareCorners && { roundedCorners: false }),
    ...(needsSimpleFullScreen && { simpleFullscreen: true, fullscreen: false }),
  })
  if (needsSimpleFullScreen) {
    markSimpleFullScreenWindow(player)
    // Makes up for the request that was overridden above. It comes after the window has been
    // marked as one that uses simple full screen.
    if (options.fullscreen === true) setWindowFullScreen(player, true)
  }
  return player
}
