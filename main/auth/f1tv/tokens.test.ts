/*
 * Tests how F1 TV tokens are read, renewed and stored, running the auth modules against test
 * account services with Electron replaced by a fake. Tokens are issued with a chosen age, then
 * faults make requests fail, or `interrupt` runs something while a request is under way. The
 * checks compare what readers get, what is stored afterwards and how many requests were sent.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getF1TVEntitlement } from '../../../shared/f1tv/entitlements.ts'
import { startAccountServices } from '../../../test/support/accountServices.ts'
import type { Fault, RequestPattern } from '../../../weekend/frame/faults.ts'
import { renewTokens, signInWithToken, signOut } from './account.ts'
import {
  findEntitlementToken,
  findSubscriptionToken,
  setEntitlementTokenCookie,
  setLoginSessionCookie,
} from './cookies.ts'
import { signInWithDeliveredToken } from './deliveredSignIn.ts'
import { readF1TVProfile } from './profile.ts'
import { fetchAndCacheF1TVProfile } from './renewal.ts'
import { getAuthTokens } from './tokens.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

const { control, accounts, countRequests, interrupt } = await startAccountServices()
// Cookies and the cached profile live outside the single test, so each one ends signed out.
afterEach(signOut)

const HOUR_MS = 3_600_000
const service = 'accountSession'
const REFRESH: RequestPattern = { service, path: 'RefreshSession' }
const ENTITLEMENT: RequestPattern = { service: 'streaming', path: 'ENTITLEMENT' }

/**
 * The age decides what the next read does: below 24 hours the token is used as it is, from 24
 * hours on a renewal starts.
 */
async function signInHoursAgo(hours: number): Promise<string> {
  const token = await control.issueToken({ ageMs: hours * HOUR_MS })
  await signInWithToken(token)
  return token
}

/**
 * Assertions compare by position: subscription token, entitlement token, profile.
 */
const readStored = async () => [
  await findSubscriptionToken(),
  await findEntitlementToken(),
  await readF1TVProfile(),
]

test('a token of 23 hours is answered as it is, with one entitlement token for all reads', async () => {
  const subscriptionToken = await signInHoursAgo(23)
  const tokens = await getAuthTokens()

  expect(tokens).toMatchObject({
    subscriptionToken,
    sessionTokenPayload: { co: 'NLD' },
    entitlementTokenPayload: { exp: expect.any(Number) },
  })
  expect(getF1TVEntitlement(tokens)).toBe('PREMIUM')
  expect(await getAuthTokens()).toEqual(tokens)
  expect(await renewTokens()).toBe(subscriptionToken)
  // Neither the two reads nor the unforced renewal refreshes a token below a day old, and the
  // second read reuses the first one's entitlement token.
  expect([await countRequests(REFRESH), await countRequests(ENTITLEMENT)]).toEqual([0, 1])
})

test("a token of 25 hours is renewed by one reader, and the others don't wait for that", async () => {
  const oldToken = await signInHoursAgo(25)
  let duringRenewal: string | undefined

  const renewed = await interrupt(REFRESH, getAuthTokens, async () => {
    const tokens = await getAuthTokens()
    duringRenewal = tokens.entitlementToken
    // `maybeRenewSubscriptionToken` returns at once while another renewal runs, so the inner read
    // falls back to the stored token, and even a forced renewal gives way and reports false.
    expect([tokens.subscriptionToken, await renewTokens(true)]).toEqual([oldToken, false])
  })

  expect(renewed.subscriptionToken).not.toBe(oldToken)
  expect(renewed.entitlementToken).not.toBe(duringRenewal)
  expect(await readStored()).toEqual([
    renewed.subscriptionToken,
    renewed.entitlementToken,
    { email: accounts.premium.login, firstName: 'Noor', lastName: 'Vermeulen' },
  ])
})

test('while an expired token is renewed, its other readers wait for the new one', async () => {
  const oldToken = await signInHoursAgo(5 * 24)
  const others: Promise<{ subscriptionToken?: string }>[] = []
  const renewed = await interrupt(REFRESH, getAuthTokens, async () => {
    // Collected but not awaited: these reads settle only with the renewal that this callback is
    // interrupting.
    others.push(getAuthTokens(), getAuthTokens())
  })

  expect(renewed.subscriptionToken).not.toBe(oldToken)
  expect((await Promise.all(others)).map((tokens) => tokens.subscriptionToken)).toEqual([
    renewed.subscriptionToken,
    renewed.subscriptionToken,
  ])
  expect(await countRequests(REFRESH)).toBe(1)
})

// What counts is whether the service gave a verdict. A cut connection, a reply that isn't JSON, a
// 429 and a 503 leave a 25-hour token in use, while a 401 or a 200 without a token is a refusal.
// At 120 hours the token has expired, so it is withheld even when nobody answered.
test.each<[outcome: 'kept' | 'withheld', hours: number, fault: Fault]>([
  ['kept', 25, { service, type: 'cut' }],
  ['kept', 25, { service, type: 'notJson' }],
  ['kept', 25, { service, type: 'refuse', status: 429 }],
  ['kept', 25, { service: 'sportAPI', type: 'refuse', status: 503 }],
  ['withheld', 25, { service, type: 'refuse', status: 401 }],
  ['withheld', 25, { service, type: 'refuse', status: 200, body: {} }],
  ['withheld', 5 * 24, { service, type: 'cut' }],
])('the token is %s at %i hours when the renewal meets %j', async (outcome, hours, fault) => {
  const token = await signInHoursAgo(hours)
  await control.addFault(fault)

  expect((await getAuthTokens()).subscriptionToken).toBe(outcome === 'kept' ? token : undefined)
  // Withheld from readers only: the cookie stays, so a later renewal can still start from it.
  expect(await findSubscriptionToken()).toBe(token)
})

test("a stored token that can't be read counts as none", async () => {
  await setLoginSessionCookie('not a token')
  // The same decoding error ends in two ways: `getAuthTokens` catches it and answers as signed
  // out, while `renewTokens` rejects.
  expect((await getAuthTokens()).subscriptionToken).toBeUndefined()
  await expect(renewTokens()).rejects.toThrow('Auth token missing')
})

test("after a renewal without an answer, reads don't wait for the next one", async () => {
  const oldToken = await signInHoursAgo(25)
  await control.addFault({ service, type: 'refuse', status: 503, times: 1 })
  await getAuthTokens()

  // The first read waited for the failure and remembered this token as unanswered. This read
  // therefore returns it at once and leaves its own renewal running, whose result the poll then
  // finds in the cookie.
  expect((await getAuthTokens()).subscriptionToken).toBe(oldToken)
  await expect.poll(findSubscriptionToken, { timeout: 20_000 }).not.toBe(oldToken)
})

test('once the entitlement service has stayed silent, reads go on without it until it answers', async () => {
  const subscriptionToken = await signInHoursAgo(1)
  await control.addFault({ ...ENTITLEMENT, type: 'stall' })
  // Only the timeouts are faked; `Date.now` stays real, so the token's age doesn't shift with the
  // advanced clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const firstRead = getAuthTokens()
  // The request must have gone out before the clock is advanced, or its time limit might not be
  // running yet.
  while ((await countRequests(ENTITLEMENT)) === 0);
  await vi.advanceTimersByTimeAsync(10_000)
  await firstRead
  vi.useRealTimers()

  const startedAt = Date.now()
  const tokens = await Promise.all([getAuthTokens(), getAuthTokens()])
  expect(tokens.map((one) => [one.subscriptionToken, one.entitlementToken])).toEqual([
    [subscriptionToken, undefined],
    [subscriptionToken, undefined],
  ])
  expect(Date.now() - startedAt).toBeLessThan(5000)
  // Two simultaneous reads bring the count from one to two, so they share a single new attempt,
  // and neither waits for it.
  await expect.poll(() => countRequests(ENTITLEMENT)).toBe(2)

  await control.clearFaults()
  // Nothing reads the tokens after the faults are cleared, so this one has to come from an attempt
  // that was started earlier.
  await expect.poll(findEntitlementToken).toBeDefined()
})

test("a failed renewal quotes the service's reply without the person in it", async () => {
  await signInHoursAgo(1)
  const body = {
    Subscriber: { Login: 'noor@example.org', Email: 'noor@example.org', FirstName: 'noor' },
  }
  // The body carries personal data but no token, so both the accepted and the refused reply end in
  // a failure that quotes it.
  for (const status of [200, 403]) {
    await control.addFault({ service: 'sportAPI', type: 'refuse', status, body, times: 1 })
    const failure = await renewTokens(true).catch((error) => error.message)
    expect(failure).toMatch(/^Failed to retrieve subscriber, .*"Login":"REDACTED/)
    expect(failure).not.toContain('noor')
  }
})

// Each action is caught at its request while the session changes underneath. When its answer
// comes, the cookie no longer holds the token it was asked with, so `storeWhileCurrent` must drop
// it.
test.each<[string, RequestPattern, () => Promise<unknown>]>([
  ['renewal', REFRESH, () => renewTokens(true)],
  ["renewal's entitlement token", ENTITLEMENT, () => renewTokens(true)],
  ['profile', REFRESH, fetchAndCacheF1TVProfile],
])('a late %s undoes neither a sign-out nor another sign-in', async (_name, pattern, action) => {
  await signInHoursAgo(1)
  await interrupt(pattern, action, signOut)
  expect(await readStored()).toEqual([undefined, undefined, undefined])

  await signInHoursAgo(1)
  const otherToken = await control.issueToken({ account: 'pro' })
  await interrupt(pattern, action, () => signInWithToken(otherToken))
  // The new account's token is alone here: anything in the other two places would be left over
  // from the first account.
  expect(await readStored()).toEqual([otherToken, undefined, undefined])
})

test('a sign-in that a browser delivers during a renewal neither fails nor is overwritten', async () => {
  await signInHoursAgo(25)
  const delivered = await control.issueToken({ account: 'pro' })
  await interrupt(REFRESH, getAuthTokens, () => signInWithDeliveredToken(delivered))
  // Only the subscription token is compared, because the interrupted read goes on to fetch an
  // entitlement token for the account it now finds.
  expect((await readStored())[0]).toBe(delivered)
})

// At 156 hours the token is due for replacement but still valid; at 192 hours it is past its
// expiry.
test.each([
  ['in its last day is kept', 6.5 * 24, true],
  ['that has expired is left out', 8 * 24, false],
])("an entitlement token %s while it can't be renewed", async (_name, hours, isKept) => {
  await signInHoursAgo(1)
  const token = await control.issueToken({ kind: 'entitlement', ageMs: hours * HOUR_MS })
  await setEntitlementTokenCookie(token)
  await control.addFault({ ...ENTITLEMENT, type: 'refuse', status: 500, times: 1 })

  expect((await getAuthTokens()).entitlementToken).toBe(isKept ? token : undefined)
  // The fault applied to one request and is used up, so this read gets a token that is neither the
  // old one nor missing.
  expect([token, undefined]).not.toContain((await getAuthTokens()).entitlementToken)
})
