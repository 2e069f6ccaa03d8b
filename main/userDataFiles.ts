import type { Stats } from 'node:fs'
import { mkdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'
import { renameOnceFree } from './files.ts'

// Paths are relative to the user-data folder. What is made here can hold sign-ins, so only its owner may read it.

export function getUserDataPath(relativePath: string): string {
  return join(app.getPath('userData'), relativePath)
}

export async function ensureUserDataDir(relativePath: string): Promise<void> {
  await mkdir(getUserDataPath(relativePath), { recursive: true, mode: 0o700 })
}

export function readUserDataFile(relativePath: string): Promise<string> {
  return readFile(getUserDataPath(relativePath), 'utf8')
}

export function writeUserDataFile(relativePath: string, text: string): Promise<void> {
  return writeFile(getUserDataPath(relativePath), text, { mode: 0o600, flush: true })
}

export function renameUserDataFile(from: string, to: string): Promise<void> {
  return renameOnceFree(getUserDataPath(from), getUserDataPath(to))
}

/** A missing file is no error. */
export function deleteUserDataFile(relativePath: string): Promise<void> {
  return rm(getUserDataPath(relativePath), { force: true })
}

/** Null for a file that is missing or can't be looked at. */
export function userDataFileStat(relativePath: string): Promise<Stats | null> {
  return stat(getUserDataPath(relativePath)).catch(() => null)
}
