import { useEffect, useRef } from 'react'

/** Calls `callback` after the first render that isn't blocked, and never again. */
export function useRunOnce(callback: () => void, isBlocked = false): void {
  const hasRun = useRef(false)

  useEffect(() => {
    if (isBlocked || hasRun.current) return
    hasRun.current = true
    callback()
  })
}
