import { useCallback, useEffect, useRef, useState } from 'react'

const SCROLL_UNPIN_KEYS = new Set([
  'ArrowUp',
  'ArrowDown',
  'PageUp',
  'PageDown',
  'Home',
  'End',
  ' ',
])
const READING_LINE_PX = 96
const END_TOLERANCE_PX = 2

/**
 * The subgroup heading that the user is reading in `content`. A pinned heading stays active until
 * the user scrolls by hand, so that it doesn't matter whether it can reach the top.
 */
export function useActiveSubgroup(
  content: HTMLElement | null,
  anchors: readonly string[],
  isTracking: boolean,
) {
  const [activeIndex, setActiveIndex] = useState(0)
  const isPinned = useRef(false)

  useEffect(() => {
    isPinned.current = false
    if (!content || !isTracking || anchors.length === 0) return

    let frame = 0
    const measure = () => {
      if (!isPinned.current) setActiveIndex(findActiveIndex(content, anchors))
    }
    const measureSoon = () => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(measure)
    }
    const unpin = () => {
      if (!isPinned.current) return
      isPinned.current = false
      measureSoon()
    }

    const listening = new AbortController()
    const options = { passive: true, signal: listening.signal }
    content.addEventListener('scroll', measureSoon, options)
    content.addEventListener('wheel', unpin, options)
    content.addEventListener('touchmove', unpin, options)
    content.addEventListener('keydown', ({ key }) => SCROLL_UNPIN_KEYS.has(key) && unpin(), options)
    // A press on the scroll bar has the scrolling element itself as its target.
    content.addEventListener('pointerdown', ({ target }) => target === content && unpin(), options)
    measure()
    return () => {
      listening.abort()
      cancelAnimationFrame(frame)
    }
  }, [content, anchors, isTracking])

  const pin = useCallback(
    (anchor: string) => {
      isPinned.current = true
      setActiveIndex(Math.max(anchors.indexOf(anchor), 0))
    },
    [anchors],
  )
  return { activeIndex, pin }
}

function findActiveIndex(content: HTMLElement, anchors: readonly string[]): number {
  const { scrollHeight, clientHeight, scrollTop } = content
  const maxScroll = scrollHeight - clientHeight
  if (maxScroll > 0 && scrollTop >= maxScroll - END_TOLERANCE_PX) return anchors.length - 1

  // Over the last screenful the line sinks to the bottom, so that the last headings get their turn.
  const remaining = maxScroll - scrollTop
  const progress =
    maxScroll > 0 ? Math.max(0, 1 - remaining / Math.min(clientHeight, maxScroll)) : 0
  const line =
    content.getBoundingClientRect().top +
    READING_LINE_PX +
    (clientHeight - READING_LINE_PX) * progress
  const index = anchors.findLastIndex((anchor) => {
    const heading = document.getElementById(anchor)
    return heading && heading.getBoundingClientRect().top <= line
  })
  return Math.max(index, 0)
}
