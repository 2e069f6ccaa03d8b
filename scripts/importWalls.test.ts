/*
 * Lints small snippets with the project's own Biome configuration and checks that each import or
 * global is refused with the right advice, or let through. One run of Biome covers all the cases:
 * beforeAll writes each snippet to a file in a temporary folder laid out like the project, lints
 * the whole and keeps the errors. Each test then picks out its own by the case's index, which is
 * part of the file name.
 */
import { spawnSync } from 'node:child_process'
import { copyFile, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { replaceFile } from '../main/files.ts'
import { projectRoot } from './paths.ts'

// An override of the lint configuration replaces a rule's options whole, so one slip opens a wall.
const CASES: [folder: string, code: string, advice?: string][] = [
  ['shared', "import '../main/files.ts'", 'runs in the main process'],
  ['shared', "import type { A } from '../renderer/bridge/bridge.ts'", 'runs in pages'],
  ['shared', "import '../weekend/weekend.ts'", 'no part of the application'],
  ['shared', "import 'node:fs/promises'", 'no Node'],
  ['shared', "import 'fs'", 'node:'],
  ['shared', "import 'electron'", 'every process'],
  ['shared', "import 'electron/main'", 'every process'],
  ['shared', "import '@mui/material/styles'", 'Move it to renderer/'],
  ['shared', "import 'react'", 'Move it to renderer/'],
  ['shared', 'process.exit()', 'global variable process'],
  ['shared', 'localStorage.clear()', 'global variable localStorage'],
  ['shared', "import 'pako'"],

  ['main', "await import('../renderer/main_window/kit/theme.ts')", 'runs in pages'],
  ['main', "import '../shell/electron.ts'", 'no part of the application'],
  ['main', "import { ipcMain } from 'electron'", 'main/ipc/'],
  ['main', "import { ipcMain } from 'electron/main'", "Import 'electron'"],
  ['main', 'document.close()', 'global variable document'],
  ['main', "import { app } from 'electron'; import 'node:fs'"],
  ['main/ipc', "import '../../renderer/bridge/bridge.ts'", 'runs in pages'],
  ['main/ipc', "import { ipcMain } from 'electron'"],
  ['main/ltEngine', "import { net } from 'electron'", 'parent port'],
  ['main/ltEngine', "import { net } from 'electron/utility'", 'parent port'],
  ['main/ltEngine', "import '../../test/support/app.ts'", 'no part of the application'],

  ['renderer/players', "export * from '../../main/files.ts'", 'window.f1rv'],
  ['renderer/players', "import '../bridge/operations.ts'", 'window.f1rv'],
  ['renderer/players', "import { ipcRenderer } from 'electron/renderer'", 'window.f1rv'],
  ['renderer/players', "import 'node:path'", 'no Node'],
  ['renderer/players', "import '../../weekend/weekend.ts'", 'no part of the application'],
  ['renderer/players', "import { Close } from '@mui/icons-material'", 'its own path'],
  ['renderer/players', "Buffer.from('')", 'global variable Buffer'],
  ['renderer/players', "import '../main_window/kit/theme.ts'; import '../../shared/records.ts'"],
  ['renderer/bridge', "import '../../main/files.ts'", 'apart from the page'],
  ['renderer/bridge', "import '../main_window/kit/theme.ts'", 'apart from the page'],
  ['renderer/bridge', "import { BrowserWindow } from 'electron'", 'over a channel'],
  ['renderer/bridge', "import { ipcRenderer } from 'electron'; import '../../shared/errors.ts'"],

  ['shell', "import '../shared/records.ts'", 'knows nothing of the application'],
  ['weekend', "import '../shared/records.ts'", 'Write what the service does here'],
  ['weekend', "import '../shared/services.ts'"],
]

/**
 * The part of an entry in Biome's JSON report that the tests read.
 */
interface Diagnostic {
  readonly severity: string
  readonly message: string
  readonly location: { readonly path: string }
}

/**
 * Both are set once in beforeAll. The tests only read the errors, so their order doesn't matter.
 */
let directory: string
let errors: Diagnostic[]

beforeAll(async () => {
  directory = await mkdtemp(join(tmpdir(), 'ravelton-walls-'))
  // Biome runs in the temporary folder, so the configuration has to lie there for the project's
  // rules to apply.
  for (const name of ['biome.json', 'package.json'])
    await copyFile(join(projectRoot, name), join(directory, name))
  // Many cases share a folder, and the index keeps their files apart: the first becomes
  // shared/case0.ts. Nothing else here makes subfolders such as main/ipc, so that is left to
  // replaceFile.
  for (const [index, [folder, code]] of CASES.entries()) {
    await replaceFile(join(directory, folder, `case${index}.ts`), code)
  }
  const biome = join(projectRoot, 'node_modules/@biomejs/biome/bin/biome')
  // The exit status isn't looked at, since errors are what most cases are meant to cause. Many
  // snippets import names they don't use, and noUnusedImports is skipped so that it adds no
  // message of its own. Output that isn't JSON throws here and fails the hook.
  const { stdout } = spawnSync(
    process.execPath,
    [biome, 'lint', '--vcs-enabled=false', '--reporter=json', '--skip=noUnusedImports'],
    { cwd: directory, encoding: 'utf8' },
  )
  const { diagnostics }: { diagnostics: Diagnostic[] } = JSON.parse(stdout)
  // Diagnostics of a lower severity are dropped, so they can't fail a case that expects nothing.
  errors = diagnostics.filter(({ severity }) => severity === 'error')
}, 30_000)

afterAll(() => rm(directory, { recursive: true, force: true }))

// The index comes last because the title's three placeholders take the values in order and leave
// it out.
test.each(CASES.map(([folder, code, advice], index) => [folder, code, advice, index] as const))(
  'in %s, `%s` gets the advice: %s',
  (_folder, _code, advice, index) => {
    // With "case" right before the number, case1.ts doesn't also match case11.ts.
    const messages = errors
      .filter(({ location }) => location.path.endsWith(`case${index}.ts`))
      .map(({ message }) => message)
    // The whole list is compared: a snippet that breaks two rules fails, and so does one without
    // advice that gets any error.
    expect(messages).toEqual(advice ? [expect.stringContaining(advice)] : [])
  },
)
