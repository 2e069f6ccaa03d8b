import { createHash, generateKeyPairSync } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { jwtVerify } from 'jose/jwt/verify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Account } from '../../weekend/accounts/accounts.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { connectAPI, type LocalAPI } from '../support/localAPI.ts'
import { ONBOARDED } from '../support/onboarded.ts'
import { waitFor } from '../support/waitFor.ts'

// The tests follow one another in the same application.

const HANDSHAKE = '/api/v1/f1tv/auth/handshake'
const nonce = 'n0nce-4711'

let weekend: Weekend
let app: App
let api: LocalAPI

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startApp({ weekend, config: ONBOARDED })
  api = connectAPI(app)
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

/** The Cookie header that a browser holds after signing in at the account site. */
async function signInAtSite({ login, password }: Account): Promise<string> {
  const response = await fetch(`${weekend.services.accountSite}/sign-in`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ username: login, password }),
  })
  return `consent=yes; ${response.headers.getSetCookie()[0]?.split(';')[0]}`
}

function openLink(target: string, query: Record<string, string>) {
  const link = `ravelton://${target}?${new URLSearchParams(query)}`
  return app.mainPage.evaluate((text) => window.f1rv.deepLink.openURL(text), link)
}

async function answerDialog(button: string): Promise<string> {
  const dialog = await app.waitForDialog()
  await dialog.choose(button)
  return `${dialog.message}\n${dialog.detail}`
}

/** A sign-in reloads the page, which ends a reading that is under way. */
function expectSignedIn({ subscriberId }: Account) {
  return expect
    .poll(() => app.mainPage.evaluate(() => window.f1rv.f1tvAuth.getTokens()))
    .toMatchObject({ subscriptionTokenPayload: { SubscriberId: subscriberId } })
}

test('a handshake needs the link’s nonce and a trusted caller, and then signs in', async () => {
  const cookie = await signInAtSite(weekend.accounts.pro)
  const complete = (body: object, headers = {}) =>
    api.request(`${HANDSHAKE}/complete`, body, headers)
  expect(await api.read(`${HANDSHAKE}/init`)).toEqual({})
  expect(await complete({ cookie })).toEqual({ status: 403, body: { error: 'Invalid nonce' } })

  await openLink('f1tv/signin/by-handshake', { nonce })
  await expect.poll(() => api.read(`${HANDSHAKE}/init`)).toEqual({ nonce })
  for (const origin of ['https://other.example', 'null']) {
    expect((await complete({ nonce, cookie }, { origin })).status).toBe(403)
    expect((await api.request(`${HANDSHAKE}/init`, undefined, { origin })).status).toBe(403)
  }
  expect(await complete({ nonce }, { origin: 'moz-extension://abc' })).toEqual({
    status: 400,
    body: { error: 'No cookies provided' },
  })

  const origin = weekend.services.accountSite
  expect(await complete({ nonce, cookie }, { origin })).toEqual({
    status: 200,
    body: { success: true },
  })
  expect(await answerDialog('OK')).toContain("You've succesfully signed in")
  await expectSignedIn(weekend.accounts.pro)
  await app.mainPage.waitForURL(/#\/home$/)
})

test('an unusable cookie is refused and leaves the sign-in alone', async () => {
  const garbage = encodeURIComponent('{"data":{"subscriptionToken":"any text"}}')
  for (const [cookie, error, shown] of [
    ['consent=yes', 'No login-session cookie found', 'no login session cookie found'],
    [
      `login-session=${garbage}`,
      'No subscriptionToken found in login-session cookie',
      'no subscriptionToken found',
    ],
    [
      await signInAtSite(weekend.accounts.inactive),
      'Subscription not active',
      'No active F1 TV subscription',
    ],
  ]) {
    expect(await api.request(`${HANDSHAKE}/complete`, { nonce, cookie })).toEqual({
      status: 400,
      body: { error },
    })
    expect(await answerDialog('OK')).toContain(shown)
  }
  await expectSignedIn(weekend.accounts.pro)
})

test('a link asks before it replaces another subscriber, and nothing secret is logged', async () => {
  const cookies = await signInAtSite(weekend.accounts.access)
  await openLink('f1tv/signin/by-cookie', { cookies: 'login-session=s3cret' })
  await openLink('f1tv/signin/by-cookie', { cookies })
  await answerDialog('Cancel')
  await expectSignedIn(weekend.accounts.pro)

  await openLink('f1tv/signin/by-cookie', { cookies })
  await answerDialog('Switch account')
  await answerDialog('OK')
  await expectSignedIn(weekend.accounts.access)
  expect(app.output()).not.toMatch(/s3cret|n0nce|%22subscriptionToken/)
})

test('another application gets claims that it can verify, once the user allows it', async () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const issuer = 'maker.example'
  const secrets = {
    subscriptionClaimsSigningKey: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    subscriptionClaimsIssuer: issuer,
  }
  await mkdir(join(app.userDataDir, 'secrets'), { recursive: true })
  for (const [name, value] of Object.entries(secrets)) {
    await writeFile(join(app.userDataDir, 'secrets', `${name}.plain`), btoa(value))
  }

  const query = {
    app_name: `"Pit's" wall`,
    purpose: 'x'.repeat(900),
    return_url: 'https://pit.example/back?a=1',
  }
  await openLink('auth/request/subscriptions', {
    ...query,
    app_name: 'Local',
    return_url: 'file:///a',
  })
  await openLink('auth/request/subscriptions', query)
  expect(await answerDialog('Deny')).toMatch(
    /^"Pits wall" \(pit\.example\) wants .*Purpose: x{300}\n/s,
  )
  await openLink('auth/request/subscriptions', query)
  await answerDialog('Allow')

  const { searchParams } = new URL(
    await waitFor('the return address', () => app.openedExternally()[0]),
  )
  expect([app.openedExternally().length, searchParams.get('a')]).toEqual([1, '1'])
  const { activeSubscriptions } = await api.query(
    '{ activeSubscriptions { subscriptionType expiresAt signature } }',
  )
  for (const [{ signature, ...claim }] of [
    JSON.parse(searchParams.get('subscriptions') ?? ''),
    activeSubscriptions,
  ]) {
    const { payload } = await jwtVerify(signature, publicKey, { issuer, algorithms: ['RS256'] })
    expect(payload).toMatchObject({
      ...claim,
      subscriptionType: 'F1TV_ACCESS',
      userIdHash: createHash('sha256').update(weekend.accounts.access.subscriberId).digest('hex'),
      exp: (payload.iat ?? 0) + 777_600,
    })
  }
})
