/*
 * Moves a window along with the pointer, either by handing the drag to the system or by reading
 * the pointer on a timer. The manual way places the window at its starting bounds plus the whole
 * distance travelled, so rounding errors don't add up. Each manual drag has one entry in a map,
 * whose remover ends both the timer and the watch on the page.
 */
import { type BrowserWindow, screen } from 'electron'
import { clamp } from '../../shared/numbers.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { onPageGone } from '../ipc/pageLife.ts'
import { startNativeDrag } from './nativeDrag.ts'

const MIN_TICKS_PER_SECOND = 60
const MAX_TICKS_PER_SECOND = 144

const runningDrags = new Map<BrowserWindow, Remover>()

/** Moves a frameless window with the pointer, until its page says stop or is gone and can't. */
export function startWindowDrag(target: BrowserWindow): void {
  if (runningDrags.has(target)) return
  if (globalConfig.experimentalNativeWindowDragEnabled && startNativeDrag(target)) return

  const bounds = target.getBounds()
  const start = screen.getCursorScreenPoint()
  let last = start
  target.moveTop()
  if (!target.isFocused()) target.focus()

  function followPointer(): void {
    const pointer = screen.getCursorScreenPoint()
    if (pointer.x === last.x && pointer.y === last.y) return
    last = pointer
    try {
      // With its size, which otherwise creeps on scaled displays.
      target.setBounds({
        ...bounds,
        x: bounds.x + pointer.x - start.x,
        y: bounds.y + pointer.y - start.y,
      })
    } catch {
      // Moving a destroyed window throws, and without this the timer would go on failing.
      stopWindowDrag(target)
    }
  }

  const { displayFrequency } = screen.getPrimaryDisplay()
  // A 30 Hz display still gets 60 ticks a second, and a 240 Hz one gets 144, about one every 6.9
  // ms.
  const rate = clamp(displayFrequency, MIN_TICKS_PER_SECOND, MAX_TICKS_PER_SECOND)
  const timer = setInterval(followPointer, 1000 / rate)
  const stopWatching = onPageGone(target.webContents, () => stopWindowDrag(target))
  runningDrags.set(
    target,
    joinRemovers(() => clearInterval(timer), stopWatching),
  )
}

export function stopWindowDrag(target: BrowserWindow): void {
  // A native drag has no entry here, so stopping it, or stopping twice, does nothing.
  runningDrags.get(target)?.()
  runningDrags.delete(target)
}
