import { X509Certificate } from 'node:crypto'
import type { Config } from '../../shared/config/config.ts'
import { describeSpki, isBuiltinBlockedSpki, safeSpkiSha256 } from './spki.ts'

/** The built-in keys are no part of it; every check consults them besides. */
export interface TlsBlocklist {
  readonly configured: ReadonlySet<string>
  /** The maker's API hosts, which a configured key must not cut off. */
  readonly exemptHosts: ReadonlySet<string>
}

export interface BlockedSpki {
  readonly spki: string
  readonly name: string
  readonly builtin: boolean
}

/** At most one of the two is present. */
export interface ChainCheck {
  readonly blocked?: BlockedSpki
  readonly exempted?: BlockedSpki
}

const BUILTIN_ONLY_BLOCKLIST = createTlsBlocklist([], [])
const DNS_NAME = 'DNS:'

export function createTlsBlocklist(
  configured: Iterable<string>,
  exemptHosts: Iterable<string>,
): TlsBlocklist {
  return {
    configured: new Set(configured),
    exemptHosts: new Set([...exemptHosts].map(normaliseHost)),
  }
}

/** Equal for two blocklists with the same keys, whatever their order. */
export function blocklistKey({ configured }: TlsBlocklist): string {
  return [...configured].sort().join(',')
}

export function exemptHostsFromConfig(
  config: Pick<Config, 'authoritativeHostnames' | 'f1rvAPIEndpoint'>,
): string[] {
  const hosts = [...config.authoritativeHostnames, config.f1rvAPIEndpoint].flatMap((entry) => {
    const hostname = URL.parse(entry.includes('://') ? entry : `https://${entry}`)?.hostname
    return hostname ? [normaliseHost(hostname)] : []
  })
  return [...new Set(hosts)]
}

/** `chain` holds PEM texts, the leaf first. One that can't be parsed is skipped. */
export function checkChain(
  chain: readonly string[],
  { configured, exemptHosts }: TlsBlocklist = BUILTIN_ONLY_BLOCKLIST,
  hostname?: string,
): ChainCheck {
  const isExempt =
    hostname !== undefined &&
    exemptHosts.has(normaliseHost(hostname)) &&
    leafCoversOnlyExemptDomains(chain[0] ?? '', exemptHosts)

  let exempted: BlockedSpki | undefined
  for (const spki of chain.map(safeSpkiSha256)) {
    if (!spki) continue
    const found = { spki, name: describeSpki(spki), builtin: isBuiltinBlockedSpki(spki) }
    if (found.builtin) return { blocked: found }
    if (!configured.has(spki)) continue
    if (!isExempt) return { blocked: found }
    exempted ??= found
  }
  return exempted ? { exempted } : {}
}

/** A certificate that also names another site could be used for that site on the same connection. */
function leafCoversOnlyExemptDomains(leaf: string, exemptHosts: ReadonlySet<string>): boolean {
  const domains = [...exemptHosts].map((host) => {
    const labels = host.split('.')
    return labels.length > 2 ? labels.slice(1).join('.') : host
  })
  const entries = readAlternativeNames(leaf)
  return (
    entries.length > 0 &&
    entries.every((entry) => {
      if (!entry.startsWith(DNS_NAME)) return false
      const name = normaliseHost(entry.slice(DNS_NAME.length).replace(/^\*\./, ''))
      return domains.some((domain) => name === domain || name.endsWith(`.${domain}`))
    })
  )
}

function readAlternativeNames(pem: string): string[] {
  try {
    // Node escapes the commas inside a name, so this splits only between entries.
    return new X509Certificate(pem).subjectAltName?.split(', ') ?? []
  } catch {
    return []
  }
}

function normaliseHost(hostname: string): string {
  return hostname.trim().toLowerCase().replace(/\.$/, '')
}
