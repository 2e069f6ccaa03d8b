/*
 * Takes the transparency setting as it was at mount and, on toggle, saves the opposite value and
 * then reopens the windows of the given type.
 */
import { useState } from 'react'
import type { SetupWindowType } from '../../../shared/ipc/setupManager.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** The props of `TransparentWindowFrame` for a track map of any series. */
export function useTrackMapTransparency(windowType: SetupWindowType) {
  const { config, updateConfig } = useConfig()
  // State keeps the first render's value, so an already mounted window doesn't change when the
  // setting does.
  const [isTransparent] = useState(config.telemetryTrackMapTransparent)

  async function onToggle(): Promise<void> {
    await updateConfig((latest) => ({
      telemetryTrackMapTransparent: !latest.telemetryTrackMapTransparent,
    }))
    await window.f1rv.setupManager.reopenWindowsOfType(windowType)
  }

  return { isTransparent, onToggle }
}
