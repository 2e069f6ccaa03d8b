import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'

/** An empty file can be made on a full disk too, where the web engine then opens no window. */
const PROBE_BYTES = 1_000_000

/** Exists on Linux, and takes files while the disks are full. */
const MEMORY_FOLDER = '/dev/shm'

/**
 * Rejects when nothing can be written to the user-data folder. Without this check the single-instance
 * lock couldn't be taken either, which looks as if another instance held it.
 */
export async function requireWritableDataFolder(): Promise<void> {
  const folder = app.getPath('userData')
  try {
    writeProbe(folder)
  } catch (error) {
    // The web engine starts as soon as this waits, and needs a folder too, if only to show the message.
    if (moveToTemporaryFolder()) await app.whenReady()
    throw new Error(
      `Ravelton can't write to its data folder, "${folder}". Make sure that it isn't read-only and that the disk isn't full.`,
      { cause: error },
    )
  }
}

/** False when no folder takes files. The message is then shown without the web engine. */
function moveToTemporaryFolder(): boolean {
  // The folder for temporary files is often on the disk that is full.
  for (const parent of [MEMORY_FOLDER, app.getPath('temp')]) {
    try {
      writeProbe(parent)
      const folder = mkdtempSync(join(parent, 'ravelton-'))
      // The web engine ends a moment later, and still writes some 50 kB.
      process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
      app.setPath('userData', folder)
      return true
    } catch {
      // The next one may do.
    }
  }
  return false
}

function writeProbe(folder: string): void {
  const probe = join(folder, `${randomUUID()}.tmp`)
  try {
    writeFileSync(probe, Buffer.alloc(PROBE_BYTES))
  } finally {
    rmSync(probe, { force: true })
  }
}
