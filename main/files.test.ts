/*
 * Runs `replaceFile` and `removeLeftoverFiles` on real files in a temporary folder for each test.
 * `rename` is wrapped in a mock that still calls the real one, so a test can let it refuse for a
 * while.
 */
import { glob, mkdtemp, readFile, rename, rm, utimes } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { removeLeftoverFiles, replaceFile } from './files.ts'

vi.mock(import('node:fs/promises'), async (original) => {
  const files = await original()
  return { ...files, rename: vi.fn(files.rename) }
})

// Two refusals end with the third attempt; endless ones use up all five, the last of which lets
// the error through.
test.each([
  ['for a moment', 2, 'new'],
  ['for good', Infinity, 'old'],
])('a file that the system refuses to replace %s', async (_name, refusals, expected) => {
  const folder = await mkdtemp(join(tmpdir(), 'ravelton-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const path = join(folder, 'config.json')
  await replaceFile(path, 'old')
  // The real `rename`, needed to let later calls through and to restore the mock afterwards.
  const move = vi.mocked(rename).getMockImplementation()
  let refused = 0
  vi.mocked(rename).mockImplementation(async (...paths) => {
    if (refused++ < refusals) throw Object.assign(new Error('busy'), { code: 'EPERM' })
    return move?.(...paths)
  })
  onTestFinished(() => void vi.mocked(rename).mockImplementation(move as typeof rename))

  const [outcome] = await Promise.allSettled([replaceFile(path, 'new')])
  expect([outcome.status, await readFile(path, 'utf8')]).toEqual([
    expected === 'new' ? 'fulfilled' : 'rejected',
    expected,
  ])
  // After a failure too, the temporary file must be gone.
  expect(await Array.fromAsync(glob('*', { cwd: folder }))).toEqual(['config.json'])
})

test("an earlier run's temporary files are removed, and nothing else", async () => {
  const folder = await mkdtemp(join(tmpdir(), 'ravelton-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  // All of these get a time shortly after 1970, before this process began. "config.json" is just
  // as old but no temporary file, and "config.json.3.tmp" keeps its fresh time, so both must stay.
  const old = ['config.json', 'config.json.1.tmp', 'secrets/a.enc.tmp', 'syncs/b/c.json.2.tmp']
  for (const name of [...old, 'config.json.3.tmp']) await replaceFile(join(folder, name), '{}')
  for (const name of old) await utimes(join(folder, name), 1000, 1000)

  await removeLeftoverFiles(folder)

  const left = await Array.fromAsync(glob('**/*.*', { cwd: folder }))
  expect(left.sort()).toEqual(['config.json', 'config.json.3.tmp'])
})
