import { useCallback, useSyncExternalStore } from 'react'
import type { SdkPlayer } from './SdkPlayer.ts'

/** Whether there is an engine that has loaded its source. Renders again when that changes. */
export function useIsReady(engine: SdkPlayer | null): boolean {
  const subscribe = useCallback(
    (onReady: () => void) => engine?.listen(() => ({ onReady })) ?? (() => {}),
    [engine],
  )
  return useSyncExternalStore(subscribe, () => engine?.isReady() ?? false)
}
