/*
 * Tests the sync of players through its IPC channels: windows subscribe with a stream, another
 * page asks for a sync as the leader, and the last payload of each window is compared with values
 * worked out from one document. The fake net.fetch serves that document, and a fake engine records
 * the commands for live timing. The hook before each test starts the host and registers the
 * handlers; the function that it returns removes them and checks that a channel is free again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AdditionalStreamType } from '../../shared/f1tv/enumerations.ts'
import { SyncManagerChannel } from '../../shared/ipc/syncManager.ts'
import type { LiveTimingClock } from '../../shared/liveTiming/clock.ts'
import type { EngineFeedConfig } from '../../shared/liveTiming/engineProtocol.ts'
import type { SyncStream } from '../../shared/players/records.ts'
import { timingStreamData } from '../../shared/players/syncStreams.ts'
import { ask, handledChannels, net, openPage } from '../../test/support/fakeElectron.ts'
import { connectPage, engine, startHost } from '../../test/support/hostRig.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const { GET_SYNC_DATA, LIST_SUBSCRIBERS, LIVE_SYNC, SUBSCRIBE, SYNC } = SyncManagerChannel

const KEYS = { meetingKey: '12', sessionKey: '34' }
const stream = (channelId: number, manifestV2 = false): SyncStream => ({
  ...KEYS,
  channelId,
  manifestV2,
  title: `Channel ${channelId}`,
  type: AdditionalStreamType.Additional,
})
const LEADER = stream(1)
const LIVE_TIMING = timingStreamData('LIVE_TIMING', KEYS)
const REPLAY_TIMING = timingStreamData('REPLAY_LIVE_TIMING', KEYS)
/**
 * Channel 2 has its id as text and must still match the number in its stream. A stream with
 * manifestV2 is measured by diffV2, so channel 3 has no offset there, despite its diff of 7.
 */
const DOCUMENT = {
  session_start: '900',
  live_timing_sync_offset: '4.5',
  sync_offsets: {
    sync_offsets: [
      { streamData: { channelId: 1 }, diff: 1.5 },
      { streamData: { channelId: '2' }, diff: -2, diffV2: 3 },
      { streamData: { channelId: 3 }, diff: 7, diffV2: null },
      { streamData: { title: 'REPLAY_LIVE_TIMING' }, diff: 0.5 },
    ],
  },
}

const fetchDocument = vi.spyOn(net, 'fetch')

beforeEach(async () => {
  await startHost()
  fetchDocument.mockImplementation(async () => Response.json(DOCUMENT))
  const { registerSyncManagerIPCHandlers } = await import('./ipcHandlers.ts')
  const remove = registerSyncManagerIPCHandlers()
  return () => {
    remove()
    expect(handledChannels()).not.toContain(SYNC)
  }
})
afterEach(() => void fetchDocument.mockClear())

/**
 * Subscribes the windows one at a time, so that their order is that of the streams. The fallback
 * to LEADER only satisfies the type, as there are as many windows as streams.
 */
async function openSubscribers(...streams: SyncStream[]) {
  const windows = streams.map(() => openPage())
  for (const [index, page] of windows.entries())
    await ask(page, SUBSCRIBE, streams[index] ?? LEADER)
  return {
    windows,
    // A window that was sent nothing yields undefined, which is how a test sees that it was left
    // out.
    takePayloads: () => windows.map((page) => page.webContents.received(SYNC).at(-1)),
  }
}

test('a window has one entry, which keeps its place and ends with the window', async () => {
  const [first, second] = [openPage(), openPage()]
  await ask(first, SUBSCRIBE, stream(1))
  await ask(second, SUBSCRIBE, stream(2))
  await ask(first, SUBSCRIBE, stream(3))
  const kept = { browserWindowId: first.id, streamData: stream(3) }
  expect(await ask(first, LIST_SUBSCRIBERS)).toMatchObject([kept, { streamData: stream(2) }])
  second.close()
  expect(await ask(first, LIST_SUBSCRIBERS)).toEqual([kept])
})

test.each([
  ['a paused leader', true, [100, 103.5, 98.5, 100, 101]],
  ['a playing leader, and the time that the request took', false, [102, 105.5, 100.5, 102, 103]],
])('followers of a recording get their own time from %s', async (_name, paused, times) => {
  const streams = [LEADER, stream(2), stream(2, true), stream(3, true), REPLAY_TIMING]
  const { takePayloads } = await openSubscribers(...streams)
  // Two seconds pass while the document is fetched. A playing leader has moved on by then, so each
  // time in the second row is 2 higher.
  fetchDocument.mockImplementation(async () => {
    vi.advanceTimersByTime(2000)
    return Response.json(DOCUMENT)
  })

  await ask(openPage(), SYNC, LEADER, { currentTime: 100, paused })
  expect(takePayloads()).toMatchObject(
    times.map((currentTime) => ({ currentTime, sessionStartOffset: '900' })),
  )
  expect(fetchDocument.mock.lastCall).toMatchObject([
    expect.stringMatching(/\/api\/v1\/meetings\/12\/sessions\/34$/),
    { headers: { 'x-requested-with': 'com.ravelton.app' } },
  ])
})

// Latency goes the other way: 20 - 1.5 - 2 = 16.5 for channel 2, and 20 - 1.5 + 4.5 = 23 for live
// timing. Channel 9 isn't in the document, so it is told of the sync without a latency.
test('a live sync gives each follower its latency, and leaves replay timing out', async () => {
  const { takePayloads } = await openSubscribers(stream(2), stream(9), LIVE_TIMING, REPLAY_TIMING)
  await ask(openPage(), LIVE_SYNC, LEADER, { currentTime: 5 }, 20)
  expect(takePayloads()).toMatchObject([
    { isLive: true, liveLatency: 16.5 },
    { isLive: true, liveLatency: undefined },
    { isLive: true, liveLatency: 23 },
    undefined,
  ])
})

test('a sync whose document comes late steers nothing once there is a newer one', async () => {
  const { windows } = await openSubscribers(stream(2))
  const late = Promise.withResolvers<Response>()
  // Meant for the older request, which is started without being awaited. The live sync after it
  // gets its document at once and overtakes it.
  fetchDocument.mockReturnValueOnce(late.promise)
  const older = ask(openPage(), SYNC, LEADER, { currentTime: 100, paused: true })
  await ask(openPage(), LIVE_SYNC, LEADER, { currentTime: 5 }, 20)
  late.resolve(Response.json(DOCUMENT))
  // The overtaken caller still gets its document; just the payload to the followers is dropped.
  expect(await older).toMatchObject({ session_start: '900' })
  expect(windows[0]?.webContents.received(SYNC)).toMatchObject([{ isLive: true }])
})

test.each<[string, () => Promise<Response>]>([
  ['is refused', async () => Response.json(DOCUMENT, { status: 404 })],
  ['is no JSON', async () => new Response('<html>')],
  ['never comes', () => new Promise(() => {})],
])('when the document %s, followers go to the time of the leader', async (_name, answer) => {
  const { takePayloads } = await openSubscribers(stream(2))
  fetchDocument.mockImplementation(answer)
  const reply = ask(openPage(), SYNC, LEADER, { currentTime: 100, paused: true })
  // Longer than the request's time limit, so that the answer that never comes is given up.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await reply).toBeUndefined()
  expect(takePayloads()).toMatchObject([{ currentTime: 100, diff: undefined }])
})

test('requests without the keys of a session fail before anything is fetched', async () => {
  await expect(ask(openPage(), SYNC, { ...LEADER, sessionKey: '' }, {})).rejects.toThrow(
    'streamData.{meetingKey, sessionKey} is required',
  )
  await expect(ask(openPage(), GET_SYNC_DATA, '', '34')).rejects.toThrow('are required')
  expect(fetchDocument).not.toHaveBeenCalled()
})

test("live timing is steered, less the feed's own latency, only while no timing window does that", async () => {
  const page = await connectPage()
  const config = {} as EngineFeedConfig
  await page.command({ type: 'start-live', config })
  // Empties the record, so that the start command doesn't show up in the lists compared below.
  engine.takeCommands()
  const systemTime = Date.now()
  const running = { paused: false, speed: 1, systemTime, startTime: 0 }
  await engine.emit(
    { type: 'snapshot', epoch: 0, state: {} },
    { type: 'delay', delayMs: 1000 },
    { type: 'status', status: { mode: 'live', connected: true, buffering: false } },
    // The least delay is 1800 ms, so the feed itself is 700 ms late.
    {
      type: 'clock',
      clock: { ...running, mode: 'live', offset: systemTime - 2500 },
      legacyClock: {} as LiveTimingClock,
    },
  )
  async function lead(leader: SyncStream) {
    await ask(page.window, LIVE_SYNC, leader, { currentTime: 5 }, 20)
    return engine.takeCommands()
  }

  // Live timing should be 20 - 1.5 + 4.5 = 23 s behind. The feed accounts for 700 ms of that,
  // which leaves 22,300 ms to add.
  expect(await lead(LEADER)).toEqual([{ type: 'set-user-delay', series: 'f1', delayMs: 22_300 }])
  expect(await lead(LIVE_TIMING)).toEqual([])
  // A sync of a recording must leave the delay of live timing alone.
  await ask(page.window, SYNC, LEADER, { currentTime: 5, paused: true })
  expect(engine.takeCommands()).toEqual([])
  await openSubscribers(LIVE_TIMING)
  expect(await lead(LEADER)).toEqual([])
})
