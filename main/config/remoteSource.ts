import type { OtaConfigResponse } from '../../shared/config/config.ts'

/**
 * Asks the maker's hosts in turn and hands the first answer that it accepts to `setOTAConfig`.
 * Resolves with that answer, or with nothing when every host has failed.
 */
export type RemoteConfigSource = (
  /** Called as soon as a host has failed, before any pause. */
  onHostFailed?: () => void,
) => Promise<OtaConfigResponse | undefined>

const STARTUP_WAIT_MS = 5000

// The source reads and writes the store, so the store is handed it instead of importing it.
let source: RemoteConfigSource | undefined

export function setRemoteConfigSource(next: RemoteConfigSource | undefined): void {
  source = next
}

export async function fetchRemoteConfig(): Promise<OtaConfigResponse | undefined> {
  return source?.()
}

/**
 * Fetches, but waits only until the first host has answered or failed, and 5 s at most: without a
 * network the other hosts take minutes. The fetch goes on, and its answer applies when it comes.
 * A version that was retired at the last start waits for every host, as one may have taken that back.
 */
export async function fetchRemoteConfigAtStart(isRetired: boolean): Promise<void> {
  const { promise: waited, resolve: goOn } = Promise.withResolvers<void>()
  const timer = isRetired ? undefined : setTimeout(goOn, STARTUP_WAIT_MS)
  Promise.resolve(source?.(isRetired ? undefined : goOn))
    .catch((error) => console.error('[config] could not fetch the remote configuration:', error))
    .finally(goOn)
  await waited
  clearTimeout(timer)
}
