/*
 * Writes cookies into a folder that doesn't exist yet and reads them back, once with a keyring and
 * once without, checking that the value is legible in the file only in the second case.
 */
import { mkdtemp, readFile, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { safeStorage } from '../../test/support/fakeSessions.ts'
import type { Protocol } from '../browser/protocol.ts'
import { readCookieFile, writeCookieFile } from './cookieFile.ts'

vi.mock('../system/safeStorage.ts', () => import('../../test/support/fakeSessions.ts'))

test.each([false, true])(
  'saved cookies come back, and are encrypted with a keyring: %s',
  async (hasKeyring) => {
    const folder = await mkdtemp(join(tmpdir(), 'ravelton-unit-'))
    onTestFinished(() => rm(folder, { recursive: true }))
    const file = join(folder, 'cookies/f1tv.json')
    const cookies = [{ name: 'login-session', value: 'secret' } as Protocol.Network.Cookie]
    safeStorage.isEncryptionAvailable.mockReturnValue(hasKeyring)
    await writeCookieFile(file, { cookies })

    expect(await readCookieFile(file)).toEqual({ cookies })
    expect((await readFile(file, 'utf8')).includes('secret')).toBe(!hasKeyring)
    // The mask picks the rights of the group and of others: 0o600 leaves 0, while 0o644 would
    // leave 0o044 and fail.
    for (const path of [file, dirname(file)]) expect((await stat(path)).mode & 0o077).toBe(0)
  },
)
