import type {
  Config,
  ConfigLayer,
  OtaConfigLayers,
  OtaConfigResponse,
} from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { isDeepEqual, isRecord } from '../../shared/records.ts'

export const NO_REMOTE_LAYERS: OtaConfigLayers = { default_config: {}, override_config: {} }

/** A higher layer replaces a setting whole, also one whose value is a record. */
export function mergeLayers(remote: OtaConfigLayers, userLayer: ConfigLayer): Config {
  const layers = [remote.default_config, userLayer, remote.override_config]
  return Object.assign({}, defaultConfig, ...layers.map(withoutAbsent))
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

export function withoutAbsent(layer: ConfigLayer): ConfigLayer {
  return filterLayer(layer, (_key, value) => value !== undefined)
}

/** An answer whose layers are records, and can't set the id of this installation. */
export function sanitizeAnswer(answer: OtaConfigResponse): OtaConfigResponse {
  const { default_config, override_config, ...rest } = answer
  return {
    ...rest,
    ...(isRecord(default_config) && { default_config: withoutInstallId(default_config) }),
    ...(isRecord(override_config) && { override_config: withoutInstallId(override_config) }),
  }
}

function withoutInstallId(layer: ConfigLayer): ConfigLayer {
  return filterLayer(layer, (key) => key !== 'installId')
}

function filterLayer(
  layer: ConfigLayer,
  keeps: (key: keyof Config, value: unknown) => boolean,
): ConfigLayer {
  return Object.fromEntries(
    Object.entries(layer).filter(([key, value]) => keeps(key as keyof Config, value)),
  )
}
