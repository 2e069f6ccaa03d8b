// The check of an answer's HTTP message signatures (RFC 9421).

import { createHash, createPublicKey, verify } from 'node:crypto'
import { ml_dsa65 } from '@noble/post-quantum/ml-dsa.js'
import {
  parseByteSequence,
  parseDictionary,
  parseInnerList,
  StructuredFieldError,
} from './structuredFields.ts'
import { OTA_ALGORITHMS, type OtaAlgorithm, type TrustedOtaKeys } from './trustedKeys.ts'

/** The path is signed so that an answer for one version or platform can't be served to another. */
const OTA_SIGNED_COMPONENTS = '("@status" "content-digest" "@path";req)'
/**
 * 30 days: 30 × 86,400,000 ms.
 */
const OTA_SIGNATURE_MAX_AGE_MS = 2_592_000_000

/**
 * Keys and time are passed in together with the answer, so the verdict depends on this input
 * alone.
 */
export interface OtaSignatureCheckInput {
  readonly status: number
  /** The request's, without its query. */
  readonly path: string
  /**
   * The bytes as received: decoding and encoding them again could change the digest.
   */
  readonly body: Uint8Array
  readonly contentDigest?: string
  readonly signatureInput?: string
  readonly signature?: string
  readonly trustedKeys: TrustedOtaKeys
  /**
   * Epoch milliseconds, unlike a claim's `created`.
   */
  readonly nowMs: number
}

export type OtaSignatureVerdict =
  | { readonly ok: true }
  | { readonly ok: false; readonly reason: string }

/** A member of Signature-Input: what one signature says of itself. */
interface SignatureClaim {
  readonly label: string
  /** As received, which is how it was signed. */
  readonly text: string
  readonly components: string
  /** Epoch seconds. */
  readonly created: number
  readonly keyid: string
  readonly alg: string
}

/**
 * Carries the reason of a failed check up to verifyOtaConfigSignature. Its own class sets it apart
 * from errors that don't speak about the answer.
 */
class Refusal extends Error {}

/**
 * The checks below throw, and this function turns their two expected kinds of error into a
 * verdict.
 */
export function verifyOtaConfigSignature(input: OtaSignatureCheckInput): OtaSignatureVerdict {
  try {
    checkAnswer(input)
    return { ok: true }
  } catch (error) {
    if (error instanceof Refusal) return { ok: false, reason: error.message }
    // Other errors go on to the caller, so that a fault in the program isn't mistaken for a
    // refused answer.
    if (!(error instanceof StructuredFieldError)) throw error
    return { ok: false, reason: `malformed signature headers: ${error.message}` }
  }
}

/**
 * Rebuilds the text that was signed: a line for each component in the order of
 * OTA_SIGNED_COMPONENTS, then the signature's own parameters, with no newline at the end. One
 * differing byte makes the verification fail, so the format can only change together with the
 * signer's.
 */
export function buildOtaSignatureBase(
  status: number,
  contentDigest: string,
  path: string,
  signatureParameters: string,
): string {
  return [
    `"@status": ${status}`,
    `"content-digest": ${contentDigest.trim()}`,
    `"@path";req: ${path}`,
    `"@signature-params": ${signatureParameters}`,
  ].join('\n')
}

/**
 * Goes from presence to digest, to structure, to the signatures themselves. A failed check throws,
 * so getting to the end means that a signature has verified for every entry of OTA_ALGORITHMS; one
 * out of two isn't enough.
 */
function checkAnswer(input: OtaSignatureCheckInput): void {
  const { status, path, contentDigest, signatureInput, signature } = input
  demand(status === 200, `status ${status} is never signed`)
  demand(contentDigest, 'no Content-Digest header')
  demand(signatureInput, 'no Signature-Input header')
  demand(signature, 'no Signature header')
  checkDigest(contentDigest, input.body)

  const claims = [...parseDictionary(signatureInput)].map(([label, text]) => readClaim(label, text))
  const signatures = parseDictionary(signature)
  // Done before the count is checked, so that a missing or doubled algorithm is named in the
  // reason. The count then catches what is left: with a third label of alg 'rsa' both searches
  // succeed, but 3 isn't 2.
  const claimsInOrder = OTA_ALGORITHMS.map((alg) => [alg, findOnlyClaim(claims, alg)] as const)
  demand(
    claims.length === OTA_ALGORITHMS.length,
    `Signature-Input has ${claims.length} labels, expected ${OTA_ALGORITHMS.length}`,
  )
  // Equal sizes and every claim's label found mean that both headers have the same labels.
  demand(
    signatures.size === claims.length && claims.every(({ label }) => signatures.has(label)),
    "Signature and Signature-Input labels don't match",
  )

  for (const [alg, claim] of claimsInOrder) {
    const publicKey = checkClaim(claim, alg, input)
    // The fallback only satisfies the type, since the labels were matched above.
    const signed = parseByteSequence(signatures.get(claim.label) ?? '')
    // The body isn't in this text itself. It is bound to the signature by the digest, which
    // checkDigest has compared with the body.
    const base = Buffer.from(buildOtaSignatureBase(status, contentDigest, path, claim.text))
    demand(
      isValidSignature(alg, signed, base, publicKey),
      `"${claim.label}" ${alg} signature does not verify`,
    )
  }
}

function checkDigest(contentDigest: string, body: Uint8Array): void {
  const digests = parseDictionary(contentDigest)
  const digest = digests.get('sha-256')
  // A second digest of another kind is refused and not passed over, even if the sha-256 one is
  // right.
  demand(digests.size === 1 && digest, 'Content-Digest must hold exactly one sha-256 digest')
  demand(
    parseByteSequence(digest).equals(createHash('sha256').update(body).digest()),
    'Content-Digest does not match the body',
  )
}

/**
 * Keeps the member's raw text next to the parsed values, because the signature base has to repeat
 * it exactly.
 */
function readClaim(label: string, text: string): SignatureClaim {
  const { list: components, parameters } = parseInnerList(label, text)
  const { created, keyid, alg } = Object.fromEntries(parameters)
  const hasTypes =
    typeof created === 'number' && typeof keyid === 'string' && typeof alg === 'string'
  // Both halves are needed. A nonce in place of alg keeps the size at 3 but leaves alg undefined;
  // a nonce on top passes the type test but makes the size 4.
  if (!hasTypes || parameters.size !== 3) {
    throw new StructuredFieldError('parameters must be exactly created, keyid and alg')
  }
  return { label, text, components, created, keyid, alg }
}

function findOnlyClaim(claims: readonly SignatureClaim[], alg: OtaAlgorithm): SignatureClaim {
  // Two names are enough to tell the cases apart: without a match `claim` is undefined, and with
  // two or more `another` is set. Either is refused.
  const [claim, another] = claims.filter((candidate) => candidate.alg === alg)
  demand(!another && claim, `Signature-Input needs exactly one label with alg ${alg}`)
  return claim
}

/** The public key that the claim's signature has to verify with. */
function checkClaim(
  { label, components, keyid, created }: SignatureClaim,
  alg: OtaAlgorithm,
  { trustedKeys, nowMs }: OtaSignatureCheckInput,
): Buffer {
  // Compared as text, so the order and the spacing of the components count too.
  demand(
    components === OTA_SIGNED_COMPONENTS,
    `"${label}" signs ${components}, expected ${OTA_SIGNED_COMPONENTS}`,
  )
  // Only the keys listed for this algorithm are searched, so a key can't stand in for one of the
  // other kind.
  const key = trustedKeys[alg].find((trusted) => trusted.keyid === keyid)
  demand(key, `"${label}" keyid ${keyid} is not trusted for ${alg}`)
  // A time in the future passes: the user's clock may be behind.
  demand(
    nowMs - created * 1000 <= OTA_SIGNATURE_MAX_AGE_MS,
    `"${label}" was created at ${created}, more than 30 days ago`,
  )
  return Buffer.from(key.publicKey, 'base64')
}

/**
 * A malformed key or signature gives false here and so ends as a refusal, not as an exception.
 */
function isValidSignature(
  alg: OtaAlgorithm,
  signature: Buffer,
  message: Buffer,
  publicKey: Buffer,
): boolean {
  try {
    if (alg === 'ml-dsa-65') return ml_dsa65.verify(signature, message, publicKey)
    // The raw key bytes are wrapped as a JWK, whose `x` is base64url, to get a key object for
    // Node's verify. Ed25519 does its own hashing, which is why no digest is named there.
    const key = { kty: 'OKP', crv: 'Ed25519', x: publicKey.toString('base64url') }
    return verify(null, message, createPublicKey({ key, format: 'jwk' }), signature)
  } catch {
    // A signature or a key of the wrong length.
    return false
  }
}

/**
 * The `asserts` type lets callers go on with the narrowed value: after demand(contentDigest, …) it
 * is a string. Anything falsy is refused.
 */
function demand(condition: unknown, reason: string): asserts condition {
  if (!condition) throw new Refusal(reason)
}
