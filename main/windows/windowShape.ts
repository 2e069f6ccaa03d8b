import type { BrowserWindow } from 'electron'
import { PLAYER_ASPECT_RATIO, type Size } from '../../shared/players/windowGeometry.ts'

/** The shell can't be asked for a window's locked ratio. */
const lockedRatios = new WeakMap<BrowserWindow, number>()

export function getContentSize(target: BrowserWindow): Size {
  const [width = 0, height = 0] = target.getContentSize()
  return { width, height }
}

/** Keeps the window's shape while the user resizes it. A ratio of 0 frees it. */
export function lockAspectRatio(target: BrowserWindow, ratio: number): void {
  target.setAspectRatio(ratio)
  lockedRatios.set(target, ratio)
}

/** Whether the window is locked at 16:9, whatever shape it has now, as in full screen. */
export function is16By9(target: BrowserWindow): boolean {
  return lockedRatios.get(target) === PLAYER_ASPECT_RATIO
}

export function setMaintains16By9(target: BrowserWindow, isMaintained: boolean): void {
  const { width, height } = getContentSize(target)
  lockAspectRatio(target, isMaintained ? PLAYER_ASPECT_RATIO : 0)
  // A freed window grows a little, so that the user sees that it is free.
  target.setSize(width, Math.round(isMaintained ? width / PLAYER_ASPECT_RATIO : height * 1.03))
}
