/*
 * Stores the setups as one JSON file in the user-data folder and reads them back. Reads and writes
 * both go through one saved-file object, which uses inspectSetups to learn whether the file is
 * intact, missing or damaged. A write also brings the schema file that the JSON refers to.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app, shell } from 'electron'
import type { Setup } from '../../shared/ipc/setupManager.ts'
import { stripRootSchemaComment } from '../../shared/jsonSchema.ts'
import { isRecord, parseJson } from '../../shared/records.ts'
import { fileExists, isMissingFileError, replaceFile } from '../files.ts'
import { createSavedFile, type Inspection } from '../savedFile.ts'
import { showError } from '../windows/messageBox.ts'
import { setupsSchema } from './setupsSchema.ts'

const SCHEMA_NAME = 'setups.schema.json'

const setupsPath = join(app.getPath('userData'), 'setups.config.json')
const file = createSavedFile(setupsPath, inspectSetups)

/** A file that is missing or damaged reads as no setups. */
export async function readSetupConfig(): Promise<readonly Setup[]> {
  return (await file.read()).setups ?? []
}

export async function writeSetups(setups: readonly Setup[]): Promise<void> {
  // The reference is relative, so an editor finds the schema only while both files share a folder.
  await file.write(JSON.stringify({ $schema: `./${SCHEMA_NAME}`, version: 1, setups }), writeSchema)
}

export async function revealSetupsFile(): Promise<string | null> {
  if (await fileExists(setupsPath)) {
    shell.showItemInFolder(setupsPath)
    return setupsPath
  }
  showError('No setups config file', "You don't have any setups yet, go create some and try again.")
  return null
}

function writeSchema(): Promise<void> {
  const text = JSON.stringify(stripRootSchemaComment(setupsSchema))
  return replaceFile(join(app.getPath('userData'), SCHEMA_NAME), text)
}

/**
 * Failures become a state instead of a rejection. Only the list itself is checked, not its
 * entries: '{"setups":7}' is damaged, '{"setups":[7]}' is intact.
 */
async function inspectSetups(): Promise<Inspection & { readonly setups?: readonly Setup[] }> {
  try {
    const content = parseJson(await readFile(setupsPath, 'utf8'))
    const setups = isRecord(content) ? content.setups : undefined
    return Array.isArray(setups) ? { state: 'intact', setups } : { state: 'damaged' }
  } catch (error) {
    return { state: isMissingFileError(error) ? 'missing' : 'damaged' }
  }
}
