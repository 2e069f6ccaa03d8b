/*
 * Runs getF1TVSubscriptions against a fake Electron, with real RSA keys and an unsigned login
 * token in the session cookie. The first test follows a signing key from the plain file to
 * encrypted storage. The second checks which claims come out, and in which order, for given tiers,
 * expiry and key. Both store the key, the issuer and the cookie before they ask for claims.
 */
import { generateKeyPairSync, type KeyObject } from 'node:crypto'
import { readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { jwtVerify, UnsecuredJWT } from 'jose'
import { expect, test, vi } from 'vitest'
import { safeStorage, userDataDir } from '../../test/support/fakeElectron.ts'
import { setLoginSessionCookie } from '../auth/f1tv/cookies.ts'
import { setSecret } from '../auth/secretStore.ts'
import { getF1TVSubscriptions } from './subscriptionClaims.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
// With no entitlement tokens, the tiers can come only from the login cookie.
vi.mock('../auth/f1tv/entitlementToken.ts', () => ({ getEntitlementTokens: async () => ({}) }))

const createKeyPair = () => generateKeyPairSync('rsa', { modulusLength: 2048 })
const toText = (key: KeyObject) => key.export({ type: 'pkcs8', format: 'pem' }).toString()
const KEY = toText(createKeyPair().privateKey)

test('a new key that an installer has left replaces the old one, and is encrypted', async () => {
  safeStorage.isEncryptionAvailable.mockReturnValue(true)
  // The old key is stored first, so that the file written below has something to replace.
  await setSecret('subscriptionClaimsSigningKey', KEY)
  await setSecret('subscriptionClaimsIssuer', 'maker.example')
  const { privateKey, publicKey } = createKeyPair()
  const folder = join(userDataDir, 'secrets')
  // The plain file holds the PEM text in Base64.
  await writeFile(join(folder, 'subscriptionClaimsSigningKey.plain'), btoa(toText(privateKey)))
  await setLoginSessionCookie(new UnsecuredJWT({ ents: [{ ent: 'PRO' }], exp: 4e9 }).encode())

  // The first call meets the plain file and the second the key as stored again, so both ways of
  // reading must yield the new key. jwtVerify throws when a signature doesn't fit, and the empty
  // text makes a missing claim fail too.
  for (const claims of [await getF1TVSubscriptions(), await getF1TVSubscriptions()]) {
    await jwtVerify(claims[0]?.signature ?? '', publicKey)
  }
  expect(await readdir(folder)).not.toContain('subscriptionClaimsSigningKey.plain')
})

// In the first row five tiers give four claims: REG gives none, while VIP and OPS each give a
// PREMIUM. The second row has a good key, so its empty result is due to the expiry alone.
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
  // An undefined exp vanishes when the token is encoded as JSON, which makes the row without an
  // expiry.
  await setLoginSessionCookie(
    new UnsecuredJWT({ ents: tiers.map((ent) => ({ ent })), exp }).encode(),
  )

  const claims = await getF1TVSubscriptions()
  expect(claims.map(({ subscriptionType }) => subscriptionType)).toEqual(
    claimed.map((tier) => `F1TV_${tier}`),
  )
})
