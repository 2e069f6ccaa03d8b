/*
 * Tests the check of signed answers on one properly signed example, from which a row changes one
 * or a few parts. The tables hold the changes that are still accepted, those refused by a
 * particular check, and headers that can't be read. As the expected reason names the check that
 * stopped the answer, the tables also pin down the order of the checks.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import type { Secrets } from '../../weekend/frame/secrets.ts'
import { createSigners, signAnswer } from '../../weekend/maker/signing.ts'
import { type OtaSignatureCheckInput as Input, verifyOtaConfigSignature } from './signature.ts'

/**
 * In epoch seconds, as the header has it, whereas `nowMs` and `createdTs` take milliseconds; hence
 * the factor of 1000 below.
 */
const CREATED = 1_700_000_000
const MONTH_MS = 30 * 86_400_000
const COMPONENTS = '("@status" "content-digest" "@path";req)'

/**
 * Derived from the purpose alone, so the signers get the same secrets at every run.
 */
const secrets = { derive: (purpose: string) => createHash('sha256').update(purpose).digest() }
const [mlDsa, ed25519] = createSigners(secrets as Secrets)
const path = '/api/v1/ota-config/linux/2.12.0'
const {
  'content-digest': contentDigest = '',
  'signature-input': signatureInput = '',
  signature = '',
} = signAnswer([mlDsa, ed25519], { path, body: '{}', createdTs: CREATED * 1000 })

const signed: Input = {
  status: 200,
  path,
  body: Buffer.from('{}'),
  contentDigest,
  signatureInput,
  signature,
  trustedKeys: { 'ml-dsa-65': [mlDsa], ed25519: [ed25519] },
  nowMs: CREATED * 1000,
}

/**
 * The digest is made to match the forged body, so this answer passes the digest check and only the
 * signature can give it away. The forged body with the old digest fails earlier, as another row
 * shows.
 */
const forgedBody = Buffer.from('{"override_config":{"eol":true}}')
const forged = {
  body: forgedBody,
  contentDigest: `sha-256=:${createHash('sha256').update(forgedBody).digest('base64')}:`,
}

/**
 * Without a global flag `replace` changes the first match only. Removing ';req' therefore spoils
 * just the "mldsa65" member and leaves "ed25519" as it was.
 */
const inInput = (from: string | RegExp, to: string) => ({
  signatureInput: signatureInput.replace(from, to),
})
const inSignature = (from: string | RegExp, to: string) => ({
  signature: signature.replace(from, to),
})
/**
 * The keyid holds a comma, an escaped quote and a bracket, so the parser has to respect the
 * quoting to find where the member ends. With alg 'rsa' the label is surplus; with 'ml-dsa-65' it
 * makes a second claim for that algorithm.
 */
const thirdLabel = (alg: string) => ({
  signatureInput: `${signatureInput}, x=${COMPONENTS};created=1;keyid="a,\\")";alg="${alg}"`,
})

// The age limit is inclusive: exactly 30 days after signing still passes, and one second more is
// refused in the next table.
test.each<[name: string, change: Partial<Input>]>([
  ['as it was signed', {}],
  ['on its last day', { nowMs: CREATED * 1000 + MONTH_MS }],
  ['from the future', { nowMs: 0 }],
  ['with blanks around a header', { contentDigest: ` ${contentDigest} ` }],
  ['with its labels in another order', inInput(/(.*), (.*)/, '$2,$1')],
])('an answer %s is accepted', (_name, change) => {
  expect(verifyOtaConfigSignature({ ...signed, ...change })).toEqual({ ok: true })
})

// Where a change breaks several things, the earliest check gives the reason. Without both digest
// and signature, the digest is named. A key listed under the wrong algorithm is refused although
// it is known.
test.each<[reason: string, change: Partial<Input>]>([
  ['status 204 is never signed', { status: 204 }],
  ['no Content-Digest header', { contentDigest: undefined, signature: undefined }],
  ['no Signature-Input header', { signatureInput: undefined }],
  ['no Signature header', { signature: undefined }],
  [
    'Content-Digest must hold exactly one sha-256 digest',
    { contentDigest: `${contentDigest}, sha-512=:AAAA:` },
  ],
  ['Content-Digest does not match the body', { body: forgedBody }],
  ['Signature-Input needs exactly one label with alg ml-dsa-65', thirdLabel('ml-dsa-65')],
  ['Signature-Input needs exactly one label with alg ed25519', inInput(/, .*/, '')],
  ['Signature-Input has 3 labels, expected 2', thirdLabel('rsa')],
  ["Signature and Signature-Input labels don't match", inSignature('ed25519=', 'other=')],
  [
    `"mldsa65" signs ("@status" "content-digest" "@path"), expected ${COMPONENTS}`,
    inInput(';req', ''),
  ],
  [
    `"ed25519" keyid ${ed25519.keyid} is not trusted for ed25519`,
    { trustedKeys: { 'ml-dsa-65': [mlDsa, ed25519], ed25519: [] } },
  ],
  [
    `"mldsa65" was created at ${CREATED}, more than 30 days ago`,
    { nowMs: (CREATED + 1) * 1000 + MONTH_MS },
  ],
  ['"mldsa65" ml-dsa-65 signature does not verify', forged],
  ['"mldsa65" ml-dsa-65 signature does not verify', inInput(`${CREATED}`, `${CREATED + 1}`)],
  ['"mldsa65" ml-dsa-65 signature does not verify', { path: '/api/v1/ota-config/linux/1.0.0' }],
  ['"mldsa65" ml-dsa-65 signature does not verify', inSignature(/:[^:]+:/, ':AAAA:')],
  ['"ed25519" ed25519 signature does not verify', inSignature(/:[^:]+:$/, `:${'A'.repeat(86)}==:`)],
])('an answer is refused with: %s', (reason, change) => {
  expect(verifyOtaConfigSignature({ ...signed, ...change })).toEqual({ ok: false, reason })
})

// These fail while the headers are being read, yet they must end in a verdict and not in an
// exception. Two rows reach the same reason by different ways: a nonce adds a fourth parameter,
// while a quoted created leaves three but makes a string of the number.
test.each<[detail: string, change: Partial<Input>]>([
  ['unterminated value', { contentDigest: 'sha-256=:AAAA' }],
  ['unterminated value', inInput(/"$/, '')],
  ['malformed member "sha-256"', { contentDigest: 'sha-256' }],
  ['malformed member "SHA-256=:AAAA:"', { contentDigest: 'SHA-256=:AAAA:' }],
  ['duplicate label "mldsa65"', inSignature('ed25519=', 'mldsa65=')],
  ['malformed byte sequence', inSignature(/:[^:]+:/, ':AAA:')],
  ['"a" is not an inner list', { signatureInput: 'a=1' }],
  ['malformed parameters', inInput(/created=\d+/, 'created=1.5')],
  ['malformed parameters', inInput('keyid="', 'keyid="\\n')],
  ['duplicate parameter "created"', inInput(';keyid', ';created=1;keyid')],
  ['parameters must be exactly created, keyid and alg', inInput(';keyid', ';nonce="a";keyid')],
  ['parameters must be exactly created, keyid and alg', inInput(/created=(\d+)/, 'created="$1"')],
])('headers that cannot be read give a verdict: %s', (detail, change) => {
  expect(verifyOtaConfigSignature({ ...signed, ...change })).toEqual({
    ok: false,
    reason: `malformed signature headers: ${detail}`,
  })
})
