import { existsSync } from 'node:fs'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { Protocol } from '../browser/protocol.ts'
import { safeStorage } from '../system/safeStorage.ts'

// Cookies hold sign-ins: their file is the owner's alone, and encrypted wherever the desktop has a keyring.
type Saved = Protocol.Network.Cookie[] | { readonly encrypted: string }

export async function writeCookieFile(
  file: string,
  cookies: Protocol.Network.Cookie[],
): Promise<void> {
  const saved: Saved = safeStorage.isEncryptionAvailable()
    ? { encrypted: safeStorage.encryptString(JSON.stringify(cookies)).toString('base64') }
    : cookies
  await mkdir(dirname(file), { recursive: true, mode: 0o700 })
  await writeFile(`${file}.new`, JSON.stringify(saved), { mode: 0o600 })
  await rename(`${file}.new`, file)
}

export async function readCookieFile(file: string): Promise<Protocol.Network.Cookie[]> {
  if (!existsSync(file)) return []
  const saved: Saved = JSON.parse(await readFile(file, 'utf8'))
  if (Array.isArray(saved)) return saved
  return JSON.parse(safeStorage.decryptString(Buffer.from(saved.encrypted, 'base64')))
}
