/** Pauses a video, also one that is still loading and would otherwise start by itself. */
export function pauseVideo(video: HTMLVideoElement): void {
  if (video.readyState === 0) video.autoplay = false
  video.pause()
}

export function playVideo(video: HTMLVideoElement): Promise<void> {
  video.autoplay = true
  return video.play()
}
