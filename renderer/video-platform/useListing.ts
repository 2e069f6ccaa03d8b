import useSWR, { type Key } from 'swr'
import { pollEvery } from '../main_window/kit/polling.ts'

export const REFRESH_MS = 60_000

/** A list that is fetched again and again while its page is open. A null key fetches nothing. */
export function useListing<Data>(
  key: Key,
  read: () => Promise<Data>,
  refreshInterval = REFRESH_MS,
) {
  const { data, error, isLoading } = useSWR<Data, Error>(key, read, {
    ...pollEvery(refreshInterval),
    onError: (failure) => console.error('[video-platform] A list was not fetched:', failure),
  })
  // A retry counts as loading again, but the error notice should stay until it succeeds.
  return { data, error, isLoading: isLoading && !error }
}
