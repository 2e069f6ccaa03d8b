import { useEffect, useRef, useState } from 'react'

/** Counts from the whole number shown so far to `target`; without a duration it is there at once. */
export function useGlidingNumber(target: number, durationMs: number): number {
  const [shown, setShown] = useState(target)
  const latest = useRef(target)

  useEffect(() => {
    const from = latest.current
    if (durationMs <= 0) {
      latest.current = target
      return
    }
    const startedAt = performance.now()
    let request = requestAnimationFrame(function step() {
      const progress = Math.min((performance.now() - startedAt) / durationMs, 1)
      latest.current = Math.round(from + (target - from) * progress)
      setShown(latest.current)
      if (progress < 1) request = requestAnimationFrame(step)
    })
    return () => cancelAnimationFrame(request)
  }, [target, durationMs])

  return durationMs > 0 ? shown : target
}
