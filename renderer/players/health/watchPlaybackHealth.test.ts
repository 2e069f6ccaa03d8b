/*
 * Runs the watcher on fake timers against a stub player and video, and checks the single summary
 * line that one window writes.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { watchPlaybackHealth } from './watchPlaybackHealth.ts'

test('a live player whose sound ends before its picture waits for the network, not for its decoder', () => {
  // Must come before the watcher starts, so that its interval is a fake one.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const log = vi.fn()
  vi.spyOn(console, 'info').mockImplementation(log)
  vi.spyOn(console, 'warn').mockImplementation(log)
  // paused and seeking are left out and read as undefined, which the watcher treats as false.
  const video = Object.assign(new EventTarget(), {
    currentTime: 40,
    playbackRate: 1,
    played: [{}],
    getVideoPlaybackQuality: () => ({ droppedVideoFrames: 0, totalVideoFrames: 0 }),
  })
  const player = Object.assign(new EventTarget(), {
    isDynamic: () => true,
    // The engine calls a buffer of 0.05 s enough, although the element has stopped.
    isBuffering: () => false,
    seekRange: () => ({ start: 0, end: 70 }),
    getVariantTracks: () => [],
    getManifest: () => null,
    getPlayheadTimeAsDate: () => null,
    getBufferedInfo: () => ({
      video: [{ start: 0, end: 52.05 }],
      audio: [{ start: 0, end: 50.05 }],
      total: [{ start: 0, end: 50.05 }],
    }),
  })
  const inputs = {
    playerInstanceRef: { current: { player, video } },
    latencyTracker: { getLiveLatency: () => 20, subscribeToTrackerSeeks: () => () => {} },
    label: 'Camera',
    actualLatency: false,
  }
  const { stop } = watchPlaybackHealth(() => inputs as never)
  onTestFinished(stop)

  // The playhead goes from 40 to 50 and stops, with 0.05 s of audio and 2.05 s of video left. The
  // first sample falls at second 0, so the one at second 30 closes the window.
  for (let second = 0; second <= 31; second++) {
    vi.advanceTimersByTime(1000)
    if (second === 10) video.dispatchEvent(new Event('waiting'))
    else if (second < 10) video.currentTime++
  }
  // Compares all the calls, so an additional stall warning would fail the test too.
  expect(log.mock.calls).toEqual([[expect.stringContaining('stalls 0 decode 1 network')]])
})
