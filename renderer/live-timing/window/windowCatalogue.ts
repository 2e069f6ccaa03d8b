import DonutLarge from '@mui/icons-material/DonutLarge'
import EmojiEventsTwoTone from '@mui/icons-material/EmojiEventsTwoTone'
import FlagTwoTone from '@mui/icons-material/FlagTwoTone'
import GavelTwoTone from '@mui/icons-material/GavelTwoTone'
import HeadsetMicTwoTone from '@mui/icons-material/HeadsetMicTwoTone'
import HowToVoteTwoTone from '@mui/icons-material/HowToVoteTwoTone'
import MapTwoTone from '@mui/icons-material/MapTwoTone'
import RemoveRoadTwoTone from '@mui/icons-material/RemoveRoadTwoTone'
import ScatterPlotTwoTone from '@mui/icons-material/ScatterPlotTwoTone'
import Shuffle from '@mui/icons-material/Shuffle'
import SpeedTwoTone from '@mui/icons-material/SpeedTwoTone'
import SsidChart from '@mui/icons-material/SsidChart'
import StackedLineChart from '@mui/icons-material/StackedLineChart'
import SubtitlesTwoTone from '@mui/icons-material/SubtitlesTwoTone'
import Timeline from '@mui/icons-material/Timeline'
import TimerTwoTone from '@mui/icons-material/TimerTwoTone'
import TripOrigin from '@mui/icons-material/TripOrigin'
import type { WindowTile } from '../../components/timing-window/WindowTileListItem.tsx'

/** The windows that the timing window offers to open beside it. */
export const LiveTimingWindowCatalogue: readonly WindowTile[] = [
  {
    key: 'track-map',
    route: '/live-timing/map',
    Icon: MapTwoTone,
    title: 'Track map',
    description: 'Every car on the circuit, with flags and zones',
  },
  {
    key: 'circle-of-doom',
    route: '/live-timing/circle-of-doom',
    Icon: DonutLarge,
    title: 'Circle of Doom',
    description: 'The field around one lap, by real time gaps',
    isOffered: (config) => config.experimentalCircleOfDoomEnabled,
  },
  {
    key: 'race-control',
    route: '/live-timing/race-control',
    Icon: FlagTwoTone,
    title: 'Race control',
    description: 'Flags, safety cars and session events',
  },
  {
    key: 'team-radio',
    route: '/live-timing/team-radio',
    Icon: HeadsetMicTwoTone,
    title: 'Team radio',
    description: "The drivers' messages, to play again",
  },
  {
    key: 'radio-transcriptions',
    route: '/live-timing/radio-transcriptions',
    Icon: SubtitlesTwoTone,
    title: 'Radio transcriptions',
    description: 'Team radio in writing, during live sessions',
    isOffered: (config) => config.experimentalF1DriverRadioTranscriptionsEnabled,
  },
  {
    key: 'sectors-leaderboard',
    route: '/live-timing/sectors-leaderboard',
    Icon: TimerTwoTone,
    title: 'Sectors leaderboard',
    description: "Every driver's best time in each sector",
  },
  {
    key: 'speedtrap-leaderboard',
    route: '/live-timing/speedtrap-leaderboard',
    Icon: SpeedTwoTone,
    title: 'Speed trap leaderboard',
    description: 'Top speeds at the four measuring points',
  },
  {
    key: 'championship-predictions',
    route: '/live-timing/championship-predictions',
    Icon: EmojiEventsTwoTone,
    title: 'Championship predictions',
    description: 'The standings if the race ended now',
  },
  {
    key: 'lap-chart',
    route: '/live-timing/lap-chart',
    Icon: Shuffle,
    title: 'Lap chart',
    description: "Every driver's position, lap by lap",
  },
  {
    key: 'tyre-stints',
    route: '/live-timing/tyre-stints',
    Icon: TripOrigin,
    title: 'Tyre stints',
    description: 'Who ran which tyres, and for how long',
    isOffered: (config) => config.experimentalTyreStintsEnabled,
  },
  {
    key: 'lap-time-series',
    route: '/live-timing/lap-time-series',
    Icon: Timeline,
    title: 'Lap time series',
    description: 'Every lap time set by each driver',
  },
  {
    key: 'lap-time-chart',
    route: '/live-timing/lap-time-chart',
    Icon: ScatterPlotTwoTone,
    title: 'Lap time chart',
    description: "Two drivers' pace over the laps",
    isOffered: (config) => config.experimentalLapTimeChartEnabled ?? false,
  },
  {
    key: 'race-trace',
    route: '/live-timing/race-trace',
    Icon: SsidChart,
    title: 'Vara Zadev',
    description: 'Gaps, pace and overtakes through the whole race',
    isOffered: (config) => config.experimentalF1RaceTraceEnabled,
  },
  {
    key: 'track-limits',
    route: '/live-timing/track-limits',
    Icon: RemoveRoadTwoTone,
    title: 'Track limits',
    description: 'Deleted laps and warnings, by driver',
  },
  {
    key: 'investigations',
    route: '/live-timing/investigations',
    Icon: GavelTwoTone,
    title: 'Investigations',
    description: 'Incidents, and what the stewards decided',
  },
  {
    key: 'telemetry-comparison',
    route: '/live-timing/telemetry-comparison',
    Icon: StackedLineChart,
    title: 'Telemetry Comparison',
    description: "Two laps' speed, pedals and gears, overlaid",
    isOffered: (config) => config.experimentalF1TelemetryComparisonEnabled,
  },
  {
    key: 'driver-of-the-day',
    route: '/live-timing/driver-of-the-day',
    Icon: HowToVoteTwoTone,
    title: 'Driver of the Day',
    description: 'Cast your vote, and see who won',
    isOffered: (config) => config.experimentalDriverOfTheDayEnabled,
  },
]
