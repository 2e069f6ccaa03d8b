import { useLayoutEffect, useRef } from 'react'

const TIMING = { duration: 600, easing: 'ease-in-out' }

/**
 * The ref for an element whose children, named by `keys` in their order and all of one size, fade
 * in and slide to their new places. It measures once for a change of order, and never otherwise.
 */
export function useRowMotion<Parent extends HTMLElement>(keys: readonly string[]) {
  const ref = useRef<Parent>(null)
  const lastKeys = useRef(keys)

  useLayoutEffect(() => {
    const before = lastKeys.current
    lastKeys.current = keys
    if (!ref.current || before.join() === keys.join()) return

    const rows = [...ref.current.children] as HTMLElement[]
    // All reading comes first: an animation started in between would force a new layout each time.
    const places = rows.map(({ offsetLeft, offsetTop }) => ({ x: offsetLeft, y: offsetTop }))
    const wereMoving = rows.map((row) => row.getAnimations().length > 0)
    rows.forEach((row, index) => {
      const from = places[before.indexOf(keys[index] ?? '')]
      const to = places[index]
      if (!from || !to) row.animate([{ opacity: 0, offset: 0 }], TIMING)
      else if (from !== to) slide(row, from.x - to.x, from.y - to.y, wereMoving[index])
    })
  }, [keys])

  return ref
}

function slide(row: HTMLElement, fromX: number, fromY: number, isMoving = false): void {
  const transform = [`translate(${fromX}px, ${fromY}px)`, 'translate(0, 0)']
  // Adding keeps a row that is passed twice from jumping, but only replacing runs off the page's thread.
  row.animate({ transform }, { ...TIMING, composite: isMoving ? 'add' : 'replace' })
}
