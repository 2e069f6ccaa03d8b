import { readFile, rename } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'
import { fileExists, replaceFile } from '../files.ts'
import { getUserDataPath, userDataFileStat } from '../userDataFiles.ts'
import type { Recorder } from './migration.ts'

/** Copies the settings and setups from the folder of the application's former name. */
export async function migrateConfigAndSetups(record: Recorder): Promise<void> {
  const folder = app.getPath('userData')
  const oldFolder = folder.replace('Ravelton', 'Ravelton for F1')
  if (oldFolder !== folder) {
    for (const name of ['config.json', 'setups.config.json'])
      await copyUnlessPresent(oldFolder, name)
  }
  await record()
}

export async function migrateConfig(record: Recorder): Promise<void> {
  await record()
  await moveIntoUserData(getNamedFolder(), 'config.json')
}

/** Early versions wrote the player layouts beside the user-data folder instead of into it. */
export async function migrateLayouts(record: Recorder): Promise<void> {
  await record()
  for (const name of ['layouts.f1rv.json', 'layouts.schema.json']) {
    await moveIntoUserData(app.getPath('appData'), name)
  }
}

async function copyUnlessPresent(oldFolder: string, name: string): Promise<void> {
  const source = join(oldFolder, name)
  if (!(await fileExists(source)) || (await userDataFileStat(name))?.size) return
  try {
    await replaceFile(getUserDataPath(name), await readFile(source), { mode: 0o600 })
    console.info(`[migrations] Migrated ${name} from old userData.`)
  } catch (error) {
    console.error(`[migrations] Failed to migrate ${name}:`, error)
  }
}

async function moveIntoUserData(oldFolder: string, name: string): Promise<void> {
  if (isSeparateProfile()) return
  const [source, target] = [join(oldFolder, name), getUserDataPath(name)]
  if ((await fileExists(source)) && !(await fileExists(target))) await rename(source, target)
}

/** A folder chosen on the command line, as by `npm start`, must not take the real installation's files. */
function isSeparateProfile(): boolean {
  return app.commandLine.hasSwitch('user-data-dir') && app.getPath('userData') !== getNamedFolder()
}

function getNamedFolder(): string {
  return join(app.getPath('appData'), app.getName())
}
