import { useSWRConfig } from 'swr'
import { TokenKey, useRefreshTokens } from '../../main_window/kit/accountTokens.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { isMyListKey } from '../f1tv/myListKey.ts'
import { AccountProvider } from './accountDescriptors.ts'

export type StayLiveProvider = AccountProvider.INDYCAR | AccountProvider.FIAWEC_PLUS

/** The embedded sign-in window, or the installed Chrome. */
export type BrowserWay = 'signIn' | 'signInWithBrowser'

/** For each service with an account: its bridge group, and where its tokens and its user are cached. */
export const ACCOUNT_SOURCES = {
  [AccountProvider.F1TV]: { group: 'f1tvAuth', tokenKey: TokenKey.F1TV, userKey: 'f1tv/profile' },
  [AccountProvider.INDYCAR]: {
    group: 'indycar',
    tokenKey: TokenKey.INDYCAR,
    userKey: [TokenKey.INDYCAR, 'user'],
  },
  [AccountProvider.FIAWEC_PLUS]: {
    group: 'fiawecPlusAuth',
    tokenKey: TokenKey.FIAWEC_PLUS,
    userKey: [TokenKey.FIAWEC_PLUS, 'user'],
  },
} as const

/** Changes to the accounts. Each settles once everything in this window that shows them knows. */
export function useAccountActions() {
  const { mutate } = useSWRConfig()
  const { updateConfig } = useConfig()
  const refreshTokens = useRefreshTokens()

  async function refreshAccount(provider: keyof typeof ACCOUNT_SOURCES): Promise<void> {
    const { tokenKey, userKey } = ACCOUNT_SOURCES[provider]
    await refreshTokens(tokenKey)
    // Emptied, not only revalidated: a closed dialog would go on with the previous user.
    await mutate(userKey, undefined)
    if (provider === AccountProvider.F1TV) await mutate(isMyListKey, undefined)
  }

  async function signOut(provider: AccountProvider): Promise<void> {
    if (provider === AccountProvider.NASCAR) return
    await window.f1rv[ACCOUNT_SOURCES[provider].group].signOut()
    await refreshAccount(provider)
  }

  /** False when nothing was renewed, as while an earlier renewal still waits for its answer. */
  async function renewToken(provider: AccountProvider): Promise<boolean> {
    if (provider === AccountProvider.NASCAR) return false
    const renewed = await window.f1rv[ACCOUNT_SOURCES[provider].group].renewTokens(true)
    if (provider === AccountProvider.F1TV) await refreshTokens(TokenKey.F1TV)
    else await refreshAccount(provider)
    return Boolean(renewed)
  }

  /** To be called when an F1 TV sign-in says that it succeeded. False when it left no token after all. */
  async function completeF1TVSignIn(): Promise<boolean> {
    if (!(await window.f1rv.f1tvAuth.getTokens()).subscriptionToken) return false
    await refreshAccount(AccountProvider.F1TV)
    await updateConfig({ accountSetupCompleted: true })
    return true
  }

  /** False when the user gave up. */
  async function signInToF1TV(way: BrowserWay): Promise<boolean> {
    return (await window.f1rv.f1tvAuth[way]()) && completeF1TVSignIn()
  }

  /** False when the user gave up. A free service asks for nothing. */
  async function signInToOtherSeries(
    provider: StayLiveProvider | AccountProvider.NASCAR,
  ): Promise<boolean> {
    if (provider !== AccountProvider.NASCAR) {
      const group = window.f1rv[ACCOUNT_SOURCES[provider].group]
      const isSignedIn = async () => Boolean((await group.getTokens())?.body.access_token)
      // Each start without F1 TV begins at the sign-in page, also for a user of this service alone.
      const hasAccount = (await isSignedIn()) || ((await group.signIn()) && (await isSignedIn()))
      if (!hasAccount) return false
      await refreshAccount(provider)
    }
    // The pre-check is about F1 TV's streams, which this user may never play.
    await updateConfig({ accountSetupCompleted: true, onboardingPrecheckCompleted: true })
    return true
  }

  return {
    refreshAccount,
    signOut,
    renewToken,
    completeF1TVSignIn,
    signInToF1TV,
    signInToOtherSeries,
  }
}
