import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'

/** Names the browser to use, where the usual places don't hold the right one. */
export const CHROMIUM_VARIABLE = 'RV_CHROMIUM'

const COMMANDS = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome']
const USUAL_PLACES = [
  '/usr/lib/chromium/chromium',
  '/opt/google/chrome/chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
]
const SNAP_HOME = 'snap/chromium/common'

/** The first that has all that the shell's page script uses. */
export const OLDEST_VERSION = 140

export interface Installation {
  readonly executable: string
  readonly version: string
  /** The only folder that a confined browser may write to; any, unless given. */
  readonly home?: string
}

/** The first browser that is new enough. What browsers say of themselves is kept in `cacheFolder`, if given. */
export function findChromium(cacheFolder?: string): Installation | undefined {
  const named = process.env[CHROMIUM_VARIABLE]
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = COMMANDS.flatMap((command) => folders.map((folder) => join(folder, command)))
  for (const executable of named ? [named] : [...onPath, ...USUAL_PLACES]) {
    if (!existsSync(executable)) continue
    const answer = cacheFolder ? askOnce(executable, cacheFolder) : ask(executable)
    const version = /\d+(\.\d+){3}/.exec(answer)?.[0]
    if (!version || Number.parseInt(version, 10) < OLDEST_VERSION) continue
    // A snap may not use the hidden folders of the home folder, where user data lie.
    const isSnap = /\bsnap\b/.test(answer)
    return { executable, version, ...(isSnap && { home: join(homedir(), SNAP_HOME) }) }
  }
  return undefined
}

export function requireChromium(cacheFolder: string): Installation {
  const found = findChromium(cacheFolder)
  if (found) return found
  console.error(
    `[shell] No Chromium ${OLDEST_VERSION} or newer was found. Install it, or name it in ${CHROMIUM_VARIABLE}.`,
  )
  process.exit(1)
}

/** Asking the browser takes a tenth of a second, so its answer is kept until its file changes. */
function askOnce(executable: string, cacheFolder: string): string {
  const { ino, ctimeMs } = statSync(executable)
  const cacheFile = join(cacheFolder, `chromium-${ino}-${ctimeMs}.txt`)
  const cached = existsSync(cacheFile) && readFileSync(cacheFile, 'utf8')
  if (cached) return cached

  const answer = ask(executable)
  try {
    mkdirSync(cacheFolder, { recursive: true })
    writeFileSync(cacheFile, answer)
  } catch {
    // An application may be installed where its user can't write; the next start asks again.
  }
  return answer
}

/** Empty for a program that doesn't run, such as the stub that stands for a snap not installed. */
function ask(executable: string): string {
  return spawnSync(executable, ['--version'], { encoding: 'utf8' }).stdout ?? ''
}
