import { useDeferredValue, useState } from 'react'

/** Lines are drawn in blocks of this many, so that most scroll events draw nothing. */
const BLOCK = 4

/** Which of `count` rows or columns of one size are worth drawing, and the space around them. */
export function useVisibleRange(count: number, sizePx: number, viewportPx: number) {
  const [scrolledBlocks, setScrolledBlocks] = useState(0)
  // A jump brings a whole screen of new cells, which React then draws in short tasks.
  const blocks = useDeferredValue(scrolledBlocks)
  const length = Math.ceil(viewportPx / sizePx) + 2 * BLOCK
  const start = Math.max(Math.min(blocks * BLOCK - BLOCK / 2, count - length), 0)
  const end = Math.min(start + length, count)
  return {
    start,
    end,
    beforePx: start * sizePx,
    afterPx: (count - end) * sizePx,
    follow: (scrollPx: number) => setScrolledBlocks(Math.floor(scrollPx / sizePx / BLOCK)),
  }
}
