import { createTaskQueue } from '../shared/taskQueue.ts'
import { fileExists, keepUnreadableFile, replaceFile } from './files.ts'

/** What was found in a file. A damaged one exists, but the application can't use it. */
export type Inspection = { readonly state: 'intact' | 'missing' | 'damaged' }

/**
 * A file of the user's saved work that pages read whole and replace whole. Reads and writes run one
 * at a time, and a file that a read has refused is kept beside the one that replaces it.
 */
export function createSavedFile<Found extends Inspection>(
  path: string,
  inspect: () => Promise<Found>,
) {
  const inTurn = createTaskQueue()
  // The page builds on its last read, even if that failed for a reason that has passed since.
  let wasRefused = false

  return {
    read: () =>
      inTurn(async () => {
        const found = await inspect()
        wasRefused = found.state === 'damaged'
        return found
      }),
    /** `prepare` runs first in the same turn; if it fails, the file stays as it is. */
    write: (content: string, prepare?: () => Promise<void>) =>
      inTurn(async () => {
        await prepare?.()
        const isDamaged = wasRefused || (await inspect()).state === 'damaged'
        if (isDamaged && (await fileExists(path))) await keepUnreadableFile(path)
        await replaceFile(path, content)
        wasRefused = false
      }),
  }
}
