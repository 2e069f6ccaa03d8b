import { useCallback, useEffect, useState } from 'react'
import { FrameQueue, type ReceivedFrame, type Timeframe } from './timeframes.ts'

/** Shows pushed frames one by one in real time, looking every `interval` ms (the first one given). */
export function useTimeframes<Frame>({ interval }: { readonly interval: number }) {
  const [queue] = useState(() => new FrameQueue<Frame>())
  const [intervalMs] = useState(interval)
  const [timeframe, setTimeframe] = useState<Timeframe<Frame>>()

  useEffect(() => {
    const timer = setInterval(() => {
      const next = queue.advance(Date.now())
      if (next) setTimeframe(next)
    }, intervalMs)
    return () => clearInterval(timer)
  }, [queue, intervalMs])

  const pushTimeframes = useCallback(
    (...frames: ReceivedFrame<Frame>[]) => queue.push(frames, Date.now()),
    [queue],
  )
  return { timeframe, timeframes: queue.frames, pushTimeframes }
}
