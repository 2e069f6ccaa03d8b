/*
 * Trades the stored subscription token for a fresh one by refreshing the account session, and
 * caches the profile that comes with the reply. One renewal runs at a time, kept as a module-level
 * promise that readers can wait for. The cookie and the profile are both written through
 * `storeWhileCurrent`, so an answer that arrives after a sign-out or another sign-in is dropped.
 */
import {
  ACTIVE_STATUS,
  type F1TVProfile,
  type SubscriptionTokenPayload,
} from '../../../shared/f1tv/tokens.ts'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { redactValue } from '../../../shared/redaction/redactValue.ts'
import { globalConfig } from '../../config/store.ts'
import { refreshSession, type SubscriberReply } from './accountService.ts'
import { getSubscriptionToken, setLoginSessionCookie } from './cookies.ts'
import { getEntitlementTokens } from './entitlementToken.ts'
import { readF1TVProfile, saveF1TVProfileFromSubscriber } from './profile.ts'
import { storeWhileCurrent } from './storedSession.ts'
import { decodeSubscriptionToken, requireActiveToken } from './subscriptionToken.ts'

const RENEW_AFTER_MS = 24 * 60 * 60 * 1000

let running: Promise<string | undefined> | undefined

/**
 * The claim counts seconds and the clock milliseconds. A token of 23 hours is 82,800,000 ms old
 * and not yet due; at exactly 86,400,000 ms it is.
 */
export function isDueForRenewal(issuedAtSeconds: number): boolean {
  return Date.now() - issuedAtSeconds * 1000 >= RENEW_AFTER_MS
}

/**
 * Renews the subscription token when it is a day old or `force` is set, and gives the token now stored.
 * Gives nothing while another renewal runs, and when the user signed out or in meanwhile.
 */
export async function maybeRenewSubscriptionToken(force = false): Promise<string | undefined> {
  if (running !== undefined) return undefined
  // No await separates the check from this assignment, so two callers can't both start. `finally`
  // clears it after a failure as well, or no later renewal could run.
  running = renewStoredToken(force).finally(() => {
    running = undefined
  })
  return running
}

/** Settles as the renewal under way does, whoever has started it; at once when there is none. */
export async function waitForRunningRenewal(): Promise<void> {
  await running
}

/** The profile after asking the service for it, or the cached one when that fails. */
export async function fetchAndCacheF1TVProfile(): Promise<F1TVProfile | undefined> {
  try {
    const token = await getSubscriptionToken()
    const { SessionId } = decodeSubscriptionToken(token)
    // Only the profile is kept from this reply. The token in it is ignored, so refreshing the
    // profile doesn't renew the login.
    if (SessionId) await refreshSubscriber(token, SessionId)
  } catch (error) {
    console.warn('[f1tv-auth] Failed to refresh F1 TV profile', error)
  }
  return readF1TVProfile()
}

async function renewStoredToken(force: boolean): Promise<string | undefined> {
  const storedToken = await getSubscriptionToken()
  // Checked before anything is stored, so an inactive token fails here and leaves the cookie as it
  // was.
  const token = requireActiveToken(await fetchTokenWhenDue(storedToken, force))
  // Storing an unchanged token again restarts its cookie's year.
  const isStored = await storeWhileCurrent(storedToken, () => setLoginSessionCookie(token))
  return isStored ? token : undefined
}

async function fetchTokenWhenDue(storedToken: string, force: boolean): Promise<string> {
  const { iat, SessionId } = readClaims(storedToken)
  if (!iat) throw new IPCError("Token doesn't contain issued at date", 'auth_token_iat_missing')
  if (!SessionId) {
    throw new IPCError("Token doesn't contain ascendon token", 'auth_token_sessionid_missing')
  }
  if (!force && !isDueForRenewal(iat)) {
    if (['debug', 'trace'].includes(globalConfig.logLevel)) {
      console.debug('[f1tv-auth] Skipping token renewal because it was recently renewed')
    }
    return storedToken
  }

  const reply = await refreshSubscriber(storedToken, SessionId)
  const token = readRenewedToken(reply)
  console.info('[f1tv-auth] Renewed login token')
  // The renewed token reaches the cookie only after this function returns, so the old one is
  // passed here. A failure is only logged, because the renewed subscription token is still worth
  // storing.
  await getEntitlementTokens(storedToken, true).catch((error) =>
    console.warn('[f1tv-auth] Failed to renew the entitlement token', error),
  )
  return token
}

function readClaims(storedToken: string): SubscriptionTokenPayload {
  try {
    return decodeSubscriptionToken(storedToken)
  } catch {
    throw new IPCError('Auth token missing', 'auth_token_missing')
  }
}

/**
 * `sessionToken` is what the service refreshes; `storedToken` only tells whether the session that
 * asked is still the current one.
 */
async function refreshSubscriber(
  storedToken: string,
  sessionToken: string,
): Promise<SubscriberReply> {
  const reply = await refreshSession(sessionToken)
  await storeWhileCurrent(storedToken, () => saveF1TVProfileFromSubscriber(reply.Subscriber))
  return reply
}

function readRenewedToken(reply: SubscriberReply): string {
  const { subscriptionToken, subscriptionStatus } = reply.data ?? {}
  if (!subscriptionToken) {
    // The reply can hold the person's login and names, so it is redacted before it goes into the
    // message.
    throw new IPCError(
      `Failed to retrieve subscriber, no subscription token, ${JSON.stringify(redactValue(reply))}`,
      'auth_token_retrieve_no_subscription_token',
    )
  }
  if (subscriptionStatus !== ACTIVE_STATUS) {
    throw new IPCError(
      `Failed to retrieve subscriber, subscription not active, ${subscriptionStatus}`,
      'auth_token_retrieve_subscription_not_active',
    )
  }
  return subscriptionToken
}
