import { BrowserWindow, ipcMain } from 'electron'
import type { EventArguments, IPCEvents } from '../../shared/ipc/contract.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'

/** Tells one window's page. A window that has closed, or shows another site, is skipped. */
export function sendToWindow<Channel extends keyof IPCEvents>(
  target: BrowserWindow,
  channel: Channel,
  ...args: EventArguments<Channel>
): void {
  if (target.isDestroyed() || target.webContents.isDestroyed()) return
  if (isLocalAddress(target.webContents.getURL())) target.webContents.send(channel, ...args)
}

export function broadcastToAllWindows<Channel extends keyof IPCEvents>(
  channel: Channel,
  ...args: EventArguments<Channel>
): void {
  for (const target of BrowserWindow.getAllWindows()) sendToWindow(target, channel, ...args)
}

/** Tells the main process's own listeners; no page hears it. */
export function announceInMainProcess(channel: string): void {
  ipcMain.emit(channel)
}
