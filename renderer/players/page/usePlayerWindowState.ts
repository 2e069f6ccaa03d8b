import { useEffect, useMemo } from 'react'
import type { PlayerWindowState } from '../../../shared/players/records.ts'
import { getObcDriverInfo } from '../../../shared/players/streamData.ts'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import type { PlayerContent } from './usePlayerContent.ts'

export type PlayerWindow = ReturnType<typeof usePlayerWindowState>

/** Makes the window part of setups, with the stream that it shows once that is known. */
export function usePlayerWindowState({ stream, streamData, contentDetails }: PlayerContent) {
  const live = contentDetails?.metadata?.contentSubtype === 'LIVE'
  const identity = useMemo(
    () => streamData && { streamData, driverData: getObcDriverInfo(stream), live },
    [stream, streamData, live],
  )
  const { state, updateState } = useSetupWindowState<PlayerWindowState>('f1tv.player', identity)

  // A window that was switched to this stream still has the state of the previous one. Defaults
  // only set values, so they can't remove the previous stream's driver.
  useEffect(() => {
    if (identity) updateState(identity)
  }, [identity, updateState])

  return { state, updateState }
}
