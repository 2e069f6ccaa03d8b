import { decodeJwt } from 'jose/jwt/decode'
import type { F1TVAuthTokens, SessionTokenPayload } from '../../../shared/f1tv/tokens.ts'
import { UnansweredError } from '../accountRequest.ts'
import { findSubscriptionToken } from './cookies.ts'
import { getEntitlementTokens } from './entitlementToken.ts'
import { isDueForRenewal, maybeRenewSubscriptionToken } from './renewal.ts'
import { decodeSubscriptionToken } from './subscriptionToken.ts'

const SIGNED_OUT: F1TVAuthTokens = { subscriptionToken: undefined }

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

  console.info('[f1tv-auth] Renewing token for user')
  try {
    await maybeRenewSubscriptionToken()
  } catch (error) {
    // A dropped connection mustn't sign anybody out in the middle of a race.
    const isStillGood = error instanceof UnansweredError && exp * 1000 > Date.now()
    if (!isStillGood && (await findSubscriptionToken()) === storedToken) throw error
    console.warn('[f1tv-auth] renewal failed, going on with the stored token:', error)
  }
  return findSubscriptionToken()
}
