import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import type { PlaybackHealthSummary } from './healthRecords.ts'
import type { PlaybackHealthInputs, watchPlaybackHealth } from './watchPlaybackHealth.ts'

export interface PlaybackHealth {
  /** The current window's summary so far; `undefined` while no monitor runs. */
  getSnapshot(): PlaybackHealthSummary | undefined
}

/** Logs the health of a live player while `enabled`. The monitor's code loads only then. */
export function usePlaybackHealth({
  enabled,
  ...inputs
}: PlaybackHealthInputs & { readonly enabled: boolean }): PlaybackHealth {
  const watcher = useRef<ReturnType<typeof watchPlaybackHealth>>(undefined)
  const getInputs = useEffectEvent(() => inputs)

  useEffect(() => {
    if (!enabled) return
    let isWanted = true
    import('./watchPlaybackHealth.ts').then(
      ({ watchPlaybackHealth }) => {
        if (isWanted) watcher.current = watchPlaybackHealth(getInputs)
      },
      (error) => console.error("[player] Couldn't load the playback-health monitor", error),
    )
    return () => {
      isWanted = false
      watcher.current?.stop()
    }
  }, [enabled])

  return useMemo(() => ({ getSnapshot: () => watcher.current?.peek() }), [])
}
