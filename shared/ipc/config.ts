export enum ConfigChannel {
  GET = 'f1rv:config:get',
  SET = 'f1rv:config:set',
  UPDATE = 'f1rv:config:update',
  OTA_GET = 'f1rv:config:ota:get',
  RAW_GET = 'f1rv:config:raw:get',
  RAW_SET = 'f1rv:config:raw:set',
  OTA_LAYERS_GET = 'f1rv:config:ota:layers',
  CHANGE = 'f1rv:config:change',
}

export interface ConfigRequests {
  [ConfigChannel.GET]: () => unknown
  [ConfigChannel.SET]: (config: unknown) => void
  [ConfigChannel.UPDATE]: (change: unknown) => void
  [ConfigChannel.OTA_GET]: () => unknown
  [ConfigChannel.RAW_GET]: () => unknown
  [ConfigChannel.RAW_SET]: (userLayer: unknown) => void
  [ConfigChannel.OTA_LAYERS_GET]: () => unknown
}

export interface ConfigEvents {
  [ConfigChannel.CHANGE]: (config: unknown) => void
}
