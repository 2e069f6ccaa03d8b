import {
  type Cookie,
  type CookiesGetFilter,
  type CookiesSetDetails,
  type Session,
  session,
} from 'electron'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { services } from '../../../shared/services.ts'

// The tokens live in these cookies and nowhere else, as they do in a browser.
export const F1TV_PARTITION = 'persist:f1tv'
export const LOGIN_SESSION = 'login-session'
const ENTITLEMENT_TOKEN = 'entitlement_token'

const YEAR_S = 31_536_000

export function getF1TVSession(): Session {
  return session.fromPartition(F1TV_PARTITION)
}

/** The stored subscription token, however old. Fails when there is none. */
export async function getSubscriptionToken(): Promise<string> {
  const cookie = await getLoginSessionCookie()
  if (!cookie) throw new IPCError('Login session cookie missing', 'auth_cookie_missing')
  const token = getSubscriptionTokenFromCookie(cookie)
  if (!token) throw new IPCError('Subscription token missing', 'auth_token_missing')
  return token
}

/** The same, or nothing. */
export async function findSubscriptionToken(): Promise<string | undefined> {
  const cookie = await getLoginSessionCookie()
  return cookie && getSubscriptionTokenFromCookie(cookie)
}

/** Fails when the value isn't percent-encoded JSON. */
export function getSubscriptionTokenFromCookie({
  name,
  value,
}: Pick<Cookie, 'name' | 'value'>): string | undefined {
  if (name !== LOGIN_SESSION) return undefined
  return JSON.parse(decodeURIComponent(value)).data.subscriptionToken || undefined
}

export async function findEntitlementToken(): Promise<string | undefined> {
  const cookie = await getEntitlementTokenCookie()
  return cookie && decodeURIComponent(cookie.value)
}

/** The matching cookies as the text of a Cookie header. */
export async function getCookieString(
  filter: CookiesGetFilter = { domain: services.sportWebDomain },
): Promise<string> {
  const cookies = await getF1TVSession().cookies.get(filter)
  return cookies.map(({ name, value }) => `${name}=${value}`).join('; ')
}

export function setLoginSessionCookie(subscriptionToken: string): Promise<void> {
  const value = encodeURIComponent(JSON.stringify({ data: { subscriptionToken } }))
  return setSportCookie({ name: LOGIN_SESSION, value })
}

export function setEntitlementTokenCookie(entitlementToken: string): Promise<void> {
  return setSportCookie({ name: ENTITLEMENT_TOKEN, value: encodeURIComponent(entitlementToken) })
}

export function removeEntitlementTokenCookie(): Promise<void> {
  return getF1TVSession().cookies.remove(getSportUrl(), ENTITLEMENT_TOKEN)
}

/** Stores a cookie for a year from now, for the sport's whole domain unless it names its own. */
export async function setSportCookie(cookie: Omit<CookiesSetDetails, 'url'>): Promise<void> {
  const { cookies } = getF1TVSession()
  await cookies.set({
    domain: services.sportWebDomain,
    path: '/',
    secure: false,
    httpOnly: false,
    ...cookie,
    url: getSportUrl(),
    sameSite: 'unspecified',
    expirationDate: Math.floor(Date.now() / 1000) + YEAR_S,
  })
  // Otherwise a crash within half a minute of signing in would sign the user out.
  await cookies.flushStore()
}

/** Gives every cookie of the sport's domain a fresh year. One that is refused doesn't stop the others. */
export async function extendAuthCookiesExpiration(): Promise<void> {
  const cookies = await getF1TVSession().cookies.get({ domain: services.sportWebDomain })
  for (const { name, value, domain, path, secure, httpOnly } of cookies) {
    await setSportCookie({ name, value, domain, path, secure, httpOnly }).catch((error) =>
      console.warn(`[f1tv-auth] could not extend the cookie "${name}":`, error),
    )
  }
}

function getLoginSessionCookie(): Promise<Cookie | undefined> {
  return findCookie(LOGIN_SESSION)
}

function getEntitlementTokenCookie(): Promise<Cookie | undefined> {
  return findCookie(ENTITLEMENT_TOKEN)
}

async function findCookie(name: string): Promise<Cookie | undefined> {
  const cookies = await getF1TVSession().cookies.get({ domain: services.sportWebDomain })
  return cookies.find((cookie) => cookie.name === name)
}

export function getSportUrl(): string {
  return `https://${services.sportWebDomain}`
}
