import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'

/** An empty file can be made on a full disk too, where the web engine then opens no window. */
const PROBE_BYTES = 1_000_000

/**
 * Rejects when nothing can be written to the user-data folder. Without this check the single-instance
 * lock couldn't be taken either, which looks as if another instance held it.
 */
export async function requireWritableDataFolder(): Promise<void> {
  const folder = app.getPath('userData')
  const probe = join(folder, `${randomUUID()}.tmp`)
  try {
    try {
      writeFileSync(probe, Buffer.alloc(PROBE_BYTES))
    } finally {
      rmSync(probe, { force: true })
    }
  } catch (error) {
    // The web engine starts as soon as this waits, and needs a folder too, if only to show the message.
    app.setPath('userData', mkdtempSync(join(app.getPath('temp'), 'ravelton-')))
    await app.whenReady()
    throw new Error(
      `Ravelton can't write to its data folder, "${folder}". Make sure that it isn't read-only and that the disk isn't full.`,
      { cause: error },
    )
  }
}
