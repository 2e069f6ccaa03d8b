import { app, type BrowserWindow } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'

/** Electron grants every page whatever it asks for. From now on, only our own pages get anything. */
export function restrictPermissions(): Remover {
  const onCreated = (_event: unknown, { webContents: { session } }: BrowserWindow) => {
    session.setPermissionCheckHandler((_page, _permission, origin) => isLocalAddress(origin))
    session.setPermissionRequestHandler((_page, _permission, answer, { requestingUrl }) =>
      answer(isLocalAddress(requestingUrl)),
    )
  }
  app.on('browser-window-created', onCreated)
  return () => void app.removeListener('browser-window-created', onCreated)
}
