// What the rows of both towers have in common.

import type { AutoAnimationPlugin } from '@formkit/auto-animate'
import { useAutoAnimate } from '@formkit/auto-animate/react'
import { type FeedList, listLength } from '../../../shared/liveTiming/feedList.ts'

const ROW_TIMING = { duration: 600, easing: 'ease-in-out' }
const ABSENT = { transform: 'scale(0)', opacity: 0 }
// Without an opacity of its own, so that a dimmed row fades to and from the one that it has.
const PRESENT = { transform: 'scale(1)' }

/** Unlike in the timing window, the zone includes the cars that earlier parts have knocked out. */
export function isInDanger(
  position: number,
  sessionPart: number | undefined,
  noEntries: FeedList<number> | undefined,
): boolean {
  if (!sessionPart) return false
  // Parts count from 1, so this is the size of the next part's field, or of the last.
  const threshold = noEntries?.[Math.min(sessionPart, listLength(noEntries) - 1)]
  return threshold !== undefined && position > threshold
}

/** A ref for the element that holds the rows, which then grow in, shrink out and slide. */
export function useRowAnimation() {
  const [ref] = useAutoAnimate<HTMLTableSectionElement>(animateRow)
  return ref
}

const animateRow: AutoAnimationPlugin = (row, action, from, to) => {
  if (action === 'add') return new KeyframeEffect(row, [ABSENT, PRESENT], ROW_TIMING)
  if (action === 'remove') return new KeyframeEffect(row, [PRESENT, ABSENT], ROW_TIMING)
  if (!from || !to) return new KeyframeEffect(row, [], ROW_TIMING)

  const frameAt = ({
    left,
    top,
    width,
    height,
  }: Record<'left' | 'top' | 'width' | 'height', number>) => ({
    transform: `translate(${left - to.left}px, ${top - to.top}px)`,
    ...(from.width !== to.width && { width: `${width}px` }),
    ...(from.height !== to.height && { height: `${height}px` }),
  })
  return new KeyframeEffect(row, [frameAt(from), frameAt(to)], ROW_TIMING)
}
