/*
 * Lets a page drag the window it runs in, read or change its full screen state, and learn whether
 * it is the only window. The window to act on is found from the caller, so a page never sends an
 * id. The count of windows takes in hidden ones too.
 */
import { BrowserWindow } from 'electron'
import { WindowChannel } from '../../shared/ipc/window.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest, requireCallerWindow } from '../ipc/requests.ts'
import { isWindowFullScreen, setWindowFullScreen, toggleWindowFullScreen } from './fullScreen.ts'
import { startWindowDrag, stopWindowDrag } from './windowDrag.ts'

export function registerWindowIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(WindowChannel.START_MOVING, (caller) =>
      startWindowDrag(requireCallerWindow(caller)),
    ),
    handleRequest(WindowChannel.STOP_MOVING, (caller) =>
      stopWindowDrag(requireCallerWindow(caller)),
    ),
    handleRequest(WindowChannel.IS_ALONE, () => BrowserWindow.getAllWindows().length === 1),
    handleRequest(WindowChannel.IS_FULL_SCREEN, (caller) =>
      isWindowFullScreen(requireCallerWindow(caller)),
    ),
    handleRequest(WindowChannel.TOGGLE_FULL_SCREEN, (caller) =>
      toggleWindowFullScreen(requireCallerWindow(caller)),
    ),
    handleRequest(WindowChannel.SET_FULL_SCREEN, (caller, isFullScreen) => {
      setWindowFullScreen(requireCallerWindow(caller), isFullScreen)
      // Answers with the requested state, as toggling does, so the page gets a boolean from either
      // request.
      return isFullScreen
    }),
  )
}
