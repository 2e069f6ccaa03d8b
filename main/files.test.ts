import { glob, mkdtemp, rm, utimes } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { removeLeftoverFiles, replaceFile } from './files.ts'

test("an earlier run's temporary files are removed, and nothing else", async () => {
  const folder = await mkdtemp(join(tmpdir(), 'ravelton-files-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const old = ['config.json', 'config.json.1.tmp', 'secrets/a.enc.tmp', 'syncs/b/c.json.2.tmp']
  for (const name of [...old, 'config.json.3.tmp']) await replaceFile(join(folder, name), '{}')
  for (const name of old) await utimes(join(folder, name), 1000, 1000)

  await removeLeftoverFiles(folder)

  const left = await Array.fromAsync(glob('**/*.*', { cwd: folder }))
  expect(left.sort()).toEqual(['config.json', 'config.json.3.tmp'])
})
