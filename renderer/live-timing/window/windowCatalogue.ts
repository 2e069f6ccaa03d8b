/*
 * Joins the shared list of timing panels with an icon, a title and a description for each, which
 * gives the tiles of the timing window's dialog. TIMING_PANELS supplies names, routes and order,
 * while TILES is only looked up by name, so moving an entry there doesn't move its tile. The
 * catalogue is built once and holds the tiles whether or not they are on offer; the timing window
 * applies `isOffered` when it renders.
 */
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
import { TIMING_PANELS, type TimingPanelName } from '../../../shared/timingPanels.ts'
import type { WindowTile } from '../../components/timing-window/WindowTileListItem.tsx'

/**
 * The Record type makes the compiler demand an entry for each panel name and refuse unknown names.
 * `key` and `route` are omitted because they come from TIMING_PANELS below, where the entry is
 * spread after them and would override them if it held either.
 */
const TILES: Readonly<Record<TimingPanelName, Omit<WindowTile, 'key' | 'route'>>> = {
  'track-map': {
    Icon: MapTwoTone,
    title: 'Track map',
    description: 'Every car on the circuit, with flags and zones',
  },
  'circle-of-doom': {
    Icon: DonutLarge,
    title: 'Circle of Doom',
    description: 'The field around one lap, by real time gaps',
    // Gets the configuration at each call, so the tile comes and goes with the setting. A tile
    // without `isOffered` is offered in any case, because the timing window falls back to true.
    isOffered: (config) => config.experimentalCircleOfDoomEnabled,
  },
  'race-control': {
    Icon: FlagTwoTone,
    title: 'Race control',
    description: 'Flags, safety cars and session events',
  },
  'team-radio': {
    Icon: HeadsetMicTwoTone,
    title: 'Team radio',
    description: "The drivers' messages, to play again",
  },
  'radio-transcriptions': {
    Icon: SubtitlesTwoTone,
    title: 'Radio transcriptions',
    description: 'Team radio in writing, during live sessions',
    isOffered: (config) => config.experimentalF1DriverRadioTranscriptionsEnabled,
  },
  'sectors-leaderboard': {
    Icon: TimerTwoTone,
    title: 'Sectors leaderboard',
    description: "Every driver's best time in each sector",
  },
  'speedtrap-leaderboard': {
    Icon: SpeedTwoTone,
    title: 'Speed trap leaderboard',
    description: 'Top speeds at the four measuring points',
  },
  'championship-predictions': {
    Icon: EmojiEventsTwoTone,
    title: 'Championship predictions',
    description: 'The standings if the race ended now',
  },
  'lap-chart': {
    Icon: Shuffle,
    title: 'Lap chart',
    description: "Every driver's position, lap by lap",
  },
  'tyre-stints': {
    Icon: TripOrigin,
    title: 'Tyre stints',
    description: 'Who ran which tyres, and for how long',
    isOffered: (config) => config.experimentalTyreStintsEnabled,
  },
  'lap-time-series': {
    Icon: Timeline,
    title: 'Lap time series',
    description: 'Every lap time set by each driver',
  },
  'lap-time-chart': {
    Icon: ScatterPlotTwoTone,
    title: 'Lap time chart',
    description: "Two drivers' pace over the laps",
    // The `?? false` is needed here: an unset value would otherwise return undefined, which the
    // timing window's own `?? true` would turn into an offered tile.
    isOffered: (config) => config.experimentalLapTimeChartEnabled ?? false,
  },
  'race-trace': {
    Icon: SsidChart,
    title: 'Vara Zadev',
    description: 'Gaps, pace and overtakes through the whole race',
    isOffered: (config) => config.experimentalF1RaceTraceEnabled,
  },
  'track-limits': {
    Icon: RemoveRoadTwoTone,
    title: 'Track limits',
    description: 'Deleted laps and warnings, by driver',
  },
  investigations: {
    Icon: GavelTwoTone,
    title: 'Investigations',
    description: 'Incidents, and what the stewards decided',
  },
  'telemetry-comparison': {
    Icon: StackedLineChart,
    title: 'Telemetry Comparison',
    description: "Two laps' speed, pedals and gears, overlaid",
    // Governs the tile alone; the panel's route stands in TIMING_PANELS whatever the setting says.
    isOffered: (config) => config.experimentalF1TelemetryComparisonEnabled,
  },
  'driver-of-the-day': {
    Icon: HowToVoteTwoTone,
    title: 'Driver of the Day',
    description: 'Cast your vote, and see who won',
    isOffered: (config) => config.experimentalDriverOfTheDayEnabled,
  },
}

/** The windows that the timing window offers to open beside it. */
export const LiveTimingWindowCatalogue: readonly WindowTile[] = TIMING_PANELS.map(
  ({ name, route }) => ({ key: name, route, ...TILES[name] }),
)
