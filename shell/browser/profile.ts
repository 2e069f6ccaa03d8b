import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'

const LOCK = 'SingletonLock'
const PREDECESSOR_TIMEOUT_MS = 10_000

const DARK = 2
const FIRST_PREFERENCES = {
  browser: {
    // Only a frame that the window manager draws can be taken off a window.
    custom_chrome_frame: false,
    // A new window is dark before its page has painted. Pages don't see this setting.
    theme: { color_scheme2: DARK },
  },
  credentials_enable_service: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
}

/** Settles when a Chromium can be started on this folder. */
export async function prepareProfile(profileFolder: string): Promise<void> {
  // After a relaunch the last run's Chromium may still be closing, and would swallow this start.
  const deadline = Date.now() + PREDECESSOR_TIMEOUT_MS
  while (!freeProfile(profileFolder) && Date.now() < deadline) await delay(20)

  const folder = join(profileFolder, 'Default')
  if (existsSync(folder)) return
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  writeFileSync(join(folder, 'Preferences'), JSON.stringify(FIRST_PREFERENCES))
}

/**
 * Tells whether Chromium can be started on this folder. It breaks the lock of a run that was killed, but not when
 * the computer had another name then, as a container has after each start.
 */
export function freeProfile(profileFolder: string): boolean {
  if (isProfileInUse(profileFolder)) return false
  const lock = join(profileFolder, LOCK)
  if (!readLock(lock)?.startsWith(`${hostname()}-`)) rmSync(lock, { force: true })
  return true
}

export function isProfileInUse(profileFolder: string): boolean {
  const pid = readLock(join(profileFolder, LOCK))?.split('-').at(-1)
  try {
    if (process.platform !== 'linux') return process.kill(Number(pid), 0)
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(profileFolder)
  } catch {
    // No lock, or the lock of a process that has ended.
    return false
  }
}

/** The name of a computer and the id of a process. */
function readLock(lock: string): string | undefined {
  try {
    return readlinkSync(lock)
  } catch {
    return undefined
  }
}
