import { generateKeyPairSync } from 'node:crypto'
import { UnsecuredJWT } from 'jose'
import { expect, test, vi } from 'vitest'
import { setLoginSessionCookie } from '../auth/f1tv/cookies.ts'
import { setSecret } from '../auth/secretStore.ts'
import { getF1TVSubscriptions } from './subscriptionClaims.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('../auth/f1tv/entitlementToken.ts', () => ({ getEntitlementTokens: async () => ({}) }))

const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
const KEY = privateKey.export({ type: 'pkcs8', format: 'pem' }).toString()

test.each<[name: string, tiers: string[], exp: number | undefined, key: string, claimed: string[]]>(
  [
    [
      'paid tiers, the lowest first',
      ['VIP', 'PRO', 'REG', 'ACCESS', 'OPS'],
      4e9,
      KEY,
      ['ACCESS', 'PRO', 'PREMIUM', 'PREMIUM'],
    ],
    ['nothing without an expiry', ['PRO'], undefined, KEY, []],
    ['nothing with an unusable key', ['PRO'], 4e9, 'no key', []],
  ],
)('the claims are %s', async (_name, tiers, exp, key, claimed) => {
  await setSecret('subscriptionClaimsSigningKey', key)
  await setSecret('subscriptionClaimsIssuer', 'maker.example')
  await setLoginSessionCookie(
    new UnsecuredJWT({ ents: tiers.map((ent) => ({ ent })), exp }).encode(),
  )

  const claims = await getF1TVSubscriptions()
  expect(claims.map(({ subscriptionType }) => subscriptionType)).toEqual(
    claimed.map((tier) => `F1TV_${tier}`),
  )
})
