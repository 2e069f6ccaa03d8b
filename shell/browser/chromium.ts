import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import { getSwitches, isHeadless } from '../app/commandLine.ts'
import { browserPath, getPath, shellPath } from '../app/paths.ts'
import type { Browser } from './Browser.ts'
import { ChromiumProcess } from './ChromiumProcess.ts'
import { Helper } from './Helper.ts'
import { freeProfile, prepareProfile } from './profile.ts'
import { chromiumArguments } from './switches.ts'

const LAST_ARGUMENTS_FILE = 'last-arguments'

const started = Promise.withResolvers<{ browser: Browser; helper: Helper }>()
let guessed: ChromiumProcess | undefined
let running: ChromiumProcess | undefined

/** Settles when Chromium takes commands. Whatever needs the browser waits for this. */
export const chromium = started.promise

/**
 * The application sets Chromium's switches while it loads, and they seldom change. So Chromium
 * starts meanwhile with those of the last run, and is started again if they turn out wrong.
 */
export function startChromiumAhead(executable: string): void {
  const args = readLastArguments()
  const profileFolder = browserPath('profile')
  // A user-data folder may have been copied or moved.
  if (!args.includes(`--user-data-dir=${profileFolder}`) || !freeProfile(profileFolder)) return
  guessed = new ChromiumProcess(executable, args)
  process.once('exit', () => guessed?.kill())
}

export async function discardChromiumAhead(): Promise<void> {
  const discarded = guessed
  guessed = undefined
  discarded?.kill()
  await discarded?.ended
}

/** Settles once the process exists. `onGone` hears of an end that `stopChromium` didn't ask for. */
export async function startChromium(
  executable: string,
  userAgent: string,
  onGone: (failure: string | undefined) => void,
): Promise<void> {
  const profileFolder = browserPath('profile')
  const options = { profileFolder, userAgent, isHeadless: isHeadless() }
  const args = chromiumArguments(getSwitches(), options)
  if (!isDeepStrictEqual(guessed?.args, args)) {
    await discardChromiumAhead()
    await prepareProfile(profileFolder)
    mkdirSync(shellPath(), { recursive: true, mode: 0o700 })
    writeFileSync(shellPath(LAST_ARGUMENTS_FILE), args.join('\0'))
  }
  running = guessed ?? new ChromiumProcess(executable, args)
  guessed = undefined

  const { browser, ended, debuggingAddress } = running
  void ended.then((failure) => running && onGone(failure))
  // Electron writes this file into the user-data folder itself, so that is where tools look.
  void debuggingAddress.then(({ port, pathname }) => {
    writeFileSync(join(getPath('userData'), 'DevToolsActivePort'), `${port}\n${pathname}`)
  })
  const helper = new Helper()
  helper.load(browser, browserPath('helper')).then(
    () => started.resolve({ browser, helper }),
    (error) =>
      onGone(`This browser can't load the shell's helper; use a current Chromium. ${error}`),
  )
}

export async function stopChromium(): Promise<void> {
  const stopping = running
  running = undefined
  await stopping?.close()
}

function readLastArguments(): string[] {
  try {
    return readFileSync(shellPath(LAST_ARGUMENTS_FILE), 'utf8').split('\0')
  } catch {
    // The first run.
    return []
  }
}
