/*
 * Builds X.509 certificates by writing their DER encoding by hand, and makes this process or a
 * browser accept them. `makeCertificate` nests small helpers that end in `der`, which puts a tag
 * and a length before its content. The result is signed with the issuer's key or its own, then
 * parsed by Node and returned as PEM.
 */
import { createHash, generateKeyPairSync, randomBytes, sign, X509Certificate } from 'node:crypto'
import { isIPv4 } from 'node:net'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'

/** Both in PEM, under the names that a TLS server takes. */
export interface Certificate {
  readonly cert: string
  readonly key: string
}

const TAG = {
  BOOLEAN: 0x01,
  INTEGER: 0x02,
  BIT_STRING: 0x03,
  OCTET_STRING: 0x04,
  OBJECT_ID: 0x06,
  UTF8_STRING: 0x0c,
  UTC_TIME: 0x17,
  GENERALIZED_TIME: 0x18,
  SEQUENCE: 0x30,
  SET: 0x31,
  DNS_NAME: 0x82,
  IP_ADDRESS: 0x87,
  VERSION: 0xa0,
  EXTENSIONS: 0xa3,
}

/**
 * Object identifiers in hex as DER stores them, without tag and length.
 */
const ECDSA_WITH_SHA256 = '2a8648ce3d040302'
const COMMON_NAME = '550403'
const SUBJECT_ALT_NAME = '551d11'
const BASIC_CONSTRAINTS = '551d13'

interface CertificateOptions {
  readonly commonName?: string
  /** Host names and IPv4 addresses. */
  readonly hosts?: readonly string[]
  readonly isAuthority?: boolean
  /** Without one, the certificate signs itself. */
  readonly issuer?: Certificate
}

/** By default a self-signed certificate for localhost. It is no authority: trusting it vouches for nothing else. */
export function makeCertificate({
  commonName = 'Ravelton weekend',
  hosts = ['localhost', '127.0.0.1'],
  isAuthority = false,
  issuer,
}: CertificateOptions = {}): Certificate {
  // Each call makes a new key pair, so two certificates with the same options still differ.
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
  const algorithm = sequence(objectId(ECDSA_WITH_SHA256))
  // Must equal the issuer's subject, or verifiers can't link the two. The subject made here has a
  // single CN, so removing that prefix leaves the bare name.
  const issuerName = issuer && new X509Certificate(issuer.cert).subject.replace('CN=', '')
  // DER omits default values, so an empty sequence says that this is no authority.
  const constraints = isAuthority ? sequence(der(TAG.BOOLEAN, Buffer.of(0xff))) : sequence()
  // Version 2 stands for X.509 v3, which extensions require. The serial number's leading 1 keeps
  // it positive whatever the random bytes are.
  const content = sequence(
    der(TAG.VERSION, der(TAG.INTEGER, Buffer.of(2))),
    der(TAG.INTEGER, Buffer.of(1), randomBytes(15)),
    algorithm,
    distinguishedName(issuerName ?? commonName),
    // Valid whatever a test does to the clock.
    sequence(
      der(TAG.UTC_TIME, Buffer.from('700101000000Z')),
      der(TAG.GENERALIZED_TIME, Buffer.from('99991231235959Z')),
    ),
    distinguishedName(commonName),
    publicKey.export({ type: 'spki', format: 'der' }),
    der(
      TAG.EXTENSIONS,
      sequence(
        extension(BASIC_CONSTRAINTS, constraints),
        extension(SUBJECT_ALT_NAME, sequence(...hosts.map(alternativeName))),
      ),
    ),
  )
  // A bit string starts with its count of unused bits, here 0.
  const signature = der(
    TAG.BIT_STRING,
    Buffer.of(0),
    sign('sha256', content, issuer?.key ?? privateKey),
  )
  return {
    cert: new X509Certificate(sequence(content, algorithm, signature)).toString(),
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
  }
}

/** The form in which Chromium is told to trust a certificate. */
export function getSpkiHash({ cert }: Certificate): string {
  // Covers the public key alone, not the names or dates around it.
  const spki = new X509Certificate(cert).publicKey.export({ type: 'spki', format: 'der' })
  return createHash('sha256').update(spki).digest('base64')
}

/** From now on `fetch`, `https` and WebSockets of this process accept the certificate. */
export function trustCertificate({ cert }: Certificate): void {
  // The setter replaces the whole list, so the present authorities are passed along.
  const trusted = getCACertificates('default')
  if (!trusted.includes(cert)) setDefaultCACertificates([...trusted, cert])
}

function distinguishedName(commonName: string): Buffer {
  const text = der(TAG.UTF8_STRING, Buffer.from(commonName))
  return sequence(der(TAG.SET, sequence(objectId(COMMON_NAME), text)))
}

function alternativeName(host: string): Buffer {
  return isIPv4(host)
    ? der(TAG.IP_ADDRESS, Buffer.from(host.split('.').map(Number)))
    : der(TAG.DNS_NAME, Buffer.from(host))
}

function extension(id: string, value: Buffer): Buffer {
  return sequence(objectId(id), der(TAG.OCTET_STRING, value))
}

function objectId(hex: string): Buffer {
  return der(TAG.OBJECT_ID, Buffer.from(hex, 'hex'))
}

function sequence(...items: Buffer[]): Buffer {
  return der(TAG.SEQUENCE, ...items)
}

/**
 * An integer 2 becomes 02 01 02: tag, length, content.
 */
function der(tag: number, ...items: Buffer[]): Buffer {
  const content = Buffer.concat(items)
  return Buffer.concat([Buffer.of(tag, ...lengthBytes(content.length)), content])
}

function lengthBytes(length: number): number[] {
  // Length 100 is written as itself, 200 as 81 c8 and 300 as 82 01 2c. Two length bytes reach up
  // to 65,535.
  if (length < 0x80) return [length]
  return length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff]
}
