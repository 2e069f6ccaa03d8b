/*
 * Checks on real files in the fake user-data folder that patches take turns, that a file without a
 * JSON object is kept, and that paths outside the permitted folder are refused.
 */
import { existsSync, readFileSync } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { expect, test, vi } from 'vitest'
import { shell, userDataDir } from '../../test/support/fakeElectron.ts'
import { patchJSON, revealFile, writeRequestedFile } from './requestedFiles.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const read = (path: string) => readFileSync(join(userDataDir, path), 'utf8')

test('patches at the same moment all arrive, each replacing top-level fields whole', async () => {
  // The first patch writes `{"a":1,"b":{"x":1}}`, and the second then replaces `b`. Were both to
  // read the missing file first, one patch would be lost.
  await Promise.all([
    patchJSON('syncs/a.json', { a: 1, b: { x: 1 } }),
    patchJSON('syncs/a.json', { b: { y: 2 } }),
  ])
  expect(read('syncs/a.json')).toBe('{"a":1,"b":{"y":2}}')
  expect([await revealFile('syncs/a.json'), await revealFile('syncs/b.json')]).toEqual([
    true,
    false,
  ])
  expect(shell.showItemInFolder.mock.calls).toEqual([[join(userDataDir, 'syncs/a.json')]])
})

test.each(['{"a":', '[1]'])('a file that holds %s is not patched', async (text) => {
  await writeRequestedFile('syncs/broken.json', Buffer.from(text))
  await expect(patchJSON('syncs/broken.json', { b: 1 })).rejects.toThrow()
  expect(read('syncs/broken.json')).toBe(text)
})

// The last path begins with the permitted folder's name, so only the separator that ends the
// compared prefix refuses it.
test.each([
  `../${basename(userDataDir)}-beside/a`,
  `${userDataDir}-absolute`,
  'config.ota.json',
  'syncs/../shell/a',
  'syncs-beside/a',
])('a path outside "syncs" is not written (%#)', async (path) => {
  await expect(writeRequestedFile(path, 'x')).rejects.toThrow('outside')
  await expect(patchJSON(path, {})).rejects.toThrow('outside')
  // `resolve` and not `join`, as one of the paths is absolute.
  expect(existsSync(resolve(userDataDir, path))).toBe(false)
  expect(await revealFile('..')).toBe(false)
})
