/** Longer than a frame of any feed. */
const TOLERANCE_SECONDS = 0.1

/**
 * Makes a paused video show the picture of its position. After two quick seeks to a place that isn't loaded yet,
 * Chromium sometimes shows the next key frame instead, which can be seconds ahead. One more seek mends that.
 */
export function correctPausedPicture(video: HTMLVideoElement, signal: AbortSignal): void {
  let correctedPosition: number | undefined

  function correct(mediaTime: number): void {
    const { currentTime, paused, seeking } = video
    if (!paused || seeking || mediaTime - currentTime < TOLERANCE_SECONDS) return
    // In a gap of the stream there is no better picture.
    if (currentTime === correctedPosition) return
    correctedPosition = currentTime
    video.currentTime = currentTime
  }

  video.addEventListener(
    'seeked',
    () => {
      if (video.paused) video.requestVideoFrameCallback((_now, frame) => correct(frame.mediaTime))
    },
    { signal },
  )
}
