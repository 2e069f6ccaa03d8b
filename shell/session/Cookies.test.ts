/*
 * Checks what `Cookies` answers before the browser is ready, and what its file carries from one
 * start to the next with and without a keyring. The mocked browser keeps its cookies in `held`,
 * while the file is really written to a temporary folder. A new start is thus an emptied `held`
 * and another `Cookies` on the same file.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { safeStorage } from '../../test/support/fakeSessions.ts'
import type { Protocol } from '../browser/protocol.ts'
import { Cookies } from './Cookies.ts'

type Cookie = Protocol.Network.Cookie

/**
 * Vitest lifts `vi.mock` above ordinary declarations, so the state that its factory shares with
 * the tests is lifted too.
 */
const held = vi.hoisted((): { cookies: Cookie[] } => ({ cookies: [] }))

/** Keeps cookies as Chromium does, for one browser context. */
vi.mock('../browser/chromium.ts', () => {
  async function send(method: string, { cookies = [] }: { cookies?: Cookie[] }) {
    if (method === 'Storage.clearCookies') held.cookies = []
    // Appends without replacing a cookie of the same name, so a test sets each name just once per
    // start.
    if (method === 'Storage.setCookies') held.cookies = [...held.cookies, ...cookies]
    return held
  }
  return { chromium: Promise.resolve({ browser: { root: { send } } }) }
})
vi.mock('../system/safeStorage.ts', () => import('../../test/support/fakeSessions.ts'))

let file: string

beforeEach(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'cookies-'))
  file = join(folder, 'kept.json')
  return () => rm(folder, { recursive: true })
})

test('while Chromium starts, the saved cookies answer, but not past their time or past a change', async () => {
  const saved = (name: string, lifeSeconds: number) => ({
    name,
    domain: 'site.example',
    expires: Date.now() / 1000 + lifeSeconds,
  })
  await writeFile(file, JSON.stringify([saved('valid', 3600), saved('expired', -1)]))
  // A context that never arrives holds `Cookies` in its start-up state, where only the file can
  // answer.
  const cookies = new Cookies(new Promise(() => {}), file)
  expect(await cookies.get({})).toMatchObject([{ name: 'valid' }])

  void cookies.clear()
  // `clear` has dropped the saved cookies, so `get` now waits for the context; the race shows this
  // without hanging the test.
  expect(await Promise.race([cookies.get({}), nextTurn('waits')])).toBe('waits')
})

test.each([
  ['lasts through it', false, ['login=old', 'theme=new']],
  ['is gone after signing out in it', true, ['theme=new']],
])('a sign-in that a start with a locked keyring cannot read %s', async (_name, signsOut, kept) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  onTestFinished(() => void safeStorage.isEncryptionAvailable.mockReturnValue(false))
  const start = (hasKeyring: boolean) => {
    held.cookies = []
    safeStorage.isEncryptionAvailable.mockReturnValue(hasKeyring)
    return new Cookies(Promise.resolve('context'), file)
  }
  const site = { url: 'https://site.example/', expirationDate: Date.now() / 1000 + 3600 }
  const unlocked = start(true)
  await unlocked.set({ ...site, name: 'login', value: 'old' })
  await unlocked.set({ ...site, name: 'theme', value: 'old' })

  const locked = start(false)
  expect(await locked.get({})).toEqual([])
  if (signsOut) await locked.clear()
  await locked.set({ ...site, name: 'theme', value: 'new' })

  // This start reads both parts of the file: the encrypted login and theme, and the newer plain
  // theme, which replaces the old one. After `clear` the encrypted part is gone, and only
  // `theme=new` is left.
  const later = await start(true).get({})
  expect(later.map(({ name, value }) => `${name}=${value}`)).toEqual(kept)
})
