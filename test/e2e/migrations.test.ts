/*
 * Lays out the files of an earlier version in a temporary application-data folder, starts the
 * application on it and checks what was carried over. The new user-data folder doesn't exist
 * beforehand, so whatever is found there was put there by the start.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startWeekend } from '../../weekend/weekend.ts'
import { startApp } from '../support/app.ts'

// Elsewhere no variable moves the application-data folder.
test.runIf(process.platform === 'linux')(
  "the first start takes over an earlier version's settings and files",
  async () => {
    const weekend = await startWeekend()
    onTestFinished(() => weekend.stop())
    const appData = await mkdtemp(join(tmpdir(), 'ravelton-app-data-'))
    // Finish hooks run in reverse order, so the application stops before its folder is removed.
    onTestFinished(() => rm(appData, { recursive: true, maxRetries: 5 }))
    const oldFolder = join(appData, 'Ravelton for F1')
    const userDataDir = join(appData, 'Ravelton')
    const oldSettings = {
      colorTheme: 'light',
      audioTrackLanguagePriority: [],
      installId: '7b1f0c52-9d3e-4a68-8c17-5e2a94d0b6f3',
    }
    await mkdir(oldFolder)
    await writeFile(join(oldFolder, 'config.json'), JSON.stringify(oldSettings))
    await writeFile(join(oldFolder, 'setups.config.json'), '{"setups":[]}')
    // This file lies beside the old folder, not in it, and must be moved, not copied.
    await writeFile(join(appData, 'layouts.schema.json'), '{}')

    const app = await startApp({ weekend, userDataDir, env: { XDG_CONFIG_HOME: appData } })
    onTestFinished(() => app.stop())

    // Reading fails until the file exists, and poll simply tries again. The old values must
    // survive, except that the empty language list becomes ['jp'].
    await expect
      .poll(async () => JSON.parse(await readFile(join(userDataDir, 'config.json'), 'utf8')))
      .toMatchObject({
        ...oldSettings,
        audioTrackLanguagePriority: ['jp'],
        migrations: expect.arrayContaining(['migrate-staylive-tokens']),
      })
    // A white background shows that the old light theme is applied, not merely stored.
    await expect
      .poll(() => app.mainPage.evaluate(() => getComputedStyle(document.body).backgroundColor))
      .toBe('rgb(255, 255, 255)')
    expect(await readdir(userDataDir)).toEqual(
      expect.arrayContaining(['setups.config.json', 'layouts.schema.json']),
    )
    expect(await readdir(appData)).not.toContain('layouts.schema.json')
  },
)
