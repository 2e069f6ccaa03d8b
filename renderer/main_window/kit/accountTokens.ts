import { useCallback } from 'react'
import useSWR, { useSWRConfig } from 'swr'

/** The keys under which a window caches each account's tokens for all its readers. */
export enum TokenKey {
  F1TV = 'subscriptionToken',
  INDYCAR = '/indycar/auth',
  FIAWEC_PLUS = '/fiawecPlus/auth',
}

const READERS = {
  [TokenKey.F1TV]: () => window.f1rv.f1tvAuth.getTokens(),
  [TokenKey.INDYCAR]: () => window.f1rv.indycar.getTokens(),
  [TokenKey.FIAWEC_PLUS]: () => window.f1rv.fiawecPlusAuth.getTokens(),
}

export function useSubscriptionToken() {
  return useSWR(TokenKey.F1TV, READERS[TokenKey.F1TV])
}

export function useIndycarToken() {
  return useSWR(TokenKey.INDYCAR, READERS[TokenKey.INDYCAR])
}

export function useFIAWECPlusToken() {
  return useSWR(TokenKey.FIAWEC_PLUS, READERS[TokenKey.FIAWEC_PLUS])
}

/**
 * Gives the function to await after a sign-in or a sign-out. It fills the cache itself: a plain
 * revalidation does nothing while no reader is mounted, and the next screen would start stale.
 */
export function useRefreshTokens() {
  const { mutate } = useSWRConfig()
  return useCallback(
    async (key: TokenKey) => {
      await mutate(key, await READERS[key](), { revalidate: false })
    },
    [mutate],
  )
}
