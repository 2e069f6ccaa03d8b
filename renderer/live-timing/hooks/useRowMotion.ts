import type { AutoAnimationPlugin } from '@formkit/auto-animate'
import { useAutoAnimate } from '@formkit/auto-animate/react'

const TIMING = { duration: 600, easing: 'ease-in-out' }

const moveRow: AutoAnimationPlugin = (row, action, from, to) => {
  if (action !== 'remain' || !from || !to) {
    return new KeyframeEffect(row, { opacity: action === 'remove' ? [1, 0] : [0, 1] }, TIMING)
  }
  const oldPlace = `translate(${from.left - to.left}px, ${from.top - to.top}px)`
  return new KeyframeEffect(row, { transform: [oldPlace, 'none'] }, TIMING)
}

/** The ref for an element whose children fade in and out, and slide when they change places. */
export function useRowMotion<Parent extends Element>() {
  const [ref] = useAutoAnimate<Parent>(moveRow)
  return ref
}
