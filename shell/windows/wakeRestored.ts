import type { NativeWindow } from './NativeWindow.ts'
import { waitAWhile } from './waitAWhile.ts'
import type { XWindow } from './XWindow.ts'

/** How long Chromium may take to notice by itself. */
const GRACE_MS = 150

/**
 * Some window managers restore a minimised window in such a way that Chromium gives it no keys until it is focused
 * once more. One that they restore to full screen it even goes on taking for minimised.
 */
export function wakeWhenRestored(native: NativeWindow): void {
  const { x, target } = native
  if (!x) return
  // This fails only for a window that has just closed.
  x.onRestored(() => wake(native, x).catch(() => {}))
  target.session.once('detached', () => x.stopEvents())
}

async function wake(native: NativeWindow, x: XWindow): Promise<void> {
  // Of several windows that come back together, one gets the focus.
  const isActive = await waitAWhile(() => x.isActive())
  const hasNoticed = async () => (await native.read()).state !== 'minimized'
  if ((await x.hasState('FULLSCREEN')) && !(await waitAWhile(hasNoticed, GRACE_MS))) {
    await waitAWhile(async () => {
      await x.showFullScreen(false)
      return hasNoticed()
    })
    await x.showFullScreen(true)
    native.emit('change')
  }
  if (isActive) await native.focus()
}
