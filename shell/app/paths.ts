/*
 * Answers where named folders lie. A path set by the application wins; otherwise the default is
 * worked out afresh on each call, so a later change of `userData` also moves whatever is derived
 * from it. The shell's files lie below `userData`, and Chromium's lie there too unless a separate
 * browser home has been given.
 */
import { createHash } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { notImplemented } from '../limits.ts'
import { commandLine } from './commandLine.ts'
import { manifest } from './manifest.ts'

const chosen = new Map<string, string>()
let browserHome: string | undefined

export function setPath(name: string, path: string): void {
  chosen.set(name, path)
}

export function getPath(name: string): string {
  const path = chosen.get(name) ?? defaultPath(name)
  // A folder that already exists keeps its permissions; the mode counts only for one made here.
  if (name === 'userData' || name === 'logs') mkdirSync(path, { recursive: true, mode: 0o700 })
  return path
}

/** A place among the shell's own files in the user-data folder. */
export function shellPath(...segments: string[]): string {
  return join(getPath('userData'), 'shell', ...segments)
}

/** For a browser that may write nowhere else. */
export function keepBrowserFilesIn(folder: string): void {
  browserHome = folder
}

/** A place among the files that Chromium itself reads and writes. */
export function browserPath(name: string): string {
  if (!browserHome) return shellPath(name)
  // One browser home may serve several user-data folders, so 16 hex digits of the path's hash keep
  // their profiles apart.
  const digest = createHash('sha256').update(getPath('userData')).digest('hex').slice(0, 16)
  return join(browserHome, `${manifest.name}-${digest}`, name)
}

function defaultPath(name: string): string {
  switch (name) {
    case 'home':
      return homedir()
    case 'temp':
      return tmpdir()
    case 'exe':
      return process.execPath
    case 'appData':
      return appDataPath()
    case 'sessionData':
      return browserPath('profile')
    case 'userData':
      // A relative switch value is resolved against the working directory, so callers get an
      // absolute path.
      return resolve(
        commandLine.getSwitchValue('user-data-dir') ||
          join(getPath('appData'), manifest.productName ?? manifest.name),
      )
    case 'logs':
      return join(getPath('userData'), 'logs')
    case 'desktop':
    case 'documents':
    case 'downloads':
    case 'pictures':
      // The name with a capital, so `downloads` gives `Downloads` in the home folder.
      return join(homedir(), name.charAt(0).toUpperCase() + name.slice(1))
    default:
      throw notImplemented(`app.getPath('${name}')`)
  }
}

function appDataPath(): string {
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support')
  const fromEnvironment = process.env[process.platform === 'win32' ? 'APPDATA' : 'XDG_CONFIG_HOME']
  return fromEnvironment || join(homedir(), '.config')
}
