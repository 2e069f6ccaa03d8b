/*
 * Connects fake pages to the host and checks both ends: the events each page receives and the
 * commands the engine is sent. Every test starts with a live feed that is connected and no longer
 * buffering. `takeEvents` and `takeCommands` empty what they return, so a bare call drops earlier
 * traffic and the next one covers just the step under test. Timers are moved by hand, which lets
 * the tests cross the grace period and the query timeout.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { LTEngineChannel } from '../../../shared/ipc/ltEngine.ts'
import type { PageEngineCommand } from '../../../shared/liveTiming/engineProtocol.ts'
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import { ask, openPage } from '../../../test/support/fakeElectron.ts'
import { connectPage, engine, startHost } from '../../../test/support/hostRig.ts'
import { linePatchAt, patchAt, STATE_WITH_DRIVER } from '../../../test/support/patches.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

const emitDelta = (...patches: LiveTimingPatch[]) =>
  engine.emit({ type: 'delta', epoch: 0, patches })

// The start command is taken out here so that the tests find only their own commands. The status
// ends the buffering, so that what they emit is shown without delay.
beforeEach(async () => {
  await startHost()
  const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
  await (await connectPage()).command({ type: 'start-live', config })
  engine.takeCommands()
  await engine.emit({ type: 'status', status: { connected: true, buffering: false } })
})

test('a subscription is told at once what is held, also when that is nothing', async () => {
  // This series has never had an event, so the greeting is built from the empty view. The clock
  // and delay events carry undefined values, which `toEqual` treats as absent.
  const page = await connectPage({ series: 'other', topics: ['TimingData'] })
  const common = { id: 'a', series: 'other' }
  expect(page.takeEvents()).toEqual([
    { ...common, type: 'snapshot', epoch: 0, state: {} },
    { ...common, type: 'clock' },
    { ...common, type: 'delay' },
    { ...common, type: 'status', status: { connected: false, buffering: false } },
  ])

  const progress = { type: 'load-progress', phase: 'process', fraction: 0.5 } as const
  await engine.emit(progress)
  // The first three greeting events are the snapshot, clock and delay. Progress comes last, and
  // only when some is held.
  expect((await connectPage({})).takeEvents().slice(3)).toMatchObject([
    { type: 'status' },
    progress,
  ])
})

test('a subscription hears only its series and its topics, and nothing of a past epoch', async () => {
  await engine.emit({ type: 'snapshot', epoch: 0, state: STATE_WITH_DRIVER })
  const page = await connectPage({ topics: ['TimingData', 'LapCount'] })
  const other = await connectPage({ series: 'other' })
  expect(page.view.state).toEqual({ TimingData: STATE_WITH_DRIVER.TimingData })
  page.takeEvents()
  other.takeEvents()

  // One delta out of four gets through. The first has no wanted topic, the second is cut to its
  // lap count, the third has an epoch that isn't current, and the last comes after the
  // unsubscribe.
  const lapCount = patchAt(2, 'LapCount', { CurrentLap: 2 })
  await emitDelta(patchAt(1, 'Heartbeat'))
  await emitDelta(patchAt(2, 'Heartbeat'), lapCount)
  await engine.emit({ type: 'delta', epoch: 7, patches: [lapCount] })
  await page.send({ type: 'unsubscribe', id: 'a' })
  await emitDelta(lapCount)
  expect(page.takeEvents()).toMatchObject([{ type: 'delta', patches: [lapCount] }])
  expect(other.takeEvents()).toEqual([])
})

test('a live clock is sent again only when it has left the line of the last one sent', async () => {
  const page = await connectPage({})
  const emitClock = (atMs: number, offset: number, trackTime = offset, liveTimingStartTime = 3) =>
    engine.emit({
      type: 'clock',
      clock: {
        mode: 'live',
        paused: false,
        speed: 1,
        systemTime: 9000 + atMs,
        offset,
        startTime: 0,
      },
      legacyClock: {
        paused: false,
        speed: 1,
        startTime: 9000 + atMs,
        systemTime: 9000 + atMs,
        delay: trackTime - liveTimingStartTime,
        trackTime,
        liveTimingStartTime,
      },
    })
  page.takeEvents()
  // Drift is measured from the last clock sent, not the last one received. At 100 ms the line from
  // 5000 gives 5100, and 5112 is close enough to skip. At 200 ms it gives 5200, and 5224 is sent
  // although it strayed only 12 more.
  await emitClock(0, 5000)
  await emitClock(100, 5112)
  await emitClock(200, 5224)
  // The offset fits the line from 5224, but the track time is 5300 where 5324 was due, so the
  // older clock alone can cause a send.
  await emitClock(300, 5324, 5300)
  await emitClock(400, 5424, 5424, 4)
  // Both clocks continue the line of the one sent at 400 ms, so this one is left out.
  await emitClock(500, 5524, 5524, 4)
  const sent = page.takeEvents().map((event) => event.type === 'clock' && event.clock?.offset)
  expect(sent).toEqual([5000, 5224, 5324, 5424])
})

test("a driver's window hears when its record or the car data change, and only then", async () => {
  const page = await connectPage({ driver: '1' })
  expect(page.takeEvents()).toMatchObject([{ timing: undefined, carData: [] }])
  await engine.emit({ type: 'snapshot', epoch: 0, state: STATE_WITH_DRIVER })
  expect(page.takeEvents()).toMatchObject([{ timing: { driver: { Tla: 'ONE' } } }])

  // `Position` isn't a topic that timing is read from, and the other driver's new position leaves
  // this driver's record equal, so neither is reported.
  await emitDelta(patchAt(1, 'Position'), linePatchAt(1, '2', { Position: '2' }))
  expect(page.takeEvents()).toEqual([])

  const [Utc, Car] = ['2025-07-06T14:00:00Z', { Channels: { 2: 300 } }]
  // Another driver's lap still counts here, because the overall fastest lap is part of each
  // driver's record.
  await emitDelta(linePatchAt(2, '2', { BestLapTime: { Value: '1:30.000' } }))
  await emitDelta(patchAt(3, 'CarData', { Entries: [{ Utc, Cars: { 1: Car } }] }))
  const timing = { overallFastestLapTime: '1:30.000' }
  expect(page.takeEvents()).toMatchObject([
    { timing, carData: [] },
    { timing, carData: [{ Utc, Car }] },
  ])
})

test('the engine looks ahead for all windows at once, and each gets its own part', async () => {
  const near = await connectPage({ lookahead: { windowMs: 1800, topics: ['TrackStatus'] } })
  const far = await connectPage({ lookahead: { windowMs: 5000, topics: ['Position'] } })
  near.takeEvents()
  const own = patchAt(2800, 'TrackStatus')
  const tooEarly = patchAt(2801, 'TrackStatus')
  const patches = [patchAt(2000, 'Position'), own, tooEarly]
  // For the near window the limit is 1000 + 1800 = 2800. The patch at 2800 is just inside, the one
  // at 2801 waits, and `Position` was never asked for.
  await engine.emit({ type: 'slice', epoch: 0, playheadTs: 1000, horizonTs: 6000, patches })
  // The engine's epoch 0 reaches the page as 1, so pages see the host's own numbering. The horizon
  // is cut from 6000 to the window's limit.
  expect(near.takeEvents()).toMatchObject([{ epoch: 1, horizonTs: 2800, patches: [own] }])

  // The engine doesn't send a patch again when it comes into the shorter window.
  await engine.emit({ type: 'slice', epoch: 0, playheadTs: 1500, horizonTs: 6500, patches: [] })
  // The slice is empty, but the limit has moved to 1500 + 1800 = 3300, which releases the patch at
  // 2801.
  expect(near.takeEvents()).toMatchObject([{ horizonTs: 3300, patches: [tooEarly] }])

  far.window.close()
  near.window.webContents.navigate('http://localhost:10101/main_window')
  // The union takes the longest window and the sorted topics of all requests. It grows when the
  // far window joins, shrinks when that closes, and becomes undefined when the last page navigates
  // away.
  expect(engine.takeCommands()).toMatchObject([
    { request: { windowMs: 1800, topics: ['TrackStatus'] } },
    { request: { windowMs: 5000, topics: ['Position', 'TrackStatus'] } },
    { request: { windowMs: 1800, topics: ['TrackStatus'] } },
    { type: 'set-lookahead', request: undefined },
  ])
})

test('a radio feed runs from its first subscriber to its last, also in a new engine', async () => {
  const [first, second] = [await connectPage(), await connectPage()]
  const radio = { sessionKey: '9', config: { f1rvAPIEndpoint: '', appVersion: '1' } }
  // Both pages use the id `r`, which must not clash, since ids belong to a page.
  for (const page of [first, second])
    await page.send({ type: 'radio-subscribe', id: 'r', ...radio })
  await first.send({ type: 'radio-unsubscribe', id: 'r' })
  await engine.emit({ type: 'radio-status', sessionKey: '9', status: { connected: true } })
  expect(first.takeEvents()).toMatchObject([{ type: 'radio-snapshot' }])
  expect(second.takeEvents()).toMatchObject([{ type: 'radio-snapshot' }, { type: 'radio-status' }])
  // A single start for two subscribers, and no stop yet, because the second still listens.
  expect(engine.takeCommands()).toEqual([{ type: 'radio-start', ...radio }])

  await engine.crash()
  // A new engine knows of no radio feeds, so the host asks again for the open ones once it is
  // ready.
  await engine.emit({ type: 'ready' })
  second.window.close()
  // Closing a window releases the feed after a grace period, so the stop comes only when time has
  // passed.
  vi.advanceTimersByTime(30_000)
  expect(engine.takeCommands().slice(-2)).toMatchObject([radio, { type: 'radio-stop' }])
})

test('a page that reloads gets the transcriptions and the status that it had', async () => {
  const radio = { sessionKey: '9', config: { f1rvAPIEndpoint: '', appVersion: '1' } }
  const transcription = { driver_number: 8, transcription: 'Box', player_ts: 't', duration_ms: 9 }
  const said = { type: 'radio-transcription', sessionKey: '9', transcription } as const
  const status = { type: 'radio-status', sessionKey: '9', status: { connected: true } } as const
  const before = await connectPage()
  await before.send({ type: 'radio-subscribe', id: 'r', ...radio })
  // The same transcription is sent twice. The buffer ignores the repeat, so the page hears it
  // once.
  for (const event of [status, said, said]) await engine.emit(event)
  expect(before.takeEvents()).toMatchObject([{ transcriptions: [] }, status, said])

  before.window.close()
  // Four seconds is within the grace period. Subscribing again cancels the release, and even a
  // minute later the engine has been told of one start and no stop.
  vi.advanceTimersByTime(4000)
  const after = await connectPage()
  await after.send({ type: 'radio-subscribe', id: 'r', ...radio })
  vi.advanceTimersByTime(60_000)
  expect(after.takeEvents()).toMatchObject([{ transcriptions: [transcription] }, status])
  expect(engine.takeCommands()).toMatchObject([{ type: 'radio-start' }])

  // An explicit unsubscribe has no grace period: the stop goes out without any timer running.
  await after.send({ type: 'radio-unsubscribe', id: 'r' })
  expect(engine.takeCommands()).toMatchObject([{ type: 'radio-stop' }])
})

test("a page can't send the host's own commands, and its port outlives a malformed message", async () => {
  const page = await connectPage()
  for (const command of [{ type: 'set-tls-blocklist', spkiSha256: [] }, null]) {
    await page.send({ type: 'command', command: command as unknown as PageEngineCommand })
  }
  // A valid command after the two bad ones shows that the port still works. The exact match shows
  // that neither of those got through and that the host adds the series.
  await page.command({ type: 'replay-play' })
  expect(engine.takeCommands()).toEqual([{ type: 'replay-play', series: 'f1' }])
})

test('a telemetry query gets its own answer, or nothing after ten seconds', async () => {
  const query = () => ask(openPage(), LTEngineChannel.TELEMETRY, 'f1', 0, { kind: 'laps' })
  const answers = Promise.all([query(), query()])
  const result = { ingestedTs: 4200, catchingUp: false, drivers: [] }
  // The answers come out of order: `t2` is answered first, and `t1` only after its timer has given
  // it undefined. That late answer must change nothing.
  await engine.emit({ type: 'telemetry-result', requestId: 't2', result })
  vi.advanceTimersByTime(10_000)
  await engine.emit({ type: 'telemetry-result', requestId: 't1', result })
  expect(await answers).toEqual([undefined, result])
})
