import { safeStorage } from 'electron'
import { createTaskQueue } from '../../shared/taskQueue.ts'
import {
  deleteUserDataFile,
  ensureUserDataDir,
  readUserDataFile,
  renameUserDataFile,
  userDataFileStat,
  writeUserDataFile,
} from '../userDataFiles.ts'

const FOLDER = 'secrets'
const ENCRYPTED = '.enc'
const PLAIN = '.plain'

// Two writes of a key would share its temporary file, and a late write would undo a deletion.
const inTurn = createTaskQueue()

export function getSecret(key: string): Promise<string | undefined> {
  return inTurn(() => readLegacyMaybeEncrypted(`${FOLDER}/${key}`))
}

/**
 * A secret that an installer provides. It can leave only a plain file, so one that stands beside an
 * encrypted file is newer.
 */
export function getProvidedSecret(key: string): Promise<string | undefined> {
  const name = `${FOLDER}/${key}`
  return inTurn(async () => (await readPlain(name)) ?? readLegacyMaybeEncrypted(name))
}

/** Encrypted where the system offers it. False, with nothing written, where it must be and can't. */
export function setSecret(
  key: string,
  value: string,
  { requireEncryption = false } = {},
): Promise<boolean> {
  return inTurn(async () => {
    const canEncrypt = safeStorage.isEncryptionAvailable()
    if (requireEncryption && !canEncrypt) return false

    const base = `${FOLDER}/${key}`
    const [target, stale] = canEncrypt ? [ENCRYPTED, PLAIN] : [PLAIN, ENCRYPTED]
    const content = canEncrypt ? encryptToBase64(value) : Buffer.from(value).toString('base64')
    await ensureUserDataDir(FOLDER)
    await writeUserDataFile(`${base}${target}.tmp`, content)
    await renameUserDataFile(`${base}${target}.tmp`, base + target)
    await deleteUserDataFile(base + stale)
    return true
  })
}

export async function hasSecret(key: string): Promise<boolean> {
  const base = `${FOLDER}/${key}`
  return (await exists(base + ENCRYPTED)) || exists(base + PLAIN)
}

export function deleteSecret(key: string): Promise<void> {
  return inTurn(() => deleteLegacyMaybeEncrypted(`${FOLDER}/${key}`))
}

/** The value in a pair of files, as earlier versions kept them at the top of the user-data folder. */
export async function readLegacyMaybeEncrypted(name: string): Promise<string | undefined> {
  if (await exists(name + ENCRYPTED)) {
    try {
      const text = await readUserDataFile(name + ENCRYPTED)
      if (text) return decryptFromBase64(text)
    } catch (error) {
      console.warn(`[secrets] ${name} can't be decrypted and counts as missing:`, error)
    }
  }
  return readPlain(name)
}

async function readPlain(name: string): Promise<string | undefined> {
  if (!(await exists(name + PLAIN))) return undefined
  return Buffer.from(await readUserDataFile(name + PLAIN), 'base64').toString() || undefined
}

export async function deleteLegacyMaybeEncrypted(name: string): Promise<void> {
  await deleteUserDataFile(name + ENCRYPTED)
  await deleteUserDataFile(name + PLAIN)
}

export function encryptToBase64(value: string): string {
  return safeStorage.encryptString(value).toString('base64')
}

export function decryptFromBase64(text: string): string {
  return safeStorage.decryptString(Buffer.from(text, 'base64'))
}

async function exists(path: string): Promise<boolean> {
  return (await userDataFileStat(path)) !== null
}
