import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { readChromiumVersion } from './installation.ts'

test("an application whose folder can't be written to still learns the browser's version", () => {
  const folder = mkdtempSync(join(tmpdir(), 'ravelton-unit-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const browser = join(folder, 'chromium')
  writeFileSync(browser, '#!/bin/sh\necho Chromium 141.0.7390.54 snap\n', { mode: 0o755 })

  // Below a file, nobody can make a folder.
  expect(readChromiumVersion(browser, join(browser, 'cache'))).toBe('141.0.7390.54')
})
