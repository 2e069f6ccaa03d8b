/*
 * Turns the entitlements in the user's F1TV token into one signed claim each, so that a holder of
 * the public key can check them. The tokens, the key and the issuer are gathered first, and if one
 * is missing the result is empty. The entitlements are then mapped to paid tiers and signed
 * together. The only state kept between calls is whether the provided key has been stored again.
 */
import { createHash } from 'node:crypto'
import { SignJWT } from 'jose/jwt/sign'
import { importPKCS8 } from 'jose/key/import'
import { errorMessage } from '../../shared/errors.ts'
import {
  accessEntitlements,
  entitlementPriorityMap,
  premiumEntitlements,
  proEntitlements,
} from '../../shared/f1tv/entitlements.ts'
import { SubscriptionType } from '../../shared/localInterface.ts'
import { getAuthTokens } from '../auth/f1tv/tokens.ts'
import { getProvidedSecret, getSecret, setSecret } from '../auth/secretStore.ts'

/**
 * expiresAt is the expiry of the F1TV token, not that of the signature, which has its own.
 */
export interface Subscription {
  readonly subscriptionType: SubscriptionType
  /** Seconds since 1970. */
  readonly expiresAt: number
  /** A JSON Web Token that states the other two fields. */
  readonly signature: string
}

const SIGNING_KEY = 'subscriptionClaimsSigningKey'
const ALGORITHM = 'RS256'
const CLAIM_LIFETIME_SECONDS = 9 * 24 * 60 * 60

/**
 * The first match wins, so the order decides for an entitlement that is in more than one list: it
 * counts as the higher tier.
 */
const CLAIMED_TIERS = [
  [SubscriptionType.F1TV_PREMIUM, premiumEntitlements],
  [SubscriptionType.F1TV_PRO, proEntitlements],
  [SubscriptionType.F1TV_ACCESS, accessEntitlements],
] as const

/**
 * Holds for the life of the process, so the key is written at most once per run.
 */
let isKeyStoredAgain = false

/** The user's paid tiers as signed claims, the lowest first. Empty without a signing key; never fails. */
export async function getF1TVSubscriptions(): Promise<Subscription[]> {
  try {
    // The await is needed: without it, a rejection would pass by this catch and reach the caller.
    return await signSubscriptions()
  } catch (error) {
    console.warn(`[api] Couldn't sign the subscription claims: ${errorMessage(error)}`)
    return []
  }
}

async function signSubscriptions(): Promise<Subscription[]> {
  const { subscriptionTokenPayload } = await getAuthTokens()
  const { ents, exp: expiresAt, SubscriberId } = subscriptionTokenPayload ?? {}
  // Without a token the payload is empty, so a signed-out user leaves here before any secret is
  // read.
  if (!ents || !expiresAt) return []
  const pem = await readSigningKey()
  const issuer = await getSecret('subscriptionClaimsIssuer')
  if (!pem || !issuer) return []

  const key = await importPKCS8(pem, ALGORITHM)
  // The claim carries only a hash of the subscriber. Without an id it is undefined, and JSON
  // leaves the field out.
  const userIdHash = SubscriberId
    ? createHash('sha256').update(SubscriberId).digest('hex')
    : undefined
  // Tokens count in seconds and Date.now() in milliseconds.
  const iat = Math.floor(Date.now() / 1000)
  const validity = { iat, exp: iat + CLAIM_LIFETIME_SECONDS, iss: issuer }
  // Promise.all keeps the order of the list, whichever signature is ready first.
  return Promise.all(
    listClaimedTypes(ents).map(async (subscriptionType) => ({
      subscriptionType,
      expiresAt,
      signature: await new SignJWT({ subscriptionType, expiresAt, userIdHash, ...validity })
        .setProtectedHeader({ alg: ALGORITHM, typ: 'JWT' })
        .sign(key),
    })),
  )
}

/** An installer can only leave the key unencrypted. Storing it again encrypts it where that is possible. */
async function readSigningKey(): Promise<string | undefined> {
  const pem = await getProvidedSecret(SIGNING_KEY)
  if (pem && !isKeyStoredAgain) {
    // Set before the await, so that a second call in the meantime doesn't store the key too. If
    // storing fails, this call yields no claims, and later ones go on without another attempt.
    isKeyStoredAgain = true
    await setSecret(SIGNING_KEY, pem, { requireEncryption: true })
  }
  return pem
}

/**
 * The priority map runs from the highest tier down, so its reversed copy puts the lowest first.
 * Each matching entitlement gives its own entry: two that both count as premium yield F1TV_PREMIUM
 * twice. A tier in none of the lists gives nothing.
 */
function listClaimedTypes(ents: readonly { readonly ent: string }[]): SubscriptionType[] {
  return entitlementPriorityMap.toReversed().flatMap((tier) => {
    const [type] = CLAIMED_TIERS.find(([, tiers]) => tiers.includes(tier)) ?? []
    return type ? ents.filter(({ ent }) => ent === tier).map(() => type) : []
  })
}
