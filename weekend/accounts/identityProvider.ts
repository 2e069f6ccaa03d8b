/*
 * Runs an OpenID-style sign-in as five HTTP routes that share one in-memory list of attempts. The
 * authorize route adds an attempt and sends the page; the start, submit, resume and token routes
 * each find that attempt again by a value handed out one step before: access token, interaction
 * id, dvResponse, then code. A step taken out of order finds no attempt and is refused. Passwords
 * are checked, and the final token issued, by the shared Tokens object.
 */
import { createHash, randomUUID } from 'node:crypto'
import express from 'express'
import { JSON_TYPE, requireFields, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { deriveApiKey, deriveUuid } from '../frame/secrets.ts'
import type { Account } from './accounts.ts'
import { authorizePage, WRONG_PASSWORD } from './signInPages.ts'
import type { Tokens } from './tokens.ts'

/** One visit of the sign-in page. Each step hands out the value that the next one must bring. */
interface Attempt {
  /**
   * The caller's own value, sent back unchanged on the redirect so that it can match the answer to
   * its request.
   */
  readonly state: string
  /**
   * The base64url SHA-256 of a verifier that the caller reveals only at the token route.
   */
  readonly challenge: string
  readonly cookie: string
  readonly accessToken: string
  /**
   * Travels in the hidden form's `state` field, and is not the `state` above.
   */
  readonly formState: string
  readonly interactionId: string
  readonly screenId: string
  /**
   * Absent until a password was right. Another submission replaces it, after which the earlier
   * dvResponse no longer resumes anything.
   */
  accepted?: { readonly account: Account; readonly dvResponse: string }
  code?: string
}

/**
 * Visits that are never finished stay in the list, so the 101st attempt pushes out the oldest.
 */
const KEPT_ATTEMPTS = 100
const SCOPE = 'openid profile f1tv_groups email'
const CAPABILITY = 'customHTMLTemplate'

/** Signs a user in with an authorization code and PKCE, through its page or the calls behind that. */
export async function startIdentityProvider(
  frame: Frame,
  tokens: Tokens,
  { accountSite, consentService }: { accountSite: string; consentService: string },
) {
  const { origin, routes } = await frame.listen('identity', { tls: true })
  const clientId = deriveUuid(frame.secrets, 'identity client id')
  const policyId = deriveApiKey(frame.secrets, 'identity policy id')
  const flowPolicyId = deriveApiKey(frame.secrets, 'identity flow policy id')
  const connectionId = deriveApiKey(frame.secrets, 'identity connection id')
  // Spread into the checks of both the authorize and the token route, so the two requests must
  // name the same client and the same redirect address.
  const client = { client_id: clientId, redirect_uri: `${accountSite}/#//login/` }
  const attempts: Attempt[] = []

  function requireAttempt(isWanted: (attempt: Attempt) => boolean, refusal: Refusal): Attempt {
    const attempt = attempts.find(isWanted)
    if (!attempt) throw refusal
    return attempt
  }

  routes.get('/as/authorize', (request, response) => {
    requireFields(request.query, {
      ...client,
      response_type: 'code',
      scope: SCOPE,
      state: /./,
      nonce: /./,
      code_challenge: /^[\w-]{43}$/,
      code_challenge_method: 'S256',
      acr_values: policyId,
      journey: 'login',
      language: /^[a-z]{2}$/,
    })
    const attempt: Attempt = {
      state: String(request.query.state),
      challenge: String(request.query.code_challenge),
      cookie: randomUUID(),
      accessToken: randomUUID(),
      formState: randomUUID(),
      interactionId: randomUUID(),
      screenId: randomUUID(),
    }
    // `push` returns the new length, so at most one attempt has to go each time.
    if (attempts.push(attempt) > KEPT_ATTEMPTS) attempts.shift()
    // The path limits the cookie to addresses under /as: the browser brings it to /as/resume, but
    // not to the calls under /flows.
    response.cookie('ST', attempt.cookie, { path: '/as', httpOnly: true, secure: true }).send(
      authorizePage({
        skProps: {
          apiRoot: `${origin}/flows`,
          policyId: flowPolicyId,
          accessToken: attempt.accessToken,
        },
        formState: attempt.formState,
        accountOrigin: accountSite,
        consentOrigin: consentService,
      }),
    )
  })

  routes.post(`/flows/davinci/policy/${flowPolicyId}/start`, (request, response) => {
    requireHeaders(request, { origin, 'content-type': JSON_TYPE })
    // The bearer token was written into the page by the authorize route, so it tells which visit
    // is calling.
    const { screenId, interactionId } = requireAttempt(
      ({ accessToken }) => request.get('authorization') === `Bearer ${accessToken}`,
      new Refusal(401, { error: 'Unknown access token' }),
    )
    response.json({ id: screenId, interactionId, connectionId, capabilityName: CAPABILITY })
  })

  const submitPath = `/flows/davinci/connections/${connectionId}/capabilities/${CAPABILITY}`
  routes.post(submitPath, express.json(), (request, response) => {
    requireHeaders(request, { origin, 'content-type': JSON_TYPE })
    const attempt = requireAttempt(
      ({ interactionId }) => request.get('interactionid') === interactionId,
      new Refusal(401, { error: 'Unknown interaction' }),
    )
    const { interactionId, screenId } = attempt
    requireFields(request.body, { id: screenId, interactionId, eventName: 'continue' })
    const { nextEvent, parameters } = request.body
    requireFields(nextEvent, { constructType: 'skEvent', eventName: 'continue', eventType: 'post' })
    requireFields(parameters, { buttonType: 'form-submit', buttonValue: 'SIGNIN' })
    // The pattern matches any text, even an empty one; whether the pair is right is left to
    // `checkPassword`.
    requireFields(parameters, { username: /^/, password: /^/ })

    const account = tokens.checkPassword(parameters.username, parameters.password)
    // The page's `post` helper shows `message` to the user, and the attempt stays usable for
    // another try.
    if (!account) throw new Refusal(400, { connectorId: 'errorConnector', message: WRONG_PASSWORD })
    attempt.accepted = { account, dvResponse: randomUUID() }
    response.json({
      dvResponse: attempt.accepted.dvResponse,
      flowResponseUrl: `${origin}/as/resume`,
    })
  })

  routes.post('/as/resume', express.urlencoded(), (request, response) => {
    requireHeaders(request, { origin })
    // Without the test for undefined, a body that lacks dvResponse would equal the missing one of
    // an attempt that has not signed in.
    const attempt = requireAttempt(
      ({ accepted }) => accepted !== undefined && accepted.dvResponse === request.body?.dvResponse,
      new Refusal(400, { error: 'Nothing to resume' }),
    )
    requireFields(request.body, { state: attempt.formState })

    const target = new URL(client.redirect_uri)
    // A missing cookie is reported by redirect instead of a refusal, so the account site learns of
    // it along with its `state`.
    if (request.get('cookie')?.includes(`ST=${attempt.cookie}`)) {
      attempt.code = randomUUID()
      target.searchParams.set('code', attempt.code)
    } else {
      target.searchParams.set('error', 'login_required')
      target.searchParams.set('error_description', 'The cookie of the sign-in page is missing')
    }
    target.searchParams.set('state', attempt.state)
    response.redirect(target.href)
  })

  routes.post('/as/token', express.urlencoded(), (request, response) => {
    requireHeaders(request, { origin: accountSite })
    requireFields(request.body, {
      ...client,
      grant_type: 'authorization_code',
      code: /./,
      code_verifier: /^[\w.~-]{43,128}$/,
    })
    // Unknown codes and wrong verifiers get the same answer.
    const invalidGrant = new Refusal(400, { error: 'invalid_grant' })
    const attempt = requireAttempt(({ code }) => code === request.body.code, invalidGrant)
    // A code is good for one try.
    attempts.splice(attempts.indexOf(attempt), 1)

    const challenge = createHash('sha256').update(request.body.code_verifier).digest('base64url')
    if (!attempt.accepted || challenge !== attempt.challenge) throw invalidGrant
    // This is the account as it was when the password was accepted; `changeAccount` puts a new
    // object in its place and leaves this one alone.
    const accessToken = tokens.issue('access', attempt.accepted.account)
    response.json({ access_token: accessToken, token_type: 'Bearer', scope: SCOPE })
  })

  return { identityIssuer: origin, identityClientId: clientId, identityPolicyId: policyId }
}
