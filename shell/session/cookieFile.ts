/*
 * Keeps cookies as JSON in one of three forms: a plain list, an encrypted text, or an encrypted
 * text with a plain list of newer cookies beside it. The third arises when a run can't decrypt
 * what it found: it gets that text as `locked` and must hand it back with each write to preserve
 * it.
 */
import { existsSync } from 'node:fs'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { Protocol } from '../browser/protocol.ts'
import { safeStorage } from '../system/safeStorage.ts'

// Cookies hold sign-ins: their file is the owner's alone, and encrypted wherever the desktop has a keyring.
type Saved = Cookies | { readonly encrypted: string; readonly newer?: Cookies }
type Cookies = Protocol.Network.Cookie[]

export interface CookieFile {
  readonly cookies: Cookies
  /** Older cookies that can't be decrypted in this run, because the keyring is locked. */
  readonly locked?: string
}

export async function writeCookieFile(
  file: string,
  { cookies, locked }: CookieFile,
): Promise<void> {
  const withoutKeyring = locked ? { encrypted: locked, newer: cookies } : cookies
  const saved: Saved = safeStorage.isEncryptionAvailable()
    ? { encrypted: safeStorage.encryptString(JSON.stringify(cookies)).toString('base64') }
    : withoutKeyring
  await mkdir(dirname(file), { recursive: true, mode: 0o700 })
  // Written beside the old file and then renamed over it, so a write that breaks off leaves the
  // old cookies whole.
  await writeFile(`${file}.new`, JSON.stringify(saved), { mode: 0o600 })
  await rename(`${file}.new`, file)
}

export async function readCookieFile(file: string): Promise<CookieFile> {
  if (!existsSync(file)) return { cookies: [] }
  const saved: Saved = JSON.parse(await readFile(file, 'utf8'))
  if (Array.isArray(saved)) return { cookies: saved }
  const { encrypted, newer = [] } = saved
  if (!safeStorage.isEncryptionAvailable()) return { cookies: newer, locked: encrypted }
  const older: Cookies = JSON.parse(safeStorage.decryptString(Buffer.from(encrypted, 'base64')))
  // Name, domain and path together identify a cookie, and the newer one wins.
  const isReplaced = ({ name, domain, path }: Protocol.Network.Cookie) =>
    newer.some((one) => one.name === name && one.domain === domain && one.path === path)
  return { cookies: [...older.filter((cookie) => !isReplaced(cookie)), ...newer] }
}
