/*
 * Translates cookies between `set-cookie` lines, Electron's form and the browser protocol's, and
 * decides which of them a filter selects. `parseSetCookie` only reads a line; it is
 * `toCookieParam` that refuses a domain the address doesn't belong to. `matchesFilter` relies on
 * the `hostOnly` that `toElectronCookie` derives from the leading dot.
 */
import type { Protocol } from '../browser/protocol.ts'

const SAME_SITE_NAMES = { None: 'no_restriction', Lax: 'lax', Strict: 'strict' } as const

export function toElectronCookie(cookie: Protocol.Network.Cookie): Electron.Cookie {
  const { name, value, domain, path, secure, httpOnly, session, expires, sameSite } = cookie
  return {
    ...{ name, value, domain, path, secure, httpOnly, session },
    hostOnly: !domain.startsWith('.'),
    sameSite: sameSite ? SAME_SITE_NAMES[sameSite] : 'unspecified',
    ...(!session && { expirationDate: expires }),
  }
}

export function toCookieParam(details: Electron.CookiesSetDetails): Protocol.Network.CookieParam {
  const { name = '', value = '', httpOnly, expirationDate, sameSite = 'lax' } = details
  const url = new URL(details.url)
  const domain = details.domain?.replace(/^\./, '').toLowerCase()
  if (domain && !isWithin(url.hostname, domain)) {
    throw new Error('Failed to set cookie with an invalid domain attribute')
  }
  // Without a path, the address's folder is used: `/a/b` gives `/a`, and `/a` gives `/`. A
  // `sameSite` of 'unspecified' matches no key and is left undefined.
  return {
    ...{ name, value, httpOnly },
    // Without its leading dot a domain stands for that one host.
    domain: domain ? `.${domain}` : url.hostname,
    path: details.path || url.pathname.replace(/\/[^/]*$/, '') || '/',
    secure: details.secure ?? sameSite === 'no_restriction',
    sameSite: (['None', 'Lax', 'Strict'] as const).find((key) => SAME_SITE_NAMES[key] === sameSite),
    // A time that isn't positive would mean "until the session ends".
    expires: expirationDate === undefined ? undefined : Math.max(expirationDate, 1),
  }
}

export function matchesFilter(cookie: Electron.Cookie, filter: Electron.CookiesGetFilter): boolean {
  // Address and domain have matching rules of their own; the other fields must be equal, and those
  // that are undefined don't count.
  const { url, domain, ...exact } = filter
  const ownDomain = cookie.domain?.replace(/^\./, '') ?? ''
  return (
    (!url || isSentTo(cookie, ownDomain, new URL(url))) &&
    (!domain || isWithin(ownDomain, domain.replace(/^\./, ''))) &&
    Object.entries(exact).every(
      ([field, wanted]) => wanted === undefined || Reflect.get(cookie, field) === wanted,
    )
  )
}

/** Reads one "set-cookie" line of an answer from `url`. */
export function parseSetCookie(line: string, url: string): Electron.CookiesSetDetails {
  const [[name, value] = ['', ''], ...rest] = line.split(';').map(splitPair)
  const attributes = new Map(rest.map(([key, text]) => [key.toLowerCase(), text]))
  // A missing or unreadable attribute gives NaN, which the search below skips. `max-age` comes
  // first and so wins over `expires`; with neither, the cookie lasts for the session.
  const byAge = Date.now() / 1000 + Number.parseInt(attributes.get('max-age') ?? '', 10)
  const byDate = Date.parse(attributes.get('expires') ?? '') / 1000
  const sameSite = attributes.get('samesite')?.toLowerCase()
  const named = Object.entries(SAME_SITE_NAMES).find(([key]) => key.toLowerCase() === sameSite)
  return {
    ...{ url, name, value },
    domain: attributes.get('domain'),
    path: attributes.get('path'),
    secure: attributes.has('secure'),
    httpOnly: attributes.has('httponly'),
    sameSite: named?.[1] ?? 'unspecified',
    expirationDate: [byAge, byDate].find(Number.isFinite),
  }
}

function splitPair(text: string): [string, string] {
  // Only the first equals sign separates: `a=b=c` gives `a` and `b=c`, and a bare `Secure` gets an
  // empty value.
  const [name = '', ...value] = text.split('=')
  return [name.trim(), value.join('=').trim()]
}

function isSentTo(cookie: Electron.Cookie, domain: string, url: URL): boolean {
  const { hostOnly, secure, path = '/' } = cookie
  const isTrusted = /^(https|wss):/.test(url.protocol) || isWithin(url.hostname, 'localhost')
  // The path is compared with a closing slash, so `/docs` covers `/docs/x` but not `/docsx`.
  // Secure cookies also go to localhost without encryption.
  return (
    (hostOnly ? url.hostname === domain : isWithin(url.hostname, domain)) &&
    (url.pathname === path || url.pathname.startsWith(path.replace(/\/?$/, '/'))) &&
    (!secure || isTrusted)
  )
}

function isWithin(host: string, domain: string): boolean {
  // The dot matters: `notsite.example` ends with `site.example` but isn't within it.
  return host === domain || host.endsWith(`.${domain}`)
}
