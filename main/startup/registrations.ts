/*
 * Starts the services of the main process by calling their register functions one after another,
 * and joins the functions that undo them into one. The list holds references alone, so importing
 * this module calls none of them; that happens in registerServices. Each entry takes no arguments
 * and hands back its remover at once, which is the whole contract between this code and a service.
 * A new service needs both its import and a place in the list, since an imported function that
 * isn't listed is never called here.
 */
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { registerAPISecretIPCHandlers } from '../auth/apiSecret.ts'
import { registerAuthWindowIPCHandlers } from '../auth/authWindow.ts'
import { registerF1TVAuthIPCHandlers } from '../auth/f1tv/ipcHandlers.ts'
import {
  registerFIAWECPlusAuthIPCHandlers,
  registerIndycarAuthIPCHandlers,
} from '../auth/stayLive/ipcHandlers.ts'
import { registerScreenshotIPCHandlers } from '../capture/ipcHandlers.ts'
import { registerClockOffsetIPCHandlers } from '../clockOffset/ipcHandlers.ts'
import { registerConfigIPCHandlers } from '../config/ipcHandlers.ts'
import { registerFIAWECLiveTimingIPCHandlers } from '../fiawec/ipcHandlers.ts'
import { registerRendererIpcIPCHandlers } from '../ipc/rendererIpc.ts'
import { registerF1DriverSelectionIPCHandlers } from '../liveTiming/driverSelection.ts'
import { registerLiveTimingEngineHost } from '../liveTiming/host/engineHost.ts'
import { registerLiveTimingIPCHandlers } from '../liveTiming/ipcHandlers.ts'
import { registerRelayFuseTelemetryIPCHandlers } from '../liveTiming/relayFuseEvents.ts'
import { registerUniversalLiveTimingIPCHandlers } from '../liveTiming/universalStore.ts'
import { registerLoggingIPCHandlers } from '../logging/ipcHandlers.ts'
import { registerNetworkInterceptors } from '../network/interceptors.ts'
import { registerPlayerContextMenuIPCHandlers } from '../players/contextMenu.ts'
import { registerPlayerIPCHandlers } from '../players/ipcHandlers.ts'
import { registerTMEManifestCacheIPCHandlers } from '../players/tmeManifestCache.ts'
import { registerPlayerWindowEvents } from '../players/windowEvents.ts'
import { registerAPIIPCHandlers } from '../server/ipcHandlers.ts'
import { registerSetupManagerIPCHandlers } from '../setups/ipcHandlers.ts'
import { registerStreamerModeIPCHandlers } from '../streamerMode/streamerProcesses.ts'
import { registerSyncManagerIPCHandlers } from '../sync/ipcHandlers.ts'
import { registerAutoUpdaterIPCHandlers } from '../updater/ipcHandlers.ts'
import { registerUtilsIPCHandlers } from '../utilities/ipcHandlers.ts'
import { registerWatchPartyIPCHandlers } from '../watchParty/ipcHandlers.ts'
import { registerWindowIPCHandlers } from '../windows/ipcHandlers.ts'

/** Every service of the main process, in the order of its start. */
const REGISTRATIONS: readonly (() => Remover)[] = [
  registerPlayerWindowEvents,
  registerNetworkInterceptors,
  registerAPIIPCHandlers,
  registerAuthWindowIPCHandlers,
  registerAutoUpdaterIPCHandlers,
  registerConfigIPCHandlers,
  registerAPISecretIPCHandlers,
  registerF1TVAuthIPCHandlers,
  registerFIAWECPlusAuthIPCHandlers,
  registerIndycarAuthIPCHandlers,
  registerLiveTimingIPCHandlers,
  registerLiveTimingEngineHost,
  registerLoggingIPCHandlers,
  registerPlayerContextMenuIPCHandlers,
  registerPlayerIPCHandlers,
  registerRendererIpcIPCHandlers,
  registerSetupManagerIPCHandlers,
  registerSyncManagerIPCHandlers,
  registerTMEManifestCacheIPCHandlers,
  registerUniversalLiveTimingIPCHandlers,
  registerF1DriverSelectionIPCHandlers,
  registerRelayFuseTelemetryIPCHandlers,
  registerClockOffsetIPCHandlers,
  registerFIAWECLiveTimingIPCHandlers,
  registerUtilsIPCHandlers,
  registerScreenshotIPCHandlers,
  registerWatchPartyIPCHandlers,
  registerWindowIPCHandlers,
  registerStreamerModeIPCHandlers,
]

/** Nothing waits between two of them, so no page can ask before the last is there. */
export function registerServices(): Remover {
  // The map calls the functions in list order and finishes before joinRemovers is entered, so the
  // single remover that the caller gets covers the whole list. If one of them throws, the error
  // leaves through here: those after it aren't called, and the caller gets no remover. An entry
  // that returned a promise would break the type as well as the rule above, because a page's
  // request could then arrive between its start and its end.
  return joinRemovers(...REGISTRATIONS.map((register) => register()))
}
