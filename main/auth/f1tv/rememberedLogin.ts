import { safeStorage } from 'electron'
import { replaceFile } from '../../files.ts'
import { isRealSecretStore } from '../../system/secretStorage.ts'
import {
  deleteUserDataFile,
  getUserDataPath,
  readUserDataFile,
  userDataFileStat,
} from '../../userDataFiles.ts'
import { decryptFromBase64, encryptToBase64 } from '../secretStore.ts'

export interface Credentials {
  readonly login: string
  readonly password: string
}

const FILE = 'f1tv-credentials.enc'

/** On Linux the shell may "encrypt" with a fixed key, which is no place for a password. */
export function isSecureCredentialStorageAvailable(): boolean {
  if (!safeStorage.isEncryptionAvailable()) return false
  return process.platform !== 'linux' || isRealSecretStore(safeStorage.getSelectedStorageBackend())
}

/** False, with nothing written, without secure storage. */
export async function writeF1TVCredentials({ login, password }: Credentials): Promise<boolean> {
  if (!isSecureCredentialStorageAvailable()) return false
  const content = encryptToBase64(JSON.stringify({ login, password }))
  await replaceFile(getUserDataPath(FILE), content, { mode: 0o600 })
  return true
}

export async function readF1TVCredentials(): Promise<Credentials | undefined> {
  try {
    // The file first: asking the system about encryption can bring up its keychain prompt.
    if (!(await userDataFileStat(FILE)) || !isSecureCredentialStorageAvailable()) return undefined
    const text = await readUserDataFile(FILE)
    return text ? JSON.parse(decryptFromBase64(text)) : undefined
  } catch (error) {
    // Only the kind of failure: a JSON error quotes the text, which holds the password.
    console.warn('[f1tv-auth] Failed to read stored F1TV credentials:', (error as Error).name)
    return undefined
  }
}

export async function deleteF1TVCredentials(): Promise<void> {
  try {
    await deleteUserDataFile(FILE)
  } catch (error) {
    console.warn('[f1tv-auth] Failed to delete stored F1TV credentials', error)
  }
}
