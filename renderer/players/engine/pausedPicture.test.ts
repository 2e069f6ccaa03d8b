/*
 * Fires "seeked" on a stub video that shows a frame of a fixed time, and counts the seeks that the
 * correction answers with.
 */
import { expect, test, vi } from 'vitest'
import { correctPausedPicture } from './pausedPicture.ts'

test.each([
  ['of a later moment is replaced by one more seek', true, 840, 1],
  ['of its position stays', true, 838.75, 0],
  ['is left alone while the video plays', false, 840, 0],
])('a picture %s', (_outcome, paused, mediaTime, expectedSeeks) => {
  const seek = vi.fn()
  const video = Object.assign(new EventTarget(), {
    paused,
    seeking: false,
    requestVideoFrameCallback: (show: (now: number, frame: object) => void) =>
      show(0, { mediaTime }),
  })
  // Seeks don't move the stub: it stays at 838.76, as in a gap. A frame at 840 is 1.24 s ahead,
  // beyond the tolerance.
  Object.defineProperty(video, 'currentTime', { get: () => 838.76, set: seek })
  correctPausedPicture(video as unknown as HTMLVideoElement, AbortSignal.timeout(10_000))

  // It is the same picture after the second seek where the stream has a gap.
  for (let seeked = 0; seeked < 3; seeked++) video.dispatchEvent(new Event('seeked'))
  expect(seek.mock.calls).toEqual(Array(expectedSeeks).fill([838.76]))
})
