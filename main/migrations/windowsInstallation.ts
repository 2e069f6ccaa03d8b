/*
 * Copies an installation to its new folder, swaps the shortcuts, and hands over to the copied
 * executable. The migration is recorded before the restart, since the new process would otherwise
 * find it pending and restart in turn. A failed copy is only logged, so the presence of the new
 * executable decides whether there is a restart at all.
 */
import { spawn } from 'node:child_process'
import fs, { type Dirent } from 'node:fs'
import { readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'
import { fileExists } from '../files.ts'
import { runUpdateTool } from '../system/updateTool.ts'
import type { Recorder } from './migration.ts'

const EXECUTABLE = 'Ravelton.exe'
const INSTALLED_FILES = ['app.ico', EXECUTABLE, 'Update.exe']
const OLD_SHORTCUT = 'Ravelton for F1.lnk'

/** Moves an installation out of the folder of the application's former name, and restarts from there. */
export async function migrateWindowsExecutablePath(record: Recorder): Promise<void> {
  // Nothing is recorded on other platforms, so the id stays pending there and each start ends
  // here.
  if (process.platform !== 'win32') return
  const { LOCALAPPDATA } = process.env
  if (!LOCALAPPDATA) return record()
  const oldFolder = join(LOCALAPPDATA, 'RaveltonForF1')
  const newFolder = join(LOCALAPPDATA, 'ravelton')
  if (!(await fileExists(oldFolder))) return record()

  await copyInstallation(oldFolder, newFolder)
  await removeOldShortcuts()
  const [oldExecutable, newExecutable] = [join(oldFolder, EXECUTABLE), join(newFolder, EXECUTABLE)]
  // Looked up after the copying, as an executable that was there before serves just as well as a
  // copied one.
  const canRestart = await fileExists(newExecutable)
  if (await fileExists(oldExecutable)) runUpdateTool(`--removeShortcut=${oldExecutable}`)
  if (canRestart) runUpdateTool(`--createShortcut=${newExecutable}`)
  await record()

  if (canRestart) return restartFrom(newExecutable)
  console.warn(
    `[migrations] Migrated the executable path, but ${newExecutable} is missing. Staying on the running instance.`,
  )
}

async function copyInstallation(oldFolder: string, newFolder: string): Promise<void> {
  // Electron's own `fs` takes the installation's "app.asar" for a folder.
  const { cp } = ((process.getBuiltinModule('original-fs') as typeof fs | undefined) ?? fs).promises
  const entries = await readdir(oldFolder, { withFileTypes: true })
  for (const { name } of entries.filter(isInstalledEntry)) {
    const target = join(newFolder, name)
    // What the new folder already has wins. An existing version folder is skipped whole, not
    // merged.
    if (await fileExists(target)) continue
    try {
      await cp(join(oldFolder, name), target, { recursive: true, preserveTimestamps: true })
      console.info(`[migrations] Migrated ${name} from old appData.`)
    } catch (error) {
      console.error(`[migrations] Failed to migrate ${name}:`, error)
    }
  }
}

function isInstalledEntry(entry: Dirent): boolean {
  if (!entry.isDirectory()) return INSTALLED_FILES.includes(entry.name)
  // A plain prefix test: "app-2.11.4" is taken along, "app-1.9.0" stays behind.
  return entry.name === 'packages' || entry.name.startsWith('app-2')
}

async function removeOldShortcuts(): Promise<void> {
  const roaming = process.env.APPDATA ?? app.getPath('appData')
  const startMenu = join(roaming, 'Microsoft/Windows/Start Menu/Programs/Ravelton for F1')
  for (const folder of [app.getPath('desktop'), startMenu]) {
    // `force` makes a missing shortcut no error. A rejection here would end the migration before
    // it is recorded.
    await rm(join(folder, OLD_SHORTCUT), { force: true })
  }
}

function restartFrom(executable: string): void {
  console.info('[migrations] Restarting application to apply migration...')
  // Detached, without shared streams and unreferenced, the new process can outlive this one. The
  // listener is needed because an "error" event that nobody handles is thrown.
  spawn(executable, [], { detached: true, stdio: 'ignore' })
    .on('error', (error) =>
      console.error('[migrations] Failed to relaunch after the migration:', error),
    )
    .unref()
  app.quit()
}
