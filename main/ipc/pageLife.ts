import type { WebContents } from 'electron'
import type { Remover } from '../../shared/remover.ts'

// One set of listeners for each page, however many wait on it.
const waitingByPage = new WeakMap<WebContents, Set<() => void>>()

/**
 * Calls `listener` once, when the document that `page` shows now is gone: reloaded, replaced,
 * crashed or closed. A change of route keeps the document.
 */
export function onPageGone(page: WebContents, listener: () => void): Remover {
  const waiting = waitingByPage.get(page) ?? watch(page)
  waiting.add(listener)
  return () => void waiting.delete(listener)
}

function watch(page: WebContents): Set<() => void> {
  const waiting = new Set<() => void>()
  function tellAll(): void {
    const listeners = [...waiting]
    waiting.clear()
    for (const listener of listeners) listener()
  }
  page.on('did-navigate', tellAll)
  page.on('render-process-gone', tellAll)
  page.on('destroyed', tellAll)
  waitingByPage.set(page, waiting)
  return waiting
}
