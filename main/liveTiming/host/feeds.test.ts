/*
 * Tests the host from its two ends, with Electron faked: pages send commands and collect what they
 * are shown, while a scripted engine emits events, crashes and hands over the commands it was
 * sent. Most cases start a host, connect a page, start a feed and let playFeed bring it to life,
 * then disturb it. What counts is what a page sees and what the engine is asked to do.
 */
import { describe, expect, test, vi } from 'vitest'
import type { LiveTimingClock, SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { RelayFuseEvent } from '../../../shared/liveTiming/relay.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { forkedProcesses, handledChannels } from '../../../test/support/fakeElectron.ts'
import { connectPage, engine, startHost } from '../../../test/support/hostRig.ts'
import { patchAt } from '../../../test/support/patches.ts'

// Vitest hoists this above the imports, so the host's modules get the fake too.
vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

const config = { liveFeedSource: 'https://hub.test/signalr', f1LivetimingProxyBaseURL: '' }
/**
 * Commands leave out the series; the engine receives them with series 'f1'.
 */
const LIVE = { type: 'start-live', config } as const
const REPLAY = { type: 'start-replay', config, sessionPath: 'practice-1' } as const
const CONNECTED = { type: 'status', status: { connected: true, buffering: false } } as const

/**
 * The path identifies a session: the gate and FeedRun compare it to decide what may stay or be
 * carried over.
 */
const session = (Path: string) => ({ SessionInfo: { Path } })
const lap = (number: number) => ({ [number]: { ts: number, Value: `1:3${number}.000` } })
const WITH_LAPS = { ...session('practice-1'), LapTimeSeries: { 44: lap(1) } }

function clockEvent(change: Partial<SeriesClock>) {
  const clock = { speed: 1, paused: false, systemTime: Date.now(), offset: 0, startTime: 0 }
  // Without a trackTime the comparison in publish yields NaN, so no clock in these tests is
  // skipped as a continuation.
  const legacyClock = {} as LiveTimingClock
  return { type: 'clock', clock: { mode: 'live', ...clock, ...change }, legacyClock } as const
}

/** The engine takes up the feed that it was last asked for, and plays it. */
async function playFeed(state: F1LiveTimingState, clock: Partial<SeriesClock> = {}) {
  // Taking the commands also gets the launch ping answered. Until then the feed has no run and its
  // events are dropped.
  engine.takeCommands()
  // For a live feed the gate withholds the snapshot until the status arrives, and drops the clock
  // in between. A replay's events aren't gated this way.
  await engine.emit({ type: 'snapshot', epoch: 0, state }, clockEvent(clock), CONNECTED)
}

async function restartEngine() {
  await engine.crash()
  await engine.emit({ type: 'ready' })
}

describe('a new feed', () => {
  test.each([
    ['another session', LIVE, session('practice-2'), 'live'],
    ['the replay of the same session', REPLAY, session('practice-1'), 'replay'],
  ] as const)('of %s starts without the lap times of the last', async (_, start, state, mode) => {
    await startHost()
    const page = await connectPage({})
    const chart = await connectPage({ topics: ['LapTimeSeries'] })
    await page.command(LIVE)
    await playFeed(WITH_LAPS)

    // The first start had no token, so this isn't a renewal of one. The commands differ, and even
    // the live case gets a new feed.
    await page.command({ ...start, authToken: 'renewed' })
    await playFeed(state, { mode })
    expect([page.view.state, chart.view.state]).toEqual([state, {}])

    const patches = [patchAt(1, 'LapTimeSeries', { 1: lap(2) })]
    // The engine counts from epoch 0 again. The delta applies only because FeedRun shifts it by
    // the same offset as the snapshot.
    await engine.emit({ type: 'delta', epoch: 0, patches })
    expect(chart.view.state).toEqual({ LapTimeSeries: { 1: lap(2) } })
  })

  test("isn't mixed up with what the last one still had on its way", async () => {
    await startHost()
    const page = await connectPage({})
    await page.command(LIVE)
    await playFeed(session('practice-1'))

    await page.command(REPLAY)
    page.takeEvents()
    // The replay's ping is still unanswered here, so these events count as the live feed's last
    // ones.
    await engine.emit({ type: 'snapshot', epoch: 0, state: WITH_LAPS }, CONNECTED)
    expect(page.takeEvents()).toEqual([])
    await playFeed(session('race'))
    expect(page.view.state).toEqual(session('race'))
  })

  test('is not made for a window that asks for the running one, unless that has failed', async () => {
    await startHost()
    await (await connectPage()).command(LIVE)
    await playFeed(WITH_LAPS)

    const reopened = await connectPage({})
    await reopened.command(LIVE)
    expect([engine.takeCommands(), reopened.view.state]).toEqual([[], WITH_LAPS])

    const status = { connected: false, buffering: true, error: 'connection' } as const
    // An error status rules out reuse, so the same command now launches a feed.
    await engine.emit({ type: 'status', status })
    await reopened.command(LIVE)
    expect(engine.takeCommands()).toContainEqual({ ...LIVE, series: 'f1' })
  })

  test('is not made for a renewed token while connected, but the next engine gets that token', async () => {
    await startHost()
    const page = await connectPage()
    await page.command({ ...LIVE, authToken: 'refused' })
    // Nothing is connected yet, so a different token does start the feed anew.
    await page.command({ ...LIVE, authToken: 'first' })
    expect(engine.takeCommands().at(-1)).toMatchObject({ authToken: 'first' })
    await playFeed(WITH_LAPS)

    await page.command({ ...LIVE, authToken: 'renewed' })
    // The renewed token only replaced the stored start command, which is what a relaunch sends.
    expect(engine.takeCommands()).toEqual([])
    await restartEngine()
    expect(engine.takeCommands().at(-1)).toMatchObject({ authToken: 'renewed' })
  })

  test("that fails to load doesn't look as if it were loading to a window that opens", async () => {
    await startHost()
    await (await connectPage()).command(REPLAY)
    engine.takeCommands()
    const status = { mode: 'replay', connected: false, buffering: false, error: 'no-data' } as const
    await engine.emit(
      { type: 'load-progress', phase: 'process', fraction: 0.5 },
      { type: 'status', status },
    )
    expect((await connectPage({})).takeEvents().at(-1)).toMatchObject({ status })
  })
})

describe('after the engine has died', () => {
  test('a live feed goes on with its delay, its lookahead and the lap times so far', async () => {
    await startHost()
    const lookahead = { windowMs: 1800, topics: ['Position'] } as const
    const page = await connectPage({ lookahead })
    await page.command({ type: 'set-user-delay', delayMs: 5000 })
    await page.command(LIVE)
    await playFeed(WITH_LAPS)

    await engine.crash()
    expect(page.view.status).toMatchObject({ connected: false, bufferingPhase: 'connecting' })
    await engine.emit({ type: 'ready' })
    // A launch posts stop and ping first. The start command, lookahead and delay follow in this
    // order.
    expect(engine.takeCommands().slice(-3)).toMatchObject([
      LIVE,
      { type: 'set-lookahead', request: lookahead },
      { type: 'set-user-delay', delayMs: 5000 },
    ])
    // This snapshot has no lap times. FeedRun adds them from the last live state, since the path
    // is the same.
    await playFeed(session('practice-1'))
    expect(page.view.state).toEqual(WITH_LAPS)

    // A longer delay makes the feed fold anew, from what it has seen itself.
    const state = { ...session('practice-1'), LapTimeSeries: { 44: lap(2) } }
    await engine.emit({ type: 'snapshot', epoch: 1, state })
    // Lap 1 comes from the state before the crash, lap 2 from the new snapshot; the merge has to
    // keep both.
    expect(page.view.state.LapTimeSeries).toEqual({ 44: { ...lap(1), ...lap(2) } })
  })

  /** A replay at 60 s and four times the speed, whose engine dies a second later. The next has loaded it. */
  async function reloadReplay(paused: boolean) {
    await startHost()
    const page = await connectPage({})
    await page.command(REPLAY)
    await playFeed(WITH_LAPS, { mode: 'replay', paused, speed: 4, offset: 60_000 })
    // A running replay moves on by 1000 ms × 4, from 60 000 to 64 000. A paused one stays at 60
    // 000.
    vi.advanceTimersByTime(1000)

    await restartEngine()
    engine.takeCommands()
    await engine.emit({ type: 'load-progress', phase: 'download', fraction: 0 })
    // Loading time mustn't count: the place was noted at the crash, and the wait for a seek begins
    // only with the first snapshot.
    vi.advanceTimersByTime(3000)
    page.takeEvents()
    await playFeed(session('before the start'), { mode: 'replay' })
    return page
  }

  test.each([
    [true, [{ type: 'replay-pause' }, { rate: 4 }, { type: 'replay-seek', toTs: 60_000 }]],
    [false, [{ rate: 4 }, { type: 'replay-seek', toTs: 64_000 }]],
  ])('a replay (paused: %s) is next seen at its place, not at its start', async (paused, sent) => {
    const page = await reloadReplay(paused)
    expect(engine.takeCommands()).toMatchObject(sent)

    // The second snapshot ends the withholding. Of each type the latest event is published, in the
    // order of first arrival, and the delta is left out because it belongs to the state at the
    // start.
    await engine.emit(
      { type: 'delta', epoch: 0, patches: [patchAt(1, 'Heartbeat')] },
      clockEvent({ mode: 'replay', offset: 60_000 }),
      { type: 'snapshot', epoch: 1, state: WITH_LAPS },
    )
    // Had the seek's timer not been cancelled on arrival, it would publish the events a second
    // time here.
    await vi.runAllTimersAsync()
    expect(page.takeEvents()).toMatchObject([
      { type: 'snapshot', state: WITH_LAPS },
      { type: 'clock', clock: { offset: 60_000 } },
      CONNECTED,
    ])
  })

  test('a replay keeps its place when the next engine dies on the way there', async () => {
    const page = await reloadReplay(true)
    // The held status is still "connecting", because the connected one was withheld. So
    // suspendFeeds leaves the noted place alone instead of taking a new one.
    await restartEngine()
    await vi.runAllTimersAsync()
    expect(page.view.state).toEqual({})

    await playFeed(session('before the start'), { mode: 'replay' })
    expect(engine.takeCommands().at(-1)).toMatchObject({ toTs: 60_000 })
  })

  test('a replay whose place has the state of its start comes back without a second snapshot', async () => {
    const page = await reloadReplay(true)
    // With no second snapshot, the timer runs out after 1000 ms and publishes the withheld events
    // as they are.
    await vi.runAllTimersAsync()
    expect(page.view).toMatchObject({
      state: session('before the start'),
      status: CONNECTED.status,
    })
  })

  test('a feed that is stopped while there is no engine says so, and stays stopped', async () => {
    await startHost()
    const page = await connectPage({})
    await page.command(LIVE)
    // The third quick exit brings a pause, so there is no engine when the stop is sent. The
    // command is dropped, and the host reports the status itself.
    for (let crash = 0; crash < 3; crash++) await engine.crash()
    await page.command({ type: 'stop' })
    expect(page.view.status).toEqual({ connected: false, buffering: false })

    vi.runAllTimers()
    await engine.emit({ type: 'ready' })
    expect(engine.takeCommands()).toEqual([])
  })

  test('it starts again at once, but ever more slowly while it keeps dying', async () => {
    await startHost()
    async function pauseAfterLiving(livedMs: number): Promise<number> {
      vi.advanceTimersByTime(livedMs)
      const [dead, diedAt] = [engine.process, Date.now()]
      await engine.crash()
      // Without a pause the crash has already led to a new process. Otherwise the pending restart
      // is the timer to jump to.
      if (engine.process === dead) vi.advanceTimersToNextTimer()
      expect(engine.process).not.toBe(dead)
      return Date.now() - diedAt
    }

    const pausesMs = []
    for (const livedMs of [...Array(10).fill(100), 10_000]) {
      pausesMs.push(await pauseAfterLiving(livedMs))
    }
    // The first two exits are too few for a pause. Doubling 16 000 would give 32 000, which is
    // capped, and the last engine lived long enough to reset the pause.
    expect(pausesMs).toEqual([0, 0, 500, 1000, 2000, 4000, 8000, 16_000, 30_000, 30_000, 0])
  })
})

// With no crash there is a running process to kill; after three there is only a pending restart to
// cancel, and the last process ended by itself.
test.each([0, 3])(
  'a host that is stopped after %i crashes leaves nothing running',
  async (count) => {
    const stop = await startHost()
    for (let crash = 0; crash < count; crash++) await engine.crash()
    const forked = forkedProcesses.length

    stop()
    vi.runAllTimers()
    expect([forkedProcesses.length, handledChannels()]).toEqual([forked, []])
    expect(engine.process.isKilled).toBe(count === 0)
  },
)

// Fuse events are recorded without looking up a feed, so none has to be started. Of 201 events the
// first is discarded, which leaves `at` 2 to 201.
test('the last 200 fuse events are kept, also those of a feed that has been stopped', async () => {
  await startHost()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  for (let at = 1; at <= 201; at++) {
    await engine.emit({
      type: 'relay-fuse',
      event: { outcome: 'never-fired', at } as RelayFuseEvent,
    })
  }
  const events = (await import('../relayFuseEvents.ts')).getRelayFuseEvents()
  expect([events.length, events[0]?.at]).toEqual([200, 2])
})
