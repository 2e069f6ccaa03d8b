/** Some hosts over some schemes, for asking the shell for their requests and for telling them apart. */
export interface HostSet {
  readonly urlPatterns: readonly string[]
  has(url: URL): boolean
}

/** A host has its port unless that is the usual one; "*." stands for a domain and every host of it. */
export function hostSet(schemes: readonly string[], hosts: readonly string[] = []): HostSet {
  return {
    urlPatterns: schemes.flatMap((scheme) => hosts.map((host) => `${scheme}://${host}/*`)),
    has: ({ protocol, host }) =>
      schemes.includes(protocol.slice(0, -1)) && hosts.some((one) => covers(one, host)),
  }
}

/** The one host of an address, over that address's scheme. Empty for a service that isn't set up. */
export function originSet(address: string | undefined): HostSet {
  if (!address) return hostSet([])
  const { protocol, host } = new URL(address)
  return hostSet([protocol.slice(0, -1)], [host])
}

export function toFilter(...sets: readonly HostSet[]): { urls: string[] } {
  return { urls: [...new Set(sets.flatMap(({ urlPatterns }) => urlPatterns))] }
}

function covers(pattern: string, host: string): boolean {
  return pattern.startsWith('*.') ? `.${host}`.endsWith(pattern.slice(1)) : host === pattern
}
