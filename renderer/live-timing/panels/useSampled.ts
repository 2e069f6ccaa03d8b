import { startTransition, useEffect, useEffectEvent, useState } from 'react'

/**
 * `value`, at most `intervalMs` late and changing no more often than that. The new value is rendered
 * as a transition, so a large drawing is built in short tasks.
 */
export function useSampled<Value extends object>(value: Value, intervalMs: number): Value {
  const [sample, setSample] = useState(value)
  const takeSample = useEffectEvent(() => startTransition(() => setSample(value)))
  const isBehind = sample !== value
  useEffect(() => {
    if (!isBehind) return
    const timer = setInterval(takeSample, intervalMs)
    return () => clearInterval(timer)
  }, [isBehind, intervalMs])
  return sample
}
