import { access } from 'node:fs/promises'
import { join } from 'node:path'

/** On Windows, relative to the folders that programs are installed in. */
const LOCATIONS: Partial<Record<NodeJS.Platform, readonly string[]>> = {
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Google Chrome Beta.app/Contents/MacOS/Google Chrome Beta',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ],
  linux: [
    '/opt/google/chrome/chrome',
    '/opt/google/chrome-beta/chrome',
    '/usr/bin/google-chrome',
    '/usr/bin/chromium',
    '/usr/bin/chromium-browser',
  ],
  win32: [
    'Google\\Chrome\\Application\\chrome.exe',
    'Google\\Chrome Beta\\Application\\chrome.exe',
    'Chromium\\Application\\chrome.exe',
  ],
}

const WINDOWS_FOLDER_VARIABLES = ['LOCALAPPDATA', 'PROGRAMFILES', 'PROGRAMFILES(X86)']

export async function chromeExecutablePath(): Promise<string | undefined> {
  for (const path of listCandidates()) {
    const exists = await access(path).then(
      () => true,
      () => false,
    )
    if (exists) return path
  }
  return undefined
}

function listCandidates(): readonly string[] {
  const locations = LOCATIONS[process.platform] ?? []
  if (process.platform !== 'win32') return locations
  const folders = WINDOWS_FOLDER_VARIABLES.flatMap((name) => process.env[name] || [])
  return locations.flatMap((location) => folders.map((folder) => join(folder, location)))
}
