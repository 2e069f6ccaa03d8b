import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { Cookies } from './Cookies.ts'

vi.mock('../browser/chromium.ts', () => ({ chromium: new Promise(() => {}) }))
vi.mock('../system/safeStorage.ts', () => ({ safeStorage: {} }))

test('while Chromium starts, the saved cookies answer, but not past their time or past a change', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'cookies-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const file = join(folder, 'kept.json')
  const saved = (name: string, lifeSeconds: number) => ({
    name,
    domain: 'site.example',
    expires: Date.now() / 1000 + lifeSeconds,
  })
  await writeFile(file, JSON.stringify([saved('valid', 3600), saved('expired', -1)]))
  const cookies = new Cookies(new Promise(() => {}), file)
  expect(await cookies.get({})).toMatchObject([{ name: 'valid' }])

  void cookies.clear()
  expect(await Promise.race([cookies.get({}), nextTurn('waits')])).toBe('waits')
})
