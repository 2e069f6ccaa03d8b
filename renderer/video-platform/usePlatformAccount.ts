import useSWR from 'swr'
import { TokenKey } from '../main_window/kit/accountTokens.ts'
import { REFRESH_MS } from './useListing.ts'

const ACCOUNTS = {
  [TokenKey.INDYCAR]: { group: 'indycar', name: 'IndyCar' },
  [TokenKey.FIAWEC_PLUS]: { group: 'fiawecPlusAuth', name: 'FIAWEC' },
} as const

export type PlatformTokenKey = keyof typeof ACCOUNTS

const RENEW_WITHIN_SECONDS = 3600

/** Whether the user is signed in to a series' site. Renews its tokens while the caller is mounted. */
export function usePlatformAccount(key: PlatformTokenKey) {
  const { group, name } = ACCOUNTS[key]
  const { data: tokens, isLoading, mutate } = useSWR(key, () => window.f1rv[group].getTokens())

  async function renewWhenDue(): Promise<null> {
    const stored = await window.f1rv[group].getTokens()
    if (stored && stored.expiresAt - Date.now() / 1000 <= RENEW_WITHIN_SECONDS) {
      console.info(`[video-platform] Refreshing ${name} tokens`)
      await window.f1rv[group].renewTokens().catch((error) => {
        console.warn('[video-platform] The tokens were not renewed:', error)
      })
    }
    await mutate()
    return null
  }
  // An entry of its own: other readers share the tokens' entry, and theirs may be the fetcher that runs.
  const renewal = useSWR([key, 'renewal'], renewWhenDue, { refreshInterval: REFRESH_MS })

  async function signIn(): Promise<void> {
    await window.f1rv[group].signIn().catch((error) => {
      console.warn('[video-platform] Signing in failed:', error)
    })
    await mutate()
  }

  return {
    isLoading: isLoading || renewal.isLoading,
    isSignedIn: Boolean(tokens?.body.access_token),
    signIn,
  }
}
