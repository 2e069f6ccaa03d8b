import { decodeJwt } from 'jose/jwt/decode'
import type { F1TVAuthTokens, SessionTokenPayload } from '../../../shared/f1tv/tokens.ts'
import { globalConfig } from '../../config/store.ts'
import { UnansweredError } from '../accountRequest.ts'
import { findSubscriptionToken } from './cookies.ts'
import { getEntitlementTokens } from './entitlementToken.ts'
import { isDueForRenewal, maybeRenewSubscriptionToken, waitForRunningRenewal } from './renewal.ts'
import { decodeSubscriptionToken } from './subscriptionToken.ts'

const SIGNED_OUT: F1TVAuthTokens = { subscriptionToken: undefined }

/** Its last renewal found no service, so readers don't wait for the next attempts. */
let tokenLeftUnanswered: string | undefined

/** The user's tokens, renewed on the way when they are due. Never fails. */
export async function getAuthTokens(): Promise<F1TVAuthTokens> {
  try {
    const subscriptionToken = await getRenewedToken()
    if (!subscriptionToken) return SIGNED_OUT

    const subscriptionTokenPayload = decodeSubscriptionToken(subscriptionToken)
    const sessionToken = subscriptionTokenPayload.SessionId
    return {
      subscriptionToken,
      subscriptionTokenPayload,
      sessionToken,
      sessionTokenPayload: sessionToken ? decodeJwt<SessionTokenPayload>(sessionToken) : undefined,
      ...(await getEntitlementTokens(subscriptionToken)),
    }
  } catch (error) {
    console.error('[f1tv-auth] no usable token:', error)
    return SIGNED_OUT
  }
}

async function getRenewedToken(): Promise<string | undefined> {
  const storedToken = await findSubscriptionToken()
  if (!storedToken) return undefined
  const { iat, exp = Infinity } = decodeSubscriptionToken(storedToken)
  if (!iat || !isDueForRenewal(iat)) return storedToken

  // A dropped connection mustn't sign anybody out in the middle of a race, nor hold up every request.
  const isExpired = exp * 1000 <= Date.now()
  const isWorthWaiting = isExpired || storedToken !== tokenLeftUnanswered
  const renewal = renew(storedToken, isExpired)
  if (!isWorthWaiting) return storedToken

  const outcome = await renewal
  const token = await findSubscriptionToken()
  const isUnusable = outcome === 'refused' || (outcome === 'unanswered' && isExpired)
  return isUnusable && token === storedToken ? undefined : token
}

/** Gives "done" also while another renewal is under way, unless the token is of no use until then. */
async function renew(
  storedToken: string,
  isExpired: boolean,
): Promise<'done' | 'unanswered' | 'refused'> {
  if (['info', 'debug', 'trace'].includes(globalConfig.logLevel)) {
    console.info('[f1tv-auth] Renewing token for user')
  }
  try {
    await maybeRenewSubscriptionToken()
    if (isExpired) await waitForRunningRenewal()
    return 'done'
  } catch (error) {
    console.warn('[f1tv-auth] renewal failed:', error)
    const isUnanswered = error instanceof UnansweredError
    tokenLeftUnanswered = isUnanswered ? storedToken : undefined
    return isUnanswered ? 'unanswered' : 'refused'
  }
}
