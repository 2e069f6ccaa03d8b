/*
 * These tests cover the list of open players: how reports from pages fill it, what a listing says
 * about each window, and what happens when a page is slow, closed or failing. Pages are fake
 * windows that report through the IPC handlers. For latency the main process asks the page, so a
 * test has to play the page and send the answer back itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import { PlayerChannel, type PlayerWindowData } from '../../shared/ipc/player.ts'
import { RendererIpcChannel } from '../../shared/ipc/rendererIpc.ts'
import { joinRemovers } from '../../shared/remover.ts'
import { ask, type FakeWindow, handledChannels, openPage } from '../../test/support/fakeElectron.ts'
import { registerRendererIpcIPCHandlers } from '../ipc/rendererIpc.ts'
import { setMaintains16By9 } from '../windows/windowShape.ts'
import { registerPlayerIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const { CLOSE_ALL, GET_PLAYERS, GET_WINDOWS, SET_DATA, SET_PLAYBACK_DATA } = PlayerChannel

const streamData = {
  manifestV2: true,
  title: 'INTERNATIONAL',
  contentId: '1',
  meetingKey: '2',
  sessionKey: '3',
  channelId: 1025,
  type: AdditionalStreamType.Additional,
}
const data: PlayerWindowData = { playerData: { volume: 50 }, streamData }

beforeEach(() => {
  // Both sets of handlers are needed, since the answers of a page arrive through the renderer IPC
  // ones. After the cleanup no channel may be left, or the next registration would meet an old
  // handler.
  const remove = joinRemovers(registerPlayerIPCHandlers(), registerRendererIpcIPCHandlers())
  return () => {
    remove()
    expect(handledChannels()).toEqual([])
  }
})
// Runs after failed tests too, so fake timers can't leak into the next one.
afterEach(() => vi.useRealTimers())

async function openReportedPlayer(): Promise<FakeWindow> {
  const player = openPage('/player/1')
  await ask(player, SET_DATA, data)
  return player
}

/**
 * The id of the request is read from the last message that the page was sent. Call this after the
 * request has gone out and before the page is sent another.
 */
function answerLatency(player: FakeWindow, channel: RendererIpcChannel, answer: unknown) {
  return ask(player, channel, player.webContents.sent.at(-1)?.[1] as number, answer)
}

test('data are replaced, positions merged, and a window without data is no player', async () => {
  const [player, other] = [openPage(), openPage()]
  const driverData = { driverNumber: 1, firstName: '', lastName: '', teamName: '', tla: 'ABC' }
  const startTimestamp = new Date(5)

  // This window never says what it plays, so its report is dropped and it is missing from the list
  // below.
  await ask(other, SET_PLAYBACK_DATA, { paused: false })
  await ask(player, SET_DATA, { ...data, driverData })
  await ask(player, SET_PLAYBACK_DATA, { ts: 1, currentTime: 10, paused: true })
  await ask(player, SET_PLAYBACK_DATA, { ts: 2, currentTime: 11, startTimestamp })
  // The second SET_DATA has no driverData, and the driver must be gone afterwards. The position
  // survives, with paused still true from the first report and ts and currentTime from the second.
  await ask(player, SET_DATA, data)

  expect(await ask(other, GET_PLAYERS, false)).toEqual([
    { streamData, playbackData: { ts: 2, currentTime: 11, paused: true, startTimestamp } },
  ])
  // The other window isn't in the registry, so closing all players leaves it open.
  await ask(other, CLOSE_ALL)
  expect([player.isDestroyed(), other.isDestroyed()]).toEqual([true, false])
  expect(await ask(other, GET_PLAYERS, false)).toEqual([])
})

test("a framed window is listed with its frame's place and its content's size", async () => {
  const player = await openReportedPlayer()
  player.setBounds({ x: 10, y: 20, width: 724, height: 435 })
  // The frame adds 4 pixels to the width and 30 to the height. A listing with the outer size would
  // make the player grow at each save and restore.
  player.getContentSize = () => [720, 405]

  expect(await ask(player, GET_WINDOWS)).toEqual([
    {
      ...data,
      bounds: { x: 10, y: 20, width: 720, height: 405 },
      isFullScreen: false,
      isAlwaysOnTop: false,
      maintainAspectRatio: false,
    },
  ])
})

test("a player's lock at 16:9 is listed as it is, also in full screen", async () => {
  const player = await openReportedPlayer()
  setMaintains16By9(player, true)
  // 1920 by 1200 is 16:10, so a true answer can only come from the lock and not from the window's
  // shape.
  player.setBounds({ width: 1920, height: 1200 })
  player.setFullScreen(true)
  const saved = { isFullScreen: true, maintainAspectRatio: true }
  expect(await ask(player, GET_WINDOWS)).toMatchObject([saved])

  setMaintains16By9(player, false)
  expect(await ask(player, GET_WINDOWS)).toMatchObject([{ ...saved, maintainAspectRatio: false }])
})

test('a player that closes or keeps silent is listed without a latency', async () => {
  // Lets the wait for the silent player run out at once instead of after real seconds.
  vi.useFakeTimers()
  const closing = await openReportedPlayer()
  const answering = await openReportedPlayer()
  await openReportedPlayer()

  const listing = ask(answering, GET_PLAYERS, true)
  // The list has already been taken when this player closes, so it still gets an entry, but
  // without a latency.
  closing.close()
  await answerLatency(answering, RendererIpcChannel.RESOLVE, 30.5)
  // Two players are settled by now. Running the timers ends the request to the third, which never
  // answers.
  await vi.runAllTimersAsync()

  expect(await listing).toEqual([{ streamData }, { streamData, liveLatency: 30.5 }, { streamData }])
})

test("a page's own failure fails the list", async () => {
  const player = await openReportedPlayer()

  const listing = ask(player, GET_PLAYERS, true)
  // Not awaited, because the listing could otherwise fail before the expectation below handles its
  // rejection.
  void answerLatency(player, RendererIpcChannel.REJECT, 'No engine')

  await expect(listing).rejects.toThrow('No engine')
})
