/** Holds while the source is still loading, too: it would otherwise start to play by itself. */
export function pauseVideo(video: HTMLVideoElement): void {
  const isLoading = video.readyState === 0
  if (isLoading) video.autoplay = false
  video.pause()
}

export function playVideo(video: HTMLVideoElement): Promise<void> {
  video.autoplay = true
  return video.play()
}
