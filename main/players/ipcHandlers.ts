/*
 * Connects the player requests of the pages to the functions that carry them out. Requests about
 * the asking window first resolve it from the caller, so a page can't name another window; the
 * others concern the registered players or the layouts file.
 */
import { PlayerChannel } from '../../shared/ipc/player.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest, requireCallerWindow } from '../ipc/requests.ts'
import { setWindowFullScreen, toggleWindowFullScreen } from '../windows/fullScreen.ts'
import { readLayouts, revealLayoutsFile, writeLayouts } from './layoutsFile.ts'
import {
  closeAllPlayers,
  getPlayerStates,
  mergePlaybackData,
  players,
  serializePlayerBrowserWindow,
  setPlayerData,
} from './registry.ts'
import { restoreLayout } from './restoreLayout.ts'

/**
 * The handlers are removed together, through the one remover that this returns.
 */
export function registerPlayerIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(PlayerChannel.SET_DATA, (caller, data) =>
      setPlayerData(requireCallerWindow(caller), data),
    ),
    handleRequest(PlayerChannel.SET_PLAYBACK_DATA, (caller, report) =>
      mergePlaybackData(requireCallerWindow(caller), report),
    ),
    handleRequest(PlayerChannel.GET_PLAYERS, (_caller, withLatency) =>
      getPlayerStates(withLatency),
    ),
    handleRequest(PlayerChannel.GET_WINDOWS, () =>
      [...players.values()].map(serializePlayerBrowserWindow),
    ),
    handleRequest(PlayerChannel.CLOSE_ALL, () => closeAllPlayers()),
    handleRequest(PlayerChannel.TOGGLE_FULLSCREEN, (caller) => {
      // The braces keep the result of the toggle from going back to the page.
      toggleWindowFullScreen(requireCallerWindow(caller))
    }),
    handleRequest(PlayerChannel.EXIT_FULLSCREEN, (caller) =>
      setWindowFullScreen(requireCallerWindow(caller), false),
    ),
    handleRequest(PlayerChannel.GET_LAYOUTS, readLayouts),
    handleRequest(PlayerChannel.WRITE_LAYOUTS, (_caller, layouts) => writeLayouts(layouts)),
    handleRequest(PlayerChannel.REVEAL_LAYOUTS_FILE, revealLayoutsFile),
    handleRequest(PlayerChannel.RESTORE_LAYOUT, (caller, windows, contentId, streams) => {
      // The address is taken from the window itself, not from the message, and before the restore
      // starts, so later navigation doesn't alter it.
      const pageAddress = requireCallerWindow(caller).webContents.getURL()
      return restoreLayout(windows, { pageAddress, contentId, streams })
    }),
  )
}
