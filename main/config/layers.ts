import type {
  Config,
  ConfigLayer,
  OtaConfigLayers,
  OtaConfigResponse,
} from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { fitToSetting } from '../../shared/config/settingKinds.ts'
import { isDeepEqual, isRecord } from '../../shared/records.ts'

export const NO_REMOTE_LAYERS: OtaConfigLayers = { default_config: {}, override_config: {} }

/** A higher layer replaces a setting whole, also one whose value is a record. */
export function mergeLayers(remote: OtaConfigLayers, userLayer: ConfigLayer): Config {
  const { default_config, override_config } = usableRemoteLayers(remote)
  return { ...defaultConfig, ...default_config, ...usableUserLayer(userLayer), ...override_config }
}

/** The remote layers without the values that their settings can't have. */
export function usableRemoteLayers(remote: OtaConfigLayers): OtaConfigLayers {
  return {
    default_config: fitLayer(remote.default_config),
    override_config: fitLayer(remote.override_config),
  }
}

/** Returns a line for the log for each setting of which the merge leaves something out. */
export function describePassedOver(remote: OtaConfigLayers, userLayer: ConfigLayer): string[] {
  const usable = usableRemoteLayers(remote)
  const describe = (source: string, given: ConfigLayer, used: ConfigLayer) =>
    Object.keys(filterLayer(given, (key, value) => !isDeepEqual(value, used[key]))).map(
      (key) => `"${key}" in ${source} holds a value that it can't have, which is passed over`,
    )
  return [
    ...describe('the remote defaults', remote.default_config, usable.default_config),
    ...describe('"config.json"', userLayer, usableUserLayer(userLayer)),
    ...describe('the remote overrides', remote.override_config, usable.override_config),
  ]
}

/** The layers after an answer: one that the answer lacks stays as it was. */
export function applyAnswer(layers: OtaConfigLayers, answer: OtaConfigResponse): OtaConfigLayers {
  return {
    default_config: answer.default_config ?? layers.default_config,
    override_config: answer.override_config ?? layers.override_config,
  }
}

/** The entries that differ from their remote default or, without one, from the built-in one. */
export function withoutDefaults(layer: ConfigLayer, remote: OtaConfigLayers): ConfigLayer {
  const defaults = { ...defaultConfig, ...withoutAbsent(remote.default_config) }
  return filterLayer(withoutAbsent(layer), (key, value) => !isDeepEqual(value, defaults[key]))
}

/** What turns one layer into the other when it is laid over it; `undefined` removes an entry. */
export function changedEntries(from: ConfigLayer, to: ConfigLayer): ConfigLayer {
  const removed = Object.keys(from).map((key) => [key, undefined])
  return filterLayer(
    { ...Object.fromEntries(removed), ...to },
    (key, value) => !isDeepEqual(value, from[key]),
  )
}

export function withoutAbsent(layer: ConfigLayer): ConfigLayer {
  return filterLayer(layer, (_key, value) => value !== undefined)
}

/** An answer whose layers are records, and can't set the id of this installation. */
export function sanitizeAnswer(answer: OtaConfigResponse): OtaConfigResponse {
  return withoutRemoteSetting(answer, 'installId')
}

/** An answer whose layers are records without that setting. */
export function withoutRemoteSetting(
  answer: OtaConfigResponse,
  omitted: keyof Config,
): OtaConfigResponse {
  const { default_config, override_config, ...rest } = answer
  const omit = (layer: ConfigLayer) => filterLayer(layer, (key) => key !== omitted)
  return {
    ...rest,
    ...(isRecord(default_config) && { default_config: omit(default_config) }),
    ...(isRecord(override_config) && { override_config: omit(override_config) }),
  }
}

/** Only the maker can retire a version. */
function usableUserLayer(layer: ConfigLayer): ConfigLayer {
  return filterLayer(fitLayer(layer), (key) => !key.startsWith('eol'))
}

function fitLayer(layer: ConfigLayer): ConfigLayer {
  const entries = Object.entries(layer).map(([key, value]) => [key, fitToSetting(key, value)])
  return withoutAbsent(Object.fromEntries(entries))
}

function filterLayer(
  layer: ConfigLayer,
  keeps: (key: keyof Config, value: unknown) => boolean,
): ConfigLayer {
  return Object.fromEntries(
    Object.entries(layer).filter(([key, value]) => keeps(key as keyof Config, value)),
  )
}
