/*
 * Runs `useTelemetryFrames` on fake timers and compares the frames that come to be shown, and
 * their durations, with an expected list. `renderFrames` mounts the hook and returns `watch`,
 * which moves time on, and `rerender`, which delivers the next batch or clock. Times are
 * milliseconds from `START`, in the batches as in the expectations.
 */
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { TimedFrame } from './timeframes.ts'
import { type TelemetryFramesOptions, useTelemetryFrames } from './useTelemetryFrames.ts'

type Props = Omit<TelemetryFramesOptions<TimedFrame>, 'interval'>

const START = Date.UTC(2025, 6, 6, 14)
const INTERVAL_MS = 100
const REPLAY_CLOCK: SeriesClock = {
  mode: 'replay',
  speed: 1,
  paused: false,
  systemTime: START,
  offset: 0,
  startTime: START,
}
const batch = (...times: number[]) => times.map((ms) => ({ Utc: new Date(START + ms).toJSON() }))

beforeEach(() => void vi.useFakeTimers({ now: START }))
// Unmounting comes first because it clears the hook's intervals; the count then proves that none
// was left running. It has to be read while the fake timers are still in place.
afterEach(() => {
  cleanup()
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

function renderFrames(initialProps: Props) {
  const { result, rerender } = renderHook(
    (props: Props) => useTelemetryFrames({ interval: INTERVAL_MS, ...props }),
    { initialProps },
  )
  /** Each frame that comes to be shown within that time, as [its time, its duration]. */
  function watch(spanMs: number): number[][] {
    const shown = []
    // Steps of one interval let each look of the hook be seen by itself; a longer step could pass
    // over a frame.
    for (let passedMs = 0; passedMs < spanMs; passedMs += INTERVAL_MS) {
      const before = result.current.timeframe
      act(() => void vi.advanceTimersByTime(INTERVAL_MS))
      const now = result.current.timeframe
      if (now && now !== before) shown.push([now.ts - START, now.duration])
    }
    return shown
  }
  return { watch, rerender }
}

test('live, batches are shown frame by frame at their own pace, a second behind', () => {
  // The frames are 30 s old by the system clock, so showing them can't depend on their times
  // matching it.
  vi.setSystemTime(START + 30_000)
  const { watch, rerender } = renderFrames({ frames: batch(0, 300, 600) })
  expect(watch(900)).toEqual([[0, 600]])
  rerender({ frames: batch(900, 1300) })
  // The same batch again, as every publication of the state brings it.
  expect(watch(400)).toEqual([])
  rerender({ frames: batch(900, 1300) })
  expect(watch(3000)).toEqual([
    [600, 300],
    [900, 300],
    [1300, 400],
  ])
})

test('after a jump the new frames are shown at once, not behind the old lateness', () => {
  const { watch, rerender } = renderFrames({ frames: batch(0, 300) })
  watch(200)
  rerender({ frames: batch(-60_000, -59_700, -59_400) })
  expect(watch(2000)).toEqual([
    [-60_000, 600],
    [-59_400, 300],
  ])
})

test('a replay shows the frame at the playhead, for as long as it lasts at that speed', () => {
  // At speed 2, the 400 ms from frame 0 to 400 last 200 ms, and the 800 ms up to 1200 last 400 ms.
  const clock = { ...REPLAY_CLOCK, speed: 2 }
  const { watch, rerender } = renderFrames({ frames: batch(0, 400), clock })
  rerender({ frames: batch(1200), clock })
  expect(watch(2000)).toEqual([
    [0, 200],
    [400, 400],
    [1200, 300],
  ])

  // With the clock paused, the playhead stays on one frame, whose 250 ms is the gap to the next.
  const sought = { ...clock, paused: true, speed: 1, offset: -20_100 }
  rerender({ frames: batch(-20_000, -19_750), clock: sought })
  expect(watch(2000)).toEqual([[-20_000, 250]])
})

test("a fast replay doesn't fill the log, and a live feed after it is shown at once", () => {
  const warn = vi.spyOn(console, 'warn').mockClear()
  const clock = { ...REPLAY_CLOCK, speed: 16 }
  const { watch, rerender } = renderFrames({ frames: batch(0), clock })
  // An interval of 100 ms at speed 16 covers 1600 ms of track time, so each batch lies one step
  // further on.
  for (let ms = 1600; ms < 30_000; ms += 1600) {
    watch(INTERVAL_MS)
    rerender({ frames: batch(ms), clock })
  }
  expect(warn).not.toHaveBeenCalled()

  rerender({ frames: batch(90_000), clock: { ...REPLAY_CLOCK, mode: 'live' } })
  expect(watch(INTERVAL_MS)).toEqual([[90_000, 600]])
})
