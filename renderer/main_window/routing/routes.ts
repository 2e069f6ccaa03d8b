/*
 * Maps the paths of the window's address to screens whose code is imported on demand. The groups
 * at the top each wrap one import, the table pairs paths with screens from them, and gates tie
 * some paths to the configuration. Two readers use the table: `getRoutes` filters it for the
 * router, and `loadScreenAt` looks up a single path to fetch its code and first data ahead of
 * rendering. Both work on the same screen objects, so a `preload` attached to one applies wherever
 * it is listed.
 */
import { matchPath, parsePath } from 'react-router'
import type { Config } from '../../../shared/config/config.ts'
import { TIMING_PANELS, type TimingPanelName } from '../../../shared/timingPanels.ts'
import { preloadPlayerContent } from '../../players/page/playerContentRequest.ts'
import { handOverEmbed, redirectTo, type Screen, screenGroup } from './screens.tsx'

/** A route with a gate exists only while the gate holds. */
type Route = readonly [path: string, screen: Screen, gate?: Gate]
/**
 * Gets the current configuration at each call of `getRoutes`, so a changed setting can add or
 * remove routes while the app runs.
 */
type Gate = (config: Config) => boolean

/**
 * Each `import()` sits inside a function, so declaring the groups loads no screen. A static import
 * of one of these modules here would pull its code into the start of every window.
 */
const main = screenGroup(() => import('../screens.ts'))
/**
 * Imported from the screen's own module instead of `live-timing/screens.ts`, so opening another
 * timing screen doesn't ask for this one. The same goes for the other groups that name a single
 * component's file.
 */
const circleOfDoom = screenGroup(
  () => import('../../live-timing/circle-of-doom/LiveTimingCircleOfDoom.tsx'),
)
const classicPlayer = screenGroup(() => import('../../players/classic/screens.ts'))
const content = screenGroup(() => import('../../content/screens.ts'))
const f1tv = screenGroup(() => import('../../f1tv/screens.ts'))
const f1Videos = screenGroup(() => import('../../f1-videos/screens.ts'))
const fiaDocuments = screenGroup(() => import('../../fia-documents/FIADocumentsPage.tsx'))
const fiawecTiming = screenGroup(() => import('../../fiawec/screens.ts'))
const indycarTiming = screenGroup(() => import('../../indycar/IndyCarLiveTiming.tsx'))
const nascar = screenGroup(() => import('../../nascar/screens.ts'))
const seriesPlayers = screenGroup(() => import('../../players/series/screens.tsx'))
const seriesVideos = screenGroup(() => import('../../video-platform/screens.ts'))
const liveTiming = screenGroup(() => import('../../live-timing/screens.ts'))
const onboarding = screenGroup(() => import('../../onboarding/screens.ts'))
const play = screenGroup(() => import('../../players/play/Play.tsx'))
const radio = screenGroup(() => import('../../players/radio/RadioPlayer.tsx'))
/**
 * Separate from `onboarding`, so the pre-check can be loaded without asking for the module of the
 * other onboarding steps.
 */
const precheck = screenGroup(() => import('../../onboarding/OnboardingPrecheck.tsx'))
const troubleshooting = screenGroup(() => import('../../troubleshooting/screens.ts'))
const players = screenGroup(() => import('../../players/screens.ts'))
const telemetryComparison = screenGroup(
  () => import('../../live-timing/telemetry-comparison/LiveTimingTelemetryComparison.tsx'),
)
const standingsPanels = screenGroup(() => import('../../live-timing/panels/standings/screens.ts'))
const stewardsPanels = screenGroup(() => import('../../live-timing/panels/stewards/screens.ts'))
const lapPanels = screenGroup(() => import('../../live-timing/panels/laps/screens.ts'))
const chartPanels = screenGroup(() => import('../../live-timing/panels/charts/screens.ts'))
const trackMap = screenGroup(() => import('../../live-timing/map/screens.ts'))
const radioPanels = screenGroup(() => import('../../live-timing/radio/screens.ts'))
const pollPanel = screenGroup(() => import('../../live-timing/LiveTimingDriverOfTheDay.tsx'))
const staff = screenGroup(() => import('../../staff/screens.ts'))
const streamSync = screenGroup(() => import('../../staff/stream-sync/SyncPage.tsx'))

/**
 * `Object.assign` adds `preload` to the screen itself and returns it. Both player paths list this
 * one object, so the content request starts early with or without a channel in the path.
 */
const Player: Screen = Object.assign(classicPlayer('Player'), { preload: preloadPlayerContent })
const PlayerV2: Screen = Object.assign(players('PlayerV2'), { preload: preloadPlayerContent })

/**
 * Kept in a constant because two places need the same screen: its own route, and the preload of
 * `Start`, which calls its `load`.
 */
const SignIn = f1tv('SignIn')
// The gate sends a user without a token on to the sign-in, whose code loads while it checks for updates.
const Start: Screen = Object.assign(main('StartGate'), {
  // The promise of the tokens is neither awaited nor returned, so this settles at once.
  // `loadScreenAt` then waits for the gate's code but not for the tokens or the sign-in screen,
  // which load in the background.
  async preload() {
    window.f1rv.f1tvAuth.getTokens().then(
      ({ subscriptionToken }) => (subscriptionToken ? undefined : SignIn.load()),
      // The gate asks too, and deals with a failure.
      () => {},
    )
  },
})

/**
 * The gates read plain flags from the configuration. With a flag off, the paths that carry its
 * gate are missing from the router's list, as if they had never been declared.
 */
const isNascarEnabled: Gate = (config) => config.experimentalNascarEnabled
const isIndycarEnabled: Gate = (config) => config.experimentalIndycarEnabled
const isWECEnabled: Gate = (config) => config.experimentalWECEnabled
const isDevelopment: Gate = (config) => config.environment === 'development'

/**
 * Typed by `TimingPanelName`, so a new panel name without a screen here fails to compile. The
 * paths aren't repeated: the table below takes each `route` from `TIMING_PANELS` and finds the
 * screen by `name`.
 */
const TIMING_PANEL_SCREENS: Readonly<Record<TimingPanelName, Screen>> = {
  'championship-predictions': standingsPanels('LiveTimingChampionshipPredictions'),
  'circle-of-doom': circleOfDoom('LiveTimingCircleOfDoom'),
  'driver-of-the-day': pollPanel('LiveTimingDriverOfTheDay'),
  investigations: stewardsPanels('LiveTimingInvestigations'),
  'lap-chart': chartPanels('LiveTimingLapChart'),
  'lap-time-chart': chartPanels('LiveTimingLapTimeChart'),
  'lap-time-series': lapPanels('LiveTimingLapTimeSeries'),
  'race-control': liveTiming('LiveTimingRaceControl'),
  'race-trace': chartPanels('LiveTimingRaceTrace'),
  'radio-transcriptions': radioPanels('LiveTimingRadioTranscriptions'),
  'sectors-leaderboard': standingsPanels('LiveTimingSectorsLeaderboard'),
  'speedtrap-leaderboard': standingsPanels('LiveTimingSpeedtrapLeaderboard'),
  'team-radio': radioPanels('LiveTimingTeamRadio'),
  'telemetry-comparison': telemetryComparison('LiveTimingTelemetryComparison'),
  'track-limits': stewardsPanels('LiveTimingTrackLimits'),
  'track-map': trackMap('LiveTimingMap'),
  'tyre-stints': lapPanels('LiveTimingTyreStints'),
}

/** The names by which windows, links, menus and saved setups know the screens. */
const ROUTES: readonly Route[] = [
  ['/', Start],
  ['/home', main('HomePage')],
  ['/search', main('SearchResultsPage')],
  ['/settings', main('SettingsRoute')],

  ['/f1tv/sign_in', SignIn],
  ['/f1tv/my_list', content('MyListPage')],
  ['/page/:pageId', content('ContentListPage')],
  ['/content/:contentId', content('StreamList')],

  ['/onboarding/account-setup', onboarding('OnboardingAccountSetup')],
  ['/onboarding/analytics', onboarding('OnboardingAnalytics')],
  ['/onboarding/tutorial', onboarding('OnboardingTutorial')],
  ['/onboarding/pre-check', precheck('OnboardingPrecheck')],
  ['/troubleshooting', troubleshooting('TroubleshootingPage')],
  ['/troubleshooting/discord', troubleshooting('DiscordTroubleshootingPage')],
  ['/troubleshooting/discord/:code', troubleshooting('DiscordTroubleshootingPage')],
  ['/dev', staff('DevPage')],

  ['/live-timing', liveTiming('LiveTiming')],
  ['/live-timing/replay/*', liveTiming('ReplayLiveTiming')],
  ...TIMING_PANELS.map(({ name, route }): Route => [route, TIMING_PANEL_SCREENS[name]]),
  ['/live-timing/map-editor', trackMap('LiveTimingMapEditor')],

  ['/player/:contentId', Player],
  ['/player/:contentId/:channelId', Player],
  ['/player-v2/:contentId', PlayerV2],
  ['/player-v2/:contentId/:channelId', PlayerV2],
  ['/play/*', play('Play')],
  ['/radio-player/:slug', radio('RadioPlayer')],
  ['/twitch/:handle', handOverEmbed('twitch', 'handle')],
  ['/youtube/:videoId', handOverEmbed('youtube', 'videoId')],

  ['/fia/documents', fiaDocuments('FIADocumentsPage')],
  ['/fia/documents/:series/:season', fiaDocuments('FIADocumentsPage')],
  ['/f1/videos', f1Videos('F1VideosIndexPage')],
  ['/f1/videos/:id', f1Videos('F1VideosShowPage')],

  ['/nascar', nascar('NascarIndexPage'), isNascarEnabled],
  ['/nascar/live-timing/*', nascar('NascarLiveTimingIndexPage'), isNascarEnabled],

  ['/indycar', seriesVideos('IndycarIndexPage'), isIndycarEnabled],
  ['/indycar/live-timing', indycarTiming('IndyCarLiveTiming'), isIndycarEnabled],
  ['/indycar/onboards', seriesVideos('IndycarOnboardsPage'), isIndycarEnabled],
  ['/indycar/video/:id', seriesPlayers('IndycarVODPlayer'), isIndycarEnabled],
  ['/indycar/livestream/:id', seriesPlayers('IndycarLivePlayer'), isIndycarEnabled],

  ['/fiawec', redirectTo('/fiawec/plus'), isWECEnabled],
  ['/fiawec/plus', seriesVideos('FIAWECPlusIndexPage'), isWECEnabled],
  ['/fiawec/plus/video/:id', seriesPlayers('FIAWECPlusVODPlayer'), isWECEnabled],
  ['/fiawec/plus/livestream/:id', seriesPlayers('FIAWECPlusLivePlayer'), isWECEnabled],
  ['/fiawec/live-timing', fiawecTiming('FIAWECLiveTiming'), isWECEnabled],
  [
    '/fiawec/live-timing/race-control',
    fiawecTiming('FIAWECLiveTimingRaceControlPage'),
    isWECEnabled,
  ],
  ['/fiawec/live-timing/map', fiawecTiming('FIAWECLiveTimingTrackMapPage'), isWECEnabled],
  [
    '/fiawec/live-timing/lap-time-series',
    fiawecTiming('FIAWECLiveTimingLapTimeSeriesPage'),
    isWECEnabled,
  ],

  ['/admin/meetings/:meetingKey/sessions/:sessionKey', staff('AdminSessionsPage'), isDevelopment],
  ['/admin/sync/:contentId', streamSync('SyncPage'), isDevelopment],
]

/** The routes that exist with this configuration. */
export function getRoutes(config: Config): readonly Route[] {
  // A route without a gate gives `undefined`, which `??` turns into true. A gate's false stays
  // false, since `??` replaces only null and undefined; `||` would let every route through.
  return ROUTES.filter(([, , gate]) => gate?.(config) ?? true)
}

/**
 * Loads the code of the screen at `route`, a path with or without a query, and starts its first
 * requests beside that. Never rejects.
 */
export async function loadScreenAt(route: string): Promise<void> {
  // The query has to go before matching: `/page/7?x=1` becomes `/page/7`. An empty route, or one
  // that is only a query, has no pathname and counts as `/`.
  const { pathname = '/' } = parsePath(route)
  // Goes through the whole table, gated routes included, because there is no configuration at
  // hand. The first match in table order wins, whereas the router ranks patterns by how specific
  // they are. If two patterns can match the same path, the more specific one must therefore stand
  // higher, or this would load a different screen from the one shown.
  for (const [path, screen] of ROUTES) {
    // The pattern must cover the whole path. `/player/12/3` fails against `/player/:contentId` and
    // goes on to `/player/:contentId/:channelId`, which gives the params `contentId` "12" and
    // `channelId` "3".
    const match = matchPath(path, pathname)
    if (!match) continue
    // Both calls are made before the wait, so data and code load side by side. `allSettled` lets
    // one go on when the other's promise rejects, and keeps that rejection from the caller. A
    // screen may lack either method, and the missing one counts as settled.
    await Promise.allSettled([screen.preload?.(match.params), screen.load?.()])
    // Ends the search at the first match. A path that matches nothing leaves the loop and resolves
    // without loading anything.
    return
  }
}
