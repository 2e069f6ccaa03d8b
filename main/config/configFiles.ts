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
export type UserFile =
  | { readonly state: 'intact'; readonly layer: ConfigLayer }
  | { readonly state: 'missing' | 'empty' | 'unreadable'; readonly layer?: undefined }

export function readUserFile(): Promise<UserFile> {
  return readFile(configPath, 'utf8').then(parseUserFile, describeFailure)
}

/** Start-up needs the settings before anything can wait. */
export function readUserFileSync(): UserFile {
  try {
    return parseUserFile(readFileSync(configPath, 'utf8'))
  } catch (error) {
    return describeFailure(error)
  }
}

export async function writeUserFile(layer: ConfigLayer, replaced: UserFile): Promise<void> {
  if (replaced.state === 'unreadable') await keepUnreadableFile(configPath)
  // `f1rvAPISecret` passes through this file on its way to the secret store.
  await replaceFile(configPath, JSON.stringify(layer), { mode: 0o600 })
}

/** The last accepted remote answer; an empty one when there is none that can be read. */
export function readOtaFileSync(): OtaConfigResponse {
  try {
    const answer = parseJson(readFileSync(otaConfigPath, 'utf8'))
    return isRecord(answer) ? answer : {}
  } catch {
    return {}
  }
}

export function writeOtaFile(answer: OtaConfigResponse): Promise<void> {
  return replaceFile(otaConfigPath, JSON.stringify(answer))
}

function parseUserFile(text: string): UserFile {
  if (text === '') return { state: 'empty' }
  const layer = parseJson(text)
  return isRecord(layer) ? { state: 'intact', layer } : { state: 'unreadable' }
}

function describeFailure(error: unknown): UserFile {
  return { state: isMissingFileError(error) ? 'missing' : 'unreadable' }
}
