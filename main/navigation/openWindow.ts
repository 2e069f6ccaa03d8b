/*
 * Picks the window that shows an address of the page application. Players and embeds go to their
 * own modules; for the rest, the route's options decide whether an open window can be reused or a
 * new one is made. A reused window is loaded again only when its route differs, and then brought
 * to the front.
 */
import { BrowserWindow } from 'electron'
import { readEmbedRoute } from '../../shared/embeds.ts'
import { isPlayerRoute } from '../../shared/players/playerRoute.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import { openPlayer } from '../players/playerWindow.ts'
import { addressOf, loadAddress, routeOf } from '../windows/windowAddress.ts'
import { getWindowOptions } from '../windows/windowRoutes.ts'
import { openEmbedWindow } from './embedWindow.ts'

/** Opens or reuses the window for an address of the page application; none when a player is refused. */
export function handleOpenWindow(address: string): BrowserWindow | undefined {
  if (isPlayerRoute(routeOf(address))) return openPlayer(address)

  const { singleton, options, prepare } = getWindowOptions(address)
  const embed = readEmbedRoute(routeOf(address))
  if (embed) return openEmbedWindow(embed, options(address))

  const existing = singleton && findWindow(singleton)
  if (existing) {
    if (routeOf(addressOf(existing)) !== routeOf(address)) loadAddress(existing, address)
    bringForward(existing)
    return existing
  }

  const created = new BrowserWindow(options(address))
  // Keeps timers and animations running at full pace while the window is in the background.
  created.webContents.setBackgroundThrottling(false)
  // Runs before the load, so whatever it attaches to the window is there for the first page.
  prepare?.(created, address)
  loadAddress(created, address)
  return created
}

export function bringForward(target: BrowserWindow): void {
  if (target.isMinimized()) target.restore()
  target.focus()
}

function findWindow(route: RegExp): BrowserWindow | undefined {
  // A window that shows an outside page is passed over, even if its route would fit the pattern.
  return BrowserWindow.getAllWindows().find((candidate) => {
    const address = addressOf(candidate)
    return isLocalAddress(address) && route.test(routeOf(address))
  })
}
