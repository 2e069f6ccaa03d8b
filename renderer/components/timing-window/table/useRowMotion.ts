import { useLayoutEffect, useRef } from 'react'

const TIMING = { duration: 600, easing: 'ease-in-out' }

/**
 * The ref for an element whose children, named by `keys` in their order and all of one size, fade
 * in and slide to their new places. Table rows that leave also fade out. The hook measures once for
 * a change of order, and never otherwise.
 */
export function useRowMotion<Parent extends HTMLElement>(keys: readonly string[]) {
  const ref = useRef<Parent>(null)
  const last = useRef<{ keys: readonly string[]; rows: readonly HTMLElement[] }>(undefined)

  useLayoutEffect(() => {
    const parent = ref.current
    const before = last.current
    if (!parent || before?.keys.join() === keys.join()) return
    const rows = [...parent.querySelectorAll<HTMLElement>(':scope > :not([inert])')]
    last.current = { keys, rows }
    if (!before) return

    // Rows that are still fading may stand in front of new ones, so they go at once.
    for (const row of parent.querySelectorAll(':scope > [inert]')) row.remove()
    // React has removed the rows that left. They return at the end, where they move nobody.
    const leavers = before.rows.filter((row) => row.tagName === 'TR' && !rows.includes(row))
    parent.append(...leavers)

    // All reading comes first: an animation started in between would force a new layout each time.
    const all = [...rows, ...leavers]
    const places = all.map(({ offsetLeft, offsetTop }) => ({ x: offsetLeft, y: offsetTop }))
    const wereMoving = rows.map((row) => row.getAnimations().length > 0)
    all.forEach((row, index) => {
      const from = places[before.rows.indexOf(row)]
      const to = places[index]
      if (!from || !to) row.animate([{ opacity: 0, offset: 0 }], TIMING)
      else if (index >= rows.length) fadeOut(row, from.y - to.y)
      else if (from !== to) slide(row, from.x - to.x, from.y - to.y, wereMoving[index])
    })
  }, [keys])

  return ref
}

function fadeOut(row: HTMLElement, offsetY: number): void {
  row.setAttribute('inert', '')
  row.setAttribute('aria-hidden', 'true')
  row.removeAttribute('data-driver')
  row.style.transform = `translateY(${offsetY}px)`
  row.animate({ opacity: 0 }, TIMING).onfinish = () => row.remove()
}

function slide(row: HTMLElement, fromX: number, fromY: number, isMoving = false): void {
  const transform = [`translate(${fromX}px, ${fromY}px)`, 'translate(0, 0)']
  // Adding keeps a row that is passed twice from jumping, but only replacing runs off the page's thread.
  row.animate({ transform }, { ...TIMING, composite: isMoving ? 'add' : 'replace' })
}
