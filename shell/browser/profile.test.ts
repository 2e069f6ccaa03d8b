/*
 * Checks that a profile folder whose lock names an ended process counts as free, and that the lock
 * itself is deleted only when it carries another computer's name.
 */
import { mkdtempSync, readdirSync, rmSync, symlinkSync } from 'node:fs'
import { hostname, tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { freeProfile } from './profile.ts'

// Above the highest process id that Linux gives.
const ENDED_PID = 4_194_305

test.each([
  ['is removed when the computer had another name', 'former-host', []],
  ['is left to Chromium otherwise', hostname(), ['SingletonLock']],
])('the lock of a killed run %s', (_name, host, expected) => {
  const folder = mkdtempSync(join(tmpdir(), 'ravelton-unit-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The link leads to no file; its target text alone, such as "former-host-4194305", is what gets
  // read.
  symlinkSync(`${host}-${ENDED_PID}`, join(folder, 'SingletonLock'))

  expect(freeProfile(folder)).toBe(true)
  expect(readdirSync(folder)).toEqual(expected)
})
