import FlagTwoTone from '@mui/icons-material/FlagTwoTone'
import type { ComponentType } from 'react'

export interface WindowTile {
  readonly key: string
  readonly route: string
  readonly Icon: ComponentType
  readonly title: string
  readonly description: string
}

/** The windows that the timing window offers to open beside it. */
export const LiveTimingWindowCatalogue: readonly WindowTile[] = [
  {
    key: 'race-control',
    route: '/live-timing/race-control',
    Icon: FlagTwoTone,
    title: 'Race control',
    description: 'Flags, safety cars and session events',
  },
]

export function openLiveTimingWindow(route: string): void {
  window.open(`#${route}`, '_blank')
}
