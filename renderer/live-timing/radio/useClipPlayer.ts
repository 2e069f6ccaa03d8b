/*
 * Plays one radio clip at a time across all windows. The chosen clip is state, and an effect that
 * follows it announces the start, fetches the clip and plays it. Another choice, a start
 * elsewhere, a new session and unmounting all end in the effect's cleanup, where one abort signal
 * stops the fetch, the sound and the channel.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { fetchRadioClip } from '../feed/fetchReplayLiveTimingData.ts'

const CLIP_STARTED = 'team-radio-clip-started'

interface ChosenClip {
  readonly sessionPath: string
  readonly path: string
}

/** Plays one clip at a time in all windows. `toggle` starts a clip in place of any other, or stops it. */
export function useClipPlayer(sessionPath: string) {
  const notifications = useNotifications()
  const [chosen, setChosen] = useState<ChosenClip>()
  // A clip chosen in another session counts as not playing, so a change of session stops it.
  const playingPath = chosen?.sessionPath === sessionPath ? chosen.path : undefined

  const reportFailure = useEffectEvent((error: unknown) => {
    console.warn("[team radio] couldn't play a clip:", error)
    notifications.enqueue("This radio message couldn't be played", { variant: 'error' })
  })

  useEffect(() => {
    if (!playingPath) return
    const stopping = new AbortController()
    const { signal } = stopping
    const windows = new BroadcastChannel(CLIP_STARTED)
    // A channel object doesn't receive its own messages, so this stops every other player and not
    // the one that is starting.
    windows.postMessage(undefined)
    windows.onmessage = () => setChosen(undefined)
    signal.addEventListener('abort', () => windows.close())
    // The choice is cleared after the end or a failure, but not after an abort, when the next clip
    // may already be chosen and would be wiped out.
    void fetchRadioClip(sessionPath, playingPath, signal)
      .then((clip) => playToEnd(clip, signal))
      .catch((error) => signal.aborted || reportFailure(error))
      .then(() => signal.aborted || setChosen(undefined))
    return () => stopping.abort()
  }, [sessionPath, playingPath])

  return {
    playingPath,
    toggle: (path: string) => setChosen(path === playingPath ? undefined : { sessionPath, path }),
  }
}

async function playToEnd(clip: Blob, signal: AbortSignal): Promise<void> {
  // The abort may have come once the clip was fetched; leaving here means that no audio or object
  // URL is created.
  signal.throwIfAborted()
  const audio = new Audio(URL.createObjectURL(clip))
  try {
    // An abort resolves the promise and doesn't reject it, so stopping isn't an error, and the
    // cleanup below runs in each case.
    await new Promise((resolve, reject) => {
      audio.addEventListener('ended', resolve)
      audio.addEventListener('error', () => reject(audio.error))
      signal.addEventListener('abort', resolve)
      audio.play().catch(reject)
    })
  } finally {
    audio.pause()
    URL.revokeObjectURL(audio.src)
  }
}
