import { net } from 'electron'
import { decodeJwt } from 'jose/jwt/decode'
import { DeadlineError } from '../../../shared/deadline.ts'
import { errorMessage } from '../../../shared/errors.ts'
import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import { isRecord } from '../../../shared/records.ts'
import { services } from '../../../shared/services.ts'
import { fetchAccountReply } from '../accountRequest.ts'
import { findEntitlementToken, setEntitlementTokenCookie } from './cookies.ts'
import { storeWhileCurrent } from './storedSession.ts'

type EntitlementTokens = Required<
  Pick<F1TVAuthTokens, 'entitlementToken' | 'entitlementTokenPayload'>
>

const ENTITLEMENT_PATH = '/2.0/R/ENG/WEB_DASH/ALL/USER/ENTITLEMENT'
const RENEW_BEFORE_EXPIRY_MS = 24 * 60 * 60 * 1000

/** The service stayed silent when it was last asked with this token, so readers don't wait for the next requests. */
let tokenLeftUnanswered: string | undefined
let runningRequest: { token: string; outcome: Promise<EntitlementTokens | undefined> } | undefined

/** The stored entitlement token, or a fresh one when it is missing or in its last day. */
export async function getEntitlementTokens(
  subscriptionToken: string,
  force = false,
): Promise<EntitlementTokens | undefined> {
  const storedToken = await findEntitlementToken()
  if (!storedToken) {
    const first = await requestEntitlementToken(subscriptionToken, force)
    if (!first) console.warn('[f1tv-auth] Entitlement token missing')
    return first
  }

  const stored = withClaims(storedToken)
  const remainingMs = (stored.entitlementTokenPayload.exp ?? Infinity) * 1000 - Date.now()
  if (!force && remainingMs >= RENEW_BEFORE_EXPIRY_MS) return stored

  console.info('[f1tv-auth] Renewing entitlement token...')
  const renewed = await requestEntitlementToken(subscriptionToken, force)
  if (renewed) {
    console.info('[f1tv-auth] Entitlement token renewed')
    return renewed
  }
  if (remainingMs >= 0) return stored
  console.warn('[f1tv-auth] Entitlement token expired, renewal failed')
  return undefined
}

/** Readers share a request that is under way, unless they force their own. */
async function requestEntitlementToken(
  token: string,
  force: boolean,
): Promise<EntitlementTokens | undefined> {
  if (force) return fetchEntitlementToken(token)
  const isWorthWaiting = token !== tokenLeftUnanswered
  if (runningRequest?.token !== token) {
    const request = { token, outcome: fetchEntitlementToken(token) }
    runningRequest = request
    void request.outcome.finally(() => {
      if (runningRequest === request) runningRequest = undefined
    })
  }
  return isWorthWaiting ? runningRequest.outcome : undefined
}

async function fetchEntitlementToken(
  subscriptionToken: string,
): Promise<EntitlementTokens | undefined> {
  try {
    const { body } = await fetchAccountReply(net, services.streaming + ENTITLEMENT_PATH, {
      headers: { ascendontoken: subscriptionToken },
    })
    tokenLeftUnanswered = undefined
    const token = isRecord(body?.resultObj) && body.resultObj.entitlementToken
    if (typeof token !== 'string') return undefined

    const fresh = withClaims(token)
    const isStored = await storeWhileCurrent(subscriptionToken, () =>
      setEntitlementTokenCookie(token),
    )
    return isStored ? fresh : undefined
  } catch (error) {
    if (error instanceof DeadlineError) tokenLeftUnanswered = subscriptionToken
    console.warn(`[f1tv-auth] Failed to get entitlement token: ${errorMessage(error)}`)
    return undefined
  }
}

function withClaims(entitlementToken: string): EntitlementTokens {
  return { entitlementToken, entitlementTokenPayload: decodeJwt(entitlementToken) }
}
