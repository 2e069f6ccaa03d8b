import type { BrowserWindow } from 'electron'

/** Calls `listener` as a window starts to close and again once it has; a destroyed one only does the second. */
export function onWindowClosing(target: BrowserWindow, listener: () => void): void {
  target.once('close', listener).once('closed', listener)
}
