/*
 * Runs `ensureInstallId` against a real `config.json` in the fake user data directory and compares
 * the file's text afterwards: a bad id is replaced beside the other settings, and text that
 * doesn't parse stays as it was.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { userDataDir } from '../../test/support/fakeElectron.ts'
import { ensureInstallId } from './installId.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const file = join(userDataDir, 'config.json')
const readStored = () => readFileSync(file, 'utf8')

test('an invalid install id is replaced once, beside the other settings', async () => {
  writeFileSync(file, '{"installId":"x","openPlayerLimit":2}')
  await ensureInstallId()
  const stored = readStored()
  // The second call finds a valid id and writes nothing; a newly generated one would differ from
  // `stored`.
  await ensureInstallId()

  expect(JSON.parse(stored)).toEqual({
    installId: expect.stringMatching(/^[\da-f-]{36}$/),
    openPlayerLimit: 2,
  })
  expect(readStored()).toBe(stored)
})

test('a file that does not parse is left to its owner', async () => {
  writeFileSync(file, '{"openPlayerLimit":')
  await ensureInstallId()
  expect(readStored()).toBe('{"openPlayerLimit":')
})
