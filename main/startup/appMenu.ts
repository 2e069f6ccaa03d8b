/*
 * Builds the application menu from Electron's standard roles, a custom View menu and a Help menu
 * of web links, and installs it for the whole application.
 */
import { Menu, type MenuItemConstructorOptions } from 'electron'
import { services } from '../../shared/services.ts'
import { openExternally } from '../windows/openExternally.ts'

/**
 * Without as const the type would widen to string, which the template doesn't accept.
 */
const SEPARATOR = { type: 'separator' } as const

export function setAppMenu(): void {
  const template: MenuItemConstructorOptions[] = [
    ...(process.platform === 'darwin' ? [{ role: 'appMenu' } as const] : []),
    { role: 'fileMenu' },
    { role: 'editMenu' },
    {
      label: 'View',
      submenu: [
        { role: 'reload' },
        { role: 'forceReload' },
        { role: 'toggleDevTools' },
        SEPARATOR,
        { role: 'resetZoom', accelerator: 'CommandOrControl+0' },
        { role: 'zoomIn', accelerator: 'CommandOrControl+=' },
        { role: 'zoomOut', accelerator: 'CommandOrControl+-' },
        SEPARATOR,
        { role: 'togglefullscreen' },
      ],
    },
    { role: 'windowMenu' },
    {
      role: 'help',
      submenu: [
        helpLink('&Keyboard Shortcuts', '/keyboard-shortcuts'),
        helpLink('&Help && Documentation', '/docs'),
        helpLink("What's &New", '/changelog'),
        helpLink('&Privacy', '/privacy'),
        SEPARATOR,
        helpLink('&Support && Feedback', '/discord'),
        helpLink('&Donate', '/donate'),
      ],
    },
  ]
  // Replaces Electron's default menu, so a shortcut of that menu is lost unless a role here brings
  // it back.
  Menu.setApplicationMenu(Menu.buildFromTemplate(template))
}

/**
 * In a label, & marks the access key and && shows a plain ampersand. The path is appended as it
 * is, so it must begin with a slash.
 */
function helpLink(label: string, path: string): MenuItemConstructorOptions {
  return { label, click: () => openExternally(services.makerShortLinks + path) }
}
