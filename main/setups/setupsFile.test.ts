/*
 * Exercises reading, writing and revealing the setups file on a real folder, which is emptied
 * before each test. The tests check the order of writes, the schema written alongside, and that a
 * file which couldn't be read is kept under another name before it is replaced.
 */
import { readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Ajv } from 'ajv'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Setup } from '../../shared/ipc/setupManager.ts'
import { shownErrors, userDataDir } from '../../test/support/fakeElectron.ts'
import { readSetupConfig, revealSetupsFile, writeSetups } from './setupsFile.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const PATH = join(userDataDir, 'setups.config.json')
const read = (name: string) => readFile(join(userDataDir, name), 'utf8')
const keptFiles = async () =>
  Promise.all((await readdir(userDataDir)).filter((name) => name.includes('unreadable')).map(read))

function setup(name: string): Setup {
  const at = '2031-05-04T13:00:00.000Z'
  return { id: name, name, insertedAt: at, updatedAt: at, displays: [], windows: [], version: 1 }
}

beforeEach(async () => {
  for (const name of await readdir(userDataDir)) await rm(join(userDataDir, name))
})

test('writes made at once land in order, in the form that the schema beside them describes', async () => {
  expect([await readSetupConfig(), await revealSetupsFile()]).toEqual([[], null])
  expect(shownErrors()).toEqual([['No setups config file', expect.any(String)]])

  // The first text has a name of 2,000,000 characters and isn't awaited, so without a queue it
  // could land after the short one.
  void writeSetups([setup('long'.repeat(500_000))])
  void writeSetups([setup('Race')])
  expect(await readSetupConfig()).toEqual([setup('Race')])

  const text = await read('setups.config.json')
  const schema = JSON.parse(await read('setups.schema.json'))
  expect(text).toMatch(/^{"\$schema":".\/setups.schema.json","version":1,"setups":\[{/)
  // Ajv alone doesn't know the format date-time and would refuse the schema over it.
  expect(new Ajv({ validateFormats: false }).validate(schema, JSON.parse(text))).toBe(true)
  expect([schema.$comment, await keptFiles()]).toEqual([undefined, []])
  expect(await revealSetupsFile()).toBe(PATH)
})

// Cut-off JSON, a missing list and a list of the wrong type. Two writes follow, and only the first
// may leave a copy.
test.each(['{"setups":[{"name":"Race"', '{"setup":[]}', '{"setups":7}'])(
  'the file %s reads as no setups, and is kept when it is replaced',
  async (text) => {
    await writeFile(PATH, text)
    expect(await readSetupConfig()).toEqual([])
    await writeSetups([setup('Sprint')])
    await writeSetups([setup('Race')])
    expect([await readSetupConfig(), await keptFiles()]).toEqual([[setup('Race')], [text]])
  },
)

test('a file that was mended after a read had refused it is kept too', async () => {
  await writeFile(PATH, '{')
  await readSetupConfig()
  const mended = JSON.stringify({ setups: [setup('Race')] })
  await writeFile(PATH, mended)
  await writeSetups([setup('Sprint')])
  // The copy holds the text found at the time of the write, not the '{' that was refused earlier.
  expect(await keptFiles()).toEqual([mended])
})
