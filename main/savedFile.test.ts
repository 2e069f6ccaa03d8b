/*
 * Lets a second process save short content, kills it once its next, large write touches the
 * folder, and checks which content the file holds. The child prints when the first write is done
 * and begins the second on input.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { watch } from 'node:fs'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

const SIZE = 16_000_000

test('a process that is killed while it writes leaves the old content or the new', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'ravelton-unit-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const path = join(folder, 'saved.json')
  const script = `
    const { createSavedFile } = await import(${JSON.stringify(import.meta.resolve('./savedFile.ts'))})
    const file = createSavedFile(process.argv[1], async () => ({ state: 'intact' }))
    await file.write('old')
    console.log('ready')
    process.stdin.once('data', () => file.write('n'.repeat(${SIZE})))`
  const writer = spawn(process.execPath, ['--input-type=module', '-e', script, path])
  onTestFinished(() => void writer.kill('SIGKILL'))
  // Without this wait the watcher could fire on the first write, before there is old content to
  // keep.
  await once(writer.stdout, 'data')

  // The folder's first change is the start of the write.
  const watcher = watch(folder, () => writer.kill('SIGKILL'))
  writer.stdin.write('go')
  await once(writer, 'exit')
  watcher.close()
  // The length in bytes is 3 or 16,000,000; one in between would mean a partial write.
  expect(['old'.length, SIZE]).toContain((await readFile(path)).length)
})
