import { LIVE_TIMING_ROUTE } from './liveTiming/timingRoutes.ts'

interface PanelOptions {
  /** The last part of the panel's route, where that isn't its name. */
  readonly path?: string
  /** In pixels. A panel without a size has a row of its own in `main/windows/windowRoutes.ts`. */
  readonly size?: readonly [width: number, height: number]
  /** Whether a deep link, which anybody can send, may open the panel. */
  readonly opensByLink?: boolean
}

/** The windows that open beside F1's timing window. Saved setups know them by their names. */
export const TIMING_PANELS = [
  panel('championship-predictions', { size: [670, 980], opensByLink: true }),
  panel('circle-of-doom'),
  panel('driver-of-the-day', { size: [940, 900] }),
  panel('investigations', { size: [400, 600] }),
  panel('lap-chart', { size: [1440, 1200], opensByLink: true }),
  panel('lap-time-chart', { size: [1440, 1200] }),
  panel('lap-time-series', { size: [1440, 1200], opensByLink: true }),
  panel('race-control', { size: [1000, 400], opensByLink: true }),
  panel('race-trace', { size: [1440, 1200] }),
  panel('radio-transcriptions', { size: [600, 480] }),
  panel('sectors-leaderboard', { size: [610, 980], opensByLink: true }),
  panel('speedtrap-leaderboard', { size: [800, 1150], opensByLink: true }),
  panel('team-radio', { size: [1000, 140], opensByLink: true }),
  panel('telemetry-comparison'),
  panel('track-limits', { size: [400, 600] }),
  panel('track-map', { path: 'map', opensByLink: true }),
  panel('tyre-stints', { size: [1280, 720], opensByLink: true }),
] as const

export type TimingPanelName = (typeof TIMING_PANELS)[number]['name']

function panel<Name extends string>(name: Name, { path = name, ...options }: PanelOptions = {}) {
  return { name, route: `${LIVE_TIMING_ROUTE}/${path}`, ...options }
}
