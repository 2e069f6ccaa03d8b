import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { services } from '../../../shared/services.ts'
import { startAccountServices } from '../../../test/support/accountServices.ts'
import {
  ask,
  handledChannels,
  net,
  openPage,
  safeStorage,
  session,
  userDataDir,
} from '../../../test/support/fakeElectron.ts'
import type { Fault } from '../../../weekend/frame/faults.ts'
import { updateConfig } from '../../config/store.ts'
import { UNEXPECTED_REPLY_MESSAGE, UNREACHABLE_MESSAGE } from '../accountRequest.ts'
import { getTokens, signInWithCredentials, signOut } from './account.ts'
import { registerF1TVAuthIPCHandlers } from './ipcHandlers.ts'
import { writeF1TVCredentials } from './rememberedLogin.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))
// As a spy the module keeps working for real, and a single test can replace one call of writeFile.
vi.mock('node:fs/promises', { spy: true })

const { control, accounts, countRequests, interrupt } = await startAccountServices()
const { login, password, subscriberId } = accounts.premium
const SESSIONS = { service: 'accountSession' } as const
const IDENTITY = { service: 'identity' } as const

/**
 * Reading the tokens isn't passive: with a remembered login on disk, it can start a sign-in.
 */
const signedInSubscriber = async () => (await getTokens()).subscriptionTokenPayload?.SubscriberId

beforeEach(() => updateConfig({ f1tvCredentialSignInMethod: 'legacy' }))
// Signing out also deletes the remembered login, so the next test finds neither tokens nor file.
afterEach(signOut)

describe.each([
  ['legacy', SESSIONS, IDENTITY],
  ['f1-identity', IDENTITY, SESSIONS],
] as const)('with the method %s', (method, own, other) => {
  // Runs after the outer hook, and so overrides its "legacy".
  beforeEach(() => updateConfig({ f1tvCredentialSignInMethod: method }))

  test.each([
    [login, password, undefined],
    [login, 'wrong', 'Invalid login or password'],
    [accounts.inactive.login, password, 'Subscription not active'],
  ])(
    '%s and %s are settled without the other method',
    async (typedLogin, typedPassword, message) => {
      expect(await signInWithCredentials(typedLogin, typedPassword)).toMatchObject(
        message ? { success: false, message } : { success: true },
      )
      expect(await signedInSubscriber()).toBe(message ? undefined : subscriberId)
      // A wrong password or an inactive subscription is a final answer. Asking the other method as
      // well would only spend a second attempt.
      expect(await countRequests(other)).toBe(0)
    },
  )

  // The first fault stays in place for the second attempt, so then both methods fail. The cut
  // connection of the first is reported, not the status 500 of the other.
  test('the other method steps in for a broken service, and the first failure stands', async () => {
    await control.addFault({ ...own, type: 'cut' })
    expect(await signInWithCredentials(login, password)).toEqual({ success: true })

    await control.addFault({ ...other, type: 'refuse', status: 500 })
    expect(await signInWithCredentials(login, password)).toMatchObject({
      message: UNREACHABLE_MESSAGE,
    })
  })
})

// Each row breaks one step of the flow. The second has no message from the service, so the general
// text for a wrong login is expected.
test.each<[message: string, path: string, answer: Partial<Fault>]>([
  [
    'Account locked',
    'capabilities',
    { status: 400, body: { connectorId: 'errorConnector', message: 'Account locked' } },
  ],
  [
    'Invalid login or password',
    'capabilities',
    { status: 400, body: { connectorId: 'errorConnector' } },
  ],
  [
    'an extra step',
    'capabilities',
    { body: { screen: { properties: { nodeTitle: { value: 'MFA' } } } } },
  ],
  [UNEXPECTED_REPLY_MESSAGE, 'capabilities', { status: 502 }],
  [UNEXPECTED_REPLY_MESSAGE, 'authorize', { body: '<script>var skProps = {}</script>' }],
  [UNEXPECTED_REPLY_MESSAGE, 'start', { body: { id: 'only' } }],
  [UNEXPECTED_REPLY_MESSAGE, 'resume', { body: 'No redirect' }],
  [UNEXPECTED_REPLY_MESSAGE, 'token', { body: { access_token: 'e30.e30.' } }],
  [UNREACHABLE_MESSAGE, 'resume', { type: 'cut' }],
])('the identity flow says "%s" when %s answers %j', async (message, path, answer) => {
  await updateConfig({ f1tvCredentialSignInMethod: 'f1-identity' })
  // With the other method cut off, it can't rescue the sign-in and hide the failure under test.
  await control.addFault({ ...SESSIONS, type: 'cut' })
  // The row's answer comes last and overrides the defaults, so a row can change the status or, as
  // the last one does, the type.
  await control.addFault({
    ...IDENTITY,
    path: `/${path}`,
    type: 'refuse',
    status: 200,
    ...answer,
  } as Fault)

  // Part of the text is enough, since "an extra step" is only a piece of the message.
  expect(await signInWithCredentials(login, password)).toMatchObject({
    message: expect.stringContaining(message),
  })
})

test('silent services get 10 s each, then the form is told in plain words', async () => {
  vi.useFakeTimers()
  const silence = () => new Promise<never>(() => {})
  // The two methods send through different clients, so both have to fall silent.
  for (const client of [net, session.fromPartition('f1-identity-auth')]) {
    const spy = vi.spyOn(client, 'fetch').mockImplementation(silence)
    onTestFinished(() => spy.mockRestore())
  }
  const outcome = signInWithCredentials(login, password)

  // The methods wait one after the other, 2 × 10,000 ms. The async variant lets promises settle
  // between timers, without which the second method would never set its own.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await outcome).toMatchObject({ success: false, message: UNREACHABLE_MESSAGE })
})

test('an installation without the ids of the services says which one it lacks', async () => {
  // The services object is shared by the whole file, so a copy is kept and put back even if the
  // test fails.
  const complete = { ...services }
  onTestFinished(() => void Object.assign(services, complete))
  // Both ids are gone, yet the message names the one of the legacy method, because the first
  // failure stands.
  Object.assign(services, { accountSystemId: undefined, identityClientId: undefined })

  expect(await signInWithCredentials(login, password)).toMatchObject({
    message: expect.stringContaining('"accountSystemId" isn\'t set up'),
  })
})

test('a page signs in, reads its profile and signs out', async () => {
  const remove = registerF1TVAuthIPCHandlers()
  const page = openPage()
  await ask(page, F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS, login, password, false)
  expect(await ask(page, F1TVAuthChannel.GET_PROFILE)).toMatchObject({ email: login })

  const inactiveToken = await control.issueToken({ account: 'inactive' })
  // A token of an inactive account rejects the call, unlike signInWithCredentials, which resolves
  // with success: false.
  await expect(ask(page, F1TVAuthChannel.SIGN_IN_WITH_TOKEN, inactiveToken)).rejects.toThrow(
    'not active',
  )

  await ask(page, F1TVAuthChannel.SIGN_OUT)
  expect(await ask(page, F1TVAuthChannel.GET_TOKENS)).toEqual({})
  expect(await ask(page, F1TVAuthChannel.GET_PROFILE)).toBeUndefined()
  remove()
  expect(handledChannels()).toEqual([])
})

describe('a remembered login', () => {
  const file = join(userDataDir, 'f1tv-credentials.enc')
  // The void matters: mockReturnValue returns the mock, and Vitest would call a function returned
  // from this hook as its cleanup.
  beforeEach(() => void safeStorage.isEncryptionAvailable.mockReturnValue(true))

  test('is written only encrypted, and signs in again when the tokens are gone', async () => {
    await signInWithCredentials(login, password, true)
    expect(atob(readFileSync(file, 'utf8'))).not.toContain(password)
    // Clears the stored tokens but not the file, so the next read has to sign in with the
    // remembered login.
    await session.fromPartition('persist:f1tv').clearStorageData()
    expect(await signedInSubscriber()).toBe(subscriberId)

    // On Linux "basic_text" means there is no real encryption. The sign-in still succeeds, but the
    // earlier file must be gone; elsewhere the backend plays no part and the file stays.
    safeStorage.getSelectedStorageBackend.mockReturnValueOnce('basic_text')
    expect(await signInWithCredentials(login, password, true)).toEqual({ success: true })
    expect(existsSync(file)).toBe(process.platform !== 'linux')
  })

  test('outlasts a newer one for which the disk had no space', async () => {
    await writeF1TVCredentials({ login, password })
    // Leaves an empty file at the path it was given and then fails, as a full disk does. The old
    // login survives only if that path isn't the file in use.
    vi.mocked(writeFile).mockImplementationOnce(async (path) => {
      writeFileSync(String(path), '')
      throw new Error('ENOSPC: no space left on device, write')
    })
    await expect(writeF1TVCredentials({ login, password: 'newer' })).rejects.toThrow('ENOSPC')
    expect(await signedInSubscriber()).toBe(subscriberId)
  })

  test('is dropped once its password has changed', async () => {
    await writeF1TVCredentials({ login, password: 'old' })
    expect([await signedInSubscriber(), existsSync(file)]).toEqual([undefined, false])
  })

  test('that found no service is tried again after a minute, once for all readers', async () => {
    // Only the date is faked. Real timers keep running, since the requests to the local services
    // need them.
    vi.useFakeTimers({ toFake: ['Date'] })
    await writeF1TVCredentials({ login, password })
    for (const pattern of [SESSIONS, IDENTITY]) await control.addFault({ ...pattern, type: 'cut' })
    expect(await signedInSubscriber()).toBeUndefined()

    await control.clearFaults()
    // Clears the count, so that the one request expected at the end is the retry alone.
    await control.clearRequests()
    // After 59 s the failed attempt still holds, and the second added below completes the minute.
    // The two readers then share one sign-in.
    vi.setSystemTime(Date.now() + 59_000)
    expect(await signedInSubscriber()).toBeUndefined()
    vi.setSystemTime(Date.now() + 1000)
    expect(await Promise.all([signedInSubscriber(), signedInSubscriber()])).toEqual([
      subscriberId,
      subscriberId,
    ])
    expect(await countRequests(SESSIONS)).toBe(1)
  })

  test("that only the second method could refuse isn't sent again, which would lock the account", async () => {
    vi.useFakeTimers({ toFake: ['Date'] })
    await writeF1TVCredentials({ login, password: 'old' })
    // The first method is cut off and the second refuses the old password. That refusal must be
    // remembered although the failure reported is the first one's, so a minute later the count is
    // still 1.
    await control.addFault({ ...SESSIONS, type: 'cut' })
    await getTokens()

    vi.setSystemTime(Date.now() + 60_000)
    await getTokens()
    expect(await countRequests({ ...IDENTITY, path: 'capabilities' })).toBe(1)
  })

  test("that is on its way doesn't undo a sign-out", async () => {
    await writeF1TVCredentials({ login, password })
    // The sign-out comes while the sign-in's request is under way. Its late answer must neither
    // bring back the tokens nor leave the file.
    await interrupt(SESSIONS, getTokens, signOut)
    expect([await signedInSubscriber(), existsSync(file)]).toEqual([undefined, false])
  })
})
