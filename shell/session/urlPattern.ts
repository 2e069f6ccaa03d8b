export interface UrlPattern {
  matches(url: string): boolean
  /** For Chromium's interception, which knows only "*": covers all that `matches` does, and some more. */
  readonly wildcard: string
  readonly scheme: string
  /** As written, with "*." and the port. */
  readonly host: string
}

const DEFAULT_PORTS: Record<string, string> = { http: '80', https: '443', ws: '80', wss: '443' }

/** Reads a pattern such as "https://*.example.com/*". Without a port it covers every port. */
export function parseUrlPattern(text: string): UrlPattern {
  if (text === '<all_urls>') return { matches: () => true, wildcard: '*', scheme: '*', host: '*' }
  const [, scheme, hostname, port = '*', path] =
    /^(\*|[a-z]+):\/\/(\*|(?:\*\.)?[^/*:]+)(?::(\*|\d+))?(\/.*)$/.exec(text) ?? []
  if (!scheme || !hostname || !path) throw new TypeError(`Invalid url pattern ${text}`)

  const domain = hostname.replace(/^\*\.?/, '').toLowerCase()
  const pathTest = new RegExp(`^${path.split('*').map(RegExp.escape).join('.*')}$`)
  const isPlainPort = port === '*' || Object.values(DEFAULT_PORTS).includes(port)
  const portSuffix = isPlainPort ? '' : `:${port}`

  function matches(address: string): boolean {
    const url = new URL(address)
    const urlScheme = url.protocol.slice(0, -1)
    const isBelow = hostname?.startsWith('*') && (!domain || url.hostname.endsWith(`.${domain}`))
    return (
      (scheme === '*' ? /^https?$/.test(urlScheme) : scheme === urlScheme) &&
      (isBelow || url.hostname === domain) &&
      (port === '*' || port === (url.port || DEFAULT_PORTS[urlScheme])) &&
      pathTest.test(url.pathname + url.search)
    )
  }
  return { matches, scheme, host: hostname + portSuffix, wildcard: `*${domain}${portSuffix}*` }
}
