import type { SetupWindowType } from '../../shared/ipc/setupManager.ts'
import { TIMING_PANELS, type TimingPanelName } from '../../shared/timingPanels.ts'

const panelRoutes = Object.fromEntries(
  TIMING_PANELS.map(({ name, route }) => [`f1.live-timing.${name}`, `#${route}`]),
) as Record<`f1.live-timing.${TimingPanelName}`, string>

/** The fixed route of each type of window. One without a route depends on the content, or isn't restored. */
export const liveTimingPathmap: Readonly<Record<SetupWindowType, string | undefined>> = {
  ...panelRoutes,
  'f1tv.player': undefined,
  'f1.live-timing.index': undefined,
  'fiawec.player': undefined,
  'fiawec.live-timing.index': '#/fiawec/live-timing',
  'fiawec.live-timing.race-control': '#/fiawec/live-timing/race-control',
  'fiawec.live-timing.track-map': '#/fiawec/live-timing/map',
  'indycar.onboard': undefined,
  'indycar.live-timing.index': undefined,
  'indycarlive.player': undefined,
}
