/*
 * Makes the two key pairs of the remote configuration and signs answers with them. createSigners
 * derives both private keys from the secrets and wraps each pair as a Signer; signAnswer then has
 * every signer sign the same digest and path, and joins the results into three headers.
 */
import { createHash, createPrivateKey, createPublicKey, sign } from 'node:crypto'
import { ml_dsa65 } from '@noble/post-quantum/ml-dsa.js'
import type { Secrets } from '../frame/secrets.ts'

export interface Signer {
  readonly label: string
  readonly algorithm: 'ml-dsa-65' | 'ed25519'
  readonly keyid: string
  /** Base64. */
  readonly publicKey: string
  sign(message: Buffer): Uint8Array
}

/** What comes before the 32 bytes of an Ed25519 key in PKCS #8. */
const ED25519_KEY_PREFIX = Buffer.from('302e020100300506032b657004220420', 'hex')

export function createSigners(secrets: Secrets): readonly [mlDsa: Signer, ed25519: Signer] {
  const mlDsa = ml_dsa65.keygen(secrets.derive('remote configuration ML-DSA-65'))
  const edKey = createPrivateKey({
    key: Buffer.concat([ED25519_KEY_PREFIX, secrets.derive('remote configuration Ed25519')]),
    format: 'der',
    type: 'pkcs8',
  })
  // The exported DER structure ends with the bare key, which is its last 32 bytes.
  const edPublicKey = createPublicKey(edKey).export({ type: 'spki', format: 'der' }).subarray(-32)
  return [
    toSigner('ml-dsa-65', mlDsa.publicKey, (message) => ml_dsa65.sign(message, mlDsa.secretKey)),
    toSigner('ed25519', edPublicKey, (message) => sign(null, message, edKey)),
  ]
}

/** The headers that sign a 200 answer to a request for `path` (RFC 9421). */
export function signAnswer(
  signers: readonly Signer[],
  answer: { readonly path: string; readonly body: string; readonly createdTs: number },
): Record<string, string> {
  const digest = `sha-256=:${createHash('sha256').update(answer.body).digest('base64')}:`
  // The signature's creation time is in whole seconds, not milliseconds.
  const created = Math.floor(answer.createdTs / 1000)
  const members = signers.map((signer) => {
    // This text goes into both the signed base and the signature-input header. A verifier rebuilds
    // the base from the header, so the two must be identical.
    const parameters = `("@status" "content-digest" "@path";req);created=${created};keyid="${signer.keyid}";alg="${signer.algorithm}"`
    const base = [
      '"@status": 200',
      `"content-digest": ${digest}`,
      `"@path";req: ${answer.path}`,
      `"@signature-params": ${parameters}`,
    ].join('\n')
    const signature = Buffer.from(signer.sign(Buffer.from(base))).toString('base64')
    return { input: `${signer.label}=${parameters}`, signature: `${signer.label}=:${signature}:` }
  })
  return {
    'content-digest': digest,
    'signature-input': members.map(({ input }) => input).join(', '),
    signature: members.map(({ signature }) => signature).join(', '),
  }
}

function toSigner(algorithm: Signer['algorithm'], key: Uint8Array, sign: Signer['sign']): Signer {
  const label = algorithm.replaceAll('-', '')
  // The id comes from the key itself, so another key gets another id: "ml-dsa-65" leads to
  // "ota-mldsa65-" and the first 16 hex digits of the hash.
  const keyid = `ota-${label}-${createHash('sha256').update(key).digest('hex').slice(0, 16)}`
  return { label, algorithm, keyid, publicKey: Buffer.from(key).toString('base64'), sign }
}
