import { useEffect } from 'react'
import useSWR from 'swr'
import type { ListedSetupWindow } from '../../../shared/ipc/setupManager.ts'

const NO_WINDOWS: readonly ListedSetupWindow[] = []

/** The windows that the setup manager knows. Their states can lag: only opening and closing is announced. */
export function useSetupWindows(): readonly ListedSetupWindow[] {
  const { data = NO_WINDOWS, mutate } = useSWR(
    'setupManager/windows',
    () => window.f1rv.setupManager.getWindows(),
    { revalidateOnFocus: false, revalidateOnReconnect: false },
  )
  useEffect(() => window.f1rv.setupManager.onWindowsChanged(() => void mutate()), [mutate])
  return data
}
