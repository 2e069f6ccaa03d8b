/*
 * Reads this window's stored layout id, lets the shared useLayouts resolve it for the F1 series,
 * and returns the result with a callback that stores another id.
 */
import { useCallback } from 'react'
import type { LiveTimingLayout } from '../../../shared/config/liveTimingLayouts.ts'
import { F1_SERIES } from '../../../shared/liveTiming/engineProtocol.ts'
import { useLayouts } from '../../components/timing-window/useLayouts.ts'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'

/**
 * Stands in when no active layout is found, so callers can read `activeLayout.id` without a check.
 */
const FALLBACK_LAYOUT: LiveTimingLayout = { id: 0, label: 'Timing', type: 'timing-table' }

/** The F1 layouts and this window's choice among them, which a setup saves. */
export function useF1Layouts() {
  const { state, updateState } = useSetupWindowState<{ activeLiveTimingLayoutId: number }>(
    'f1.live-timing.index',
  )
  const { layouts, activeLayout } = useLayouts(F1_SERIES, state.activeLiveTimingLayoutId)
  const chooseLayout = useCallback(
    (activeLiveTimingLayoutId: number) => updateState({ activeLiveTimingLayoutId }),
    [updateState],
  )
  return { layouts, activeLayout: activeLayout ?? FALLBACK_LAYOUT, chooseLayout }
}
