import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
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

export function findChromium(): string | undefined {
  const named = process.env[CHROMIUM_VARIABLE]
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = COMMANDS.flatMap((command) => folders.map((folder) => join(folder, command)))
  return (named ? [named] : [...onPath, ...USUAL_PLACES]).find((path) => existsSync(path))
}

export function requireChromium(): string {
  const executable = findChromium()
  if (executable) return executable
  console.error(`[shell] Chromium wasn't found. Install it, or name it in ${CHROMIUM_VARIABLE}.`)
  process.exit(1)
}

/** Asking the browser takes a tenth of a second, so its answer is kept until its file changes. */
export function readChromiumVersion(executable: string, cacheFolder: string): string {
  const { ino, ctimeMs } = statSync(executable)
  const cacheFile = join(cacheFolder, `chromium-${ino}-${ctimeMs}`)
  const cached = existsSync(cacheFile) && readFileSync(cacheFile, 'utf8')
  if (cached) return cached

  const version = askChromiumVersion(executable)
  if (!version) throw new Error(`${executable} doesn't tell its version`)
  try {
    mkdirSync(cacheFolder, { recursive: true })
    writeFileSync(cacheFile, version)
  } catch {
    // An application may be installed where its user can't write; the next start asks again.
  }
  return version
}

/** Absent for a program that doesn't run, such as the stub that stands for a snap not installed. */
export function askChromiumVersion(executable: string): string | undefined {
  const { stdout } = spawnSync(executable, ['--version'], { encoding: 'utf8' })
  return /\d+(\.\d+){3}/.exec(stdout ?? '')?.[0]
}
