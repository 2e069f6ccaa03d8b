/*
 * Checks the settings store against real files, with Electron faked. The tests load it through
 * `start`, which writes the given files first, because the store reads them while it is being
 * imported. They then change settings and compare what the store holds in memory, what it reads
 * back, what is on disk and which messages the open pages received. A further `start` without
 * files leaves the disk as it is, and so shows what survives a restart.
 */
import { mkdir, readdir, readFile, rename, rm, stat, symlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Config, OtaConfigResponse } from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { ConfigChannel } from '../../shared/ipc/config.ts'
import {
  app,
  ask,
  handledChannels,
  openPage,
  restartMainProcess,
  userDataDir,
} from '../../test/support/fakeElectron.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const pathOf = (name: string) => join(userDataDir, name)
const stored = async (name = 'config.json') => JSON.parse(await readFile(pathOf(name), 'utf8'))

beforeEach(async () => {
  await rm(userDataDir, { recursive: true, force: true })
  await mkdir(userDataDir)
})

/**
 * Omitted files are not deleted, so a second call within a test finds what the run before has
 * stored.
 */
async function start(files: { user?: string; remote?: OtaConfigResponse } = {}) {
  if (files.user !== undefined) await writeFile(pathOf('config.json'), files.user)
  // The running version has to be in the cached answer, or the store would drop `eol` from it when
  // it loads.
  const remote = { ...files.remote, appVersion: app.getVersion() }
  if (files.remote) await writeFile(pathOf('config.ota.json'), JSON.stringify(remote))
  await restartMainProcess()
  return import('./store.ts')
}

test('a change by one page reaches every local window and survives a restart', async () => {
  await start()
  const remove = (await import('./ipcHandlers.ts')).registerConfigIPCHandlers()
  // The third page has a foreign origin, and must not be sent the settings, which can hold secrets
  // such as an API key.
  const [asking, other, foreign] = [openPage(), openPage(), openPage('https://other.example/')]

  await ask(asking, ConfigChannel.UPDATE, { units: 'imperial' })

  const expected = { ...defaultConfig, units: 'imperial' }
  expect(other.webContents.received(ConfigChannel.CHANGE)).toEqual([expected])
  expect(foreign.webContents.sent).toEqual([])
  expect(await ask(asking, ConfigChannel.RAW_GET)).toEqual({ units: 'imperial' })
  remove()
  expect(handledChannels()).toEqual([])
  expect((await start()).globalConfig).toEqual(expected)
})

test.skipIf(process.platform === 'win32')('only its owner can read the file', async () => {
  await (await start({ user: '{}' })).updateConfig({ f1rvAPISecret: 'abc' })
  // The mask leaves only the permission bits of the mode; 0o600 is reading and writing for the
  // owner alone.
  expect((await stat(pathOf('config.json'))).mode & 0o777).toBe(0o600)
})

test('changes made at the same moment are all kept, and a read sees them', async () => {
  const store = await start()
  // Nothing is awaited here, so all four changes are queued before the first has finished.
  // `getConfig` joins the same queue behind them, which is why it sees every one. If the changes
  // overlapped, each would start from the same old file and the last write would win.
  void store.updateConfig({ units: 'british' })
  void store.updateConfig({ devMode: true })
  void store.setOTAConfig({ default_config: { baseTargetLatency: 20 } })
  void store.updateConfig({ openPlayerLimit: 4 })

  const config = await store.getConfig()

  expect(await stored()).toEqual({ units: 'british', devMode: true, openPlayerLimit: 4 })
  expect(config).toEqual({ ...defaultConfig, ...(await stored()), baseTargetLatency: 20 })
  expect(store.globalConfig).toEqual(config)
})

const LAYOUT = { id: 4, label: 'Mine', type: 'timing-table' }
const COLOR = { type: 'team', colorHex: '#123456', teamName: 'Blue' }
const ACTION = { label: 'Read', href: '/home' }

// `used` is what the merge yields, and a row without it expects `undefined`. Text that reads as a
// number or boolean is converted, as '120000' to 120000. Lists lose only their unfit entries, so
// `['flags', null, 7]` becomes `['flags']`. Other unfit values give way to the built-in default.
test.each<[key: keyof Config, given: unknown, used?: unknown]>([
  ['otaConfigFetchInterval', '120000', 120_000],
  ['otaConfigFeatureFlags', null],
  ['devMode', 'false', false],
  ['f1tvOffsetMode', [], defaultConfig.f1tvOffsetMode],
  ['openPlayerLimit', '4', null],
  ['telemetryRCMFilterTypes', 'flags', []],
  ['telemetryRCMFilterTypes', ['flags', null, 7], ['flags']],
  ['colorCustomizations', [null, { type: 'team', colorHex: 255 }, COLOR], [COLOR]],
  ['liveTimingLayouts', {}, defaultConfig.liveTimingLayouts],
  [
    'liveTimingLayouts',
    [
      { ...LAYOUT, type: 'x' },
      { ...LAYOUT, tableColumns: 'all' },
    ],
    [LAYOUT],
  ],
  ['homepageAlert', 'Hello', null],
  ['homepageAlert', { title: {}, actions: [{ label: 'No' }, ACTION] }, { actions: [ACTION] }],
])('%s: %j is passed over in every layer, and stays in its file', async (key, given, used) => {
  // The spy outlives a row, so the calls of earlier rows are cleared before this one counts its
  // own.
  const warn = vi.spyOn(console, 'warn').mockClear()
  const layer = { [key]: given }
  const store = await start({ user: JSON.stringify(layer), remote: { default_config: layer } })
  await store.setOTAConfig({ default_config: layer, override_config: layer })
  await store.updateConfig({ units: 'british' })

  expect([store.globalConfig[key], (await store.getConfig())[key]]).toEqual([used, used])
  expect(await stored()).toEqual({ ...layer, units: 'british' })
  // One line for each of the three layers. `updateConfig` merges the same values again, but a line
  // that was already logged in this run is not repeated.
  expect(warn.mock.calls).toEqual(Array(3).fill([expect.stringContaining(`"${key}" in`)]))
})

test('a channel id may be a number', async () => {
  const layer = { f1tvTMEManifestDefaultChannelId: 1033 }
  expect((await start({ user: JSON.stringify(layer) })).globalConfig).toMatchObject(layer)
})

test("the user's file can't retire the version", async () => {
  const store = await start({
    user: '{"eol":true,"eolRedirect":"https://other.example/"}',
    remote: { default_config: { eol: false } },
  })
  // Both keys in the user's file start with `eol`, and the merge drops such keys from that layer.
  // The remote `eol: false` gets through.
  expect(store.globalConfig).toEqual({ ...defaultConfig, eol: false })
})

test('the first write does not freeze built-in values over the cached remote defaults', async () => {
  const store = await start({
    remote: {
      default_config: { devMode: true, eol: false },
      override_config: { enableSetups: false },
    },
  })
  // With no user file, `getConfig` returns the built-in values alone. `globalConfig` treats them
  // as the user's layer, so they hide the remote `devMode: true`; `eol` is filtered out of that
  // layer and the override lies above it, so these two remote values do apply.
  expect(await store.getConfig()).toEqual(defaultConfig)
  expect(store.globalConfig).toEqual({ ...defaultConfig, eol: false, enableSetups: false })

  await store.updateConfig({ units: 'british' })

  // The change is laid over an empty layer rather than the built-in values. Storing those would
  // hide the remote defaults for good; now `devMode: true` shows through.
  expect(await stored()).toEqual({ units: 'british' })
  expect(await store.getConfig()).toMatchObject({ devMode: true, enableSetups: false })
  expect(store.globalConfig).toEqual(await store.getConfig())
})

test('only what differs from the effective default is stored, and undefined takes a choice back', async () => {
  const store = await start({
    user: '{"units":"british","playFromStart":true,"analyticsUserId":"a"}',
    remote: { default_config: { devMode: true, openPlayerLimit: 4, baseTargetLatency: 20 } },
  })

  await store.updateConfig({
    units: undefined,
    analyticsUserId: undefined,
    playFromStart: false,
    baseTargetLatency: 20,
    devMode: false,
    openPlayerLimit: null,
  })

  // `baseTargetLatency` equals its remote default of 20 and `playFromStart` its built-in one, so
  // neither is stored. `devMode: false` and `openPlayerLimit: null` equal the built-in values, but
  // are kept because the remote defaults are `true` and 4.
  expect(await stored()).toEqual({ devMode: false, openPlayerLimit: null })
  expect(store.globalConfig).toStrictEqual({ ...defaultConfig, baseTargetLatency: 20 })

  // A raw write keeps an entry that equals its default and drops only the `undefined` one.
  await store.setRawConfig({ playFromStart: false, units: undefined })
  expect(await stored()).toEqual({ playFromStart: false })
  expect(store.globalConfig.units).toBe('metric')
})

// `null` is valid JSON but no set of settings, so it is kept as a copy like broken text. An empty
// file has nothing to lose and gets no copy.
test.each([
  ['{"units": "british",', 1],
  ['null', 1],
  ['', 0],
])('the file %j is not intact, and is replaced only with %i copy kept', async (user, copyCount) => {
  const store = await start({ user })
  expect(await store.isConfigFileIntact()).toBe(false)
  expect(store.globalConfig).toEqual(defaultConfig)

  await store.updateConfig({ devMode: true })

  const copies = (await readdir(userDataDir)).filter((name) => name !== 'config.json')
  const contents = await Promise.all(copies.map((name) => readFile(pathOf(name), 'utf8')))
  expect(contents).toEqual(Array(copyCount).fill(user))
  expect(await stored()).toEqual({ devMode: true })
})

test('a change that cannot be written fails, but holds and is written with the next', async () => {
  const store = await start({ user: '{"units":"british","playFromStart":true}' })
  await rm(pathOf('config.json'))
  // A directory in the file's place can be neither read as settings nor replaced, so the write
  // fails while the store goes on from the layer it read at the start.
  await mkdir(pathOf('config.json'))
  await expect(store.updateConfig({ devMode: true, units: undefined })).rejects.toThrow()

  await rm(pathOf('config.json'), { recursive: true })
  // The file now has other contents than the store last knew. The failed change is laid over them
  // entry by entry: `units` is taken out and `devMode` added, `openPlayerLimit: 4` is taken over,
  // and `playFromStart` is gone because the change never touched it.
  await writeFile(pathOf('config.json'), '{"units":"british","openPlayerLimit":4}')
  await store.setOTAConfig({})
  const expected = { openPlayerLimit: 4, devMode: true }
  expect(store.globalConfig).toEqual({ ...defaultConfig, ...expected })
  expect([await store.getConfig(), await store.readRawConfig()]).toEqual([
    store.globalConfig,
    expected,
  ])

  // The next successful write carries the failed change along with its own.
  await store.updateConfig({ baseTargetLatency: 20 })
  expect(await stored()).toEqual({ ...expected, baseTargetLatency: 20 })
})

describe('while the system refuses to read the file', () => {
  const path = pathOf('config.json')
  const aside = pathOf('aside.json')

  async function lock(): Promise<void> {
    await rename(path, aside)
    // A link to itself can't be read, but it can be replaced.
    await symlink(path, path)
  }

  test('a running application goes on with the settings that it has', async () => {
    const store = await start({ user: '{"units":"british"}' })
    await lock()
    await store.setOTAConfig({ default_config: { openPlayerLimit: 4 } })
    expect(store.globalConfig).toEqual({ ...defaultConfig, units: 'british', openPlayerLimit: 4 })
    expect(await store.getConfig()).toEqual(store.globalConfig)

    // The file was read at the start, so the store knows its contents and may replace the link
    // without losing `units`.
    await store.updateConfig({ devMode: true })
    expect(await stored()).toEqual({ units: 'british', devMode: true })
  })

  test('a start writes nothing over it, and takes the settings over once it can', async () => {
    await writeFile(path, '{"units":"british","playFromStart":true}')
    await lock()
    const store = await start()
    const page = openPage()
    // This run has never read the file, so a write could destroy unknown settings and is refused.
    // The change is still announced and remembered.
    await expect(store.updateConfig({ units: 'imperial' })).rejects.toThrow("can't be read")
    expect(await store.isConfigFileIntact()).toBe(false)

    await rename(aside, path)
    const expected = { units: 'imperial', playFromStart: true }
    // This read is the first that succeeds. It lays the remembered `units` over the file's
    // contents and announces the result, so the page's last message is compared, as the refused
    // change had already sent one.
    expect(await store.readRawConfig()).toEqual(expected)
    expect(page.webContents.received(ConfigChannel.CHANGE).at(-1)).toEqual({
      ...defaultConfig,
      ...expected,
    })
    await store.updateConfig({ devMode: true })
    expect(await stored()).toEqual({ ...expected, devMode: true })
  })
})

test('a stored end of life counts only for the version that it was made for', async () => {
  const answer = { default_config: { eol: true }, override_config: { eol: true, devMode: true } }
  const startAs = async (version: string) => {
    vi.spyOn(app, 'getVersion').mockReturnValue(version)
    return (await start()).globalConfig
  }
  await (await start()).setOTAConfig(answer)

  expect(await startAs('2.12.0')).toMatchObject({ eol: true, devMode: true })
  // Another version drops `eol` from both layers but keeps the rest of the answer. Loading leaves
  // the cached file unchanged.
  expect(await startAs('2.12.1')).toEqual({ ...defaultConfig, devMode: true })
  // Without an `appVersion` the answer matches no version, so `eol` is dropped even for 2.12.0.
  await writeFile(pathOf('config.ota.json'), JSON.stringify(answer))
  expect(await startAs('2.12.0')).toEqual({ ...defaultConfig, devMode: true })
  vi.restoreAllMocks()
})

test('remote answers never set the install id, and a layer that one lacks lasts for the run', async () => {
  const store = await start({ user: '{"installId":"mine","units":"british"}' })
  const page = openPage()
  const listener = vi.fn()
  // It is registered first, so the second listener is reached only if the store catches this
  // error.
  store.onMainConfigChange(() => {
    throw new Error('a broken listener')
  })
  store.onMainConfigChange(listener)

  await store.setOTAConfig({ override_config: { installId: 'theirs', units: 'imperial' } })
  expect(await stored('config.ota.json')).toEqual({
    appVersion: '2.12.0',
    override_config: { units: 'imperial' },
  })
  // This answer has no override layer, so the earlier one stays in memory. The cached file holds
  // just the latest answer, however, and after the restart `units` is 'british' again.
  await store.setOTAConfig({ default_config: {} })

  expect(store.globalConfig).toMatchObject({ installId: 'mine', units: 'imperial' })
  // The second answer changes neither a value nor a layer, so pages hear nothing of it, while
  // main-process listeners are called for both answers.
  expect(page.webContents.received(ConfigChannel.CHANGE)).toHaveLength(1)
  expect(listener).toHaveBeenCalledTimes(2)
  expect((await start()).globalConfig.units).toBe('british')
})

test('windows hear of an override that equals the current value, but not of its repetition', async () => {
  const store = await start({ user: '{"units":"british"}' })
  const page = openPage()

  // The merged value stays 'british', but the override layer goes from empty to holding `units`,
  // and pages are told of that too.
  await store.setOTAConfig({ override_config: { units: 'british' } })
  await store.setOTAConfig({ override_config: { units: 'british' } })

  expect(page.webContents.received(ConfigChannel.CHANGE)).toHaveLength(1)
})

test('a new endpoint is asked again, while other changes go on', async () => {
  const store = await start()
  const answer = Promise.withResolvers<undefined>()
  const source = vi.fn(() => answer.promise)
  ;(await import('./remoteSource.ts')).setRemoteConfigSource(source)
  const change = { f1rvAPIEndpoint: 'https://other.example' }

  const changing = store.updateConfig(change)
  // This resolves while the first fetch is still pending, which shows that a fetch doesn't occupy
  // the queue.
  await store.updateConfig({ devMode: true })
  expect(source).toHaveBeenCalledTimes(1)
  answer.resolve(undefined)
  await changing
  // The changed endpoint caused the first fetch, and `updateConfig` asks once more because the
  // change names such a setting. Below, `setConfig` with the same value asks for nothing, but
  // `updateConfig` does.
  expect(source).toHaveBeenCalledTimes(2)

  await store.setConfig(change)
  expect(source).toHaveBeenCalledTimes(2)
  await store.updateConfig(change)
  expect(source).toHaveBeenCalledTimes(3)
})

test('a raw write resolves once it is stored, while the other changes wait for their refetch', async () => {
  const store = await start({ user: '{"otaConfigFeatureFlags":["a"]}' })
  const answer = Promise.withResolvers<undefined>()
  const source = vi.fn(() => answer.promise)
  const { setRemoteConfigSource } = await import('./remoteSource.ts')
  setRemoteConfigSource(source)

  await store.setRawConfig({ devMode: true })
  // Removing the feature flags started a fetch that is still unanswered, yet the write has
  // resolved.
  expect([await stored(), source.mock.calls.length]).toEqual([{ devMode: true }, 1])

  const settled = vi.fn()
  const replacing = store.setConfig({ otaConfigFeatureFlags: ['b'] }).then(settled)
  // This read queues behind the replacement, so the file is written by now and only the refetch
  // can be holding `settled` back.
  await store.readRawConfig()
  expect(settled).not.toHaveBeenCalled()
  answer.resolve(undefined)
  await replacing
})
