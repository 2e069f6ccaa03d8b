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
} from './registry.ts'

export function registerSetupManagerIPCHandlers(): Remover {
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
    cancelAnnouncement,
  )
}
