/*
 * Builds the address that opens a sign-in, reads the address it ends on, and trades the code found
 * there for a subscription token. One pair from `createPkcePair` must serve a whole run: its
 * challenge, state and nonce go out in the authorize address, its state is compared on return, and
 * its verifier is first sent with the token request, where it proves that the same client is
 * asking. Both requests take the client id and redirect address from the same settings, because
 * OAuth wants them to match.
 */
import { createHash, randomBytes } from 'node:crypto'
import type { Session } from 'electron'
import { decodeJwt } from 'jose/jwt/decode'
import { services } from '../../../shared/services.ts'
import { requireAccountSetting } from '../accountRequest.ts'
import { ACCEPT_JSON, FORM_CONTENT, requestIdentity, unexpectedReply } from './request.ts'

// OAuth's authorization code with PKCE, as the sport's identity provider speaks it.

export interface PkcePair {
  readonly verifier: string
  readonly challenge: string
  readonly state: string
  readonly nonce: string
}

type ResumeOutcome =
  | { readonly kind: 'code'; readonly code: string }
  | { readonly kind: 'error'; readonly error: string; readonly description?: string }
  | { readonly kind: 'state-mismatch' | 'no-code' }

/** Read when a sign-in begins, since an installation may lack some and still start. */
export const F1_IDENTITY = {
  get issuer() {
    return requireAccountSetting('identityIssuer')
  },
  get accountOrigin() {
    return services.accountSite
  },
  get clientId() {
    return requireAccountSetting('identityClientId')
  },
  get redirectUri() {
    return `${services.accountSite}/#//login/`
  },
  get policyId() {
    return requireAccountSetting('identityPolicyId')
  },
  scope: 'openid profile f1tv_groups email',
  journey: 'login',
  language: 'en',
}

export function createPkcePair(): PkcePair {
  const random = (byteCount: number) => randomBytes(byteCount).toString('base64url')
  // 48 random bytes become 64 base64url characters, within the 43 to 128 that PKCE allows.
  const verifier = random(48)
  // The hash is taken over the verifier's text, not over the 48 bytes behind it, since the text is
  // what the server receives and hashes to compare.
  const challenge = createHash('sha256').update(verifier).digest('base64url')
  return { verifier, challenge, state: random(24), nonce: random(24) }
}

export function buildAuthorizeUrl({ state, nonce, challenge }: Omit<PkcePair, 'verifier'>): string {
  const query = new URLSearchParams({
    client_id: F1_IDENTITY.clientId,
    redirect_uri: F1_IDENTITY.redirectUri,
    response_type: 'code',
    scope: F1_IDENTITY.scope,
    state,
    nonce,
    code_challenge: challenge,
    code_challenge_method: 'S256',
    acr_values: F1_IDENTITY.policyId,
    journey: F1_IDENTITY.journey,
    language: F1_IDENTITY.language,
  })
  return `${F1_IDENTITY.issuer}/as/authorize?${query}`
}

/** Reads the address to which the provider sends the user back. */
export function parseResumeLocation(address: string, expectedState: string): ResumeOutcome {
  // An address that can't be parsed gives an empty query, and so ends as `no-code` instead of
  // throwing.
  const query = Object.fromEntries(URL.parse(address)?.searchParams ?? [])
  // An error is reported before the state is compared, so a refusal keeps its reason even when the
  // state is missing or different.
  if (query.error)
    return { kind: 'error', error: query.error, description: query.error_description }
  if (!query.code) return { kind: 'no-code' }
  return query.state === expectedState
    ? { kind: 'code', code: query.code }
    : { kind: 'state-mismatch' }
}

/** The subscription token for an authorization code, active or not. */
export async function exchangeF1IdentityCode(
  partition: Session,
  code: string,
  verifier: string,
): Promise<string> {
  const form = new URLSearchParams({
    grant_type: 'authorization_code',
    client_id: F1_IDENTITY.clientId,
    code,
    redirect_uri: F1_IDENTITY.redirectUri,
    code_verifier: verifier,
  })
  const { ok, status, body } = await requestIdentity(partition, `${F1_IDENTITY.issuer}/as/token`, {
    method: 'POST',
    headers: { accept: ACCEPT_JSON, 'content-type': FORM_CONTENT },
    body: form.toString(),
    origin: F1_IDENTITY.accountOrigin,
  })
  if (!ok || typeof body?.access_token !== 'string') {
    throw unexpectedReply(`token returned ${status}`, status)
  }
  const token = subscriptionTokenFromAccessToken(body.access_token)
  if (!token) throw unexpectedReply('access token has no subscriptionToken claim')
  return token
}

/**
 * A claim that isn't a string counts as missing, which the caller turns into a failure.
 */
function subscriptionTokenFromAccessToken(accessToken: string): string | undefined {
  const { subscriptionToken } = decodeJwt(accessToken)
  return typeof subscriptionToken === 'string' ? subscriptionToken : undefined
}
