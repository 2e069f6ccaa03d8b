import type { BrowserWindowConstructorOptions, WebPreferences } from 'electron'
import { appFilePath } from '../appFiles.ts'
import { appIcon } from './icons.ts'

export type WindowOptions = Readonly<BrowserWindowConstructorOptions>

/** For windows that show the application's own pages, and only for those: it carries the bridge. */
export const defaultWebPreferences: Readonly<WebPreferences> = {
  preload: appFilePath('bridge', 'bridge.cjs'),
  contextIsolation: true,
  nodeIntegration: false,
  // Pages call outside services that send no cross-origin headers.
  webSecurity: false,
  autoplayPolicy: 'no-user-gesture-required',
  backgroundThrottling: false,
  // The built-in PDF viewer, which previews the documents, counts as one.
  plugins: true,
  sandbox: process.platform !== 'linux',
}

export const standardWindowDefaults: WindowOptions = {
  icon: appIcon,
  autoHideMenuBar: true,
  backgroundColor: '#121212',
  webPreferences: defaultWebPreferences,
}

export const transparentWindowDefaults: WindowOptions = {
  icon: appIcon,
  titleBarStyle: 'hidden',
  frame: false,
  hasShadow: false,
  roundedCorners: false,
  transparent: true,
  fullscreen: false,
  minimizable: false,
  maximizable: false,
  webPreferences: defaultWebPreferences,
}

export const liveTimingWindowDefaults: WindowOptions = {
  ...standardWindowDefaults,
  width: 1440,
  height: 1200,
}

export const playerWindowDefaults: WindowOptions = {
  ...standardWindowDefaults,
  ...(process.platform === 'darwin'
    ? { frame: true, titleBarStyle: 'customButtonsOnHover', useContentSize: true }
    : { frame: false, titleBarStyle: 'hidden' }),
  hasShadow: false,
  minWidth: 270,
  minHeight: 152,
  acceptFirstMouse: true,
  backgroundColor: '#000',
}
