import FlagTwoTone from '@mui/icons-material/FlagTwoTone'
import StackedLineChart from '@mui/icons-material/StackedLineChart'
import type { WindowTile } from '../../components/timing-window/WindowTileListItem.tsx'

/** The windows that the timing window offers to open beside it. */
export const LiveTimingWindowCatalogue: readonly WindowTile[] = [
  {
    key: 'race-control',
    route: '/live-timing/race-control',
    Icon: FlagTwoTone,
    title: 'Race control',
    description: 'Flags, safety cars and session events',
  },
  {
    key: 'telemetry-comparison',
    route: '/live-timing/telemetry-comparison',
    Icon: StackedLineChart,
    title: 'Telemetry Comparison',
    description: "Two laps' speed, pedals and gears, overlaid",
    isOffered: (config) => config.experimentalF1TelemetryComparisonEnabled,
  },
]
