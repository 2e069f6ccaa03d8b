import { useMemo } from 'react'
import {
  type LiveTimingLayoutType,
  liveTimingLayoutToSeries,
} from '../../../shared/config/liveTimingLayouts.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

type Series = (typeof liveTimingLayoutToSeries)[LiveTimingLayoutType]

/** A series' layouts, and the one to show: the chosen one while it exists, otherwise the first. */
export function useLayouts(series: Series, chosenId: number | undefined) {
  const { liveTimingLayouts } = useConfig().config
  const layouts = useMemo(
    () => liveTimingLayouts.filter(({ type }) => liveTimingLayoutToSeries[type] === series),
    [liveTimingLayouts, series],
  )
  return { layouts, activeLayout: layouts.find(({ id }) => id === chosenId) ?? layouts.at(0) }
}
