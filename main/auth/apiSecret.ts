import { errorMessage } from '../../shared/errors.ts'
import { ConfigChannel } from '../../shared/ipc/config.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { createTaskQueue } from '../../shared/taskQueue.ts'
import {
  forgetUserSetting,
  globalConfig,
  onMainConfigChange,
  readRawConfig,
} from '../config/store.ts'
import { handleRequest } from '../ipc/requests.ts'
import { getSecret, setSecret } from './secretStore.ts'

const KEY = 'f1rvAPISecret'

// A read waits for the move that is under way.
const inTurn = createTaskQueue()

/**
 * Keeps the staff's secret in the secret store. It is entered as a setting, and taken out of
 * "config.json" whenever it turns up there.
 */
export function registerAPISecretIPCHandlers(): Remover {
  moveSecretToStore()
  return joinRemovers(
    onMainConfigChange(moveSecretToStore),
    handleRequest(ConfigChannel.API_SECRET_GET, () =>
      inTurn(async () => (await getSecret(KEY)) ?? globalConfig[KEY]),
    ),
  )
}

function moveSecretToStore(): void {
  if (globalConfig[KEY] === undefined) return
  inTurn(async () => {
    const entered = (await readRawConfig())[KEY]
    if (typeof entered !== 'string') return
    await setSecret(KEY, entered)
    await forgetUserSetting(KEY, entered)
  }).catch((error) => console.error(`[secrets] Couldn't move the API key: ${errorMessage(error)}`))
}
