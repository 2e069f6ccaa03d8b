import { useEffect } from 'react'
import useSWR, { useSWRConfig } from 'swr'
import type { Layout } from '../../../shared/ipc/player.ts'

const NO_LAYOUTS: readonly Layout[] = []
/** A dialog that opens always reads afresh, however recent the last read is. */
const FRESH = { dedupingInterval: 0, keepPreviousData: true }

/** The saved layouts, read while `isNeeded`. Undefined until the first read has ended. */
export function useSavedLayouts(isNeeded: boolean) {
  // Closing the error box of a damaged file gives the focus back, which mustn't raise the box again.
  const wasRefused = useSWRConfig().cache.get('layouts')?.data === null
  const { data, mutate } = useSWR(
    isNeeded ? 'layouts' : null,
    () => window.f1rv.layouts.getLayouts(),
    { ...FRESH, revalidateOnFocus: !wasRefused, revalidateOnReconnect: false },
  )
  return { layouts: data === null ? NO_LAYOUTS : data?.layouts, refresh: mutate }
}

/** The saved setups, read while `isNeeded`. Undefined until the first read has ended. */
export function useSavedSetups(isNeeded: boolean) {
  const { data, mutate } = useSWR(
    isNeeded ? 'setupManager/setups' : null,
    () => window.f1rv.setupManager.getSetups(),
    FRESH,
  )
  return { setups: data, refresh: mutate }
}

/** How many windows a layout would hold. */
export function usePlayerCount(isNeeded = true): number | undefined {
  return useOpenWindows(isNeeded, 'windowstate', window.f1rv.layouts.getWindowState)?.length
}

/** How many windows a setup would hold. */
export function useSetupWindowCount(isNeeded: boolean): number | undefined {
  const { getSetup } = window.f1rv.setupManager
  return useOpenWindows(isNeeded, 'setupManager/setup', getSetup)?.windows.length
}

function useOpenWindows<Answer>(isNeeded: boolean, key: string, read: () => Promise<Answer>) {
  const { data, mutate } = useSWR(isNeeded ? key : null, () => read(), FRESH)
  useEffect(() => window.f1rv.setupManager.onWindowsChanged(() => void mutate()), [mutate])
  return data
}
