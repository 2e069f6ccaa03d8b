import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useWindowSize } from '../../main_window/kit/useWindowSize.ts'
import { HEADER_HEIGHT_PX } from './header/headerStyle.ts'
import { TABS_HEIGHT_PX } from './LayoutTabs.tsx'
import type { Room } from './table/useTableFit.ts'

/** Kept in view under the field when that grows: a heading and the two newest messages. */
const RACE_CONTROL_ROOM_PX = 170

/** What the header, the tabs, race control and anything `otherPx` high leave of the window for the cars. */
export function useFieldRoom(showsRaceControl: boolean, otherPx = 0): Room {
  const { config } = useConfig()
  const { width, height } = useWindowSize()
  const tabsPx = config.liveTimingLayoutsShowTabList ? TABS_HEIGHT_PX : 0
  const raceControlPx = showsRaceControl ? RACE_CONTROL_ROOM_PX : 0
  return { width, height: height - HEADER_HEIGHT_PX - tabsPx - raceControlPx - otherPx }
}
