import { type MouseEvent as ReactMouseEvent, useCallback, useEffect, useRef } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import type { Remover } from '../../../shared/remover.ts'

const CONTROLS =
  "button, a[href], input, select, textarea, [role='button'], [role='slider'], [role='switch']"

/** Less than this is a click with an unsteady hand. */
const DRAG_THRESHOLD_PX = 4

/** Lets the user move a frameless window by the element that gets `handleMouseDown`. */
export function useWindowDrag({ ignoreSelector }: { ignoreSelector?: string } = {}) {
  const stopDrag = useRef<Remover>(undefined)

  const stop = useCallback(() => {
    stopDrag.current?.()
    stopDrag.current = undefined
  }, [])

  useHotkeys('escape', stop)
  useEffect(() => stop, [stop])

  const handleMouseDown = useCallback(
    ({ button, target, currentTarget, clientX, clientY }: ReactMouseEvent) => {
      if (button !== 0) return
      stop()
      // React also hands us the events of menus and dialogs, which lie elsewhere in the document.
      if (!(target instanceof Element) || !currentTarget.contains(target)) return
      if (target.closest(CONTROLS) || (ignoreSelector && target.closest(ignoreSelector))) return
      stopDrag.current = followPointer(clientX, clientY, stop)
    },
    [ignoreSelector, stop],
  )

  return { handleMouseDown }
}

function followPointer(startX: number, startY: number, onRelease: () => void): Remover {
  let isMoving = false

  function onMove({ buttons, clientX, clientY }: MouseEvent): void {
    // The button may have been released outside the window, where no event tells us.
    if (!(buttons & 1)) {
      onRelease()
      return
    }
    const distance = Math.max(Math.abs(clientX - startX), Math.abs(clientY - startY))
    if (isMoving || distance < DRAG_THRESHOLD_PX) return
    isMoving = true
    void window.f1rv.window.startMoving()
  }

  window.addEventListener('mousemove', onMove, true)
  window.addEventListener('mouseup', onRelease, true)
  return () => {
    window.removeEventListener('mousemove', onMove, true)
    window.removeEventListener('mouseup', onRelease, true)
    if (isMoving) void window.f1rv.window.stopMoving()
  }
}
