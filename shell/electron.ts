// What `import … from 'electron'` gives the main process when it runs on the shell.
import { app } from './app/app.ts'
import { webFrameMain } from './contents/frames.ts'
import { WebContents, webContents } from './contents/WebContents.ts'
import { ipcMain } from './ipc/ipcMain.ts'
import { MessageChannelMain } from './ipc/MessageChannelMain.ts'
import { utilityProcess } from './ipc/utilityProcess.ts'
import { nameMissingCalls } from './limits.ts'
import { Menu } from './menu/Menu.ts'
import { MenuItem } from './menu/MenuItem.ts'
import { Cookies } from './session/Cookies.ts'
import { net, protocol } from './session/net.ts'
import { Session, session } from './session/Session.ts'
import { WebRequest } from './session/WebRequest.ts'
import { autoUpdater } from './system/autoUpdater.ts'
import { ClipboardItem, clipboard } from './system/clipboard.ts'
import { shell } from './system/desktop.ts'
import { dialog } from './system/dialog.ts'
import { NativeImage, nativeImage } from './system/nativeImage.ts'
import { powerMonitor } from './system/powerMonitor.ts'
import { safeStorage } from './system/safeStorage.ts'
import { screen } from './system/screen.ts'
import { BrowserWindow } from './windows/BrowserWindow.ts'

/**
 * The keys are the class names handed on below. Where there can be many instances, the entry is
 * the prototype, which holds the methods they share; single objects such as `app` or `dialog`
 * stand for themselves. Fields set in a constructor aren't on a prototype.
 */
const offeredByClass = {
  App: app,
  BrowserWindow: BrowserWindow.prototype,
  Clipboard: clipboard,
  ClipboardItem: ClipboardItem.prototype,
  Cookies: Cookies.prototype,
  Dialog: dialog,
  Menu: Menu.prototype,
  NativeImage: NativeImage.prototype,
  Net: net,
  PowerMonitor: powerMonitor,
  Protocol: protocol,
  SafeStorage: safeStorage,
  Screen: screen,
  Session: Session.prototype,
  Shell: shell,
  WebContents: WebContents.prototype,
  WebRequest: WebRequest.prototype,
}
// Runs once while this module loads, so it is done before an importer can use what is exported
// below.
for (const [className, offered] of Object.entries(offeredByClass)) {
  nameMissingCalls(className, offered)
}

/**
 * `Cookies`, `NativeImage`, `Session`, `WebContents` and `WebRequest` are imported as classes only
 * for the table above. Importers get at most the lower-case object that belongs to them, such as
 * `session` or `webContents`, and can't construct the classes themselves through this module.
 */
export {
  app,
  autoUpdater,
  BrowserWindow,
  ClipboardItem,
  clipboard,
  dialog,
  ipcMain,
  Menu,
  MenuItem,
  MessageChannelMain,
  nativeImage,
  net,
  powerMonitor,
  protocol,
  safeStorage,
  screen,
  session,
  shell,
  utilityProcess,
  webContents,
  webFrameMain,
}
