import { useEffect, useState } from 'react'
import { sleep } from '../../shared/deadline.ts'
import {
  extrapolateLiveTimingTrackTime,
  type LiveTimingClock,
} from '../../shared/liveTiming/clock.ts'
import { overlayLiveTimingTopics } from '../../shared/liveTiming/overlayTopics.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { useClockReading } from '../components/timing/useClockReading.ts'

const POLL_INTERVAL_MS = 300
const REQUEST_TIMEOUT_MS = 5000
const TIME_STEP_MS = 100

export const usePolledClock = () => usePolled(fetchLiveTimingClock)
export const usePolledState = () => usePolled(fetchLiveTimingState)

/** The time at the track, which runs on between polls; this computer's time without a clock. */
export function useLiveTimingCurrentTime(clock: LiveTimingClock | undefined): number {
  return useClockReading(() => {
    const time = clock ? extrapolateLiveTimingTrackTime(clock) : Date.now()
    return time - (time % TIME_STEP_MS)
  })
}

/**
 * The latest successful answer. This is a plain loop, with one request at a time: an overlay waits
 * for hours on a hidden page, where a cache that backs off after failures would go to sleep.
 */
function usePolled<Value>(fetchValue: () => Promise<Value>): Value | undefined {
  const [value, setValue] = useState<Value>()
  useEffect(() => {
    let isStopped = false
    async function poll(): Promise<void> {
      while (!isStopped) {
        const interval = sleep(POLL_INTERVAL_MS)
        // Failures are normal while no timing runs, and a broadcast must never show one.
        await fetchValue().then(setValue, () => {})
        await interval
      }
    }
    void poll()
    return () => {
      isStopped = true
    }
  }, [fetchValue])
  return value
}

function fetchLiveTimingClock(): Promise<LiveTimingClock> {
  return fetchRecord('/api/v2/live-timing/clock', 'Failed to fetch live timing clock')
}

function fetchLiveTimingState(): Promise<F1LiveTimingState> {
  const path = `/api/v2/live-timing/state/${overlayLiveTimingTopics.join(',')}`
  return fetchRecord(path, 'Failed to fetch live timing data')
}

async function fetchRecord<Value>(path: string, failure: string): Promise<Value> {
  const response = await fetch(path, { signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) })
  if (!response.ok) throw new Error(failure)
  return response.json()
}
