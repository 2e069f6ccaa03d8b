import { expect, test, vi } from 'vitest'
import { extendAuthCookiesExpiration, getF1TVSession, getSportUrl } from './cookies.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

test('cookies get a fresh year, also those after one that is refused', async () => {
  const { cookies } = getF1TVSession()
  for (const name of ['refused', 'kept']) {
    await cookies.set({ url: getSportUrl(), name, value: 'x', httpOnly: true, expirationDate: 7 })
  }
  vi.spyOn(cookies, 'set').mockRejectedValueOnce(new Error('Failed to set cookie'))

  await extendAuthCookiesExpiration()

  const inAYear = expect.closeTo(Date.now() / 1000 + 365 * 86_400, -3)
  expect(await cookies.get({})).toMatchObject([
    { name: 'refused', expirationDate: 7 },
    { name: 'kept', value: 'x', httpOnly: true, expirationDate: inAYear },
  ])
})
