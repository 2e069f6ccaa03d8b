import { DEFAULT_ARCHIVE_ACCESS_CHECK_PATH } from '../liveTiming/archiveAccess.ts'
import { DEFAULT_LIVE_TIMING_SOURCE } from '../liveTiming/sources.ts'
import { services } from '../services.ts'
import type { ColorCustomization } from './colorCustomizations.ts'
import type { Config, HomepageAlertSetting } from './config.ts'
import {
  AnalyticsConsent,
  AudioLanguage,
  ColorTheme,
  F1RaceTraceProjectionType,
  F1TVOffsetMode,
  type LogLevelSetting,
  NavbarLogo,
  PlayerType,
  ScheduleTab,
  type Units,
  type WindowLevel,
} from './enumerations.ts'
import { DEFAULT_LIVE_TIMING_LAYOUTS } from './liveTimingLayouts.ts'
import {
  CONSENT_REJECT_SCRIPT,
  IDENTITY_LOGIN_CSS,
  VIDEO_PLATFORM_LOGIN_CSS,
  VIDEO_PLATFORM_LOGIN_SCRIPT,
} from './signInInjections.ts'
import { TROUBLESHOOTING_CONTENT_ITEMS } from './troubleshootingContent.ts'
import { defaultUserAgent } from './userAgent.ts'

// A setting has the type of its default; `oneOf` and `listOf` name it where the default can't.
const oneOf = <Value>(value: Value): Value => value
const listOf = <Item>(...items: Item[]): readonly Item[] => items

const builtInSettings = {
  // Application, system and diagnostics.
  environment: oneOf<'production' | 'development'>('production'),
  /** Stored only. The developer's views follow `environment`. */
  devMode: false,
  logLevel: oneOf<LogLevelSetting>('info'),
  /** Ids of the start-up migrations already applied. */
  migrations: listOf<string>(),
  installId: '',
  updateChannel: oneOf<'stable' | 'beta'>('stable'),
  hardwareAcceleration: true,
  hardwareAcceleratedVideoDecode: true,
  forceHighPerformanceGPU: false,
  forceNoSandboxOnLinux: false,
  /** "auto", or the name of one of the web engine's secret stores. */
  linuxSecretStore: 'auto',
  disableMediaKeys: false,
  experimentalNativeWindowDragEnabled: false,
  experimentalRendererConsoleLogging: false,
  playbackHealthLogging: false,
  correctClockSkew: true,
  /** Blurs video content. */
  redactContent: false,
  userAgent: defaultUserAgent,

  // The maker's service, remote configuration and TLS.
  f1rvAPIEndpoint: services.f1rvAPIEndpoint,
  /** Lets every web site call the local interface. */
  f1rvAPIAllowAllOrigins: false,
  authoritativeHostnames: services.authoritativeHostnames,
  /** Milliseconds, like the jitter. */
  otaConfigFetchInterval: 120_000,
  otaConfigFetchJitter: 30_000,
  tlsBlockedSpkiSha256: listOf<string>(),
  diagnosticsBaseURL: services.diagnosticsBaseURL,

  // Privacy, first run and home page.
  analyticsConsent: AnalyticsConsent.PENDING,
  accountSetupCompleted: false,
  onboardingTutorialCompleted: false,
  onboardingPrecheckCompleted: false,
  hideDisclaimer: false,
  hideHomepageHero: false,
  homepageScheduleDefaultCollapsed: false,
  scheduleDefaultTab: ScheduleTab.FORMULA_1,
  hideF1WebsiteSpoilerWarning: false,
  homepageAlert: oneOf<HomepageAlertSetting | null>(null),
  showSeasonEndBanner: false,
  showRaceTraceAnnouncementHero: true,
  dismissedRaceTraceAnnouncementHero: false,
  /** Stored only, like the next: their banners are gone. */
  dismissed2022SeasonEndBanner: true,
  dismissed2023SeasonEndBanner: false,

  // Appearance and units.
  colorTheme: ColorTheme.DARK,
  logoVariant: NavbarLogo.DEFAULT,
  units: oneOf<Units>('metric'),
  use12HourTime: false,
  colorCustomizations: listOf<ColorCustomization>(),
  disableBackgroundBlur: true,

  // The streaming service and sign-in.
  f1tvFormat: 'WEB_DASH',
  f1tvContentPlayFormat: 'WEB_HLS',
  f1tvPlayerSteeringEnabled: false,
  f1tvDeviceInfo:
    'device=web;screen=browser;os=mac os;browser=chrome;browserVersion=122.0.0.0;model=Macintosh;osVersion=14.3.1;appVersion=release-R29.0.3;playerVersion=8.129.0',
  /** Empty where none is set up. */
  f1tvMediaAPIKey: services.f1tvMediaAPIKey ?? '',
  f1tvCredentialSignInMethod: oneOf<'legacy' | 'f1-identity'>('legacy'),
  f1tvIdentityLoginInjectScript: '',
  f1tvIdentityLoginInjectCSS: IDENTITY_LOGIN_CSS,
  f1tvConsentRejectScript: CONSENT_REJECT_SCRIPT,
  indycarLoginInjectScript: VIDEO_PLATFORM_LOGIN_SCRIPT,
  indycarLoginInjectCSS: VIDEO_PLATFORM_LOGIN_CSS,
  f1tvTroubleshootingContentItems: TROUBLESHOOTING_CONTENT_ITEMS,

  // Players, latency and sync. Latencies and offsets are in seconds.
  playerType: PlayerType.COMMERCIAL,
  playFromStart: false,
  alwaysOnTopLevel: oneOf<WindowLevel>('floating'),
  squarePlayerCorners: false,
  forwardBufferDurationSeconds: 60,
  backwardBufferDurationSeconds: 60,
  limitPlaybackResolutionToWindowSize: true,
  playerVolumeBoostEnabled: false,
  audioTrackLanguagePriority: listOf<AudioLanguage>(
    AudioLanguage.TEAM_RADIO,
    AudioLanguage.EN,
    AudioLanguage.NL,
    AudioLanguage.DE,
    AudioLanguage.PT,
    AudioLanguage.ES,
    AudioLanguage.FR,
    AudioLanguage.JP,
    AudioLanguage.FX,
  ),
  maxStreamingRetries: 10,
  /** Null is no limit. */
  openPlayerLimit: oneOf<number | null>(null),
  enableSetups: true,
  baseTargetLatency: 30,
  targetLatencyPrecision: 0.075,
  latencySeekToCatchUp: true,
  liveSyncWithActualLatency: true,
  experimentalLiveSyncEnabled: true,
  experimentalPlayerResampleOnSpeedChange: false,
  /** By the version of a stream's manifest. */
  f1tvOffsetMode: oneOf<{ readonly v1?: F1TVOffsetMode; readonly v2?: F1TVOffsetMode }>({
    v1: F1TVOffsetMode.DIFF_V1,
    v2: F1TVOffsetMode.DIFF_V2,
  }),
  liveTimingDefaultSyncOffset: 3.5,
  /** An opacity from 0 to 1, like the speedometer's. */
  obcTimingTransparency: 0.9,
  obcSpeedometerTransparency: 0.4,
  obcTimingBlur: false,
  obcTimingAlignment: oneOf<'top' | 'bottom'>('top'),
  telemetryAnimateSpeedometer: false,
  /** Empty where none is set up. */
  gpRadioStreamUrl: services.gpRadioStreamUrl ?? '',
  fiawecOnboardCarNumberRegex: String.raw`^\D{0,10}(\d+)`,

  // Live-timing feeds, engine and relay.
  f1DefaultLiveTimingSource: DEFAULT_LIVE_TIMING_SOURCE,
  /** Milliseconds that the timing's default delay adds to `baseTargetLatency`. */
  f1DefaultLiveTimingOffset: 4600,
  /** Milliseconds. */
  liveTimingMinEdgeDelay: 1800,
  f1LivetimingProxyBaseURL: services.f1LivetimingProxyBaseURL,
  liveTimingArchiveCheckPath: DEFAULT_ARCHIVE_ACCESS_CHECK_PATH,
  experimentalTimelineEngine: true,
  experimentalLiveTimingEngine: false,
  experimentalLiveTimingRelay: false,
  liveTimingRelayBaseURL: services.liveTimingRelayBaseURL,
  liveTimingRelayMinBufferedEvents: 10,
  liveTimingRelayMinBufferedMs: 2000,
  liveTimingRelayMinOverlapMatches: 1,
  experimentalLiveSyncCorrectLiveTimingDrift: true,
  /** Stored only. */
  experimentalLiveTimingDisableLiveDelayCorrection: false,
  /** Stored only. Timing requests always carry the token. */
  telemetryAuthorizeRequests: false,
  telemetryRequiredSubscriptions: listOf<string>(
    'F1 TV Access Annual',
    'F1 TV Access Monthly',
    'F1 TV OPS',
    'F1 TV Pro Annual',
    'F1 TV Pro Monthly',
    'F1 TV Premium Annual',
    'F1 TV Premium Monthly',
    'F1 TV VIP',
    'F1 TV VIP Annual',
    'F1 TV VIP Monthly',
    'F1 Access Monthly',
    'F1 Access Annual',
  ),
  experimentalF1DriverRadioTranscriptionsEnabled: true,
  f1DriverRadioTranscriptionsFilterDriverNumbers: listOf<string>(),

  // Live-timing page and panels.
  liveTimingLayouts: DEFAULT_LIVE_TIMING_LAYOUTS,
  liveTimingLayoutsShowTabList: true,
  telemetryHeaderScrollable: true,
  liveTimingShowTrackTime: true,
  telemetryShowPopoutWindowDialogOnStart: true,
  telemetryShowCarTelemetry: true,
  telemetryTeamRadioEnabled: true,
  telemetryRCMHideBlueFlags: true,
  telemetryReverseLapTimeSeries: true,
  telemetryShowBestSectors: false,
  liveTimingHotLapDimming: false,
  telemetryShowAeroSOC: false,
  telemetryAnimateSpeed: false,
  showRaceControlMessagesInTrackTimezone: false,
  telemetryHideRCMInMain: false,
  telemetryRCMAudioNotificationEnabled: false,
  telemetryTransposeLapTimeSeries: false,
  experimentalTyreStintsEnabled: false,
  experimentalF1RaceTraceEnabled: false,
  liveTimingF1RaceTraceTrackStatusBands: false,
  experimentalDriverOfTheDayEnabled: false,
  dotdNudgeOnAnyVideo: false,
  telemetryRCMFilterTypes: listOf<string>(),
  liveTimingF1RaceTraceDefaultProjection: F1RaceTraceProjectionType.DELTA_TO_AVG,
  dotdVotes: oneOf<Readonly<Record<string, unknown>>>({}),
  dotdShownVotePrompts: listOf<string>(),
  dotdShownWinnerPrompts: listOf<string>(),
  dotdNudgeAutoDismissMs: 120_000,

  // Track map. Sizes are in the map's relative unit.
  telemetryTrackMapTransparent: true,
  telemetryTrackMapAnimateCars: true,
  telemetryTrackMapShowCornerNumbersLayer: true,
  telemetryTrackMapShowFinishLineLayer: true,
  telemetryTrackMapShowMarshallingSectorLayer: true,
  telemetryTrackMapShowDRSZonesLayer: true,
  telemetryTrackMapShowDRSDetectionPointsLayer: true,
  telemetryTrackMapShowStraightModeZonesLayer: true,
  telemetryTrackMapShowOvertakeModeLayer: true,
  telemetryTrackMapShowTrackSectorsLayer: true,
  telemetryTrackMapShowPitLaneLayer: true,
  telemetryTrackMapShowMarshalLightLayer: false,
  telemetryTrackMapShowSpeedTrapLayer: false,
  /** Stored only. */
  telemetryTrackMapEnabled: false,
  telemetryTrackMapCarSize: 20,
  telemetryTrackMapTrackSize: 10,
  telemetryTrackMapCornerNumberSize: 10,
  telemetryTrackMapMarshalLightSize: 10,
  telemetryTrackMapMarshalSectorSize: 10,

  // Circle of Doom.
  experimentalCircleOfDoomEnabled: false,
  circleOfDoomClockwise: true,
  circleOfDoomShowCornerNumbers: true,
  circleOfDoomShowPitLane: true,
  circleOfDoomShowPitWindow: true,
  circleOfDoomPositionRefinement: false,
  circleOfDoomPitWindowSeconds: 30,
  circleOfDoomPitWindowSecondsSC: 19,
  circleOfDoomPitWindowSecondsVSC: 22,
  liveTimingLookaheadEnabled: true,
  circleOfDoomLookaheadSeconds: 0,

  // Telemetry comparison.
  experimentalF1TelemetryComparisonEnabled: false,
  liveTimingTelemetryTraceRefreshMs: 250,
  liveTimingTelemetryHiddenPanels: listOf<string>(),
  liveTimingTelemetryPanelOrder: listOf<string>(),
  liveTimingTelemetryAxisValuesInGutter: false,
  liveTimingTelemetryCurrentLapSwitch: oneOf<'start' | 'corners' | 'shape'>('corners'),
  liveTimingTelemetryCurrentLapWaitForBoth: false,
  liveTimingTelemetryShowConfidenceNotes: false,

  // Other series and official documents.
  experimentalIndycarEnabled: true,
  experimentalWECEnabled: true,
  experimentalNascarEnabled: false,
  fiawecSeriesId: '10',
  fiawecShowPopoutWindowDialogOnStart: true,
  /** Stored only, like the next two. */
  fiawecRaceId: '4794',
  fiawecChampionshipId: '1',
  fiawecSeason: '2025',
  fiaSeasons: listOf<string>('2025', '2024', '2023', '2022', '2021', '2020', '2019'),
  fiaSeries: listOf<string>('f1', 'f2', 'f3'),
  fiaDocumentAnalysisEnabled: true,
}

export type BuiltInSettings = typeof builtInSettings

/** The lowest layer of the configuration, the same in every process. */
export const defaultConfig: Config = builtInSettings
