import { randomUUID } from 'node:crypto'
import { constants } from 'node:fs'
import { copyFile, glob, link, mkdir, rename, rm, stat, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { sleep } from '../shared/deadline.ts'
import { isRecord } from '../shared/records.ts'

const REFUSALS: readonly unknown[] = ['EACCES', 'EBUSY', 'EPERM']
const RENAME_PAUSES_MS = [20, 100, 300, 600]

/** Writes a file, and its folder, so that a reader or a crash finds the old content or the new. */
export async function replaceFile(
  path: string,
  content: string | Uint8Array,
  { mode }: { readonly mode?: number } = {},
): Promise<void> {
  await mkdir(dirname(path), { recursive: true })
  const temporaryPath = `${path}.${randomUUID()}.tmp`
  try {
    await writeFile(temporaryPath, content, { mode, flush: true })
    await renameOnceFree(temporaryPath, path)
  } catch (error) {
    await rm(temporaryPath, { force: true })
    throw error
  }
}

/** Windows refuses to replace a file that a virus scanner or a backup has open, mostly for a moment. */
export async function renameOnceFree(from: string, to: string): Promise<void> {
  for (const pauseMs of RENAME_PAUSES_MS) {
    try {
      return await rename(from, to)
    } catch (error) {
      if (!isRecord(error) || !REFUSALS.includes(error.code)) throw error
      await sleep(pauseMs)
    }
  }
  await rename(from, to)
}

/** Keeps a JSON file that is about to be replaced: one slip in editing it must not cost all that it holds. */
export async function keepUnreadableFile(path: string): Promise<void> {
  const keptPath = path.replace(/\.json$/, `.unreadable-${Date.now()}.json`)
  // A file that may not be read can't be copied, but it can get a second name.
  await copyFile(path, keptPath, constants.COPYFILE_EXCL).catch(() => link(path, keptPath))
  console.warn(`[files] "${basename(path)}" could not be read; a copy is kept as`, keptPath)
}

export async function fileExists(path: string): Promise<boolean> {
  return (await stat(path).catch(() => undefined)) !== undefined
}

/** Removes the temporary files that an earlier run was killed before renaming. Never fails. */
export async function removeLeftoverFiles(userDataFolder: string): Promise<void> {
  try {
    for await (const name of glob(['*.tmp', '{secrets,syncs}/**/*.tmp'], { cwd: userDataFolder })) {
      const path = join(userDataFolder, name)
      const found = await stat(path).catch(() => undefined)
      // A newer file belongs to a write of this run.
      if (found && found.mtimeMs < performance.timeOrigin) await rm(path, { force: true })
    }
  } catch (error) {
    console.warn('[files] could not remove leftover temporary files:', error)
  }
}

export function isMissingFileError(error: unknown): boolean {
  return isRecord(error) && error.code === 'ENOENT'
}
