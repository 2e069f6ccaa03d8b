// Electron may ignore the switch, and then a trial run would write into the real installation's files.
import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { app } from 'electron'

const chosen = app.commandLine.getSwitchValue('user-data-dir')
if (chosen) {
  const folder = resolve(chosen)
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  app.setPath('userData', folder)
}
