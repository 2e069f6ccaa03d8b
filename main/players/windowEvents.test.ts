/*
 * Tests what registering the window events does to windows that open afterwards, on fakes that
 * record their calls. Windows are sent to addresses to see which aspect ratio, size and content
 * protection result, and gestures and preload failures are emitted by hand.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { LOCAL_PAGE, openPage, shownErrors } from '../../test/support/fakeElectron.ts'
import { setConfig } from '../config/store.ts'
import { registerPlayerWindowEvents } from './windowEvents.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// The two lists are the arguments of the ratio and protection calls. An empty list means that no
// call was made, which differs from a call with false. The '#/youtube/radio-player' row shows that
// a route isn't taken for the radio player because it ends like one.
test.each([
  ['#/player-v2/1/1025', true, [16 / 9], [false]],
  ['#/player/1', false, [16 / 9], [true]],
  ['?maintainAspectRatio=false#/player/1', false, [], [true]],
  ['#/fiawec/player/7', false, [16 / 9], [true]],
  ['#/radio-player', false, [1], []],
  ['#/FIAWEC/plus/video/1', false, [16 / 9], []],
  ['#/live-timing', false, [], []],
  ['#/twitch/playstation', false, [], []],
  ['#/youtube/radio-player', false, [], []],
])(
  'a window at %s, acceleration %s, locks %j and protects %j',
  async (address, hardwareAcceleration, ratios, protections) => {
    // Has to come before the registration, which reads the setting once.
    await setConfig({ hardwareAcceleration })
    onTestFinished(registerPlayerWindowEvents())
    const opened = openPage()

    opened.webContents.navigate(LOCAL_PAGE + address)

    expect(opened.setAspectRatio.mock.calls.flat()).toEqual(ratios)
    expect(opened.setContentProtection.mock.calls.flat()).toEqual(protections)
  },
)

test('a radio window is made square at once', () => {
  onTestFinished(registerPlayerWindowEvents())
  const opened = openPage()
  opened.setSize(1440, 810)

  opened.webContents.navigate(`${LOCAL_PAGE}#/radio-player/grand-prix-radio`)

  expect(opened.getBounds()).toMatchObject({ width: 810, height: 810 })
})

test('history gestures go where there is a page, and a broken bridge is reported once', () => {
  const remove = registerPlayerWindowEvents()
  const hooked = openPage()
  // Removed before the next window opens, so that only the first one has listeners.
  remove()
  const event = { preventDefault: vi.fn() }

  // The hooked window fails twice and the other once, yet one message is expected: the first
  // listener goes after one use, and the second window has none.
  for (const opened of [hooked, openPage(), hooked]) {
    opened.webContents.emit('preload-error', event, '/bridge.cjs', new Error('Not found'))
  }
  for (const command of ['browser-backward', 'browser-forward', 'media-play']) {
    hooked.emit('app-command', event, command)
  }
  // Together with 'browser-backward' this makes two calls of goBack. 'browser-forward' leads to
  // none, because canGoForward is asked first, and 'media-play' matches neither direction.
  hooked.emit('swipe', event, 'left')

  const { goBack, goForward } = hooked.webContents.navigationHistory
  expect([goBack.mock.calls.length, goForward.mock.calls.length]).toEqual([2, 0])
  expect(shownErrors()).toEqual([['Error loading preload script', '/bridge.cjs\nNot found']])
})
