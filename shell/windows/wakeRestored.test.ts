import { EventEmitter } from 'node:events'
import { expect, test, vi } from 'vitest'
import type { NativeWindow } from './NativeWindow.ts'
import { wakeWhenRestored } from './wakeRestored.ts'

test.each([
  ['in full screen gets the keys again', true, true, 1],
  ['that another one covers leaves it the focus', false, false, 0],
])('a restored window %s', async (_name, isFullScreen, isActive, focusCount) => {
  // Chromium looks at a restored window's state only while that doesn't name full screen.
  let isShownFullScreen = isFullScreen
  let state = isFullScreen ? 'minimized' : 'normal'
  let restore = async () => {}
  const x = {
    onRestored: (listener: () => Promise<void>) => {
      // Keeping the listener lets the test await the whole wake, as it returns that promise.
      restore = listener
    },
    isActive: async () => isActive,
    hasState: async () => isShownFullScreen,
    showFullScreen: async (isShown: boolean) => {
      isShownFullScreen = isShown
      // Losing full screen is what ends the minimised state here, so wake has to hide it to get
      // on.
      if (!isShown) state = 'normal'
    },
  }
  const focus = vi.fn(async () => expect([state, isShownFullScreen]).toEqual(['normal', true]))
  const native = Object.assign(new EventEmitter(), {
    x,
    focus,
    read: async () => ({ state }),
    target: { session: new EventEmitter() },
  })
  wakeWhenRestored(native as unknown as NativeWindow)

  // The inactive case takes about a second, until waitAWhile gives up on isActive.
  await restore()
  expect(focus).toHaveBeenCalledTimes(focusCount)
})
