/*
 * Encrypts and decrypts strings with AES-256-GCM under one key for the application. The first call
 * that needs the key runs `secret-tool` synchronously, so it can block while the keyring asks for
 * its password. The outcome stays in `lookup` until the process ends, and later calls use it
 * without asking again.
 */
import { spawnSync } from 'node:child_process'
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { commandLine } from '../app/commandLine.ts'
import { manifest } from '../app/manifest.ts'

type Offered = Pick<
  Electron.SafeStorage,
  'decryptString' | 'encryptString' | 'getSelectedStorageBackend' | 'isEncryptionAvailable'
>

const CIPHER = 'aes-256-gcm'
const KEY_BYTES = 32
const NONCE_BYTES = 12
const TAG_BYTES = 16
// A locked keyring asks the user for its password first.
const KEYRING_TIMEOUT_MS = 60_000

/**
 * The object around the key tells "looked up, but there is none" from "not looked up yet", so a
 * failed lookup isn't repeated.
 */
let lookup: { readonly key: Buffer | undefined } | undefined

/** Encrypts with a key that the desktop's keyring holds, reached through `secret-tool`. */
export const safeStorage: Offered = {
  isEncryptionAvailable: () => findKey() !== undefined,
  getSelectedStorageBackend: () => (findKey() ? 'gnome_libsecret' : 'basic_text'),

  encryptString(text) {
    const nonce = randomBytes(NONCE_BYTES)
    const cipher = createCipheriv(CIPHER, requireKey(), nonce)
    // The order is nonce, encrypted text, tag, and `decryptString` cuts by the same lengths: 5
    // bytes of text become 12 + 5 + 16 = 33. The tag exists only after `final`, so it has to come
    // last here.
    return Buffer.concat([nonce, cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()])
  },

  decryptString(bytes) {
    const nonce = bytes.subarray(0, NONCE_BYTES)
    const decipher = createDecipheriv(CIPHER, requireKey(), nonce, { authTagLength: TAG_BYTES })
    decipher.setAuthTag(bytes.subarray(-TAG_BYTES))
    const encrypted = bytes.subarray(NONCE_BYTES, -TAG_BYTES)
    // `final` throws when the tag doesn't fit, as with altered bytes or another key, so no wrong
    // text is returned.
    return Buffer.concat([decipher.update(encrypted), decipher.final()]).toString('utf8')
  },
}

function requireKey(): Buffer {
  const key = findKey()
  if (!key) throw new Error('Encryption is not available.')
  return key
}

function findKey(): Buffer | undefined {
  const isTurnedOff = commandLine.getSwitchValue('password-store') === 'basic'
  lookup ??= { key: isTurnedOff ? undefined : readOrCreateKey() }
  return lookup.key
}

function readOrCreateKey(): Buffer | undefined {
  const found = secretTool(['lookup'])
  if (found.status === 0) return Buffer.from(found.stdout, 'base64')
  // A key that exists and can't be read now, in a keyring left locked, must not be replaced.
  if (found.error || found.stderr || secretTool(['search']).stdout) return undefined

  const key = randomBytes(KEY_BYTES)
  const label = `--label=${manifest.productName ?? manifest.name} Safe Storage`
  // The key goes in through stdin, which keeps it out of the process list. One that couldn't be
  // stored isn't used, because nothing encrypted with it could be read after a restart.
  return secretTool(['store', label], key.toString('base64')).status === 0 ? key : undefined
}

function secretTool(command: string[], input?: string) {
  return spawnSync('secret-tool', [...command, 'application', `${manifest.name}-shell`], {
    input,
    encoding: 'utf8',
    timeout: KEYRING_TIMEOUT_MS,
  })
}
