import { decodeJwt } from 'jose/jwt/decode'
import { ACTIVE_STATUS, type SubscriptionTokenPayload } from '../../../shared/f1tv/tokens.ts'
import { notActiveFailure } from './failures.ts'

/** The claims, unverified: the services check the signature. Fails on a malformed token. */
export function decodeSubscriptionToken(token: string): SubscriptionTokenPayload {
  return decodeJwt<SubscriptionTokenPayload>(token)
}

/** The same token, when its subscription may be used. */
export function requireActiveToken(token: string): string {
  if (decodeSubscriptionToken(token).SubscriptionStatus !== ACTIVE_STATUS) throw notActiveFailure()
  return token
}
