/*
 * Gathers what the window knows about the accounts and counts the connected ones. Whether an
 * account is connected follows from its cached tokens, while the email comes from a separate user
 * request made only for a connected account. Each reading is then joined with its descriptor and
 * its on/off setting.
 */
import { useEffect } from 'react'
import useSWRImmutable from 'swr/immutable'
import type { F1TVProfile } from '../../../shared/f1tv/tokens.ts'
import {
  useFIAWECPlusToken,
  useIndycarToken,
  useSubscriptionToken,
} from '../../main_window/kit/accountTokens.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { ACCOUNT_DESCRIPTORS, AccountProvider, isAccountEnabled } from './accountDescriptors.ts'
import type { AccountState } from './accountState.ts'
import { getF1TVSubscription, getStayLiveSubscription } from './subscriptions.ts'
import { ACCOUNT_SOURCES, type StayLiveProvider, useAccountActions } from './useAccountActions.ts'

type Reading = Pick<AccountState, 'info' | 'isLoading'>

/** Every account's state. Who the user is, which takes a request, is only asked while `active`. */
export function useAccounts({ active }: { active: boolean }) {
  const { F1TV, INDYCAR, NASCAR, FIAWEC_PLUS } = AccountProvider
  const { config } = useConfig()
  const { signOut, renewToken } = useAccountActions()

  const isEnabled = (provider: AccountProvider) =>
    isAccountEnabled(ACCOUNT_DESCRIPTORS[provider], config)
  const stateOf = (provider: AccountProvider, reading: Reading): AccountState => ({
    ...reading,
    descriptor: ACCOUNT_DESCRIPTORS[provider],
    enabled: isEnabled(provider),
  })

  // These hooks run inside the literal, unconditionally and in a fixed order, as React requires. A
  // switched-off service is read as well, since its account may still be signed in.
  const byId = {
    [F1TV]: stateOf(F1TV, useF1TVAccount(active)),
    [INDYCAR]: stateOf(INDYCAR, useStayLiveAccount(INDYCAR, useIndycarToken(), active)),
    [NASCAR]: stateOf(NASCAR, { info: { connected: isEnabled(NASCAR) }, isLoading: false }),
    [FIAWEC_PLUS]: stateOf(
      FIAWEC_PLUS,
      useStayLiveAccount(FIAWEC_PLUS, useFIAWECPlusToken(), active),
    ),
  }
  const accounts = Object.values(byId)
  const connectedCount = accounts.filter(({ info }) => info.connected).length
  // A switched-off series counts while it is connected, so `connectedCount` can't exceed `total`.
  const total = accounts.filter(({ enabled, info }) => enabled || info.connected).length
  return { accounts, byId, connectedCount, total, signOut, renewToken }
}

function useF1TVAccount(active: boolean): Reading {
  const { data: tokens, isLoading } = useSubscriptionToken()
  const connected = Boolean(tokens?.subscriptionToken)
  const { userKey } = ACCOUNT_SOURCES[AccountProvider.F1TV]
  // A null key keeps SWR from fetching, so no profile is requested without a token.
  const { data: profile } = useSWRImmutable(active && connected ? userKey : null, fetchF1TVProfile)

  const info = {
    connected,
    email: profile?.email,
    subscription: getF1TVSubscription(tokens),
    tokenExpiresAt: secondsToMs(tokens?.subscriptionTokenPayload?.exp),
  }
  return { info, isLoading }
}

/** Only a sign-in through the session service brings the profile along. */
async function fetchF1TVProfile(): Promise<F1TVProfile | undefined> {
  const profile = await window.f1rv.f1tvAuth.getProfile()
  return profile?.email ? profile : window.f1rv.f1tvAuth.refreshProfile()
}

function useStayLiveAccount(
  provider: StayLiveProvider,
  { data: tokens, isLoading, mutate: rereadTokens }: ReturnType<typeof useIndycarToken>,
  active: boolean,
): Reading {
  const { group, userKey } = ACCOUNT_SOURCES[provider]
  const connected = Boolean(tokens?.body.access_token)
  const { data: answer, mutate: setAnswer } = useSWRImmutable(
    active && connected ? userKey : null,
    () => window.f1rv[group].getUser(),
  )

  // Asking for the user can change the tokens on the way.
  useEffect(() => {
    // The answer stored below carries neither flag, so the effect stops here on its next run.
    // Keeping `renewed` in the cache would make it reread the tokens on each mount.
    if (!answer?.signedOut && !answer?.renewed) return
    void rereadTokens()
    // Revalidation is off because the user has just been answered; only the flags need to go.
    void setAnswer(answer.signedOut ? undefined : { user: answer.user }, { revalidate: false })
  }, [answer, rereadTokens, setAnswer])

  const info = {
    connected,
    email: answer?.user?.email,
    subscription: getStayLiveSubscription(answer?.user),
    tokenExpiresAt: secondsToMs(tokens?.expiresAt),
  }
  return { info, isLoading }
}

function secondsToMs(seconds: number | undefined): number | null {
  // Undefined and 0 both give null, so a missing expiry isn't shown as 1970. 1,800,000,000 seconds
  // become 1,800,000,000,000 milliseconds.
  return seconds ? seconds * 1000 : null
}
