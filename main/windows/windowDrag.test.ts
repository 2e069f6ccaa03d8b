/*
 * Drags a fake window with a fake pointer and fake timers, ends the drag in one of four ways, and
 * checks that no timer is left.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WindowChannel } from '../../shared/ipc/window.ts'
import {
  ask,
  type FakeWindow,
  LOCAL_PAGE,
  openPage,
  screen,
} from '../../test/support/fakeElectron.ts'
import { registerWindowIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

beforeEach(() => {
  vi.useFakeTimers()
  // Vitest runs the returned remover after each test.
  return registerWindowIPCHandlers()
})
afterEach(() => vi.useRealTimers())

function movePointer(x: number, y: number): void {
  screen.getCursorScreenPoint.mockReturnValue({ x, y })
  // A tick takes at most 1000 / 60, about 16.7 ms, so 17 ms is enough for one.
  vi.advanceTimersByTime(17)
}

test.each<[name: string, end: (dragged: FakeWindow) => unknown]>([
  ['says stop', (dragged) => ask(dragged, WindowChannel.STOP_MOVING)],
  ['reloads', (dragged) => dragged.webContents.navigate(LOCAL_PAGE)],
  ['crashes', (dragged) => dragged.webContents.emit('render-process-gone')],
  ['closes', (dragged) => dragged.close()],
])('a window follows the pointer until its page %s', async (_name, end) => {
  const dragged = openPage()
  movePointer(100, 100)
  await ask(dragged, WindowChannel.START_MOVING)
  movePointer(130, 90)
  // A second start must be ignored: its timer would replace the first in the map, and the first
  // would still run at the final count.
  await ask(dragged, WindowChannel.START_MOVING)
  // The pointer went from (100, 100) to (130, 90), so the window moves by 30 and -10.
  expect(dragged.getBounds()).toEqual({ x: 30, y: -10, width: 800, height: 600 })
  movePointer(100, 100)
  expect(dragged.getBounds()).toMatchObject({ x: 0, y: 0 })

  await end(dragged)

  expect(vi.getTimerCount()).toBe(0)
})
