/*
 * Checks the secret store by the files it leaves in a real folder as well as by the values it
 * gives back. Electron is replaced by a fake whose answer about encryption a test can set. The
 * tests share one key, which is deleted after each of them.
 */
import { mkdir, readdir, readFile, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { safeStorage, userDataDir } from '../../test/support/fakeElectron.ts'
import { deleteSecret, getSecret, hasSecret, setSecret } from './secretStore.ts'

// Vitest hoists this above the imports, so the store gets the fake as well.
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const folder = join(userDataDir, 'secrets')
const setEncryption = (isAvailable: boolean) =>
  safeStorage.isEncryptionAvailable.mockReturnValue(isAvailable)
/**
 * The exact listing would also show a leftover `.tmp` file or a stale twin.
 */
const readState = async () => ({ files: await readdir(folder), value: await getSecret('key') })

afterEach(() => deleteSecret('key'))

test('a secret has one file, encrypted whenever the system offers it, that only its owner can read', async () => {
  setEncryption(false)
  await setSecret('key', 'Räikkönen')
  expect(await readState()).toEqual({ files: ['key.plain'], value: 'Räikkönen' })
  const modeOf = async (path: string) => (await stat(path)).mode & 0o777
  expect([await modeOf(folder), await modeOf(join(folder, 'key.plain'))]).toEqual([0o700, 0o600])

  setEncryption(true)
  await setSecret('key', 'Pérez 角田')
  expect(await readState()).toEqual({ files: ['key.enc'], value: 'Pérez 角田' })
  // `atob` gives one character per byte, which would split the accented letter in two. The plain
  // ASCII "rez" would still show if the text were stored in the clear.
  expect(atob(await readFile(join(folder, 'key.enc'), 'utf8'))).not.toContain('rez')

  setEncryption(false)
  expect(await setSecret('key', 'password', { requireEncryption: true })).toBe(false)
  // The refused write leaves the earlier file alone. It can't be decrypted now and has no plain
  // twin, so the secret reads as missing.
  expect(await readState()).toEqual({ files: ['key.enc'], value: undefined })
})

test.each(['', btoa('of another key')])(
  'the plain file answers when the encrypted one holds %j',
  async (text) => {
    setEncryption(true)
    await mkdir(folder, { recursive: true })
    await writeFile(join(folder, 'key.enc'), text)
    await writeFile(join(folder, 'key.plain'), btoa('plain'))
    expect(await getSecret('key')).toBe('plain')
  },
)

test('changes made at the same moment take effect in order', async () => {
  // Neither call waits for the other, so only the store's queue keeps their order.
  await Promise.all([setSecret('key', 'first'), setSecret('key', 'second')])
  expect([await hasSecret('key'), await getSecret('key')]).toEqual([true, 'second'])

  await Promise.all([setSecret('key', 'third'), deleteSecret('key')])
  expect([await hasSecret('key'), await readdir(folder)]).toEqual([false, []])
})
