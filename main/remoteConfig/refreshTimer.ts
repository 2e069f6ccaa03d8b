import type { Remover } from '../../shared/remover.ts'
import { fetchRemoteConfig } from '../config/remoteSource.ts'
import { globalConfig } from '../config/store.ts'

/** Node takes a longer time for 1 ms. */
const LONGEST_TIMER_MS = 2 ** 31 - 1

/** Fetches the remote configuration again and again, at a pace that the answers may change. */
export function startAuthoritiveConfigTimer(): Remover {
  let timer: NodeJS.Timeout | undefined

  function start(): void {
    const { otaConfigFetchInterval: intervalMs, otaConfigFetchJitter: jitterMs } = globalConfig
    // The jitter keeps all who started for the same race from asking in the same second.
    const periodMs = intervalMs + Math.random() * jitterMs
    const started = setInterval(refresh, Math.min(periodMs, LONGEST_TIMER_MS))
    timer = started

    async function refresh(): Promise<void> {
      await fetchRemoteConfig().catch((error) =>
        console.error('[config] could not refresh the remote configuration:', error),
      )
      const { otaConfigFetchInterval, otaConfigFetchJitter } = globalConfig
      const isSamePace = otaConfigFetchInterval === intervalMs && otaConfigFetchJitter === jitterMs
      // A slow fetch can outlive its timer.
      if (isSamePace || timer !== started) return
      clearInterval(started)
      start()
    }
  }

  start()
  return () => {
    clearInterval(timer)
    timer = undefined
  }
}
