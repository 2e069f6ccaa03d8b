import tls from 'node:tls'
import { BUILTIN_BLOCKED_SPKI_SHA256 } from './knownKeys.ts'
import { describeSpki, safeSpkiSha256, splitProtectedRoots } from './spki.ts'

/** A process's list of trusted root certificates, as PEM texts. */
export interface CaStoreAccess {
  read(): readonly string[]
  replace(certificates: readonly string[]): void
}

export interface CaStoreFilter {
  /** The list as it was before any change; `undefined` without access to it. */
  original(): readonly string[] | undefined
  /** Removes the blocked roots and restores the others. Returns the removed keys, sorted. Never throws. */
  apply(configured: readonly string[]): string[]
}

let processFilter: CaStoreFilter | undefined

/** The filter of the roots that Node's own connections trust. The first caller's label names it in the log. */
export function nodeCaStoreFilter(label: string): CaStoreFilter {
  processFilter ??= createCaStoreFilter(label, getNodeStoreAccess())
  return processFilter
}

export function createCaStoreFilter(label: string, store?: CaStoreAccess): CaStoreFilter {
  let snapshot: { readonly pem: string; readonly spki: string }[] | undefined
  let appliedIdentity: string | undefined
  let hasWarned = false

  function takeSnapshot(access: CaStoreAccess) {
    snapshot ??= access.read().map((pem) => ({ pem, spki: safeSpkiSha256(pem) ?? '' }))
    return snapshot
  }

  function removeRoots(access: CaStoreAccess, blocked: ReadonlySet<string>): string[] {
    // Parsing every root would slow down the usual start, at which nothing is blocked.
    const roots = blocked.size > 0 ? takeSnapshot(access) : (snapshot ?? [])
    const removed = roots.filter(({ spki }) => blocked.has(spki))
    const removedKeys = [...new Set(removed.map(({ spki }) => spki))].sort()
    const identity = removedKeys.join(',')
    if (identity === appliedIdentity) return removedKeys

    if (removed.length > 0 || appliedIdentity !== undefined) {
      access.replace(roots.filter(({ spki }) => !blocked.has(spki)).map(({ pem }) => pem))
    }
    appliedIdentity = identity
    console.info(
      removed.length > 0
        ? `[tls] ${label}: removed ${removed.length} root(s) from the trusted list: ${removedKeys.map(describeSpki).join(', ')}`
        : `[tls] ${label}: the trusted list holds no blocked roots`,
    )
    return removedKeys
  }

  return {
    original: () => store && takeSnapshot(store).map(({ pem }) => pem),

    apply(configured) {
      if (!store) {
        const warning = `[tls] ${label}: Node ${process.version} can't change its trusted list, so blocked roots stay trusted`
        if (!hasWarned) console.warn(warning)
        hasWarned = true
        return []
      }
      try {
        return removeRoots(store, nodeBlockedSpkis(configured))
      } catch (error) {
        console.error(`[tls] ${label}: removing the blocked roots failed`, error)
        return []
      }
    },
  }
}

function nodeBlockedSpkis(configured: readonly string[]): Set<string> {
  const { removable } = splitProtectedRoots(configured)
  return new Set([...BUILTIN_BLOCKED_SPKI_SHA256.keys(), ...removable])
}

function getNodeStoreAccess(): CaStoreAccess | undefined {
  if (!tls.getCACertificates || !tls.setDefaultCACertificates) return undefined
  return {
    read: () => tls.getCACertificates('default'),
    replace: (certificates) => tls.setDefaultCACertificates(certificates),
  }
}
