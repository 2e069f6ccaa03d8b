/*
 * Checks how a native window changes state and reads its bounds, without a browser or an X server.
 * One mocked `send` answers the commands to Chromium's root session, and a fresh window is opened
 * before each test, which then sets the replies it needs.
 */
import { EventEmitter } from 'node:events'
import { beforeEach, expect, test, vi } from 'vitest'
import { screen } from '../system/screen.ts'
import { NativeWindow } from './NativeWindow.ts'
import { XWindow } from './XWindow.ts'

/**
 * Mock factories are hoisted above the imports and ordinary constants, so what they use must be
 * hoisted as well.
 */
const { send } = vi.hoisted(() => ({ send: vi.fn() }))

vi.mock('../app/app.ts', () => ({ app: { name: 'Fixture' } }))
vi.mock('../browser/chromium.ts', () => {
  const session = Object.assign(new EventEmitter(), { post: () => {} })
  const target = { info: { targetId: 'page' }, session }
  const browser = { root: { send }, findTarget: async () => target }
  const helper = Object.assign(new EventEmitter(), { call: async () => {} })
  return { chromium: Promise.resolve({ browser, helper }) }
})
vi.mock('./xServer.ts', () => ({ connectToX: async () => undefined }))

const given = { x: 301, y: 203, width: 720, height: 405 }
let native: NativeWindow

beforeEach(async () => {
  send.mockResolvedValue({ windowId: 7 })
  native = await NativeWindow.open({ name: 'window', bounds: given, isFocused: true })
})

test('the next change waits until the window has left its former state', async () => {
  const reported = ['minimized', 'minimized', 'normal']
  // Setting the state takes the first reply and two reads take the others. Settling at the first
  // read, still "minimized", would leave "normal" in the list.
  send.mockImplementation(async () => ({ bounds: { windowState: reported.shift() } }))
  await native.setState('normal')
  expect(reported).toEqual([])
})

test('a window manager takes a maximised window to full screen and back by itself', async () => {
  const states = new Set(['MAXIMIZED_HORZ'])
  const x = {
    isManaged: async () => true,
    hasState: async (state: string) => states.has(state),
    setState: async (state: string, isOn: boolean) =>
      isOn ? states.add(state) : states.delete(state),
  }
  vi.spyOn(XWindow, 'find').mockResolvedValueOnce(x as unknown as XWindow)
  native = await NativeWindow.open({ name: 'window', bounds: given, isFocused: true })
  // Chromium says "maximized" throughout, so "fullscreen" can only come from the fake X state.
  send.mockReset().mockResolvedValue({ bounds: { windowState: 'maximized' } })

  await native.changeState('maximized', 'fullscreen')
  expect((await native.read()).state).toBe('fullscreen')
  await native.changeState('fullscreen', 'maximized')
  expect((await native.read()).state).toBe('maximized')
  expect(send).not.toHaveBeenCalledWith('Browser.setWindowBounds', expect.anything())
})

// The given left and right edges are 301 and 1021. In the first case 300 and 1022 are each off by
// 1, so the given bounds come back; in the second 303 is off by 2, so the report stands.
test.each([
  ['keeps its bounds though Chromium rounds them', { left: 300, width: 722 }, given],
  ['has moved', { left: 303, width: 722 }, { ...given, x: 303, width: 722 }],
])('on a display scaled by a fraction, a window %s', async (_name, change, expected) => {
  vi.spyOn(screen, 'getPrimaryDisplay').mockReturnValue({
    ...screen.getPrimaryDisplay(),
    scaleFactor: 1.5,
  })
  await native.setBounds(given)
  send.mockResolvedValue({ bounds: { top: given.y, height: given.height, ...change } })
  expect((await native.read()).bounds).toEqual(expected)
})
