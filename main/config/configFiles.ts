import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'
import type { ConfigLayer, OtaConfigResponse } from '../../shared/config/config.ts'
import { isRecord, parseJson } from '../../shared/records.ts'
import { isMissingFileError, keepUnreadableFile, replaceFile } from '../files.ts'

const directory = app.getPath('userData')

export const configPath = join(directory, 'config.json')
export const otaConfigPath = join(directory, 'config.ota.json')

/** What was found where the user's settings are kept. */
export interface UserFile {
  /** A malformed file doesn't parse. A locked one may be in order, but the system refuses to read it. */
  readonly state: 'intact' | 'missing' | 'empty' | 'malformed' | 'locked'
  readonly layer?: ConfigLayer
}

/** Files of earlier versions don't say which version of the application the answer was for. */
export type StoredAnswer = OtaConfigResponse & { readonly appVersion?: unknown }

const SYNC_READ_ATTEMPTS = 5
const SYNC_READ_PAUSE_MS = 100

export function readUserFile(): Promise<UserFile> {
  return readFile(configPath, 'utf8').then(parseUserFile, describeFailure)
}

/**
 * Start-up needs the settings before anything can wait, so this blocks the process for up to half a
 * second when a virus scanner or a backup holds the file.
 */
export function readUserFileSync(): UserFile {
  for (let attempt = 1; ; attempt++) {
    try {
      return parseUserFile(readFileSync(configPath, 'utf8'))
    } catch (error) {
      const file = describeFailure(error)
      if (file.state !== 'locked' || attempt === SYNC_READ_ATTEMPTS) return file
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, SYNC_READ_PAUSE_MS)
    }
  }
}

export async function writeUserFile(layer: ConfigLayer, replaced: UserFile): Promise<void> {
  if (replaced.state === 'malformed') await keepUnreadableFile(configPath)
  // `f1rvAPISecret` passes through this file on its way to the secret store.
  await replaceFile(configPath, JSON.stringify(layer), { mode: 0o600 })
}

/** The last accepted remote answer; an empty one when there is none that can be read. */
export function readOtaFileSync(): StoredAnswer {
  try {
    const answer = parseJson(readFileSync(otaConfigPath, 'utf8'))
    return isRecord(answer) ? answer : {}
  } catch {
    return {}
  }
}

export function writeOtaFile(answer: StoredAnswer): Promise<void> {
  return replaceFile(otaConfigPath, JSON.stringify(answer))
}

function parseUserFile(text: string): UserFile {
  if (text === '') return { state: 'empty' }
  const layer = parseJson(text)
  return isRecord(layer) ? { state: 'intact', layer } : { state: 'malformed' }
}

function describeFailure(error: unknown): UserFile {
  if (isMissingFileError(error)) return { state: 'missing' }
  console.warn('[config] the system refuses to read "config.json":', error)
  return { state: 'locked' }
}
