/*
 * Builds the one object through which pages call the main process. Most members bind a channel to
 * an operation: `ask` gives a promise of the answer, `fire` drops the answer and logs a failure,
 * `post` sends one way, and `listen` and `listenToAny` return a remover. Binding sends nothing; a
 * message goes out when the page calls the member. The engine client is different in that it
 * starts to listen for its port as soon as the object is built. The few members written as
 * functions fill in default arguments or combine two operations.
 */
import { ApiChannel } from '../../shared/ipc/api.ts'
import { AppInfoChannel } from '../../shared/ipc/appInfo.ts'
import { AutoUpdaterChannel } from '../../shared/ipc/autoUpdater.ts'
import { ClockOffsetChannel } from '../../shared/ipc/clockOffset.ts'
import { ConfigChannel, type ConfigEvents } from '../../shared/ipc/config.ts'
import type { RequestAnswer, RequestArguments } from '../../shared/ipc/contract.ts'
import { DeepLinkChannel } from '../../shared/ipc/deepLink.ts'
import { F1DriverSelectionChannel } from '../../shared/ipc/f1DriverSelection.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import { FIAWECLiveTimingChannel } from '../../shared/ipc/fiawecLiveTiming.ts'
import { LiveTimingChannel, type LiveTimingEvents } from '../../shared/ipc/liveTiming.ts'
import { LoggingChannel } from '../../shared/ipc/logging.ts'
import { PlayerChannel } from '../../shared/ipc/player.ts'
import {
  PlayerContextMenuChannel,
  type PlayerContextMenuEvents,
} from '../../shared/ipc/playerContextMenu.ts'
import { RelayFuseTelemetryChannel } from '../../shared/ipc/relayFuseTelemetry.ts'
import { ScreenshotChannel } from '../../shared/ipc/screenshot.ts'
import { SetupManagerChannel, type SetupWindowType } from '../../shared/ipc/setupManager.ts'
import {
  StayLiveAuthAction,
  StayLiveAuthProvider,
  stayLiveAuthChannel,
} from '../../shared/ipc/stayLiveAuth.ts'
import { StreamerModeChannel } from '../../shared/ipc/streamerMode.ts'
import { SyncManagerChannel, type SyncManagerEvents } from '../../shared/ipc/syncManager.ts'
import { TMEManifestCacheChannel } from '../../shared/ipc/tmeManifestCache.ts'
import {
  UniversalLiveTimingChannel,
  type UniversalLiveTimingEvents,
} from '../../shared/ipc/universalLiveTiming.ts'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { WatchPartyChannel, type WatchPartyEvents } from '../../shared/ipc/watchParty.ts'
import { WindowChannel } from '../../shared/ipc/window.ts'
import { answerMain } from './answerMain.ts'
import { createEnginePortClient } from './enginePort.ts'
import { ask, fire, listen, listenToAny, post } from './operations.ts'

/**
 * The second argument of the update request; the first is the type of the window. Taking it from
 * the contract keeps `updateWindowState` in step with what the channel accepts.
 */
type WindowState = RequestArguments<SetupManagerChannel.UPDATE_STATE>[1]

/** All that a page can reach of the main process and the engine. */
export const f1rv = {
  api: {
    getBaseURL: ask(ApiChannel.GET_BASE_URL),
  },
  appInfo: {
    getAppVersion: ask(AppInfoChannel.GET_VERSION),
  },
  arch: process.arch,
  autoUpdater: {
    checkForUpdates: ask(AutoUpdaterChannel.CHECK_FOR_UPDATES),
    quitAndInstall: ask(AutoUpdaterChannel.QUIT_AND_INSTALL),
    getDownloadedUpdate: ask(AutoUpdaterChannel.GET_DOWNLOADED_UPDATE),
    getUpdateAvailable: ask(AutoUpdaterChannel.GET_UPDATE_AVAILABLE),
  },
  clockOffset: {
    get: ask(ClockOffsetChannel.GET),
    subscribe: listen(ClockOffsetChannel.CHANGE),
  },
  config: {
    on: listenToAny<ConfigEvents>(),
    get: ask(ConfigChannel.GET),
    set: ask(ConfigChannel.SET),
    update: ask(ConfigChannel.UPDATE),
    getRaw: ask(ConfigChannel.RAW_GET),
    setRaw: ask(ConfigChannel.RAW_SET),
    getOTALayers: ask(ConfigChannel.OTA_LAYERS_GET),
    getAPISecret: ask(ConfigChannel.API_SECRET_GET),
    updateOTA: ask(ConfigChannel.OTA_GET),
  },
  contextMenu: {
    show: fire(PlayerContextMenuChannel.OPEN),
    on: listenToAny<PlayerContextMenuEvents>(),
  },
  deepLink: {
    openURL: ask(DeepLinkChannel.OPEN_URL),
  },
  f1tvAuth: {
    signIn: ask(F1TVAuthChannel.SIGN_IN),
    signInWithBrowser: ask(F1TVAuthChannel.SIGN_IN_WITH_CHROME),
    signInWithToken: ask(F1TVAuthChannel.SIGN_IN_WITH_TOKEN),
    // The wrapper exists for the default: a call with only a login and a password still sends
    // three arguments, the last being `false`. Calling `ask` anew each time costs little, as it
    // only closes over the channel and keeps no state between calls.
    signInWithCredentials: (login: string, password: string, remember = false) =>
      ask(F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS)(login, password, remember),
    isRememberMeAvailable: ask(F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE),
    signOut: ask(F1TVAuthChannel.SIGN_OUT),
    getTokens: ask(F1TVAuthChannel.GET_TOKENS),
    // `renewTokens()` sends `false`, so the handler gets a boolean also when the page passes
    // nothing. The same pattern is used for the other optional flags in this object.
    renewTokens: (force = false) => ask(F1TVAuthChannel.RENEW_TOKENS)(force),
    getProfile: ask(F1TVAuthChannel.GET_PROFILE),
    refreshProfile: ask(F1TVAuthChannel.REFRESH_PROFILE),
  },
  fiawecPlusAuth: stayLiveAuth(StayLiveAuthProvider.FIAWEC_PLUS),
  indycar: stayLiveAuth(StayLiveAuthProvider.INDYCAR),
  fiawecLiveTiming: {
    getTrackMap: ask(FIAWECLiveTimingChannel.GET_TRACK_MAP),
    getLapTimeSeries: ask(FIAWECLiveTimingChannel.GET_LAP_TIME_SERIES),
  },
  ipc: {
    handle: answerMain,
  },
  layouts: {
    setData: fire(PlayerChannel.SET_DATA),
    closeAllPlayers: fire(PlayerChannel.CLOSE_ALL),
    getWindowState: ask(PlayerChannel.GET_WINDOWS),
    // Latency is left out unless the page asks for it: `getPlayerState()` sends `false` and
    // `getPlayerState(true)` sends `true`.
    getPlayerState: (withLatency = false) => ask(PlayerChannel.GET_PLAYERS)(withLatency),
    toggleFullscreen: fire(PlayerChannel.TOGGLE_FULLSCREEN),
    exitFullscreen: fire(PlayerChannel.EXIT_FULLSCREEN),
    restoreLayout: fire(PlayerChannel.RESTORE_LAYOUT),
    getLayouts: ask(PlayerChannel.GET_LAYOUTS),
    writeLayouts: ask(PlayerChannel.WRITE_LAYOUTS),
    revealLayoutsFile: fire(PlayerChannel.REVEAL_LAYOUTS_FILE),
  },
  livetiming: {
    status: ask(LiveTimingChannel.STATUS),
    setDriverNumber: fire(LiveTimingChannel.SET_DRIVER_NUMBER),
    deleteDriverNumber: fire(LiveTimingChannel.DELETE_DRIVER_NUMBER),
    updateState: fire(LiveTimingChannel.UPDATE_STATE),
    clearState: fire(LiveTimingChannel.CLEAR_STATE),
    on: listenToAny<LiveTimingEvents>(),
    subscribe: fire(LiveTimingChannel.SUBSCRIBE),
    unsubscribe: fire(LiveTimingChannel.UNSUBSCRIBE),
    setClock: ask(LiveTimingChannel.SET_CLOCK),
    getClock: ask(LiveTimingChannel.GET_CLOCK),
    setDelay: ask(LiveTimingChannel.SET_DELAY),
    getDelay: ask(LiveTimingChannel.GET_DELAY),
    checkArchiveAccess: ask(LiveTimingChannel.CHECK_ARCHIVE_ACCESS),
  },
  logs: {
    getInfo: ask(LoggingChannel.GET_INFO),
    reveal: ask(LoggingChannel.REVEAL),
    getRecent: ask(LoggingChannel.GET_RECENT),
  },
  ltEngine: createEnginePortClient(),
  f1DriverSelection: {
    set: ask(F1DriverSelectionChannel.SET),
    subscribe: fire(F1DriverSelectionChannel.SUBSCRIBE),
    unsubscribe: fire(F1DriverSelectionChannel.UNSUBSCRIBE),
    on: listen(F1DriverSelectionChannel.PUBLISH),
  },
  platform: process.platform,
  relayFuseTelemetry: {
    record: ask(RelayFuseTelemetryChannel.RECORD),
    get: ask(RelayFuseTelemetryChannel.GET),
    clear: ask(RelayFuseTelemetryChannel.CLEAR),
  },
  screenshot: {
    captureCard: ask(ScreenshotChannel.CAPTURE_CARD),
    getCaptureSpec: ask(ScreenshotChannel.GET_SPEC),
    notifyCaptureReady: post(ScreenshotChannel.READY),
    notifyCaptureFailed: post(ScreenshotChannel.FAILED),
  },
  setupManager: {
    getSetup: ask(SetupManagerChannel.SETUP_GET),
    restoreSetup: ask(SetupManagerChannel.SETUP_RESTORE),
    revealConfigFile: ask(SetupManagerChannel.SETUPS_REVEAL_FILE),
    getSetups: ask(SetupManagerChannel.SETUPS_GET),
    getWindows: ask(SetupManagerChannel.GET_WINDOWS),
    getWindowState: ask(SetupManagerChannel.GET_WINDOW_STATE),
    registerWindow: fire(SetupManagerChannel.REGISTER_WINDOW),
    updateState: updateWindowState,
    writeSetups: ask(SetupManagerChannel.SETUPS_WRITE),
    reopenWindowsOfType: ask(SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE),
    closeWindowsOfType: ask(SetupManagerChannel.CLOSE_WINDOWS_OF_TYPE),
    onWindowsChanged: listen(SetupManagerChannel.WINDOWS_CHANGED),
  },
  streamerMode: {
    getProcesses: ask(StreamerModeChannel.GET_STREAMER_PROCESSES),
  },
  syncManager: {
    on: listenToAny<SyncManagerEvents>(),
    setPlaybackData: fire(PlayerChannel.SET_PLAYBACK_DATA),
    sync: ask(SyncManagerChannel.SYNC),
    getSyncData: ask(SyncManagerChannel.GET_SYNC_DATA),
    liveSync: ask(SyncManagerChannel.LIVE_SYNC),
    subscribe: fire(SyncManagerChannel.SUBSCRIBE),
    listSubscribers: ask(SyncManagerChannel.LIST_SUBSCRIBERS),
  },
  tmeManifestCache: {
    getCache: ask(TMEManifestCacheChannel.GET),
    getAll: ask(TMEManifestCacheChannel.GET_ALL),
    setCache: ask(TMEManifestCacheChannel.SET),
    reset: ask(TMEManifestCacheChannel.RESET),
  },
  universalLiveTiming: {
    on: listenToAny<UniversalLiveTimingEvents>(),
    subscribe: fire(UniversalLiveTimingChannel.SUBSCRIBE),
    unsubscribe: fire(UniversalLiveTimingChannel.UNSUBSCRIBE),
    get: ask(UniversalLiveTimingChannel.GET),
    set: ask(UniversalLiveTimingChannel.SET),
    getDelay: ask(UniversalLiveTimingChannel.GET_DELAY),
    setDelay: ask(UniversalLiveTimingChannel.SET_DELAY),
    getClock: ask(UniversalLiveTimingChannel.GET_CLOCK),
    setClock: ask(UniversalLiveTimingChannel.SET_CLOCK),
  },
  utils: {
    copyToClipboard: ask(UtilsChannel.COPY_TO_CLIPBOARD),
    getCursorScreenPoint: ask(UtilsChannel.GET_CURSOR_SCREEN_POINT),
    writeFile: ask(UtilsChannel.WRITE_FILE),
    revealFile: ask(UtilsChannel.REVEAL_FILE),
    patchJSON: ask(UtilsChannel.PATCH_JSON),
    relaunchApp: ask(UtilsChannel.RELAUNCH_APP),
    resetWidevine: ask(UtilsChannel.RESET_WIDEVINE),
    setWindowAlwaysOnTop: ask(UtilsChannel.SET_WINDOW_ALWAYS_ON_TOP),
    setWindowOpacity: ask(UtilsChannel.SET_WINDOW_OPACITY),
    getWindowOpacity: ask(UtilsChannel.GET_WINDOW_OPACITY),
    getSystemInfo: ask(UtilsChannel.GET_SYSTEM_INFO),
    getSecretStorage: ask(UtilsChannel.GET_SECRET_STORAGE),
    getCDMInformation: ask(UtilsChannel.GET_CDM_INFO),
    // The options' type is the first argument in the channel's contract. Without options an empty
    // object is sent, so the request has its one argument in either case.
    screenshotToClipboard: (
      options: RequestArguments<UtilsChannel.SCREENSHOT_TO_CLIPBOARD>[0] = {},
    ) => ask(UtilsChannel.SCREENSHOT_TO_CLIPBOARD)(options),
    screenshotElementToClipboard: ask(UtilsChannel.SCREENSHOT_ELEMENT_TO_CLIPBOARD),
    getCookies: ask(UtilsChannel.GET_COOKIES),
    removeCookie: ask(UtilsChannel.REMOVE_COOKIE),
    getArgv: ask(UtilsChannel.GET_ARGV),
    openChromeURI: ask(UtilsChannel.OPEN_CHROME_URI),
    clearStorage: ask(UtilsChannel.CLEAR_STORAGE),
  },
  watchParty: {
    on: listenToAny<WatchPartyEvents>(),
    getPublicKey: ask(WatchPartyChannel.PUBLIC_KEY_GET),
    getPrivateKey: ask(WatchPartyChannel.PRIVATE_KEY_GET),
    getKeyPair: ask(WatchPartyChannel.KEYPAIR_GET),
    setPublicKey: ask(WatchPartyChannel.PUBLIC_KEY_SET),
    setPrivateKey: ask(WatchPartyChannel.PRIVATE_KEY_SET),
  },
  window: {
    startMoving: ask(WindowChannel.START_MOVING),
    stopMoving: ask(WindowChannel.STOP_MOVING),
    isAlone: ask(WindowChannel.IS_ALONE),
    isFullScreen: ask(WindowChannel.IS_FULL_SCREEN),
    toggleFullScreen: ask(WindowChannel.TOGGLE_FULL_SCREEN),
    setFullScreen: ask(WindowChannel.SET_FULL_SCREEN),
  },
}

/**
 * Derived from the object itself, so a member that is added, renamed or removed above changes the
 * type that pages are checked against, with no second list to keep up to date.
 */
export type Bridge = typeof f1rv

/**
 * Types only: this creates nothing at run time. The property exists because the preload script
 * exposes the object under the same name, so the name has to be changed in both places together.
 */
declare global {
  interface Window {
    readonly f1rv: Bridge
  }
}

/**
 * Builds the same set of sign-in operations for either provider; only the channel names differ,
 * since each is made from the provider and an action. It is a function declaration and therefore
 * hoisted, which lets `f1rv` call it above while the module is still being evaluated. A `const`
 * arrow function in this place would throw there.
 */
function stayLiveAuth(provider: StayLiveAuthProvider) {
  return {
    signIn: ask(stayLiveAuthChannel(provider, StayLiveAuthAction.SIGN_IN)),
    signOut: ask(stayLiveAuthChannel(provider, StayLiveAuthAction.SIGN_OUT)),
    getTokens: ask(stayLiveAuthChannel(provider, StayLiveAuthAction.GET_TOKENS)),
    // `getUser()` sends `false` and `getUser(true)` sends `true`, so the choice to refresh is
    // explicit in each request.
    getUser: (refresh = false) =>
      ask(stayLiveAuthChannel(provider, StayLiveAuthAction.GET_USER))(refresh),
    // As with `getUser`, a missing flag is sent as `false`.
    renewTokens: (force = false) =>
      ask(stayLiveAuthChannel(provider, StayLiveAuthAction.RENEW_TOKENS))(force),
  }
}

/** Settles once the new state is sent, which is before the main process has applied it. */
async function updateWindowState(
  type: SetupWindowType,
  update:
    | WindowState
    | ((state: RequestAnswer<SetupManagerChannel.GET_WINDOW_STATE>) => WindowState),
): Promise<void> {
  // An object is sent as it is, without a read. A function is first given the window's current
  // state, fetched by type, and what it returns is sent, so it can build on the old values, as in
  // `(state) => ({ ...state, ...changes })`. If the read fails or the function throws, the promise
  // rejects and no update is sent.
  const state =
    typeof update === 'function'
      ? update(await ask(SetupManagerChannel.GET_WINDOW_STATE)(type))
      : update
  // `fire` returns at once and isn't awaited. A failure in the main process therefore reaches only
  // the console, and the caller's promise still resolves. Code that needs to know the result can't
  // learn it from this promise.
  fire(SetupManagerChannel.UPDATE_STATE)(type, state)
}
