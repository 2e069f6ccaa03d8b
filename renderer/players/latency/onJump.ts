import type { Remover } from '../../../shared/remover.ts'
import type { PlayerHandle } from './liveLatency.ts'

const HAVE_CURRENT_DATA = 2
/** The engine sends these right after it has moved the playhead, before the element's "seeking". */
const ENGINE_SEEK_EVENTS = ['gapjumped', 'stalldetected']

/**
 * Reports how many seconds each seek goes. The engine's seek to its starting point is left out, and
 * its jumps over gaps and stalls count as 0 seconds.
 */
export function onJump(
  { player, video }: PlayerHandle,
  listener: (seconds: number) => void,
): Remover {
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
  const excuseSeek = () => {
    lastTime = video.currentTime
  }
  for (const type of ENGINE_SEEK_EVENTS) player.addEventListener(type, excuseSeek)
  return () => {
    listening.abort()
    for (const type of ENGINE_SEEK_EVENTS) player.removeEventListener(type, excuseSeek)
  }
}
