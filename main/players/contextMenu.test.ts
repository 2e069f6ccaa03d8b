/*
 * Opens the player's context menu through its IPC channel on a fake shell, then reads the recorded
 * template or clicks its items. `findItem` walks down the labels, `readMenu` turns a level into
 * one line of text, and `choose` clicks. The effects are read from the fake windows: messages sent
 * to the page, sizes and positions, or loaded addresses.
 */
import type { MenuItemConstructorOptions } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import {
  PlayerContextMenuChannel,
  type PlayerContextMenuRequest,
} from '../../shared/ipc/playerContextMenu.ts'
import { services } from '../../shared/services.ts'
import {
  ask,
  BrowserWindow,
  type FakeWindow,
  LOCAL_PAGE,
  openPage,
  shownMenus,
} from '../../test/support/fakeElectron.ts'
import { registerWindow } from '../windows/setupRegistry.ts'
import { registerPlayerContextMenuIPCHandlers } from './contextMenu.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const feed = (title: string, channelId: number): F1TVAdditionalStream => ({
  title,
  channelId,
  type: AdditionalStreamType.Additional,
})
/**
 * The later `type` overrides the one from `feed`. `camera('ZED', 'Williams')` appears in the menu
 * as `ZED: First Last` under the heading Williams.
 */
const camera = (title: string, teamName: string): F1TVAdditionalStream => ({
  ...feed(title, 1),
  type: AdditionalStreamType.Obc,
  teamName,
  driverFirstName: 'First',
  driverLastName: 'Last',
})
/**
 * Label and id are the same, so the label that is clicked is also the payload to expect.
 */
const option = (id: string, active = false) => ({ label: id, id, active })

/**
 * Offers a choice of everything, so each optional part of the menu appears. The streams are out of
 * order to make the sorting visible, no video quality is active, and the `&` in the device's name
 * tests the escaping of labels.
 */
const FULL_REQUEST: PlayerContextMenuRequest = {
  contentId: '7',
  channelId: '1025',
  additionalStreams: [
    camera('ZED', 'Williams'),
    feed('ARCHIVE', 1),
    camera('WHY', 'Alpine'),
    feed('DATA', 1024),
    camera('ABC', 'Williams'),
    feed('INTERNATIONAL', 1025),
  ],
  audioDevices: [{ label: 'Sound & Vision', deviceId: 'usb', active: false }],
  audioTracks: [option('en', true), option('de')],
  videoQualities: [option('1'), option('2')],
  radioGateEnabled: true,
}

let player: FakeWindow
// Vitest calls the function that `beforeEach` returns once the test is over, so the handler is
// removed before the next test registers it again.
beforeEach(() => {
  player = openPage('/player/7/1025')
  return registerPlayerContextMenuIPCHandlers()
})

/** Opens the menu and follows these labels into it. */
async function findItem(request: PlayerContextMenuRequest, ...labels: string[]) {
  await ask(player, PlayerContextMenuChannel.OPEN, request)
  // The menu shown last is wrapped in an item, so the first label is looked up in the same way as
  // the deeper ones. Without labels the wrapper itself comes back, which lets `readMenu` read the
  // top level.
  return labels.reduce<MenuItemConstructorOptions | undefined>(
    (item, label) => itemsOf(item).find((candidate) => candidate.label === label),
    { submenu: shownMenus.at(-1) },
  )
}

function itemsOf(item: MenuItemConstructorOptions | undefined) {
  return item?.submenu as MenuItemConstructorOptions[]
}

/**
 * Writes a separator as `-`, an item without a label as its role, and puts a tick before a checked
 * one.
 */
async function readMenu(request: PlayerContextMenuRequest, ...labels: string[]): Promise<string> {
  return itemsOf(await findItem(request, ...labels))
    .map(({ label, role, checked }) => `${checked ? '✓' : ''}${label ?? role ?? '-'}`)
    .join(', ')
}

async function choose(labels: string[], keys = {}, request = FULL_REQUEST): Promise<void> {
  const item = await findItem(request, ...labels)
  // A last label that isn't found clicks nothing and raises no error, so a test has to check the
  // effect. `keys` stands for the keyboard state that the shell passes to a click.
  item?.click?.({} as Electron.MenuItem, player, keys)
}

test('what the page has no choice of stays out of the menu', async () => {
  const request = {
    additionalStreams: [feed('DATA', 1)],
    audioDevices: [],
    audioTracks: [option('en')],
    videoQualities: [option('1')],
  }
  // One stream, one track and one quality are no choice, and without a content id there are no
  // links. The empty device list still leaves its item in the menu.
  expect(await readMenu(request)).toBe(
    'close, Close All Windows, minimize, togglefullscreen, reload, -, Always on &Top, ' +
      'Maintain Aspect &Ratio, Set &Size, &Position Window, -, Set &Audio Device',
  )
})

test('main feeds come first by importance, then the teams; no chosen quality means "Auto"', async () => {
  // Williams comes first in the request but after Alpine in the menu, and ABC moves ahead of ZED
  // within its team.
  expect(await readMenu(FULL_REQUEST, 'Switch Stream')).toBe(
    'Main Feeds, International, Data Channel, ARCHIVE, -, Alpine, WHY: First Last, -, ' +
      'Williams, ABC: First Last, ZED: First Last',
  )
  expect(await readMenu(FULL_REQUEST, 'Set Video Quality')).toBe('✓Auto, 1, 2')
})

// The radio gate was on in the request, so the click sends `false`. The F1TV link ends in `-`
// where the other has the channel.
test.each([
  [['Set &Size', '2/5th'], 'player:set-size', { label: '2/5th', value: 0.4, type: 'relative' }],
  [['Set &Audio Device', 'Sound && Vision'], 'player:set-audio-device', 'usb'],
  [['&Radio Gate'], 'player:set-radio-gate', false],
  [['Set Audio Track', 'de'], 'player:set-audio-track', 'de'],
  [['Set Video Quality', 'Auto'], 'player:set-video-quality', 'auto'],
  [['Copy Ravelton URL'], 'player:copy-url', `${services.makerShortLinks}/go/f1tv/detail/7/1025`],
  [['Copy F1TV URL'], 'player:copy-url', `${services.streaming}/detail/7/-`],
])('%j is handed to the page', async (labels, channel, payload) => {
  await choose(labels)
  // Comparing the whole list also proves that nothing else was sent.
  expect(player.webContents.sent).toEqual([[channel, payload]])
})

test('the ratio is locked and freed, and the window placed', async () => {
  await choose(['Maintain Aspect &Ratio'])
  // 800 × 9 / 16 = 450.
  expect(player.getContentSize()).toEqual([800, 450])
  await choose(['Maintain Aspect &Ratio'])
  expect(player.getContentSize()).toEqual([800, 464])
  // In Electron, a ratio of 0 lifts the restriction.
  expect(player.setAspectRatio.mock.calls.flat()).toEqual([16 / 9, 0])
  expect((await findItem({}, 'Maintain Aspect &Ratio'))?.checked).toBe(false)

  player.setSize(720, 405)
  await choose(['&Position Window', 'Center'])
  // The window's middle is at 632 + 720 / 2 = 992, that of the work area.
  expect(player.getBounds()).toEqual({ x: 632, y: 352, width: 720, height: 405 })

  // A pixel wider than twice the way to the work area's centre, which rounds to -0.
  player.setSize(1985, 405)
  await choose(['&Position Window', 'Center'])
  // 992 − 1985 / 2 is −0.5. `toBe` tells -0 from 0, so this fails if the negative zero gets
  // through.
  expect(player.getBounds().x).toBe(0)
})

test("a switch takes the state of the menu's window along, with Ctrl into a new one", async () => {
  const dataChannel = ['Switch Stream', 'Data Channel']
  await choose(dataChannel)
  // The window isn't registered yet, and the choice loads nothing into it.
  expect(player.loadURL).not.toHaveBeenCalled()

  registerWindow(player, 'f1tv.player', { live: true })
  const focused = openPage('/live-timing')
  registerWindow(focused, 'f1.live-timing.index', {})
  // Another window has the focus, so the test fails if the switch goes by focus instead of by the
  // window that the menu belongs to.
  vi.spyOn(BrowserWindow, 'getFocusedWindow').mockReturnValue(focused)
  await choose(dataChannel, { ctrlKey: true })
  // With Ctrl the player keeps its page; the next choice, without the key, is the one that
  // navigates it.
  expect(player.loadURL).not.toHaveBeenCalled()
  await choose(dataChannel)

  // The registered state travels as encoded JSON in the query, and the route has the new channel,
  // 1024, in place of 1025.
  const address = `${LOCAL_PAGE}?setupWindowState=%7B%22live%22%3Atrue%7D#/player/7/1024`
  expect(BrowserWindow.getAllWindows().map(({ webContents }) => webContents.url)).toEqual([
    address,
    `${LOCAL_PAGE}#/live-timing`,
    address,
  ])
})
