/*
 * Covers each way in which a request to a page can end: an answer, a refusal by the page, the loss
 * of the page, or silence. Electron is replaced by a fake and time by fake timers, so that 10 s
 * pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RendererIpcChannel, RendererIpcMethod } from '../../shared/ipc/rendererIpc.ts'
import { ask, type FakeWindow, LOCAL_PAGE, openPage } from '../../test/support/fakeElectron.ts'
import { invokeRendererIpc, registerRendererIpcIPCHandlers } from './rendererIpc.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// Vitest calls the returned remover after each test, so the next one can register the same
// channels again.
beforeEach(() => {
  vi.useFakeTimers()
  return registerRendererIpcIPCHandlers()
})
afterEach(() => {
  // A timer that is left here would belong to a request that ended without clearing its timeout.
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

/**
 * The id can be read right after the call, because the request is sent before the first `await`.
 * The `catch` is attached at once, so that a failure never counts as unhandled.
 */
function askLatency(page: FakeWindow) {
  const result = invokeRendererIpc(page, RendererIpcMethod.PLAYER_GET_LIVE_LATENCY)
  const id = page.webContents.received('f1rv:ipc:send:player:get-live-latency').at(-1) as number
  return { id, outcome: result.catch((error: Error) => error.message) }
}

test('answers are matched by id, count once, and only from the page that was asked', async () => {
  const [player, other] = [openPage(), openPage()]
  const [first, second] = [askLatency(player), askLatency(player)]

  // The wrong page's answer must leave the first request open, for its own answer of 30 to count
  // later.
  const counted = [
    await ask(other, RendererIpcChannel.RESOLVE, first.id, 99),
    await ask(player, RendererIpcChannel.REJECT, second.id, new Error('Player not initialized')),
    await ask(player, RendererIpcChannel.RESOLVE, first.id, 30),
    await ask(player, RendererIpcChannel.RESOLVE, first.id, 31),
  ]

  expect(counted).toEqual([false, true, true, false])
  expect([await first.outcome, await second.outcome]).toEqual([30, 'Player not initialized'])
})

test.each<[name: string, happen: (page: FakeWindow) => void, text: string]>([
  ['closes', (page) => page.close(), 'was gone'],
  ['reloads', (page) => page.webContents.navigate(LOCAL_PAGE), 'was gone'],
  ['crashes', (page) => page.webContents.emit('render-process-gone'), 'was gone'],
  ['is silent for 10 s', () => vi.advanceTimersByTime(10_000), 'in time'],
])('a request fails when its page %s', async (_name, happen, text) => {
  const player = openPage()
  const { outcome } = askLatency(player)
  happen(player)
  expect(await outcome).toContain(text)
})
