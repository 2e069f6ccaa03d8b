/*
 * Types how a page reads and writes the configuration. Reads answer a full `Config`, a single
 * layer or the OTA data, while writes take a `ConfigLayer`; the change event carries a full
 * `Config`.
 */
import type { Config, ConfigLayer, OtaConfigLayers, OtaConfigResponse } from '../config/config.ts'

export enum ConfigChannel {
  GET = 'f1rv:config:get',
  SET = 'f1rv:config:set',
  UPDATE = 'f1rv:config:update',
  OTA_GET = 'f1rv:config:ota:get',
  RAW_GET = 'f1rv:config:raw:get',
  RAW_SET = 'f1rv:config:raw:set',
  OTA_LAYERS_GET = 'f1rv:config:ota:layers',
  API_SECRET_GET = 'f1rv:config:api-secret:get',
  CHANGE = 'f1rv:config:change',
}

export interface ConfigRequests {
  [ConfigChannel.GET]: () => Config
  /**
   * Takes a layer although `GET` answers a `Config`, so the two types are not interchangeable.
   */
  [ConfigChannel.SET]: (config: ConfigLayer) => void
  [ConfigChannel.UPDATE]: (change: ConfigLayer) => void
  /** Fetches at once; nothing when every host failed. */
  [ConfigChannel.OTA_GET]: () => OtaConfigResponse | undefined
  [ConfigChannel.RAW_GET]: () => ConfigLayer
  [ConfigChannel.RAW_SET]: (userLayer: ConfigLayer) => void
  [ConfigChannel.OTA_LAYERS_GET]: () => OtaConfigLayers
  /**
   * May be `undefined`, so callers must cope without a secret.
   */
  [ConfigChannel.API_SECRET_GET]: () => string | undefined
}

export interface ConfigEvents {
  [ConfigChannel.CHANGE]: (config: Config) => void
}
