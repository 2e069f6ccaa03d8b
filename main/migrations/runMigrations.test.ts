/*
 * Runs the whole migration sequence on real files below the fake Electron's root folder, with the
 * shell and child processes replaced. A test writes its files with `prepare`, lets `start` run the
 * migrations on them, and compares the raw settings or the folder's contents afterwards.
 * `beforeEach` has to point the user-data folder into the root before either helper is called.
 * Disk, environment, command-line switches and spies are shared state, which `afterEach` puts
 * back.
 */
import { EventEmitter } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ConfigLayer } from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { AudioLanguage } from '../../shared/config/enumerations.ts'
import { DEFAULT_INDYCAR_LAYOUT } from '../../shared/config/liveTimingLayouts.ts'
import {
  app,
  commandLineSwitches,
  restartMainProcess,
  userDataDir as root,
  safeStorage,
} from '../../test/support/fakeElectron.ts'
import { pretendProcess } from '../../test/support/platform.ts'

/**
 * Vitest lifts `vi.mock` above the imports, so the spy that a factory returns has to be lifted as
 * well.
 */
const spawn = vi.hoisted(() => vi.fn())
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('node:child_process', () => ({ spawn }))

const CONFIG = 'Ravelton/config.json'
const OLD_CONFIG = 'Ravelton for F1/config.json'
/**
 * Two migrations are missing here: the Windows one returns without recording on other platforms,
 * and the Japanese one records only when it adds the language. The order counts, because the
 * recorder appends each id as its migration runs.
 */
const USUAL_IDS = [
  'migrate-config-and-setups',
  'move-config',
  'move-layouts',
  'config-deep-equal',
  'add-indycar-timing-layout',
  'f1tv-premium',
  'migrate-staylive-tokens',
]
/**
 * Has to equal the former ten-product default, order included. Without the two "Premium" names it
 * gives the former list of eight.
 */
const TEN_PRODUCTS = defaultConfig.telemetryRequiredSubscriptions.slice(0, 10)
const { EN, NL, JP } = AudioLanguage

beforeEach(() => useUserData('Ravelton'))
// The root is removed after each test, so no settings or recorded ids reach the next one. Without
// `force` the removal fails if the root doesn't exist.
afterEach(async () => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
  commandLineSwitches.clear()
  await rm(root, { recursive: true })
})

function useUserData(folder: string): void {
  // The empty `appData` makes the root itself that folder, with the user data one level below. It
  // needs `??` further down, as `||` would turn the empty string into a folder called "appData".
  // Unlisted names such as "desktop" become folders of that name.
  const folders: Record<string, string> = { appData: '', userData: folder }
  vi.spyOn(app, 'getPath').mockImplementation((name) => join(root, folders[name] ?? name))
}

async function prepare(files: Record<string, string | object>): Promise<void> {
  for (const [path, content] of Object.entries(files)) {
    await mkdir(dirname(join(root, path)), { recursive: true })
    // Strings are written as they are, which lets a test supply an empty file or broken JSON.
    const text = typeof content === 'string' ? content : JSON.stringify(content)
    await writeFile(join(root, path), text)
  }
}

/** Starts afresh on the files as they are, and returns the user's settings afterwards. */
async function start(): Promise<ConfigLayer> {
  // Both modules are imported after the restart and not at the top of the file, so that each start
  // works with what the restart leaves loaded.
  await restartMainProcess()
  await (await import('./runMigrations.ts')).runMigrations()
  return (await import('../config/store.ts')).readRawConfig()
}

const read = (path: string) => readFile(join(root, path), 'utf8')

test('a first start records the migrations that apply, and nothing else', async () => {
  expect(await start()).toEqual({ migrations: USUAL_IDS })
})

// The copy looks at the size of the present file and not just at its existence: zero bytes count
// as absent, so the old 17 arrives, while a file with 23 in it stays.
test.each<[name: string, present: string | object, expected: ConfigLayer]>([
  ['replace an empty file', '', { baseTargetLatency: 17 }],
  ["don't replace newer ones", { baseTargetLatency: 23 }, { baseTargetLatency: 23 }],
])("the old folder's settings %s", async (_name, present, expected) => {
  await prepare({ [OLD_CONFIG]: { baseTargetLatency: 17 }, [CONFIG]: present })
  expect(await start()).toEqual({ ...expected, migrations: USUAL_IDS })
})

// The two paths stop at different points. A damaged current file ends the loop before the first
// migration; a damaged old one is first copied over, after which the recorder refuses to write and
// the loop ends at the next id. The layouts file would have been moved by a later migration, so
// its absence from the folder proves the stop.
test.each([CONFIG, OLD_CONFIG])('a damaged "%s" stops them all, and is kept', async (path) => {
  await prepare({ [path]: '{"devMode": tru', 'layouts.f1rv.json': '[]' })
  await start()
  expect(await read(CONFIG)).toBe('{"devMode": tru')
  expect(await readdir(join(root, 'Ravelton'))).toEqual(['config.json'])
})

test("a folder chosen on the command line takes none of the real installation's files", async () => {
  await prepare({ [CONFIG]: { devMode: true }, 'layouts.f1rv.json': '[]' })
  // It takes both the switch and a folder other than the usual one to count as a separate profile.
  // The ids are recorded all the same, but `devMode` must not turn up.
  useUserData('trial')
  commandLineSwitches.set('user-data-dir', join(root, 'trial'))

  expect(await start()).toEqual({ migrations: USUAL_IDS })
  expect(await readdir(join(root, 'trial'))).toEqual(['config.json'])
})

/**
 * An unknown type still occupies its id, so the layout added after it gets 10 and not 1. The
 * `null` beside it has no id and is left out of that count, yet stays in the list.
 */
const NEWER_LAYOUT = { id: 9, label: 'From a newer version', type: 'hologram' }

// An empty `after` means that the key is gone from the raw settings once the list equals today's
// default. The reversed list holds the same ten names, but another order counts as the user's own
// choice.
test.each<[name: string, before: object, after: object]>([
  ['the ten former products are dropped', { telemetryRequiredSubscriptions: TEN_PRODUCTS }, {}],
  [
    'the eight former products are dropped',
    { telemetryRequiredSubscriptions: TEN_PRODUCTS.filter((name) => !name.includes('Premium')) },
    {},
  ],
  [
    "products of the user's own choice stay",
    { telemetryRequiredSubscriptions: TEN_PRODUCTS.toReversed() },
    { telemetryRequiredSubscriptions: TEN_PRODUCTS.toReversed() },
  ],
  [
    'an IndyCar layout is added, and entries that this version passes over stay',
    { liveTimingLayouts: [NEWER_LAYOUT, null] },
    { liveTimingLayouts: [NEWER_LAYOUT, null, { ...DEFAULT_INDYCAR_LAYOUT, id: 10 }] },
  ],
  [
    'there is no second IndyCar layout',
    { liveTimingLayouts: [DEFAULT_INDYCAR_LAYOUT] },
    { liveTimingLayouts: [DEFAULT_INDYCAR_LAYOUT] },
  ],
])('in old settings, %s', async (_name, before, after) => {
  await prepare({ [CONFIG]: before })
  expect(await start()).toEqual({ ...after, migrations: USUAL_IDS })
})

test("Japanese is added once, also to a list that is the maker's default", async () => {
  // The user has no list here, so the one to extend is the merged one, which comes from the
  // maker's override.
  const withoutJapanese = { audioTrackLanguagePriority: [NL, EN] }
  await prepare({ 'Ravelton/config.ota.json': { default_config: withoutJapanese } })
  const migrated = await start()
  expect(migrated.audioTrackLanguagePriority).toEqual([NL, EN, JP])

  // Spreading `migrated` carries the recorded ids along. With "japanese-language" among them, a
  // user who has taken Japanese out again keeps the shorter list.
  await prepare({ [CONFIG]: { ...migrated, audioTrackLanguagePriority: [EN] } })
  expect((await start()).audioTrackLanguagePriority).toEqual([EN])
})

test('old tokens are encrypted once the shell is ready, and replace no newer one', async () => {
  await prepare({
    'Ravelton/indycar-auth.json.plain': btoa('old IndyCar token'),
    'Ravelton/secrets/indycar.plain': btoa('new IndyCar token'),
    'Ravelton/fiawec-plus-auth.json.plain': btoa('old WEC token'),
  })
  // Encryption becomes available only through this call. A migration that didn't wait for it would
  // leave a ".plain" file where the test expects "fiawec-plus.enc".
  vi.spyOn(app, 'whenReady').mockImplementation(async () => {
    safeStorage.isEncryptionAvailable.mockReturnValue(true)
  })
  await start()

  const { getSecret } = await import('../auth/secretStore.ts')
  expect(await getSecret('indycar')).toBe('new IndyCar token')
  expect(await getSecret('fiawec-plus')).toBe('old WEC token')
  expect(await readdir(join(root, 'Ravelton/secrets'))).toEqual([
    'fiawec-plus.enc',
    'indycar.plain',
  ])
  // Copying leaves the old token file in place.
  expect(existsSync(join(root, 'Ravelton/fiawec-plus-auth.json.plain'))).toBe(true)
})

test('on Windows the installation moves to its new folder and restarts from there, once', async () => {
  pretendProcess({ platform: 'win32' })
  vi.stubEnv('LOCALAPPDATA', join(root, 'Local'))
  vi.stubEnv('APPDATA', root)
  spawn.mockImplementation(() => Object.assign(new EventEmitter(), { unref() {} }))
  const shortcuts = ['desktop', 'Microsoft/Windows/Start Menu/Programs/Ravelton for F1'].map(
    (folder) => `${folder}/Ravelton for F1.lnk`,
  )
  // "Update.exe" exists on both sides to show that the one in the new folder wins. Of the two
  // version folders only "app-2.11.4" qualifies for the copy.
  await prepare({
    ...Object.fromEntries(shortcuts.map((path) => [path, ''])),
    'Local/RaveltonForF1/Ravelton.exe': 'old',
    'Local/RaveltonForF1/Update.exe': 'old',
    'Local/RaveltonForF1/app-2.11.4/resources/app': 'old',
    'Local/RaveltonForF1/app-1.9.0/resources/app': 'old',
    'Local/ravelton/Update.exe': 'new',
  })

  // The old folder is still there at the second start, so only the recorded id keeps the move and
  // the restart from happening again.
  await start()
  await start()

  const installed = await readdir(join(root, 'Local/ravelton'))
  expect(installed).toEqual(['Ravelton.exe', 'Update.exe', 'app-2.11.4'])
  expect(await read('Local/ravelton/Update.exe')).toBe('new')
  expect(shortcuts.filter((path) => existsSync(join(root, path)))).toEqual([])
  const executable = join(root, 'Local/ravelton/Ravelton.exe')
  // The update tool is told apart by its first argument. The relaunch has no arguments, so its
  // program path is listed instead.
  expect(spawn.mock.calls.map(([program, [argument]]) => argument ?? program)).toEqual([
    `--removeShortcut=${join(root, 'Local/RaveltonForF1/Ravelton.exe')}`,
    `--createShortcut=${executable}`,
    executable,
  ])
  expect(app.quit).toHaveBeenCalledOnce()
})
