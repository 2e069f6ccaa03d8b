import type { BrowserWindow } from 'electron'
import type { WindowState } from '../../shared/ipc/setupManager.ts'
import { globalConfig } from '../config/store.ts'
import { isWindowFullScreen, setWindowFullScreen } from '../windows/fullScreen.ts'
import { toReachableBounds } from '../windows/reachableBounds.ts'

/** A window that has just moved to a display of another scale gets its size only the second time. */
const SECOND_PLACEMENT_DELAY_MS = 50

/** Applies a saved geometry, except the aspect ratio: that is locked for players only. */
export function setWindowState(target: BrowserWindow, state: WindowState): void {
  const bounds = toReachableBounds(state.bounds)
  // A window that is reused ignores new bounds while it is in one of these states.
  if (target.isMinimized()) target.restore()
  if (isWindowFullScreen(target)) setWindowFullScreen(target, false)
  if (target.isMaximized()) target.unmaximize()

  target.setBounds(bounds)
  setWindowFullScreen(target, state.isFullScreen)
  target.setAlwaysOnTop(state.isAlwaysOnTop, globalConfig.alwaysOnTopLevel)
  if (state.isMaximized) target.maximize()

  // Setting the bounds again would take the window out of either state.
  if (state.isMaximized || state.isFullScreen) return
  setTimeout(() => {
    try {
      target.setBounds(bounds)
    } catch (error) {
      console.error('Failed to set window bounds:', error)
    }
  }, SECOND_PLACEMENT_DELAY_MS)
}
