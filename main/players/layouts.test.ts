/*
 * The tests here send requests to the registered player IPC handlers through a fake Electron and
 * judge them by four things: the answer, the layouts file on disk, the error boxes and the fake
 * windows. The file is a real one in the user data folder, so each test starts by emptying that
 * folder. A player exists for the handlers once its page has sent SET_DATA, which is why the
 * saving and restoring tests do that first.
 */
import { readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import { type LayoutWindow, PlayerChannel } from '../../shared/ipc/player.ts'
import { playerStateToPlayerData } from '../../shared/players/playerData.ts'
import { SessionKind, type StreamData } from '../../shared/players/records.ts'
import {
  ask,
  BrowserWindow,
  dialog,
  openPage,
  shownErrors,
  userDataDir,
} from '../../test/support/fakeElectron.ts'
import { registerPlayerIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const { GET_LAYOUTS, GET_WINDOWS, RESTORE_LAYOUT, SET_DATA, WRITE_LAYOUTS } = PlayerChannel
const PATH = join(userDataDir, 'layouts.f1rv.json')
const BOUNDS = { x: 130, y: 70, width: 640, height: 360 }

function stream(title: string, channelId: number): StreamData {
  const keys = { contentId: '5', meetingKey: '12', sessionKey: '34' }
  return { ...keys, title, channelId, type: AdditionalStreamType.Additional, manifestV2: true }
}

function layoutWindow(title: string, channelId: number, more?: object): LayoutWindow {
  return { streamData: stream(title, channelId), bounds: BOUNDS, isFullScreen: false, ...more }
}

/**
 * Builds the text of a file directly, without the checks that WRITE_LAYOUTS makes, so that a test
 * can also put refused content in place.
 */
const fileOf = (...layouts: object[]) => JSON.stringify({ version: '2', layouts })
const write = (windows: readonly LayoutWindow[]) =>
  ask(openPage(), WRITE_LAYOUTS, { version: '1', layouts: [{ id: 1, title: 'Race', windows }] })

beforeEach(async () => {
  // A file left by an earlier test would be read, or set aside, by the next one.
  for (const name of await readdir(userDataDir)) await rm(join(userDataDir, name))
  dialog.showMessageBox.mockClear()
  // Vitest runs a function returned from beforeEach as the cleanup, so the handlers are removed
  // after each test and can be registered again.
  return registerPlayerIPCHandlers()
})

test('players with every kind of value that they can hold are saved and read again', async () => {
  const quality = { videoQualityBitrate: 6e6, videoQualityResolution: [1920, 1080] }
  const sink = { mediaSinkId: 'a1', mediaSinkLabel: 'Headphones', playFromStart: true }
  const chosen = { ...quality, ...sink, videoQuality: '1080_6000000', audioLanguage: 'fx' }
  // Each pair holds what a running player reports and what a later read gives. In the last pair
  // the null language, the NaN bitrate and the [null, null] resolution all vanish, while the
  // absent volume and muted are filled in as 100 and true, because the schema requires both.
  const cases: [held: object, read: object][] = [
    [
      { ...chosen, volume: 200, muted: false },
      { ...chosen, volume: 200, muted: false },
    ],
    [
      playerStateToPlayerData({
        volume: 37.5,
        videoQuality: { bitrate: 6e6, width: 1920, height: 1080 },
      }),
      { ...quality, volume: 37.5, muted: true, videoQualityWidth: 1920, videoQualityHeight: 1080 },
    ],
    [
      {
        audioLanguage: null,
        videoQualityBitrate: Number.NaN,
        videoQualityResolution: [null, null],
      },
      { volume: 100, muted: true },
    ],
  ]
  const streamData = { ...stream('AAA', 1), type: 'obc', sessionType: SessionKind.RACE }
  const driverData = { driverNumber: 0, firstName: '', lastName: '', teamName: '', tla: 'AAA' }
  for (const [playerData] of cases) {
    // The keys go in as the numbers 12 and 34, against their declared type, and must come back as
    // the strings '12' and '34' that streamData holds.
    const numbered = { ...streamData, meetingKey: 12, sessionKey: 34 } as never
    await ask(openPage(), SET_DATA, { playerData, driverData, streamData: numbered })
  }

  // The windows are saved just as GET_WINDOWS lists them, so the listing and the conversion for
  // the file are tested together.
  expect(await write(await ask(openPage(), GET_WINDOWS))).toBe(true)
  const windows = (await ask(openPage(), GET_LAYOUTS))?.layouts[0]?.windows
  expect(windows?.map(({ playerData }) => playerData)).toEqual(cases.map(([, read]) => read))
  expect(windows?.[0]).toMatchObject({ streamData, driverData })
  // The $schema key has to be the first one, and the indentation two spaces, as users open this
  // file in an editor.
  expect(await readFile(PATH, 'utf8')).toMatch(/^{\n {2}"\$schema": ".\/layouts.schema.json",/)
})

test('what could not be read again is refused, and the file stays', async () => {
  const text = fileOf({ id: 4, title: 'Old', windows: [layoutWindow('DATA', 24)] })
  await writeFile(PATH, text)
  // Empty bounds lack the four required integers. The refusal comes before the file is replaced,
  // so the old text can still be read below.
  expect(await write([layoutWindow('DATA', 24, { bounds: {} })])).toBeNull()
  expect(shownErrors()).toEqual([
    ['Error while writing layouts', expect.stringContaining('bounds')],
  ])
  expect(await ask(openPage(), GET_LAYOUTS)).toEqual(JSON.parse(text))
})

const EMPTY = { id: 3, title: 'A', windows: [] }
/**
 * The volume is one above the schema's maximum of 200, and the rest of the window is valid.
 */
const TOO_LOUD = layoutWindow('DATA', 24, { playerData: { muted: true, volume: 201 } })

// The three texts fail at different stages: parsing, the check for unique ids after the schema has
// passed, and the schema itself.
test.each([
  ['no JSON', '{"layouts', 'Error reading layouts', 'JSON'],
  ['one id twice', fileOf(EMPTY, EMPTY), 'Invalid layouts file', 'duplicate layout IDs'],
  ['a wrong value', fileOf({ ...EMPTY, windows: [TOO_LOUD] }), 'Invalid layouts file', '<= 200'],
])('a file with %s is reported, and kept at the next save', async (_name, text, title, reason) => {
  await writeFile(PATH, text)
  expect(await ask(openPage(), GET_LAYOUTS)).toBeNull()
  // Saving over an unusable file must succeed, but only after the old text has been put under
  // another name.
  expect(await write([])).toBe(true)

  // The exact list also proves that the save added no second box to the one from the read.
  expect(shownErrors()).toEqual([[title, expect.stringContaining(reason)]])
  const kept = (await readdir(userDataDir)).find((name) => name.includes('unreadable'))
  expect(await readFile(join(userDataDir, kept ?? ''), 'utf8')).toBe(text)
})

test('a restore moves an open player, reports the missing streams together and opens the rest', async () => {
  const [asker, open] = [openPage('/content/77'), openPage()]
  // This player shows DATA under channel 24, while the restore below offers DATA as channel 4. The
  // window must be reused all the same and sent to the new channel.
  await ask(open, SET_DATA, { playerData: {}, streamData: stream('DATA', 24) })
  const playerData = { muted: false, volume: 40 }
  const windows = [
    layoutWindow('DATA', 24),
    layoutWindow('TRACKER', 23),
    layoutWindow('HAM', 44),
    layoutWindow('PIT LANE', 22, { playerData, maintainAspectRatio: false, isAlwaysOnTop: true }),
  ]
  await ask(asker, RESTORE_LAYOUT, windows, '77', [stream('DATA', 4), stream('PIT LANE', 2)])

  expect(shownErrors()).toEqual([['Stream not found', "Couldn't find stream for: \nTRACKER\nHAM"]])
  // The first window is the page that asked for the restore, not a player.
  const players = BrowserWindow.getAllWindows().slice(1)
  expect(
    players.map((player) => {
      // Splitting the hash at its slashes and dropping the first two pieces leaves the content id
      // and the channel id, such as '77' and '4'.
      const { hash, searchParams } = new URL(player.webContents.url)
      const query = Object.fromEntries(searchParams)
      return [hash.split('/').slice(2), query, player.getBounds(), player.isAlwaysOnTop()]
    }),
  ).toEqual([
    [['77', '4'], {}, BOUNDS, false],
    [
      ['77', '2'],
      { playerData: JSON.stringify(playerData), maintainAspectRatio: 'false' },
      BOUNDS,
      true,
    ],
  ])
})
