import type { BrowserWindow } from 'electron'

/** The main window while it is open. */
export let mainWindow: BrowserWindow | undefined

/** The address of the page application, once the local server has started. */
export let mainWindowUrl: string | undefined

export function setMainWindow(opened: BrowserWindow | undefined): void {
  mainWindow = opened
}

export function setMainWindowUrl(url: string): void {
  mainWindowUrl = url
}

/** Whether an address has the origin of the application's own pages. */
export function isLocalAddress(address: string): boolean {
  return mainWindowUrl !== undefined && URL.parse(address)?.origin === new URL(mainWindowUrl).origin
}
