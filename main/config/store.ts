import { app } from 'electron'
import type {
  Config,
  ConfigLayer,
  OtaConfigLayers,
  OtaConfigResponse,
} from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { ConfigChannel } from '../../shared/ipc/config.ts'
import { isDeepEqual } from '../../shared/records.ts'
import type { Remover } from '../../shared/remover.ts'
import { createTaskQueue } from '../../shared/taskQueue.ts'
import { broadcastToAllWindows } from '../ipc/events.ts'
import {
  readOtaFileSync,
  readUserFile,
  readUserFileSync,
  type UserFile,
  writeOtaFile,
  writeUserFile,
} from './configFiles.ts'
import {
  applyAnswer,
  changedEntries,
  describePassedOver,
  mergeLayers,
  NO_REMOTE_LAYERS,
  sanitizeAnswer,
  usableRemoteLayers,
  withoutAbsent,
  withoutDefaults,
  withoutRemoteSetting,
} from './layers.ts'
import { fetchRemoteConfig } from './remoteSource.ts'

/** The settings that choose which remote configuration is served. */
const reloadOtaConfigKeys = [
  'otaConfigFeatureFlags',
  'f1rvAPIEndpoint',
  'authoritativeHostnames',
] as const

// Every use of the files is one whole task, so none works from a file that another is replacing.
const inTurn = createTaskQueue()
const listeners = new Set<() => void>()
const loggedLines = new Set<string>()

/** The last accepted remote answer; after a restart, the one of the run before. */
export let globalOtaConfig: OtaConfigResponse = readStoredAnswer()

let fetchedLayers: OtaConfigResponse = {}
/** The user's file when it was last read or written; locked until that has worked. */
let knownFile = readUserFileSync()
/** The entries of the changes that couldn't be written. They hold over the file until a write succeeds. */
let unsavedChange: ConfigLayer = {}
let userLayer: ConfigLayer = layerToRead(knownFile)

/** The merged settings. Replaced on every change, never changed in place. */
export let globalConfig: Config = mergeLayers(getOTAConfigLayers(), userLayer)

/** The merged settings as the user's file has them now; the built-in ones while there is no file. */
export async function getConfig(): Promise<Config> {
  const file = await inTurn(readCurrentFile)
  if (file.state === 'missing' && !file.layer) return defaultConfig
  return mergeLayers(getOTAConfigLayers(), layerToRead(file))
}

/** The user's own choices; none when the file is missing or can't be read. */
export async function readRawConfig(): Promise<ConfigLayer> {
  return (await inTurn(readCurrentFile)).layer ?? {}
}

/** False when the user's file exists but doesn't parse, or has been locked since the start. */
export async function isConfigFileIntact(): Promise<boolean> {
  const { state } = await inTurn(readCurrentFile)
  return state === 'intact' || state === 'missing'
}

/** True when the user's file may hold settings that can't be read. An empty file holds none. */
export async function isConfigFileUnreadable(): Promise<boolean> {
  const { state } = await inTurn(readCurrentFile)
  return state === 'malformed' || state === 'locked'
}

export function getOTAConfigLayers(): OtaConfigLayers {
  return usableRemoteLayers(getReceivedLayers())
}

/** Logs each value that is passed over, once in a run. */
export function logPassedOverSettings(): void {
  for (const line of describePassedOver(getReceivedLayers(), userLayer)) {
    if (!loggedLines.has(line)) console.warn(`[config] ${line}`)
    loggedLines.add(line)
  }
}

export function removeDefaultConfig(config: ConfigLayer): ConfigLayer {
  return withoutDefaults(config, getOTAConfigLayers())
}

/** Each layer's own list, lowest first: a higher layer can add blocked keys but not lift any. */
export function getTlsBlockedSpkiLayers(): unknown[] {
  const { default_config, override_config } = getOTAConfigLayers()
  return [defaultConfig, default_config, userLayer, override_config].map(
    (layer) => layer.tlsBlockedSpkiSha256,
  )
}

/** Replaces the user's choices by those entries of `config` that differ from their defaults. */
export async function setConfig(config: ConfigLayer): Promise<void> {
  const { refetch } = await changeUserLayer(() => removeDefaultConfig(config))
  await refetch
}

/** Lays `change` over the user's choices; an entry that is `undefined` takes a choice back. */
export async function updateConfig(change: ConfigLayer): Promise<void> {
  const { refetch } = await changeUserLayer((stored) =>
    removeDefaultConfig({ ...stored, ...change }),
  )
  await refetch
  // Naming such a setting asks for a fresh answer, even when its value stays.
  if (reloadOtaConfigKeys.some((key) => key in change)) await fetchRemoteConfig()
}

/**
 * Replaces the user's choices by `layer`, default values included. Resolves once the file is
 * written: a reset offers its "Undo" then, and a refetch can take minutes while offline.
 */
export async function setRawConfig(layer: ConfigLayer): Promise<void> {
  const { refetch } = await changeUserLayer(() => withoutAbsent(layer))
  refetch?.catch((error) =>
    console.error('[config] could not refetch the remote configuration:', error),
  )
}

/** Takes one choice back, unless it has been given another value meanwhile. */
export async function forgetUserSetting(key: keyof Config, value: unknown): Promise<void> {
  await changeUserLayer((stored) =>
    stored[key] === value ? withoutAbsent({ ...stored, [key]: undefined }) : stored,
  )
}

/** Stores and applies an accepted remote answer. When it can't be stored, nothing changes. */
export function setOTAConfig(answer: OtaConfigResponse): Promise<void> {
  return inTurn(async () => {
    const accepted = sanitizeAnswer(answer)
    await writeOtaFile({ ...accepted, appVersion: app.getVersion() })
    const file = await readCurrentFile()

    const before = [globalConfig, getOTAConfigLayers()]
    globalOtaConfig = accepted
    fetchedLayers = { ...fetchedLayers, ...accepted }
    applyUserLayer(layerToRead(file))
    // The settings dialog marks rows by the layers, which can change while every value stays.
    if (!isDeepEqual(before, [globalConfig, getOTAConfigLayers()]))
      broadcastToAllWindows(ConfigChannel.CHANGE, globalConfig)
    emitMainConfigChange()
  })
}

/** The listener is called after every change and every remote answer, and reads `globalConfig`. */
export function onMainConfigChange(listener: () => void): Remover {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

function emitMainConfigChange(): void {
  for (const listener of [...listeners]) {
    try {
      listener()
    } catch (error) {
      console.error('[config] main-process config listener failed', error)
    }
  }
}

/** Resolves once the file is written, with the fetch of the remote configuration if the change started one. */
async function changeUserLayer(change: (stored: ConfigLayer) => ConfigLayer) {
  const needsRefetch = await inTurn(async () => {
    const { layer: stored = {} } = await readCurrentFile()
    const before = globalConfig
    const layer = change(stored)
    // Windows don't wait for the disk: a change that can't be written still holds for this run.
    announceUserLayer(layer)
    unsavedChange = changedEntries(knownFile.layer ?? {}, layer)
    if (knownFile.state === 'locked') {
      throw new Error('"config.json" can\'t be read, and writing it would lose what it holds')
    }
    try {
      await writeUserFile(layer, knownFile)
    } catch (error) {
      console.error('[config] could not save the settings:', error)
      throw error
    }
    knownFile = { state: 'intact', layer }
    unsavedChange = {}
    return reloadOtaConfigKeys.some((key) => !isDeepEqual(before[key], globalConfig[key]))
  })
  // Outside the queue: the fetch can take minutes, and needs the queue itself.
  return { refetch: needsRefetch ? fetchRemoteConfig() : undefined }
}

/**
 * The user's file with the changes that couldn't be written. While the system refuses to read it, it
 * counts as it was before; if it has never been read, it stays locked.
 */
async function readCurrentFile(): Promise<UserFile> {
  const file = await readUserFile()
  if (file.state !== 'locked' || !knownFile.layer) {
    const isFirstRead = knownFile.state === 'locked' && file.state !== 'locked'
    knownFile = file
    if (isFirstRead) announceUserLayer(layerToRead(withUnsavedChange(file)))
  }
  return withUnsavedChange(knownFile)
}

function withUnsavedChange(file: UserFile): UserFile {
  if (Object.keys(unsavedChange).length === 0) return file
  return { ...file, layer: withoutAbsent({ ...file.layer, ...unsavedChange }) }
}

function announceUserLayer(layer: ConfigLayer): void {
  applyUserLayer(layer)
  broadcastToAllWindows(ConfigChannel.CHANGE, globalConfig)
  emitMainConfigChange()
}

function applyUserLayer(layer: ConfigLayer): void {
  userLayer = layer
  globalConfig = mergeLayers(getOTAConfigLayers(), layer)
  logPassedOverSettings()
}

/** The maker retires one version, and the user may have updated since the answer came. */
function readStoredAnswer(): OtaConfigResponse {
  const { appVersion, ...answer } = readOtaFileSync()
  const stored = sanitizeAnswer(answer)
  return appVersion === app.getVersion() ? stored : withoutRemoteSetting(stored, 'eol')
}

function getReceivedLayers(): OtaConfigLayers {
  return applyAnswer(applyAnswer(NO_REMOTE_LAYERS, globalOtaConfig), fetchedLayers)
}

/** Until there is a file that parses, the built-in values hold over the remote defaults. */
function layerToRead(file: UserFile): ConfigLayer {
  return file.layer ?? defaultConfig
}
