/*
 * Joins the channel interfaces of the separate features into three maps, one for each direction or
 * manner of talk between pages and the main process. The keys are channel names and the values are
 * function signatures, from which the helper types at the end derive arguments and answers. A
 * feature's channels become part of the contract once its interface is listed in the matching
 * `extends`. Since string enum members act as property names by their value, two features that use
 * the same channel text with incompatible signatures fail to compile.
 */
import type { ApiRequests } from './api.ts'
import type { AppInfoRequests } from './appInfo.ts'
import type { AuthWindowPosts } from './authWindow.ts'
import type { AutoUpdaterRequests } from './autoUpdater.ts'
import type { ClockOffsetEvents, ClockOffsetRequests } from './clockOffset.ts'
import type { ConfigEvents, ConfigRequests } from './config.ts'
import type { DeepLinkRequests } from './deepLink.ts'
import type { F1DriverSelectionEvents, F1DriverSelectionRequests } from './f1DriverSelection.ts'
import type { F1TVAuthRequests } from './f1tvAuth.ts'
import type { FIAWECLiveTimingRequests } from './fiawecLiveTiming.ts'
import type { LiveTimingEvents, LiveTimingRequests } from './liveTiming.ts'
import type { LoggingRequests } from './logging.ts'
import type { LTEngineRequests } from './ltEngine.ts'
import type { PlayerRequests } from './player.ts'
import type { PlayerContextMenuEvents, PlayerContextMenuRequests } from './playerContextMenu.ts'
import type { RelayFuseTelemetryRequests } from './relayFuseTelemetry.ts'
import type { RendererIpcRequests } from './rendererIpc.ts'
import type { ScreenshotPosts, ScreenshotRequests } from './screenshot.ts'
import type { SetupManagerEvents, SetupManagerRequests } from './setupManager.ts'
import type { StayLiveAuthRequests } from './stayLiveAuth.ts'
import type { StreamerModeRequests } from './streamerMode.ts'
import type { SyncManagerEvents, SyncManagerRequests } from './syncManager.ts'
import type { TMEManifestCacheRequests } from './tmeManifestCache.ts'
import type {
  UniversalLiveTimingEvents,
  UniversalLiveTimingRequests,
} from './universalLiveTiming.ts'
import type { UtilsRequests } from './utils.ts'
import type { WatchPartyEvents, WatchPartyRequests } from './watchParty.ts'
import type { WindowRequests } from './window.ts'

/** What a page can ask the main process, and what it is answered. */
export interface IPCRequests
  extends ApiRequests,
    AppInfoRequests,
    AutoUpdaterRequests,
    ClockOffsetRequests,
    ConfigRequests,
    DeepLinkRequests,
    F1DriverSelectionRequests,
    F1TVAuthRequests,
    FIAWECLiveTimingRequests,
    LTEngineRequests,
    LiveTimingRequests,
    LoggingRequests,
    PlayerContextMenuRequests,
    PlayerRequests,
    RelayFuseTelemetryRequests,
    RendererIpcRequests,
    ScreenshotRequests,
    SetupManagerRequests,
    StayLiveAuthRequests,
    StreamerModeRequests,
    SyncManagerRequests,
    TMEManifestCacheRequests,
    UniversalLiveTimingRequests,
    UtilsRequests,
    WatchPartyRequests,
    WindowRequests {}

/** What the main process tells pages. */
export interface IPCEvents
  extends ClockOffsetEvents,
    ConfigEvents,
    F1DriverSelectionEvents,
    LiveTimingEvents,
    PlayerContextMenuEvents,
    SetupManagerEvents,
    SyncManagerEvents,
    UniversalLiveTimingEvents,
    WatchPartyEvents {}

/** What a page tells the main process without waiting for an answer. */
export interface IPCPosts extends AuthWindowPosts, ScreenshotPosts {}

/**
 * The arguments as a tuple, ready to spread after the channel: `F1TVAuthChannel.RENEW_TOKENS`
 * gives `[force: boolean]`, and a request without arguments gives `[]`.
 */
export type RequestArguments<Channel extends keyof IPCRequests> = Parameters<IPCRequests[Channel]>
/**
 * The plain answer, with no `Promise` around it: `F1TVAuthChannel.RENEW_TOKENS` gives `string |
 * false`. Code that waits for the answer has to add the promise to its own type.
 */
export type RequestAnswer<Channel extends keyof IPCRequests> = ReturnType<IPCRequests[Channel]>
/**
 * What a listener receives for one event, so `LiveTimingChannel.CLOCK` gives `[clock:
 * LiveTimingClock]`.
 */
export type EventArguments<Channel extends keyof IPCEvents> = Parameters<IPCEvents[Channel]>
/**
 * Posts have no counterpart to `RequestAnswer`, because the sender doesn't wait for one.
 */
export type PostArguments<Channel extends keyof IPCPosts> = Parameters<IPCPosts[Channel]>
