import type { SWRConfiguration } from 'swr'

const FIRST_RETRY_MS = 5000

/**
 * The cache's options for data that is fetched every `intervalMs`, also after a failure. By itself
 * the cache stops polling then, and its retries are soon many minutes apart.
 */
export function pollEvery(
  intervalMs: number,
): Pick<SWRConfiguration, 'refreshInterval' | 'onErrorRetry'> {
  return {
    refreshInterval: intervalMs,
    onErrorRetry(_error, _key, _config, retry, attempt) {
      const waitMs = Math.min(FIRST_RETRY_MS * 2 ** (attempt.retryCount - 1), intervalMs)
      setTimeout(retry, waitMs, attempt)
    },
  }
}
