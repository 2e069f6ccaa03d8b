import { randomUUID } from 'node:crypto'
import { isValidInstallId } from '../../shared/installId.ts'
import { isConfigFileIntact, readRawConfig, updateConfig } from './store.ts'

/** Gives this installation its id at the first start. Never fails. */
export async function ensureInstallId(): Promise<void> {
  try {
    // A damaged file may still be mended by its owner, so nothing is written in its place.
    if (!(await isConfigFileIntact())) return
    const { installId, created } = resolveInstallId((await readRawConfig()).installId, randomUUID)
    if (created) await updateConfig({ installId })
  } catch (error) {
    console.error("Couldn't store the install id", error)
  }
}

function resolveInstallId(current: unknown, generate: () => string) {
  return isValidInstallId(current)
    ? { installId: current, created: false }
    : { installId: generate(), created: true }
}
