/*
 * Names a certificate's public key by a hash and looks that name up in the two tables of known
 * keys.
 */
import { createHash, X509Certificate } from 'node:crypto'
import { BUILTIN_BLOCKED_SPKI_SHA256, PROTECTED_ROOT_SPKI_SHA256 } from './knownKeys.ts'

/** Identifies a certificate's public key by 64 upper-case hexadecimal digits. Throws for an invalid PEM text. */
export function spkiSha256(pem: string): string {
  // Only the public key is hashed, so a certificate renewed with the same key keeps its value.
  const spki = new X509Certificate(pem).publicKey.export({ type: 'spki', format: 'der' })
  return createHash('sha256').update(spki).digest('hex').toUpperCase()
}

export function safeSpkiSha256(pem: string): string | undefined {
  try {
    return spkiSha256(pem)
  } catch {
    return undefined
  }
}

/**
 * The lookup is case-sensitive, so `spki` must come in upper case, as `spkiSha256` writes it.
 */
export function isBuiltinBlockedSpki(spki: string): boolean {
  return BUILTIN_BLOCKED_SPKI_SHA256.has(spki)
}

export function isProtectedRootSpki(spki: string): boolean {
  return PROTECTED_ROOT_SPKI_SHA256.has(spki)
}

export function splitProtectedRoots(spkis: readonly string[]) {
  return {
    removable: spkis.filter((spki) => !isProtectedRootSpki(spki)),
    ignored: spkis.filter(isProtectedRootSpki),
  }
}

/**
 * A key outside the built-in table is shown by its first 16 digits.
 */
export function describeSpki(spki: string): string {
  return BUILTIN_BLOCKED_SPKI_SHA256.get(spki) ?? `key ${spki.slice(0, 16)}…`
}
