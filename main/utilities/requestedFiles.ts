import { access, readFile } from 'node:fs/promises'
import { resolve, sep } from 'node:path'
import { app, shell } from 'electron'
import { isRecord } from '../../shared/records.ts'
import { createTaskQueue } from '../../shared/taskQueue.ts'
import { replaceFile } from '../files.ts'

/** The rest of the user-data folder holds secrets, and decides what runs at the next start. */
const WRITABLE_FOLDER = 'syncs'

// Several windows patch one file, and none may work from a content that another is replacing.
const inTurn = createTaskQueue()

export function writeRequestedFile(path: string, content: string | Uint8Array): Promise<void> {
  return inTurn(() => replaceFile(resolveWithin(WRITABLE_FOLDER, path), content))
}

/** Lays the patch's fields over those of the stored object. A file that holds none stays as it is. */
export function patchJSON(path: string, patch: object): Promise<void> {
  return inTurn(async () => {
    const file = resolveWithin(WRITABLE_FOLDER, path)
    const stored: unknown = JSON.parse(await readFile(file, 'utf8').catch(() => '{}'))
    if (!isRecord(stored)) throw new Error(`"${path}" holds no JSON object`)
    await replaceFile(file, JSON.stringify({ ...stored, ...patch }))
  })
}

/** Whether the file could be shown in the file manager. */
export async function revealFile(path: string): Promise<boolean> {
  try {
    const file = resolveWithin('.', path)
    await access(file)
    shell.showItemInFolder(file)
    return true
  } catch {
    return false
  }
}

/** Both `folder` and `path` start at the user-data folder. */
function resolveWithin(folder: string, path: string): string {
  const userData = app.getPath('userData')
  const file = resolve(userData, path)
  if (!file.startsWith(resolve(userData, folder) + sep)) {
    throw new Error(`"${path}" is outside the folder "${folder}"`)
  }
  return file
}
