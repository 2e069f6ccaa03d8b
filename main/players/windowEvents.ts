/*
 * Listens for new windows and attaches the handlers that a player needs. On a navigation the
 * address is turned into a route, which decides whether the window becomes a square radio player
 * or gets the player's fixed ratio, and whether content protection is set. The remover that is
 * returned only stops further windows from being hooked; those already hooked keep their
 * listeners.
 */
import { app, type BrowserWindow, type Event } from 'electron'
import {
  isPlayerRoute,
  isProtectedPlayerRoute,
  isRadioPlayerRoute,
} from '../../shared/players/playerRoute.ts'
import { PLAYER_ASPECT_RATIO } from '../../shared/players/windowGeometry.ts'
import type { Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { showError } from '../windows/messageBox.ts'
import { routeOf } from '../windows/windowAddress.ts'
import { lockAspectRatio } from '../windows/windowShape.ts'

/** Gives every window that opens from now on its history gestures, and its shape by what it shows. */
export function registerPlayerWindowEvents(): Remover {
  // The setting takes effect at the next start, so a later change mustn't count.
  const protectsContent = globalConfig.hardwareAcceleration === false

  function hook(_event: Event, created: BrowserWindow): void {
    const page = created.webContents
    // Chromium would otherwise slow down the page's timers and animations while the window is in
    // the background.
    page.setBackgroundThrottling(false)
    followHistoryGestures(created)
    // With `once`, a window that fails again on a reload doesn't show the message a second time.
    page.once('preload-error', (_failure, path, error) =>
      showError('Error loading preload script', `${path}\n${error.message}`),
    )
    // Electron doesn't emit this event when only the hash changes within a loaded page, so such a
    // change leaves the window's shape alone.
    page.on('did-navigate', (_navigation, address) =>
      fitToAddress(created, address, protectsContent),
    )
  }

  app.on('browser-window-created', hook)
  return () => void app.removeListener('browser-window-created', hook)
}

function followHistoryGestures(target: BrowserWindow): void {
  // The names are bound at registration and the gesture arrives later, so one function serves both
  // events although they name their directions differently.
  const follow =
    (name: string, back: string, forward: string) => (event: Event, gesture: string) => {
      event.preventDefault()
      console.info(`${name}: ${gesture}`)
      const history = target.webContents.navigationHistory
      if (gesture === back && history.canGoBack()) history.goBack()
      if (gesture === forward && history.canGoForward()) history.goForward()
    }
  target.on('app-command', follow('app-command', 'browser-backward', 'browser-forward'))
  target.on('swipe', follow('swipe', 'left', 'right'))
}

function fitToAddress(target: BrowserWindow, address: string, protectsContent: boolean): void {
  const route = routeOf(address)
  if (isRadioPlayerRoute(route)) {
    // An aspect ratio only takes effect when the user resizes the window.
    const { width, height } = target.getBounds()
    // 1440 by 810 becomes 810 by 810. Taking the shorter side means that neither side grows.
    const side = Math.min(width, height)
    target.setSize(side, side)
    lockAspectRatio(target, 1)
    return
  }
  // False is passed on too, and on other routes the window keeps the protection it has.
  if (isProtectedPlayerRoute(route)) target.setContentProtection(protectsContent)
  // The flag is looked for as plain text in the whole address. It switches off the ratio only and
  // has no effect on the protection above.
  if (isPlayerRoute(route) && !address.includes('maintainAspectRatio=false')) {
    lockAspectRatio(target, PLAYER_ASPECT_RATIO)
  }
}
