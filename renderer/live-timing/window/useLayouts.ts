/*
 * Narrows the configured layouts to those of the F1 series and resolves the window's stored id
 * against them.
 */
import { useCallback, useMemo } from 'react'
import {
  type LiveTimingLayout,
  liveTimingLayoutToSeries,
} from '../../../shared/config/liveTimingLayouts.ts'
import { F1_SERIES } from '../../../shared/liveTiming/engineProtocol.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'

const FALLBACK_LAYOUT: LiveTimingLayout = { id: 0, label: 'Timing', type: 'timing-table' }

/** The F1 layouts and this window's choice among them, which a setup saves. */
export function useLayouts() {
  const { liveTimingLayouts } = useConfig().config
  const { state, updateState } = useSetupWindowState<{ activeLiveTimingLayoutId: number }>(
    'f1.live-timing.index',
  )
  const layouts = useMemo(
    () => liveTimingLayouts.filter(({ type }) => liveTimingLayoutToSeries[type] === F1_SERIES),
    [liveTimingLayouts],
  )
  const chooseLayout = useCallback(
    (activeLiveTimingLayoutId: number) => updateState({ activeLiveTimingLayoutId }),
    [updateState],
  )
  // An id that is unset, or whose layout is no longer in the list, finds nothing. With 7 stored
  // and layouts 3 and 5 configured, layout 3 becomes active; with no F1 layout at all, the
  // built-in table does.
  const chosen = layouts.find(({ id }) => id === state.activeLiveTimingLayoutId)
  return { layouts, activeLayout: chosen ?? layouts[0] ?? FALLBACK_LAYOUT, chooseLayout }
}
