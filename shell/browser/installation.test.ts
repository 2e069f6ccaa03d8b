/*
 * Checks the search for a browser with small shell scripts that stand for installed ones, put on a
 * temporary PATH.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findChromium } from './installation.ts'

test('the first browser that is new enough counts, in a folder that nobody can write to as well', () => {
  const folder = mkdtempSync(join(tmpdir(), 'ravelton-unit-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const install = (name: string, answer: string) => {
    mkdirSync(join(folder, name))
    const executable = join(folder, name, 'chromium')
    writeFileSync(executable, `#!/bin/sh\n${answer}\n`, { mode: 0o755 })
    return executable
  }
  // The order is that of the search. The first prints nothing, 99 is below the oldest version
  // allowed, and 141 is the first to pass; the newer 150 behind it must not win. The word "snap"
  // in an answer is what adds `home` to the result.
  const folders = [
    install('stub', 'exit 1'),
    install('old', 'echo Chromium 99.0.4844.51'),
    install('snap', 'echo Chromium 141.0.7390.54 snap'),
    install('other', 'echo Chromium 150.0.1.2'),
  ].map((executable) => join(executable, '..'))
  vi.stubEnv('PATH', folders.join(delimiter))
  vi.stubEnv('RV_CHROMIUM', '')
  onTestFinished(() => void vi.unstubAllEnvs())

  // Below a file, nobody can make a folder.
  expect(findChromium(join(folder, 'old/chromium/cache'))).toEqual({
    executable: join(folder, 'snap/chromium'),
    version: '141.0.7390.54',
    home: join(homedir(), 'snap/chromium/common'),
  })
})
