import { app, BrowserWindow, dialog } from 'electron'
import type { Config } from '../../shared/config/config.ts'
import { globalConfig } from '../config/store.ts'
import { openExternally } from '../windows/openExternally.ts'
import { loadAddress } from '../windows/windowAddress.ts'

const NOTICE_WINDOW = { width: 800, height: 600, backgroundColor: '#121212', autoHideMenuBar: true }

let isNoticeOpen = false
// Start-up checks twice in a row, and the user is told once.
let quitting: Promise<void> | undefined

/** When the maker has retired this version, tells the user and quits: at once, or after a notice window. */
export async function checkEOL(): Promise<{ isQuitting: boolean }> {
  const config = globalConfig
  if (config.eol !== true) return { isQuitting: false }
  console.error('This version of Ravelton is no longer supported.')

  if (config.eolWindowURL && !config.eolQuitMessage && !config.eolRedirect) {
    if (!isNoticeOpen) openNoticeWindow(config.eolWindowURL, config.eolWindowOptions)
    return { isQuitting: false }
  }
  quitting ??= tellUser(config).finally(() => app.quit())
  await quitting
  return { isQuitting: true }
}

async function tellUser({ eolQuitMessage, eolRedirect }: Config): Promise<void> {
  if (eolQuitMessage) dialog.showErrorBox(eolQuitMessage.title, eolQuitMessage.contents)
  else if (eolRedirect) await openExternally(eolRedirect)
  else console.error('No EOL action specified. Quitting silently.')
}

function openNoticeWindow(address: string, options: object | undefined): void {
  const created = new BrowserWindow({
    ...(options ?? NOTICE_WINDOW),
    // The notice is an outside page, whatever the options say.
    webPreferences: {
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      webSecurity: true,
    },
  })
  isNoticeOpen = true
  created.once('closed', () => {
    isNoticeOpen = false
    app.quit()
  })
  loadAddress(created, address)
}
