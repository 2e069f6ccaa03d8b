import { app, type BrowserWindow, type WebContents } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import { isEmbedPage } from '../navigation/embedWindow.ts'

/**
 * Electron grants every page whatever it asks for. From now on, only our own pages get anything,
 * except that an embedded player may fill the screen.
 */
export function restrictPermissions(): Remover {
  const onCreated = (_event: unknown, { webContents: { session } }: BrowserWindow) => {
    session.setPermissionCheckHandler((page, permission, origin) =>
      isGranted(page, permission, origin),
    )
    session.setPermissionRequestHandler((page, permission, answer, { requestingUrl }) =>
      answer(isGranted(page, permission, requestingUrl)),
    )
  }
  app.on('browser-window-created', onCreated)
  return () => void app.removeListener('browser-window-created', onCreated)
}

function isGranted(page: WebContents | null, permission: string, address: string): boolean {
  return isEmbedPage(page) ? permission === 'fullscreen' : isLocalAddress(address)
}
