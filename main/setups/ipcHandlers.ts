/*
 * Connects the setup channels to the window registry, to the restoring of setups and to the file
 * that stores them. Requests about a single window's registration or state take that window from
 * the caller, not from an argument, while those that close or reopen windows go by type.
 */
import { SetupManagerChannel } from '../../shared/ipc/setupManager.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest, requireCallerWindow } from '../ipc/requests.ts'
import {
  cancelAnnouncement,
  closeWindowsOfType,
  getSetupWindows,
  getState,
  registerWindow,
  updateState,
} from '../windows/setupRegistry.ts'
import { reopenWindowsOfType, restoreSetup } from './restoreSetup.ts'
import { readSetupConfig, revealSetupsFile, writeSetups } from './setupsFile.ts'
import { getSetup } from './snapshot.ts'

export function registerSetupManagerIPCHandlers(): Remover {
  // `[types].flat()` accepts one type or a list: "f1tv.player" and ["f1tv.player"] both become the
  // list. `cancelAnnouncement` belongs to no channel; it is joined here so that removing the
  // handlers also leaves no announcement timer pending.
  return joinRemovers(
    handleRequest(SetupManagerChannel.GET_WINDOWS, getSetupWindows),
    handleRequest(SetupManagerChannel.GET_WINDOW_STATE, (caller, type) =>
      getState(requireCallerWindow(caller), type),
    ),
    handleRequest(SetupManagerChannel.REGISTER_WINDOW, (caller, type, state) =>
      registerWindow(requireCallerWindow(caller), type, state),
    ),
    handleRequest(SetupManagerChannel.UPDATE_STATE, (caller, type, change) =>
      updateState(requireCallerWindow(caller), type, change),
    ),
    handleRequest(SetupManagerChannel.CLOSE_WINDOWS_OF_TYPE, (_caller, types) =>
      closeWindowsOfType([types].flat()),
    ),
    handleRequest(SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE, (_caller, types, context) =>
      reopenWindowsOfType([types].flat(), context ?? {}),
    ),
    handleRequest(SetupManagerChannel.SETUP_GET, getSetup),
    handleRequest(SetupManagerChannel.SETUP_RESTORE, (_caller, setup, context) =>
      restoreSetup(setup, context),
    ),
    handleRequest(SetupManagerChannel.SETUPS_GET, readSetupConfig),
    handleRequest(SetupManagerChannel.SETUPS_WRITE, (_caller, setups) => writeSetups(setups)),
    handleRequest(SetupManagerChannel.SETUPS_REVEAL_FILE, revealSetupsFile),
    cancelAnnouncement,
  )
}
