import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ScreenshotChannel } from '../../shared/ipc/screenshot.ts'
import {
  ask,
  BrowserWindow,
  clipboard,
  type FakeWindow,
  handledChannels,
  openPage,
  post,
} from '../../test/support/fakeElectron.ts'
import { registerScreenshotIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const SPEC = { type: 'telemetry-comparison', props: { speeds: Float64Array.of(212.6) } } as const

interface Scene {
  readonly asking: FakeWindow
  readonly hidden: FakeWindow
  readonly id: string
}

test.each<[name: string, happen: (scene: Scene) => unknown, message: string]>([
  [
    'its page reports a failure',
    ({ hidden, id }) => post(hidden, ScreenshotChannel.FAILED, id, 'No fonts'),
    'No fonts',
  ],
  [
    'its page ends',
    ({ hidden }) => hidden.webContents.emit('render-process-gone', {}, { reason: 'oom' }),
    'ended (oom)',
  ],
  [
    'only another window answers',
    ({ asking, id }) => post(asking, ScreenshotChannel.FAILED, id, 'Not mine'),
    'Screenshot timed out rendering the telemetry-comparison card',
  ],
])('a capture fails and leaves nothing behind when %s', async (_name, happen, message) => {
  const remove = registerScreenshotIPCHandlers()
  const asking = openPage()
  const outcome = ask(asking, ScreenshotChannel.CAPTURE_CARD, SPEC).catch(String)
  await vi.advanceTimersByTimeAsync(0)
  const hidden = BrowserWindow.getAllWindows().at(-1) as FakeWindow
  const id = new URL(hidden.webContents.url).searchParams.get('capture') ?? ''
  expect(await ask(hidden, ScreenshotChannel.GET_SPEC, id)).toEqual(SPEC)

  happen({ asking, hidden, id })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await outcome).toContain(message)
  expect(hidden.isDestroyed()).toBe(true)
  expect(clipboard.write).not.toHaveBeenCalled()
  expect(await ask(asking, ScreenshotChannel.GET_SPEC, id)).toBeUndefined()
  remove()
  expect(handledChannels()).toEqual([])
})
