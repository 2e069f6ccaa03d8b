/*
 * Connects the pages' utility requests to the code that carries them out. One group of handlers
 * acts on the app or the system whichever page asks, the other on the window that sent the
 * request. A handler gets the caller first and then the page's arguments, and the returned remover
 * joins those of both groups.
 */
import { BrowserWindow, clipboard, screen } from 'electron'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { type Caller, handleRequest } from '../ipc/requests.ts'
import { getCDMInformation } from '../system/drmComponents.ts'
import { relaunchApp } from '../system/relaunch.ts'
import { getSecretStorageStatus } from '../system/secretStorage.ts'
import { loadAddress } from '../windows/windowAddress.ts'
import { defaultWebPreferences } from '../windows/windowDefaults.ts'
import { patchJSON, revealFile, writeRequestedFile } from './requestedFiles.ts'
import { handleClearStorage, handleResetWidevine } from './resets.ts'
import { screenshotElementToClipboard, screenshotToClipboard } from './screenshots.ts'
import { getSystemInfo } from './systemInfo.ts'

export function registerUtilsIPCHandlers(): Remover {
  return joinRemovers(registerSystemHandlers(), registerCallerWindowHandlers())
}

function registerSystemHandlers(): Remover {
  // The wrappers drop the caller. Passed directly, a function such as `writeRequestedFile` would
  // get it as its first argument, in place of the path.
  return joinRemovers(
    handleRequest(UtilsChannel.COPY_TO_CLIPBOARD, (_caller, text) => clipboard.writeText(text)),
    handleRequest(UtilsChannel.GET_CURSOR_SCREEN_POINT, () => screen.getCursorScreenPoint()),
    handleRequest(UtilsChannel.WRITE_FILE, (_caller, path, data) => writeRequestedFile(path, data)),
    handleRequest(UtilsChannel.REVEAL_FILE, (_caller, path) => revealFile(path)),
    handleRequest(UtilsChannel.PATCH_JSON, (_caller, path, patch) => patchJSON(path, patch)),
    handleRequest(UtilsChannel.RELAUNCH_APP, () => relaunchApp()),
    handleRequest(UtilsChannel.RESET_WIDEVINE, () => handleResetWidevine()),
    handleRequest(UtilsChannel.CLEAR_STORAGE, () => handleClearStorage()),
    handleRequest(UtilsChannel.GET_SYSTEM_INFO, () => getSystemInfo()),
    handleRequest(UtilsChannel.GET_CDM_INFO, () => getCDMInformation()),
    handleRequest(UtilsChannel.GET_ARGV, () => process.argv),
    handleRequest(UtilsChannel.OPEN_CHROME_URI, (_caller, uri) => openChromeURI(uri)),
    handleRequest(UtilsChannel.GET_SECRET_STORAGE, () =>
      getSecretStorageStatus(globalConfig.linuxSecretStore),
    ),
  )
}

function registerCallerWindowHandlers(): Remover {
  // Null when no window owns the asking page. The `?.` calls then do nothing, and the page gets
  // `undefined`.
  const windowOf = ({ sender }: Caller) => BrowserWindow.fromWebContents(sender)
  // Cookies belong to a session, so a page reads and removes those of its own window's session,
  // which needn't be the default one.
  const cookiesOf = (caller: Caller) => windowOf(caller)?.webContents.session.cookies

  return joinRemovers(
    handleRequest(UtilsChannel.SET_WINDOW_ALWAYS_ON_TOP, (caller, isOnTop, level) =>
      windowOf(caller)?.setAlwaysOnTop(isOnTop, level),
    ),
    handleRequest(UtilsChannel.SET_WINDOW_OPACITY, (caller, opacity) =>
      windowOf(caller)?.setOpacity(opacity),
    ),
    handleRequest(UtilsChannel.GET_WINDOW_OPACITY, (caller) => windowOf(caller)?.getOpacity()),
    handleRequest(UtilsChannel.GET_COOKIES, (caller, filter) => cookiesOf(caller)?.get(filter)),
    handleRequest(UtilsChannel.REMOVE_COOKIE, (caller, url, name) =>
      cookiesOf(caller)?.remove(url, name),
    ),
    handleRequest(UtilsChannel.SCREENSHOT_TO_CLIPBOARD, async (caller, clip) => {
      const target = windowOf(caller)
      // Without a window nothing is captured and the request ends quietly; a failed capture is
      // reported to the user by `screenshotToClipboard` itself.
      if (target) await screenshotToClipboard(target, clip)
    }),
    handleRequest(UtilsChannel.SCREENSHOT_ELEMENT_TO_CLIPBOARD, (caller, ...request) => {
      // `request` carries the selector, then the optional size and format. A missing window counts
      // as a failed capture: both answer `false`.
      const target = windowOf(caller)
      return target ? screenshotElementToClipboard(target, ...request) : false
    }),
  )
}

/** Opens one of the web engine's own pages; any other address is ignored. */
function openChromeURI(uri: string): void {
  if (URL.parse(uri)?.protocol !== 'chrome:') return
  loadAddress(new BrowserWindow({ webPreferences: defaultWebPreferences }), uri)
}
