import { useEffect, useState } from 'react'
import useSWR, { type Key, type SWRConfiguration, unstable_serialize, useSWRConfig } from 'swr'
import { DeadlineError } from '../../../shared/deadline.ts'

/** Without a limit, one silent service would hold back a support ticket's report for ever. */
const LOADING_LIMIT_MS = 20_000

const OVERDUE = new DeadlineError(`No answer within ${LOADING_LIMIT_MS / 1000} seconds`)

/** An entry of the window's data cache. */
export interface Source<Data> {
  readonly data?: Data
  readonly error?: unknown
  readonly isValidating: boolean
}

/** What a check knows of one source. A failed read has no data, even if an earlier one succeeded. */
export interface Read<Data> {
  readonly data?: Data
  readonly error?: unknown
  readonly isLoading: boolean
}

type Reads<Sources> = {
  [Index in keyof Sources]: Sources[Index] extends Source<infer Data> ? Read<Data> : never
}

/** Fetches through the window's cache. A re-run fetches again, however recent the last answer is. */
export function useSource<Data>(
  key: Key,
  fetcher: () => Promise<Data>,
  options?: SWRConfiguration,
) {
  const source = useSWR<Data>(key, () => fetcher(), { dedupingInterval: 0, ...options })
  const { cache } = useSWRConfig()
  const { mutate } = source
  const cacheKey = unstable_serialize(key)

  // The cache doesn't refetch a failed key for a reader that takes another's place, as in a re-run.
  useEffect(() => {
    const entry = cache.get(cacheKey)
    if (entry?.error && !entry.isValidating) void mutate()
  }, [cache, cacheKey, mutate])

  return source
}

/**
 * Puts all sources of one check under one time limit, which runs on through retries. After it,
 * whatever is still being fetched counts as failed until its answer arrives.
 */
export function useReads<const Sources extends readonly Source<unknown>[]>(
  ...sources: Sources
): Reads<Sources> {
  const isStarting = useIsFirstFrame()
  const isOverdue = useIsOverdue(sources.some((source) => source.isValidating || source.error))

  return sources.map(({ data, error, isValidating }): Read<unknown> => {
    if (isValidating && isOverdue) return { error: error ?? OVERDUE, isLoading: false }
    return { data: error ? undefined : data, error, isLoading: isValidating || isStarting }
  }) as Reads<Sources>
}

/** The cache waits one frame before it refetches a key that it holds. Its old answer isn't final meanwhile. */
function useIsFirstFrame(): boolean {
  const [isFirstFrame, setIsFirstFrame] = useState(true)
  useEffect(() => {
    const frame = requestAnimationFrame(() => setIsFirstFrame(false))
    return () => cancelAnimationFrame(frame)
  }, [])
  return isFirstFrame
}

function useIsOverdue(isWaiting: boolean): boolean {
  const [isOverdue, setIsOverdue] = useState(false)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setIsOverdue(true), LOADING_LIMIT_MS)
    return () => {
      clearTimeout(timer)
      setIsOverdue(false)
    }
  }, [isWaiting])
  return isOverdue
}
