import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, readFileSync, readlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Readable, Writable } from 'node:stream'
import { setTimeout as delay } from 'node:timers/promises'
import { getSwitches, isHeadless } from '../app/commandLine.ts'
import { getPath, shellPath } from '../app/paths.ts'
import { Browser } from './Browser.ts'
import { Helper } from './Helper.ts'
import { Connection } from './protocol.ts'
import { chromiumArguments } from './switches.ts'

const EXIT_TIMEOUT_MS = 4000
const PREDECESSOR_TIMEOUT_MS = 10_000
const KEPT_OUTPUT_CHARACTERS = 2000

const FIRST_PREFERENCES = {
  // Only a frame that the window manager draws can be taken off a window.
  browser: { custom_chrome_frame: false },
  credentials_enable_service: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
}

const started = Promise.withResolvers<{ browser: Browser; helper: Helper }>()
let running: { child: ChildProcess; browser: Browser } | undefined
let isStopping = false

/** Settles when Chromium takes commands. Whatever needs the browser waits for this. */
export const chromium = started.promise

/** Settles once the process exists. `onGone` hears of an end that `stopChromium` didn't ask for. */
export async function startChromium(
  executable: string,
  userAgent: string,
  onGone: (failure: string | undefined) => void,
): Promise<void> {
  const profileFolder = shellPath('profile')
  await waitForPredecessor(profileFolder)
  writeFirstPreferences(profileFolder)

  const options = { profileFolder, userAgent, isHeadless: isHeadless() }
  const child = spawn(executable, chromiumArguments(getSwitches(), options), {
    // It writes nothing to the shared output, but whoever reads that sees when its last process has ended.
    stdio: ['ignore', 'inherit', 'pipe', 'pipe', 'pipe'],
    // Out of the reach of Ctrl+C, so that windows close in order.
    detached: true,
  })
  let lastOutput = ''
  child.stderr?.setEncoding('utf8').on('data', (text: string) => {
    lastOutput = (lastOutput + text).slice(-KEPT_OUTPUT_CHARACTERS)
    publishDebuggingPort(lastOutput)
  })
  child.on('error', (error) => onGone(`Chromium could not be started: ${error.message}`))
  child.on('exit', (code, signal) => {
    running = undefined
    if (isStopping) return
    onGone(code === 0 ? undefined : `Chromium ended (${signal ?? code}):\n${lastOutput}`)
  })

  const connection = new Connection(child.stdio[3] as Writable, child.stdio[4] as Readable)
  const browser = new Browser(connection)
  const helper = new Helper()
  running = { child, browser }
  helper.load(browser, shellPath('helper')).then(
    () => started.resolve({ browser, helper }),
    (error) =>
      onGone(`This browser can't load the shell's helper; use a current Chromium. ${error}`),
  )
}

export async function stopChromium(): Promise<void> {
  if (!running) return
  const { child, browser } = running
  isStopping = true
  const overdue = setTimeout(() => child.kill('SIGKILL'), EXIT_TIMEOUT_MS)
  browser.root.post('Browser.close')
  await once(child, 'exit')
  clearTimeout(overdue)
}

let publishedEndpoint: string | undefined

/** Electron writes this file into the user-data folder itself, so that is where tools look. */
function publishDebuggingPort(output: string): void {
  const [endpoint, port, path] = /DevTools listening on ws:\S+:(\d+)(\/\S+)\s/.exec(output) ?? []
  if (!endpoint || endpoint === publishedEndpoint) return
  publishedEndpoint = endpoint
  writeFileSync(join(getPath('userData'), 'DevToolsActivePort'), `${port}\n${path}`)
}

/** After a relaunch the last run's Chromium may still be closing, and would swallow this start. */
async function waitForPredecessor(profileFolder: string): Promise<void> {
  const deadline = Date.now() + PREDECESSOR_TIMEOUT_MS
  while (isProfileInUse(profileFolder) && Date.now() < deadline) await delay(20)
}

function isProfileInUse(profileFolder: string): boolean {
  try {
    const pid = readlinkSync(join(profileFolder, 'SingletonLock')).split('-').at(-1)
    if (process.platform !== 'linux') return process.kill(Number(pid), 0)
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(profileFolder)
  } catch {
    // No lock, or the lock of a process that has ended.
    return false
  }
}

function writeFirstPreferences(profileFolder: string): void {
  const folder = join(profileFolder, 'Default')
  if (existsSync(folder)) return
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  writeFileSync(join(folder, 'Preferences'), JSON.stringify(FIRST_PREFERENCES))
}
