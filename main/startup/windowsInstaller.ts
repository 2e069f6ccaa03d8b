import { basename } from 'node:path'
import { runUpdateTool } from '../system/updateTool.ts'

/** The installer starts the application with one of these, and what it then wants done. */
const INSTALLER_EVENTS = new Map([
  ['--squirrel-install', '--createShortcut'],
  ['--squirrel-updated', '--createShortcut'],
  ['--squirrel-uninstall', '--removeShortcut'],
  ['--squirrel-obsolete', undefined],
])

/** Whether this start is one of the Windows installer's own; it is then handled, and should end. */
export function handleInstallerEvent(): boolean {
  const [, event = ''] = process.argv
  if (process.platform !== 'win32' || !INSTALLER_EVENTS.has(event)) return false
  const action = INSTALLER_EVENTS.get(event)
  if (action) runUpdateTool(`${action}=${basename(process.execPath)}`)
  return true
}
