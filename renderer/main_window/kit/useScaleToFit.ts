import { type RefObject, useLayoutEffect, useState } from 'react'

/** The scale, at most 1, at which content of a fixed size fits the box; 0 until that is measured. */
export function useScaleToFit(
  boxRef: RefObject<HTMLElement | null>,
  contentWidth: number,
  contentHeight: number,
): number {
  const [scale, setScale] = useState(0)

  useLayoutEffect(() => {
    const box = boxRef.current
    if (!box) return

    const measure = () => {
      const { clientWidth, clientHeight } = box
      if (clientWidth === 0 || clientHeight === 0) return
      setScale(Math.min(clientWidth / contentWidth, clientHeight / contentHeight, 1))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    return () => observer.disconnect()
  }, [boxRef, contentWidth, contentHeight])

  return scale
}
