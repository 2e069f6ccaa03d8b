import type { BrowserWindow } from 'electron'
import { PLAYER_ASPECT_RATIO, type Size } from '../../shared/players/windowGeometry.ts'

/** Window managers round a locked ratio to whole pixels, each in its own way. */
const TOLERANCE_PX = 2

export function getContentSize(target: BrowserWindow): Size {
  const [width = 0, height = 0] = target.getContentSize()
  return { width, height }
}

/** A window can't be asked for its locked ratio, so its shape stands for it. */
export function is16By9(target: BrowserWindow): boolean {
  const { width, height } = getContentSize(target)
  return Math.abs(height - width / PLAYER_ASPECT_RATIO) <= TOLERANCE_PX
}

export function setMaintains16By9(target: BrowserWindow, isMaintained: boolean): void {
  const { width, height } = getContentSize(target)
  target.setAspectRatio(isMaintained ? PLAYER_ASPECT_RATIO : 0)
  // A freed window grows a little, or its shape would still say that it is locked.
  target.setSize(width, Math.round(isMaintained ? width / PLAYER_ASPECT_RATIO : height * 1.03))
}
