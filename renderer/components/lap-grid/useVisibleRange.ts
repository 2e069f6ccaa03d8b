import { useDeferredValue, useState } from 'react'

/** Drawn beyond each edge of the view, so that scrolling seldom shows an empty strip. */
const MARGIN_PX = 150

/** Which of `count` rows or columns of one size are worth drawing, and the space around them. */
export function useVisibleRange(count: number, sizePx: number, viewportPx: number) {
  const [scrolledLines, setScrolledLines] = useState(0)
  // A jump brings a whole screen of new cells, which React then draws in short tasks.
  const firstInView = useDeferredValue(scrolledLines)
  const margin = Math.ceil(MARGIN_PX / sizePx)
  const length = Math.ceil(viewportPx / sizePx) + 2 * margin
  const start = Math.max(Math.min(firstInView - margin, count - length), 0)
  const end = Math.min(start + length, count)
  return {
    start,
    end,
    beforePx: start * sizePx,
    afterPx: (count - end) * sizePx,
    follow: (scrollPx: number) => setScrolledLines(Math.floor(scrollPx / sizePx)),
  }
}
