import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { getCurrentTime, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import {
  frameAtTime,
  mergeFrames,
  type ReceivedFrame,
  type TimedFrame,
  type Timeframe,
} from './timeframes.ts'
import { useTimeframes } from './useTimeframes.ts'

/** Six looks a second: a little more often than cars report. */
export const TELEMETRY_FRAME_INTERVAL_MS = 166

export interface TelemetryFramesOptions<Frame> {
  readonly interval: number
  /** The latest batch, such as `state.CarData?.Entries`. */
  readonly frames: readonly Frame[] | undefined
  readonly clock?: SeriesClock
}

/** The frame to show now: the one at the playhead in a replay, otherwise one by one in real time. */
export function useTelemetryFrames<Frame extends TimedFrame>({
  interval,
  frames,
  clock,
}: TelemetryFramesOptions<Frame>): { readonly timeframe: Timeframe<Frame> | undefined } {
  const { timeframe: queuedFrame, pushTimeframes } = useTimeframes<Frame>({ interval })
  const buffer = useRef<ReceivedFrame<Frame>[]>([])
  const [replayFrame, setReplayFrame] = useState<Timeframe<Frame>>()
  const isReplay = clock?.mode === 'replay'

  const takeBatch = useEffectEvent(() => {
    const addedAt = Date.now()
    const batch = (frames ?? [])
      .map((frame) => ({ frame, ts: Date.parse(frame.Utc), addedAt }))
      .filter(({ ts }) => !Number.isNaN(ts))
    if (batch.length === 0) return
    // The queue keeps real time: in a fast replay it would warn of a gap several times a second.
    if (!isReplay || !replayFrame) pushTimeframes(...batch)
    buffer.current = mergeFrames(buffer.current, batch)
  })
  // Every publication brings a new list; only its first time tells whether it is a new batch.
  const batchUtc = frames?.[0]?.Utc
  useEffect(() => {
    if (batchUtc) takeBatch()
  }, [batchUtc])

  const followPlayhead = useEffectEvent(() => {
    const next = clock && frameAtPlayhead(buffer.current, clock)
    if (!next || (next.ts === replayFrame?.ts && next.duration === replayFrame.duration)) return
    setReplayFrame(next)
  })
  useEffect(() => {
    if (!isReplay) {
      setReplayFrame(undefined)
      return
    }
    const timer = setInterval(() => followPlayhead(), interval)
    return () => clearInterval(timer)
  }, [isReplay, interval])

  return { timeframe: (isReplay ? replayFrame : undefined) ?? queuedFrame }
}

function frameAtPlayhead<Frame>(
  buffer: readonly ReceivedFrame<Frame>[],
  clock: SeriesClock,
): Timeframe<Frame> | undefined {
  const trackTime = getCurrentTime(clock)
  const current = trackTime === undefined ? undefined : frameAtTime(buffer, trackTime)
  const speed = clock.speed > 0 ? clock.speed : 1
  return current && { ...current, duration: Math.round(current.duration / speed) }
}
