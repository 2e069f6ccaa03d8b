/*
 * Checks what an account does when its access token is refused, and when a sign-in or sign-out
 * overtakes a renewal. `setUp` stores old tokens and fakes a network where `/user` accepts only
 * the token "new", so asking for the user with the stored one forces a renewal. Each test supplies
 * the answer to that renewal and may act inside it, which stages the races without timers.
 */
import { expect, test, vi } from 'vitest'
import { services } from '../../../shared/services.ts'
import { net } from '../../../test/support/fakeElectron.ts'
import { writeUserDataFile } from '../../userDataFiles.ts'
import { deleteSecret } from '../secretStore.ts'
import { INDYCAR_STAYLIVE_CONFIG } from './providers.ts'
import { StayLiveAccount } from './StayLiveAccount.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

Object.assign(services, {
  indycarVideoSite: 'https://video.example',
  stayLiveAPI: 'https://api.example',
  stayLiveOAuth: 'https://oauth.example',
})

const user = { email: 'fan@example.org' }
const RENEWED = { access_token: 'new', expires_in: 3600 }

/** An account as an earlier version stored it, with an access token that the platform no longer takes. */
async function setUp(answerRenewal: () => Response | Promise<Response>) {
  const body = { access_token: 'old', refresh_token: 'refresh' }
  // The account prefers the secret to the older file, so tokens left by an earlier test would hide
  // the ones written next.
  await deleteSecret('indycar')
  await writeUserDataFile('indycar-auth.json.plain', btoa(JSON.stringify({ body, expiresAt: 1 })))

  const paths: string[] = []
  vi.spyOn(net, 'fetch').mockImplementation(async (url, init) => {
    const { pathname } = new URL(url)
    paths.push(pathname)
    if (pathname === '/oauth/token') return answerRenewal()
    if (pathname !== '/user') return Response.json({ message: { platform: { client_id: 'id' } } })
    const isAccepted = new Headers(init?.headers).get('authorization') === 'Bearer new'
    return Response.json({ message: user }, { status: isAccepted ? 200 : 401 })
  })
  const account = new StayLiveAccount(INDYCAR_STAYLIVE_CONFIG)
  return { account, paths, accessToken: async () => (await account.getTokens())?.body.access_token }
}

// Only a clear refusal may cost the user the stored tokens. `invalid_grant` with a 400 signs out,
// while the same error with a 503, or another error with a 400, leaves "old" in place for a later
// try. In the second row the renewal succeeds, but its token meets another 401 from `/user`, and
// that signs out too.
test.each<[status: number, answer: object, result: object, accessToken: string | undefined]>([
  [200, RENEWED, { user, renewed: true }, 'new'],
  [200, { access_token: 'refused too' }, { user: null, signedOut: true }, undefined],
  [400, { error: 'invalid_grant' }, { user: null, signedOut: true }, undefined],
  [400, { error: 'invalid_request' }, { user: null }, 'old'],
  [503, { error: 'invalid_grant' }, { user: null }, 'old'],
])(
  'a refused token whose renewal answers %i %j gives %j',
  async (status, answer, result, token) => {
    const { account, accessToken } = await setUp(() => Response.json(answer, { status }))
    // The elements are awaited from left to right, so the token is read after `getUser` has done
    // its work.
    expect([await account.getUser(false), await accessToken()]).toEqual([result, token])
  },
)

test('renewals at the same moment are one, and the user is asked for again only on request', async () => {
  const { account, paths } = await setUp(() => Response.json(RENEWED))
  await Promise.all([account.renewTokens(), account.renewTokens()])
  // The first call finds nothing cached and fetches, the second is served from the cache, and the
  // third fetches because it is told to: two requests for `/user` in all.
  for (const refresh of [false, false, true]) await account.getUser(refresh)

  expect(paths).toEqual(['/platforms/by-domain/video.example', '/oauth/token', '/user', '/user'])
})

test("a late renewal doesn't undo a sign-out", async () => {
  // The sign-out happens while the renewal waits for its answer. The account's generation has
  // moved on by then, so the new tokens are dropped.
  const { account, accessToken } = await setUp(async () => {
    await account.signOut()
    return Response.json(RENEWED)
  })
  expect([await account.renewTokens(), await accessToken()]).toEqual([undefined, undefined])
})

test('a renewal without a refresh token keeps the old one', async () => {
  const { account } = await setUp(() => Response.json(RENEWED))
  await account.renewTokens()
  // Without the old refresh token, the next renewal would have nothing to send and would sign the
  // user out.
  expect((await account.getTokens())?.body).toEqual({ ...RENEWED, refresh_token: 'refresh' })
})

// Either answer could do harm: the first by overwriting the tokens of the new sign-in, the second
// by signing the user out.
test.each([RENEWED, { error: 'invalid_grant' }])(
  "a late renewal that answers %j doesn't undo a sign-in",
  async (answer) => {
    const { account, accessToken } = await setUp(async () => {
      // The fake `/user` refuses this token as well, so the test also shows that a second 401
      // doesn't sign out a user who signed in during the renewal.
      await account.signIn({ body: { access_token: 'signed in' } })
      return Response.json(answer)
    })
    await account.getUser(true)
    expect(await accessToken()).toBe('signed in')
  },
)
