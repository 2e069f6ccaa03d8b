import type { Remover } from '../../../shared/remover.ts'

const HAVE_CURRENT_DATA = 2

/** Tells how many seconds each seek of `video` goes, but for the engine's to its starting point. */
export function onJump(video: HTMLVideoElement, listener: (seconds: number) => void): Remover {
  let lastTime = video.currentTime
  let hasShownPicture = video.readyState >= HAVE_CURRENT_DATA

  const handlers = {
    emptied() {
      hasShownPicture = false
    },
    loadeddata() {
      hasShownPicture = true
    },
    timeupdate() {
      // The seek bar pauses first, and that update arrives when the new time is already set.
      if (!video.seeking) lastTime = video.currentTime
    },
    seeking() {
      const seconds = video.currentTime - lastTime
      lastTime = video.currentTime
      if (hasShownPicture) listener(seconds)
    },
  }

  const listening = new AbortController()
  for (const [type, handler] of Object.entries(handlers)) {
    video.addEventListener(type, handler, { signal: listening.signal })
  }
  return () => listening.abort()
}
