/*
 * Signs users in to the two video sites and issues tokens that carry their own claims and
 * signature, so the server stores nothing about them. One handler answers token requests on the
 * shared OAuth server and on both sites' origins. The login page sends a password grant, puts the
 * answer in local storage and moves on to the account page; a refresh grant later buys a new
 * access token. The sites' origins and the access lifetime are shared through the closure of the
 * start function. The returned `requireUser` lets an API check bearer tokens with the same key.
 */
import { createHmac } from 'node:crypto'
import express, { type Request } from 'express'
import { ACCOUNTS } from '../accounts/accounts.ts'
import { JSON_TYPE, requireFields, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { noticePage, webPage } from '../frame/webPage.ts'
import { SITES, type Site } from './sites.ts'

/**
 * The signed content of a token. `use` keeps a long-lived refresh token from passing as an access
 * token, `domain` ties the token to one site, and `expiresTs` is in milliseconds since the epoch.
 */
interface Claims {
  readonly use: 'access' | 'refresh'
  readonly login: string
  readonly domain: string
  readonly expiresTs: number
}

/**
 * 2,592,000 seconds, or 30 days. `setLifetime` leaves it alone, so a refresh token still works
 * when access tokens are made to expire quickly.
 */
const REFRESH_LIFETIME_SECONDS = 30 * 86_400

/**
 * Both ids follow from the domain: "indycar.localhost" gives "client_indycar.localhost". The token
 * handler finds the site by this same derivation, so the ids a client was told match without a
 * table.
 */
export const clientOf = ({ domain }: Site) => ({
  organization_id: `org_${domain}`,
  client_id: `client_${domain}`,
})

/** The platform's OAuth server and its two sites, where every account of the weekend can sign in. */
export async function startOAuth(frame: Frame) {
  const key = frame.secrets.derive('video platform tokens')
  const sign = (text: string) => createHmac('sha256', key).update(text).digest('base64url')
  // Filled as the sites start listening below, and read when a refresh request arrives.
  const siteOrigins = new Map<Site, string>()
  let lifetimeSeconds = 86_400

  // The token is the claims as base64url JSON, a dot and their signature. Base64url has no dot of
  // its own, so `read` can split there.
  function issue(use: Claims['use'], login: string, { domain }: Site, seconds: number): string {
    const claims: Claims = { use, login, domain, expiresTs: Date.now() + seconds * 1000 }
    const text = Buffer.from(JSON.stringify(claims)).toString('base64url')
    return `${text}.${sign(text)}`
  }

  // Gives undefined for a missing, altered or expired token and for one of the other use. A
  // missing token becomes the text "undefined", which has no dot and so no signature to match.
  function read(use: Claims['use'], token: unknown): Claims | undefined {
    const [text = '', signature] = String(token).split('.')
    if (signature !== sign(text)) return undefined
    // Parsing waits for the signature to match, so malformed text from a request is turned down
    // above and doesn't throw here.
    const claims: Claims = JSON.parse(Buffer.from(text, 'base64url').toString())
    return claims.use === use && claims.expiresTs > Date.now() ? claims : undefined
  }

  const grantAccess = (login: string, site: Site) => ({
    access_token: issue('access', login, site, lifetimeSeconds),
    expires_in: lifetimeSeconds,
    token_type: 'Bearer',
  })

  // Answers both grants or throws a `Refusal`. It reads the parsed body, so its routes need
  // `express.json()` ahead of it.
  function grant(request: Request): object {
    const { body } = request
    requireHeaders(request, { 'content-type': JSON_TYPE })
    const site = SITES.find((one) => clientOf(one).client_id === body.client_id)
    if (!site) throw new Refusal(401, { error: 'invalid_client' })

    // A password grant ends in this branch, so the login page needn't send the headers and fields
    // that a refresh must have.
    if (body.grant_type === 'password') {
      const account = Object.values(ACCOUNTS).find(({ login }) => login === body.username)
      if (!account || account.password !== body.password)
        throw new Refusal(403, { error: 'invalid_grant' })
      const refresh_token = issue('refresh', account.login, site, REFRESH_LIFETIME_SECONDS)
      return { ...grantAccess(account.login, site), refresh_token }
    }

    const origin = siteOrigins.get(site) ?? ''
    // The referer has to be the site's origin with a slash after it, which ties the refresh to the
    // site whose client id was sent.
    requireHeaders(request, { 'auth0-client': /./, referer: `${origin}/` })
    requireFields(body, {
      grant_type: 'refresh_token',
      organization: clientOf(site).organization_id,
      redirect_uri: origin,
    })
    const claims = read('refresh', body.refresh_token)
    // One comparison covers two cases: an unreadable token gives undefined, and a token of the
    // other site gives another domain.
    if (claims?.domain !== site.domain) throw new Refusal(403, { error: 'invalid_grant' })
    // Refresh tokens aren't rotated, so the response has none.
    return grantAccess(claims.login, site)
  }

  const oauth = await frame.listen('videoPlatformOAuth', { cors: true })
  oauth.routes.post('/oauth/token', express.json(), (request, response) =>
    response.json(grant(request)),
  )

  for (const site of SITES) {
    const { origin, routes } = await frame.listen(site.service)
    // Puts the site's own name in the origin and keeps the port: "localhost:8443" becomes
    // "indycar.localhost:8443".
    siteOrigins.set(site, origin.replace('localhost', site.domain))
    // FIA WEC+ asks through its own origin, so its tokens can be found only in its local storage.
    const tokenOrigin = site.service === 'fiawecVideoSite' ? '' : oauth.origin
    routes.post('/oauth/token', express.json(), (request, response) =>
      response.json(grant(request)),
    )
    routes.get(site.loginPath, (request, response) => {
      requireFields(request.query, { back: '/account' })
      // The cookie decides just whether the page shows its cookie notice. Without a cookie header
      // it is shown.
      const hasConsent = request.get('cookie')?.includes('staylive-explicit-consent=') ?? false
      response.send(signInPage(site, tokenOrigin, hasConsent))
    })
    routes.get('/account', (_request, response) =>
      response.send(noticePage(site.name, 'You are signed in.')),
    )
  }

  return {
    services: {
      stayLiveOAuth: oauth.origin,
      ...Object.fromEntries([...siteOrigins].map(([{ service }, origin]) => [service, origin])),
    },
    /** Sets the lifetime of the access tokens that are issued from now on. */
    setLifetime(seconds: number): void {
      lifetimeSeconds = seconds
    },
    // Takes the token after "Bearer ". A missing header, another scheme, an expired token and a
    // refresh token all end in the same 401.
    requireUser(request: Request): Claims {
      const claims = read('access', request.get('authorization')?.match(/^Bearer (.+)/)?.[1])
      if (!claims) throw new Refusal(401, { success: false, message: 'Invalid or expired token' })
      return claims
    },
  }
}

/**
 * The inputs are named `username` and `password` because the script sends the form's fields as
 * they are in the grant's body. An empty `tokenOrigin` makes the request relative to the page. The
 * local storage key has the form that Auth0's browser library uses for its cache, and `expiresAt`
 * is in seconds, unlike the claims' milliseconds.
 */
function signInPage(site: Site, tokenOrigin: string, hasConsent: boolean): string {
  const { client_id } = clientOf(site)
  const { login, password } = ACCOUNTS.premium
  return webPage(
    site.name,
    `<nav><a href="/account">My account</a></nav>
<main style="border-color: #${site.colour}">
  <h1>Sign in to ${site.name}</h1>
  <form>
    <label>Email <input name="username" type="email" autofocus required></label>
    <label>Password <input name="password" type="password" required></label>
    <p role="alert" hidden>Wrong email or password.</p>
    <button style="background: #${site.colour}">Sign in</button>
  </form>
  <p><small>This is the simulated weekend: try ${login} with ${password}.</small></p>
</main>
${hasConsent ? '' : '<footer>We would like to use cookies.</footer>'}
<script>
  document.forms[0].onsubmit = async (event) => {
    event.preventDefault()
    const fields = Object.fromEntries(new FormData(event.target))
    const response = await fetch('${tokenOrigin}/oauth/token', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ ...fields, grant_type: 'password', client_id: '${client_id}' }),
    })
    document.querySelector('[role=alert]').hidden = response.ok
    if (!response.ok) return
    const body = await response.json()
    const expiresAt = Math.floor(Date.now() / 1000) + body.expires_in
    localStorage.setItem('@@auth0spajs@@::${client_id}::default::openid email', JSON.stringify({ body, expiresAt }))
    location.href = '/account'
  }
</script>`,
  )
}
