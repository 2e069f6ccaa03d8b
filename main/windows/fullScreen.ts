/*
 * Hides from callers that a window can have one of two full screen modes. A marked window is read
 * and switched through the simple mode, any other through the ordinary one, so a window must be
 * marked before its state is first asked for or changed.
 */
import type { BrowserWindow } from 'electron'

// A macOS window with square corners can't enter the ordinary full screen.
const simpleFullScreenWindows = new WeakSet<BrowserWindow>()

export function markSimpleFullScreenWindow(target: BrowserWindow): void {
  simpleFullScreenWindows.add(target)
}

export function usesSimpleFullScreen(target: BrowserWindow): boolean {
  return simpleFullScreenWindows.has(target)
}

export function isWindowFullScreen(target: BrowserWindow): boolean {
  return usesSimpleFullScreen(target) ? target.isSimpleFullScreen() : target.isFullScreen()
}

export function setWindowFullScreen(target: BrowserWindow, isFullScreen: boolean): void {
  if (usesSimpleFullScreen(target)) target.setSimpleFullScreen(isFullScreen)
  else target.setFullScreen(isFullScreen)
}

/** Returns the new state. */
export function toggleWindowFullScreen(target: BrowserWindow): boolean {
  const isFullScreen = !isWindowFullScreen(target)
  setWindowFullScreen(target, isFullScreen)
  // The wanted state is returned instead of being read back, because macOS enters and leaves
  // ordinary full screen asynchronously.
  return isFullScreen
}
