/*
 * Checks where a new player opens, when the limit refuses one, and how square corners change full
 * screen on each platform, all against fake windows and a pretended platform.
 */
import { expect, test, vi } from 'vitest'
import {
  type FakeWindow,
  LOCAL_PAGE,
  openPage,
  shownErrors,
} from '../../test/support/fakeElectron.ts'
import { pretendProcess } from '../../test/support/platform.ts'
import { setConfig } from '../config/store.ts'
import { toggleWindowFullScreen } from '../windows/fullScreen.ts'
import { createPlayerWindow, openPlayer } from './playerWindow.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const PLAYER = `${LOCAL_PAGE}#/player/1`

// The fake work area starts at 0, 28 and measures 1920 by 1012. One window gives an offset of 20 *
// 2 = 40, so 40, 68. Eighty give 1620, which is capped at 1920 - 720 = 1200 and 1012 - 405 = 607,
// so 1200, 635.
test.each([
  [1, 40, 68],
  [80, 1200, 635],
])('beside %i windows a player opens at %i, %i', (count, x, y) => {
  for (let index = 0; index < count; index++) openPage()
  expect(openPlayer(PLAYER)?.getBounds()).toEqual({ x, y, width: 720, height: 405 })
})

test("the limit counts the streaming service's players only, and says why it refuses", async () => {
  await setConfig({ openPlayerLimit: 2 })
  // Just one of these routes counts as a player. The first call below therefore finds 1 of 2 and
  // opens, and the second finds 2 and is refused.
  for (const route of ['/play/https://a.test/player/b', '/indycar/video/1', '/player-v2/1']) {
    openPage(route)
  }

  expect(openPlayer(PLAYER)).toBeDefined()
  expect(openPlayer(PLAYER)).toBeUndefined()
  expect(shownErrors()).toEqual([
    [
      'Too many open players',
      'Due to issues at the origin, Ravelton currently imposes a limit of 2 open players.',
    ],
  ])
})

test.each([
  ['darwin', { roundedCorners: false, fullscreen: false }, true],
  ['win32', { roundedCorners: false, fullscreen: true }, false],
  ['linux', { roundedCorners: undefined, fullscreen: true }, false],
] as const)('square corners on %s', async (platform, expected, isSimple) => {
  await setConfig({ squarePlayerCorners: true })
  pretendProcess({ platform })

  const player = createPlayerWindow({ fullscreen: true }) as FakeWindow

  const { roundedCorners, fullscreen } = player.options
  expect({ roundedCorners, fullscreen }).toEqual(expected)
  expect(player.isSimpleFullScreen()).toBe(isSimple)
  if (isSimple) {
    // The window starts in simple full screen, so the first toggle leaves it and the second enters
    // it again.
    expect([toggleWindowFullScreen(player), toggleWindowFullScreen(player)]).toEqual([false, true])
    expect(player.isFullScreen()).toBe(false)
  }
})
