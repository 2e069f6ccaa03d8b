/*
 * Drives the relay through its IPC handlers with fake pages, and checks which messages each window
 * receives and in what order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { LiveTimingChannel as Channel } from '../../shared/ipc/liveTiming.ts'
import { ask, type FakeWindow, openPage } from '../../test/support/fakeElectron.ts'
import { STATE_WITH_DRIVER } from '../../test/support/patches.ts'
import { registerLiveTimingIPCHandlers } from './ipcHandlers.ts'
import { clearRelayState } from './legacyRelay.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

beforeEach(() => {
  // Only the state is reset here. The remover returned below is run by Vitest as the cleanup after
  // each test.
  clearRelayState()
  return registerLiveTimingIPCHandlers()
})

test('a window hears of the topics it has subscribed to when their content changes', async () => {
  const page = openPage()
  const push = (CurrentLap: number, Status: string) =>
    ask(page, Channel.UPDATE_STATE, { LapCount: { CurrentLap }, TrackStatus: { Status } })
  await push(1, '1')
  await ask(page, Channel.SUBSCRIBE, ['LapCount'])
  // The answer to a subscription holds only the topics just asked for, so LapCount isn't sent
  // again.
  await ask(page, Channel.SUBSCRIBE, ['TrackStatus'])
  await push(1, '1')
  await push(2, '1')
  await ask(page, Channel.UNSUBSCRIBE, ['LapCount'])
  await push(3, '4')
  // A topic that is missing from the new state doesn't count as changed, so nothing goes out.
  await ask(page, Channel.UPDATE_STATE, {})
  await ask(page, Channel.UNSUBSCRIBE)
  await push(4, '5')

  expect(page.webContents.received(Channel.STATE)).toEqual([
    { LapCount: { CurrentLap: 1 } },
    { TrackStatus: { Status: '1' } },
    { LapCount: { CurrentLap: 2 } },
    { TrackStatus: { Status: '4' } },
  ])
})

test('a driver has one window and a window one driver: the latest to ask', async () => {
  const [first, second, third] = [openPage(), openPage(), openPage()]
  const viewsOf = (page: FakeWindow) => page.webContents.received(Channel.UPDATE_DRIVER_STATE)
  // Without car data there is no view to send yet.
  await ask(first, Channel.UPDATE_STATE, STATE_WITH_DRIVER)
  await ask(first, Channel.SET_DRIVER_NUMBER, '1')
  await ask(third, Channel.SET_DRIVER_NUMBER, '1')
  await ask(second, Channel.SET_DRIVER_NUMBER, '44')
  // Driver 1 has passed from the first window to the third and now to the second, which gives up
  // 44 for it.
  await ask(second, Channel.SET_DRIVER_NUMBER, '1')
  third.close()

  const state = { ...STATE_WITH_DRIVER, CarData: { Entries: [] } }
  await ask(first, Channel.UPDATE_STATE, state)
  // A release goes by number, whichever window asks. The second window loses its driver here, so
  // the next update adds no second view.
  await ask(first, Channel.DELETE_DRIVER_NUMBER, '1')
  await ask(first, Channel.UPDATE_STATE, state)
  expect(viewsOf(first)).toEqual([])
  expect(viewsOf(second)).toMatchObject([{ driver: { Tla: 'ONE' }, carData: [] }])
})
