/*
 * Tests the account service and the identity provider over HTTP, against one running weekend that
 * all the tests share. The first half creates, renews and trades sessions. The second half walks
 * through an authorization code login by hand: open the page, submit the password, resume, then
 * exchange the code. Each step feeds on values from the answer before it.
 */
import { createHash, randomBytes } from 'node:crypto'
import { decodeJwt } from 'jose'
import { afterAll, describe, expect, test } from 'vitest'
import { startWeekend } from '../weekend.ts'

/**
 * Awaited at the top level because the `describe` bodies read `services` while the tests are still
 * being collected.
 */
const { services, accounts, control, stop } = await startWeekend()
afterAll(stop)

const DAY_MS = 86_400_000

type Fields = Record<string, string | undefined>

/**
 * Headers without a value are dropped, so passing `undefined` leaves out a default one. Redirects
 * aren't followed, since `authorize` reads the `location` header. For a form, `fetch` sets the
 * content type itself.
 */
function post(url: string, headers: Fields, body?: object): Promise<Response> {
  const isForm = body instanceof URLSearchParams
  const given = { ...(isForm ? {} : { 'content-type': 'application/json' }), ...headers }
  return fetch(url, {
    method: 'POST',
    redirect: 'manual',
    headers: Object.entries(given).filter((entry): entry is [string, string] => !!entry[1]),
    body: isForm ? body : JSON.stringify(body),
  })
}

describe('the account service', () => {
  const common = { 'cd-language': 'en-GB', 'cd-systemid': services.accountSystemId }
  // The caller's headers are spread last, so a test can replace or remove any of the defaults.
  const askSessions = (action: string, headers: Fields, body: object) =>
    post(
      `${services.accountSessionService}/Subscriber/${action}`,
      {
        ...common,
        'cd-devicetype': '2',
        'cd-distributionchannel': services.accountDistributionChannel,
        ...headers,
      },
      body,
    )
  const refresh = (session: string, headers?: Fields) =>
    askSessions(
      'RefreshSession',
      { 'cd-sessionid': session, ...headers },
      { RequireAuthenticatedSession: true },
    )
  const retrieve = (session: string, headers?: Fields) =>
    post(`${services.sportAPI}/v1/account/Subscriber/RetrieveSubscriber`, {
      ...common,
      'cd-sessionid': session,
      apikey: services.accountAPIKey,
      ordersubmitted: 'true',
      ...headers,
    })

  test.each([
    ['pro', 'active', 'F1 TV Pro Annual', 'PRO'],
    ['inactive', 'inactive', '', 'REG'],
  ] as const)('gives the %s account its token', async (name, status, product, tier) => {
    const { login, password } = accounts[name]
    const created = await askSessions('CreateSession', {}, { Login: login, Password: password })
    const { Subscriber, data } = await (await retrieve((await created.json()).SessionId)).json()

    expect([Subscriber.Email, data.subscriptionStatus]).toEqual([login, status])
    expect(decodeJwt(data.subscriptionToken)).toMatchObject({
      SubscriptionStatus: status,
      SubscribedProduct: product,
      ents: expect.arrayContaining([{ ent: tier, syn: '' }]),
    })
  })

  test('answers a wrong password with a fault in a successful answer', async () => {
    const body = { Login: accounts.pro.login, Password: 'guess' }
    const response = await askSessions('CreateSession', {}, body)
    expect([response.status, (await response.json()).Fault.Code]).toEqual([200, 117])
  })

  // The limit lies somewhere between these two ages.
  test.each([
    [5, 200],
    [31, 401],
  ])('answers the renewal of a sign-in %i days old with %i', async (days, status) => {
    // The issued token carries its session id as a claim; that id, not the token, goes into the
    // header.
    const token = await control.issueToken({ ageMs: days * DAY_MS })
    expect((await refresh(String(decodeJwt(token).SessionId))).status).toBe(status)
  })

  test('refuses wrong keys, missing headers, and tokens that are forged or of another kind', async () => {
    const session = await control.issueToken({ kind: 'session' })
    // The answers keep the order of the requests: a wrong API key, a missing header, a session
    // whose last four characters are replaced, and a token that isn't a session.
    const responses = await Promise.all([
      retrieve(session, { apikey: 'another' }),
      refresh(session, { 'cd-distributionchannel': undefined }),
      refresh(`${session.slice(0, -4)}AAAA`),
      refresh(await control.issueToken()),
    ])
    expect(responses.map(({ status }) => status)).toEqual([401, 400, 401, 401])
  })
})

describe('the identity provider', () => {
  const origin = services.identityIssuer
  const client = {
    client_id: String(services.identityClientId),
    redirect_uri: `${services.accountSite}/#//login/`,
  }
  // 48 bytes make 64 characters in base64url, the length of the wrong verifier in the last test,
  // so the two differ in content and not in size.
  const verifier = randomBytes(48).toString('base64url')

  async function submit(password: string) {
    // Only the hash of the verifier is sent here. The verifier itself follows with the code, which
    // proves that both requests come from the same client.
    const query = new URLSearchParams({
      ...client,
      response_type: 'code',
      scope: 'openid profile f1tv_groups email',
      state: 'mine',
      nonce: 'once',
      code_challenge: createHash('sha256').update(verifier).digest('base64url'),
      code_challenge_method: 'S256',
      acr_values: String(services.identityPolicyId),
      journey: 'login',
      language: 'en',
    })
    const authorized = await fetch(`${origin}/as/authorize?${query}`)
    const page = await authorized.text()
    // The settings are an object literal inside a script of the page. If the page has none,
    // parsing the empty text throws, and the test stops here.
    const props = JSON.parse(/var skProps = (\{.*?\})\s*var skLoadingProps/s.exec(page)?.[1] ?? '')
    const started = await post(`${props.apiRoot}/davinci/policy/${props.policyId}/start`, {
      origin,
      authorization: `Bearer ${props.accessToken}`,
    })
    // These name the step that waits for input: two form the address of the next request, the
    // others tie it to this interaction.
    const { id, interactionId, connectionId, capabilityName } = await started.json()
    const submitted = await post(
      `${props.apiRoot}/davinci/connections/${connectionId}/capabilities/${capabilityName}`,
      { origin, interactionid: interactionId },
      {
        id,
        interactionId,
        eventName: 'continue',
        nextEvent: { constructType: 'skEvent', eventName: 'continue', eventType: 'post' },
        parameters: {
          buttonType: 'form-submit',
          buttonValue: 'SIGNIN',
          username: accounts.pro.login,
          password,
        },
      },
    )
    // Of the cookie, just the name and value are kept, without its attributes. The `state` is the
    // one in the page's form, to be posted back on resuming; the client's own is "mine".
    return {
      answer: await submitted.json(),
      cookie: authorized.headers.get('set-cookie')?.split(';')[0],
      state: /name="state" value="(.*?)"/.exec(page)?.[1] ?? '',
    }
  }

  // Without the cookie the password is still accepted, but the resumed request can't be tied to
  // the browser that began it, so the redirect carries an error instead of a code.
  async function authorize({ keepsCookies = true } = {}): Promise<URLSearchParams> {
    const { answer, cookie, state } = await submit(accounts.pro.password)
    const resumed = await post(
      answer.flowResponseUrl,
      { origin, cookie: keepsCookies ? cookie : undefined },
      new URLSearchParams({ dvResponse: answer.dvResponse, state }),
    )
    return new URL(resumed.headers.get('location') ?? '').searchParams
  }

  const exchange = (redirect: URLSearchParams, codeVerifier: string) =>
    post(
      `${origin}/as/token`,
      { origin: services.accountSite },
      new URLSearchParams({
        ...client,
        grant_type: 'authorization_code',
        code: redirect.get('code') ?? '',
        code_verifier: codeVerifier,
      }),
    )

  test('trades a code for a subscription token, once', async () => {
    const redirect = await authorize()
    const { access_token } = await (await exchange(redirect, verifier)).json()
    // Decoded twice, as the subscription token is a claim inside the access token.
    const claims = decodeJwt(String(decodeJwt(access_token).subscriptionToken))

    expect([redirect.get('state'), claims.SubscriberId]).toEqual([
      'mine',
      accounts.pro.subscriberId,
    ])
    // The same code with the same verifier: what makes it fail is that it was used before.
    expect((await exchange(redirect, verifier)).status).toBe(400)
  })

  test('refuses a wrong password, a client without cookies and a wrong verifier', async () => {
    expect((await submit('guess')).answer).toMatchObject({ connectorId: 'errorConnector' })
    expect((await authorize({ keepsCookies: false })).get('error')).toBe('login_required')
    // A fresh `authorize` gives an unused code, so the refusal is down to the verifier.
    expect((await exchange(await authorize(), 'x'.repeat(64))).status).toBe(400)
  })
})
