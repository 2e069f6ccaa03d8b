import { join } from 'node:path'
import { app } from 'electron'

/** A file or folder of the built application, such as "pages" or "bridge/bridge.cjs". */
export function appFilePath(...segments: string[]): string {
  return join(app.getAppPath(), ...segments)
}
