import type { ConfigLayer } from '../../shared/config/config.ts'
import { getConfig, isConfigFileUnreadable, updateConfig } from '../config/store.ts'

/** Marks a migration as applied, in one write with `change`. */
export type Recorder = (change?: ConfigLayer) => Promise<void>

/**
 * A migration runs at every start until it has called `record`. One that records before its work
 * is not tried again after a failure; one that records afterwards is.
 */
export type Migration = (record: Recorder) => Promise<void>

export function createRecorder(id: string): Recorder {
  return async (change) => {
    // The migration itself may have brought another "config.json", with a list of its own.
    if (await isConfigFileUnreadable()) return
    const { migrations } = await getConfig()
    await updateConfig({ ...change, migrations: [...new Set([...migrations, id])] })
  }
}
