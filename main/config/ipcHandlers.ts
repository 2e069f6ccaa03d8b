/*
 * Connects the configuration channels to the store, and to the remote source for a fetch. The
 * handlers keep no state, and the one remover returned takes them all away.
 */
import { ConfigChannel } from '../../shared/ipc/config.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'
import { fetchRemoteConfig } from './remoteSource.ts'
import {
  getConfig,
  getOTAConfigLayers,
  readRawConfig,
  setConfig,
  setRawConfig,
  updateConfig,
} from './store.ts'

export function registerConfigIPCHandlers(): Remover {
  // SET and UPDATE answer only after a refetch that their change started, RAW_SET as soon as the
  // file is written.
  return joinRemovers(
    handleRequest(ConfigChannel.GET, () => getConfig()),
    handleRequest(ConfigChannel.SET, (_caller, config) => setConfig(config)),
    handleRequest(ConfigChannel.UPDATE, (_caller, change) => updateConfig(change)),
    handleRequest(ConfigChannel.RAW_GET, () => readRawConfig()),
    handleRequest(ConfigChannel.RAW_SET, (_caller, layer) => setRawConfig(layer)),
    handleRequest(ConfigChannel.OTA_GET, () => fetchRemoteConfig()),
    handleRequest(ConfigChannel.OTA_LAYERS_GET, () => getOTAConfigLayers()),
  )
}
