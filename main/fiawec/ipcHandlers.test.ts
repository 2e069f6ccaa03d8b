/*
 * Runs the real IPC handlers, ingest and hub client against a simulated provider and checks what
 * reaches the store and the pages. A test opens a page that subscribes, which starts the ingest,
 * then sends laps or faults through the weekend's control. Network traffic takes real time and has
 * to be waited for, while discovery and publishing happen only when the fake clock is advanced. A
 * test therefore first waits for data to arrive and then advances the clock to have it published.
 */
import { setImmediate } from 'node:timers/promises'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { FIAWECLiveTimingState } from '../../shared/fiawec/state.ts'
import { FIAWECLiveTimingChannel as Channel } from '../../shared/ipc/fiawecLiveTiming.ts'
import { UniversalLiveTimingChannel } from '../../shared/ipc/universalLiveTiming.ts'
import { joinRemovers } from '../../shared/remover.ts'
import { services } from '../../shared/services.ts'
import { ask, handledChannels, openPage } from '../../test/support/fakeElectron.ts'
import { waitFor } from '../../test/support/waitFor.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import * as store from '../liveTiming/universalStore.ts'
import { registerFIAWECLiveTimingIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.setConfig({ testTimeout: 30_000 })

// The provider is the weekend's, in real time. Only the service's ticks and its clock are faked.

const service = 'fiawecTiming'
let weekend: Weekend

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0 })
  Object.assign(services, weekend.services)
  // The request rules read the services' addresses when they are imported.
  const { registerNetworkInterceptors } = await import('../network/interceptors.ts')
  return registerNetworkInterceptors()
})
afterAll(() => weekend.stop())

beforeEach(async () => {
  // Timeouts stay real, so network traffic and the hub client's reconnect delays go on by
  // themselves. `Date` is faked along with the intervals because snapshots are stamped and looked
  // up by it.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  // The calls are recorded for `waitForLog`, and clearing them keeps an earlier test's lines from
  // satisfying a wait.
  for (const level of ['info', 'warn'] as const)
    vi.spyOn(console, level).mockReturnValue().mockClear()
  await weekend.control.listFIAWECSession(true)
  await weekend.control.clearRequests()
  // The store outlives a test, so its state and delay are reset.
  store.setUniversalLiveTiming('fiawec', {})
  store.setUniversalLiveTimingDelay('fiawec', 0)
  const remove = joinRemovers(
    store.registerUniversalLiveTimingIPCHandlers(),
    registerFIAWECLiveTimingIPCHandlers(),
  )
  // Vitest runs this after each test. Removing the handlers stops the ingest, and the wait for the
  // hub to empty keeps its connection out of the next test.
  return async () => {
    remove()
    await weekend.control.clearFaults()
    await waitForSubscribers(0)
    expect(handledChannels()).toEqual([])
    vi.useRealTimers()
  }
})

const published = (): Partial<FIAWECLiveTimingState> => store.getUniversalLiveTiming('fiawec') ?? {}
/**
 * A new page holds no revisions and so gets full laps. The result is undefined once no session is
 * followed.
 */
const lapsOfLeader = async () => (await ask(openPage(), Channel.GET_LAP_TIME_SERIES))[0]?.laps

test('a delayed window still gets the last minutes of a session that has ended', async () => {
  await follow()
  // One publish interval, which puts the state before the lap on show while there is no delay yet.
  vi.advanceTimersByTime(200)
  store.setUniversalLiveTimingDelay('fiawec', 250_000)
  await sendLap(70)
  vi.advanceTimersByTime(200)

  await weekend.control.listFIAWECSession(false)
  // The first poll that misses the session isn't enough to end it, so its model still answers. The
  // second one tears it down.
  await runDiscoveryTick()
  expect(await lapsOfLeader()).toBeDefined()
  await runDiscoveryTick()
  await waitForLog('info', 'ended, tearing down')
  expect(await lapsOfLeader()).toBeUndefined()
  // Lap 70 takes 93,000 + 70 ms. Only about 40 seconds have passed since it was sent, well short
  // of the delay of 250.
  expect(lastLapShown()).not.toBe(93_070)
  // The lap is now some 290 seconds old, past the delay, and the ring still holds it although its
  // session is gone.
  vi.advanceTimersByTime(250_000)
  expect(lastLapShown()).toBe(93_070)
})

test('a burst of batches is published once, with its last change', async () => {
  const page = await follow()
  vi.advanceTimersByTime(200)
  // Forgets what was sent while connecting, so that only the burst is counted.
  page.webContents.sent.length = 0
  for (const lapNumber of [71, 72, 73]) await sendLap(lapNumber)
  // Five publish intervals pass. The first takes the one snapshot, and the others find the same
  // state due and send nothing.
  vi.advanceTimersByTime(1000)
  expect([page.webContents.sent.length, lastLapShown()]).toEqual([1, 93_073])
})

test('a window that holds the laps gets only those of a car that has driven another', async () => {
  const page = await follow()
  const held = (await ask(page, Channel.GET_LAP_TIME_SERIES)).map((car) => car.lapsRevision)
  await sendLap(75)
  const [leader, ...others] = await ask(page, Channel.GET_LAP_TIME_SERIES, held)
  expect(leader?.laps).toEqual(await lapsOfLeader())
  // The other 19 cars are still listed, but with empty laps, as their held revisions are current.
  expect(others.map(({ laps }) => laps.length)).toEqual(Array(19).fill(0))
})

test('a lost hub is connected anew from a fresh bootstrap, and no lap is lost', async () => {
  await follow()
  await sendLap(74)
  // The hub client reconnects by itself after the cut, but the bootstrap that the rejoin needs is
  // refused once, so the connection is given up.
  await weekend.control.addFault({
    service,
    path: 'bootstrap',
    type: 'refuse',
    status: 503,
    times: 1,
  })
  await weekend.control.addFault({ service, path: 'stream', type: 'cut', times: 0 })
  await waitForLog('warn', 'rejoin failed')
  // This tick finds the session without a connection and builds a new one.
  await runDiscoveryTick()
  await waitForSubscribers(1)
  vi.advanceTimersByTime(200)

  expect(lastLapShown()).toBe((await weekend.control.getTruth()).cars[0]?.lastLapMs)
  expect((await lapsOfLeader())?.at(-1)).toMatchObject({ lapNumber: 74 })
  // A rejoin doesn't fetch the track map, so positions depend on what the new model took over from
  // the old one.
  expect(published().positions).toHaveLength(20)
})

test('a discovery that outlasts the last window connects to nothing', async () => {
  // Holds the discovery between its bootstrap and its connection to the hub.
  await weekend.control.addFault({ service, path: 'track-map', type: 'stall' })
  const page = openPage()
  await ask(page, UniversalLiveTimingChannel.SUBSCRIBE, 'fiawec')
  await waitFor('the request', async () => (await requestsFor('track-map')).length > 0)
  // The last subscriber leaves, which stops the ingest while its request is still pending.
  page.close()
  await weekend.control.clearFaults()

  await follow()
  // The one negotiation belongs to the second ingest; the first saw that it was stopped and didn't
  // connect.
  expect(await requestsFor('negotiate')).toHaveLength(1)
})

/**
 * The log line comes once the hub group is joined, so batches sent after this reach the model.
 */
async function follow() {
  const page = openPage()
  await ask(page, UniversalLiveTimingChannel.SUBSCRIBE, 'fiawec')
  await waitForLog('info', 'connected to session')
  return page
}

async function sendLap(lapNumber: number): Promise<void> {
  const [leader] = await ask(openPage(), Channel.GET_LAP_TIME_SERIES)
  // Each lap number has its own time, such as 93,071 ms for lap 71, by which a published state can
  // be recognised.
  const view = { pid: leader?.pid, lapNumber, lapTimeMillis: 93_000 + lapNumber }
  await weekend.control.sendFIAWECBatch([{ channel: 'laps', view }])
  await waitFor('the lap', async () => (await lapsOfLeader())?.at(-1)?.lapNumber === lapNumber)
}

/** Returns when the service has read the schedule, so that the next tick isn't skipped. */
async function runDiscoveryTick(): Promise<void> {
  const read = vi.spyOn(Response.prototype, 'json').mockClear()
  vi.advanceTimersByTime(20_000)
  await waitFor('the schedule', () => read.mock.settledResults[0]?.type === 'fulfilled')
  // Lets the code that awaits the schedule finish, since a discovery still marked as running would
  // skip the next tick.
  await setImmediate()
  read.mockRestore()
}

function lastLapShown() {
  return published().session?.participants[0]?.lastLap?.timeMilliseconds
}

function requestsFor(path: string) {
  return weekend.control.getRequests({ service, path })
}

function waitForLog(level: 'info' | 'warn', text: string) {
  // Any call since the start of the test counts, so a text logged earlier ends the wait at once.
  return waitFor(text, () => String(vi.mocked(console[level]).mock.calls).includes(text))
}

function waitForSubscribers(count: number) {
  return waitFor('the hub', async () => (await weekend.control.countFIAWECSubscribers()) === count)
}
