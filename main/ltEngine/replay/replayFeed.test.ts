/*
 * Plays a small recording through the whole engine, from the stubbed download to the events a
 * window would get. Loading runs in real time while the date and the intervals are faked, so a
 * test first waits for the load and then moves the playhead by advancing the timers. Positions are
 * in feed time, where the session starts at 15 minutes and the last patch lies at 21. The last
 * test fakes timeouts instead, to stall a download.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getCurrentTs, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { EngineProbe } from '../../../test/support/engineProbe.ts'

// A recording of a few lines, played on faked time. engine.weekend.test.ts plays a whole race.

const TRACK_START = Date.UTC(2025, 6, 6, 13, 45)
const MINUTE = 60_000

/**
 * Writes lines in the archive's form: the time of day, the JSON and a line break. The slice of the
 * ISO date turns 15 minutes into `00:15:00.000`.
 */
function file(...lines: [ts: number, data: object][]): string {
  const time = (ts: number) => new Date(ts).toISOString().slice(11, 23)
  return lines.map(([ts, data]) => `${time(ts)}${JSON.stringify(data)}\r\n`).join('')
}

/**
 * The drift is what the clock's start time is off by: an entry at `ts` puts feed time 0 at
 * TRACK_START plus `driftMs`.
 */
const clockAt = (ts: number, driftMs = 0): [number, object] => [
  ts,
  { Utc: new Date(TRACK_START + ts + driftMs).toISOString() },
]

/**
 * The first clock entry is 9 s off and must be passed over as stale, so the one at 10 minutes
 * gives the starting value. The one at 16 minutes moves it by 40 ms. The lap at 21 minutes comes
 * after the last status, so the recording runs on beyond `maxTs`.
 */
const FILES: Readonly<Record<string, string>> = {
  SessionStatus: file(
    [0, { Status: 'Inactive' }],
    [15 * MINUTE, { Status: 'Started' }],
    [20 * MINUTE, { Status: 'Ends' }],
  ),
  ExtrapolatedClock: file(clockAt(0, -9000), clockAt(10 * MINUTE), clockAt(16 * MINUTE, 40)),
  LapCount: file(
    [0, { CurrentLap: 1 }],
    [17 * MINUTE, { CurrentLap: 2 }],
    [21 * MINUTE, { CurrentLap: 3 }],
  ),
}

// `setImmediate` stays real, or waiting for a load would never end.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] }))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function startReplay(files = FILES, sessionPath = '2025/meeting/race') {
  vi.stubGlobal('fetch', async (url: string) => {
    // The file's name in the URL is the topic. One that isn't listed is answered with 500, which
    // thins the replay but doesn't stop it while other files can be had.
    const text = files[/(\w+)\.jsonStream$/.exec(url)?.[1] ?? '']
    return new Response(text, { status: text === undefined ? 500 : 200 })
  })
  const engine = new EngineProbe()
  const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
  engine.send({ type: 'start-replay', sessionPath, config })
  return engine
}

async function loaded(engine = startReplay()) {
  while (engine.status?.buffering) await new Promise(setImmediate)
  return engine
}

function seek(engine: EngineProbe, toTs: number) {
  engine.send({ type: 'replay-seek', toTs })
  vi.advanceTimersByTime(100)
}

/** Where a window that follows the latest clock believes the playhead to be. */
function shownTs(engine: EngineProbe): number {
  return getCurrentTs(engine.clock as SeriesClock)
}

test('a replay begins a minute before the start, at a speed that was set while it loaded', async () => {
  const engine = startReplay()
  engine.send({ type: 'replay-set-rate', rate: 4 })
  engine.send({ type: 'replay-pause' })
  // The speed set during the load is kept, but the pause is not: the clock below runs.
  await loaded(engine)

  expect(engine.events.slice(-6)).toMatchObject([
    { type: 'load-progress', phase: 'process', fraction: 1 },
    { type: 'snapshot', epoch: 0, state: { SessionStatus: { Status: 'Inactive' } } },
    { type: 'replay-bounds', minTs: 5 * MINUTE, maxTs: 20 * MINUTE, startWallClock: TRACK_START },
    {
      type: 'clock',
      clock: { offset: 14 * MINUTE, speed: 4, paused: false },
      legacyClock: { trackTime: TRACK_START + 14 * MINUTE },
    },
    { type: 'delay', delayMs: 0 },
    { type: 'status', status: { mode: 'replay', connected: true, buffering: false } },
  ])
  // 15 s at speed 4 are the 60 s from 14 minutes to the start at 15.
  vi.advanceTimersByTime(15_000)
  expect(engine.state.SessionStatus).toEqual({ Status: 'Started' })
})

test('it follows the drift of the session clock, and pauses by itself at the last patch', async () => {
  const engine = await loaded()
  // The playhead is now at 17 minutes, but the latest clock event dates from 16, where the drift
  // changed.
  vi.advanceTimersByTime(3 * MINUTE)
  expect(engine.clock).toMatchObject({ offset: 16 * MINUTE, startTime: TRACK_START + 40 })

  // Ten more minutes would lead to 27, but the playhead stops at 21. Plain playing sends no
  // snapshot, so the opening one is still the only one.
  vi.advanceTimersByTime(10 * MINUTE)
  expect(engine.clock).toMatchObject({ offset: 21 * MINUTE, paused: true })
  expect([engine.state.LapCount, engine.all('snapshot').length]).toEqual([{ CurrentLap: 3 }, 1])

  seek(engine, 16 * MINUTE)
  expect(engine.clock).toMatchObject({ offset: 16 * MINUTE, paused: true, startTime: TRACK_START })
})

test('a seek lands within the bounds, and starts an epoch unless it passes no patch', async () => {
  const engine = await loaded()
  engine.send({ type: 'replay-pause' })
  const landing = (toTs: number) => {
    seek(engine, toTs * MINUTE)
    return [
      (engine.clock?.offset ?? 0) / MINUTE,
      engine.state.LapCount?.CurrentLap,
      engine.last('snapshot')?.epoch,
    ]
  }
  // The landings build on each other. From 14 to 14.5 no patch is passed and the epoch stays 0;
  // the second seek to 18 moves nothing. 99 ends at the last patch, not at the `maxTs` of 20, and
  // -99 at the lower bound.
  expect([14.5, 18, 18, 99, -99].map(landing)).toEqual([
    [14.5, 1, 0],
    [18, 2, 1],
    [18, 2, 1],
    [21, 3, 2],
    [5, 1, 3],
  ])
})

test.each([
  ['has slept for an hour', 60 * MINUTE],
  ['has had its clock set back', -5 * MINUTE],
])('it goes on from where it was after the computer %s', async (_name, changeMs) => {
  const engine = await loaded()
  engine.send({ type: 'replay-set-rate', rate: 2 })
  // 30 s at speed 2 bring the playhead from 14 to 15 minutes.
  vi.advanceTimersByTime(30_000)
  // Changes the date without running the interval, so the next tick sees the whole jump at once.
  vi.setSystemTime(Date.now() + changeMs)
  vi.advanceTimersByTime(1000)
  // The tick that finds the change out doesn't move the playhead.
  expect(shownTs(engine)).toBe(15 * MINUTE + 2 * 900)
  expect([engine.state.LapCount, engine.all('snapshot').length]).toEqual([{ CurrentLap: 1 }, 1])
})

test("a seek to before the first moment holds the clock there with the state, and doesn't pause it", async () => {
  const engine = await loaded()
  // The seek itself plays 100 ms, so the times since it are 5100, 20_000, 20_100 and 25_100 ms.
  // Less the lead of 20_030, the last two give 70 and 5070, and the first two are still before the
  // start.
  seek(engine, 5 * MINUTE - 20_030)
  const readings = [5000, 14_900, 100, 5000].map((ms) => {
    vi.advanceTimersByTime(ms)
    return shownTs(engine) - 5 * MINUTE
  })
  expect([readings, engine.clock?.paused]).toEqual([[0, 0, 70, 5070], false])
})

// In the clock's case the only entry is the file's first, which counts as stale. The broken line
// is in a file the other cases don't have, and throws when it is parsed.
test.each<[string, error: string, files: typeof FILES, sessionPath?: string]>([
  ['no file can be had', 'connection', {}],
  ['the path leads out of the archive', 'connection', FILES, '../account'],
  ['the session never started', 'no-data', { ...FILES, SessionStatus: file([0, {}]) }],
  ['the clock never spoke', 'partial-data', { ...FILES, ExtrapolatedClock: file(clockAt(0)) }],
  ['a line is broken', 'load-failed', { ...FILES, ArchiveStatus: '00:00:00.000{\r\n' }],
])('when %s, the last word is the error "%s"', async (_name, error, files, sessionPath) => {
  const engine = await loaded(startReplay(files, sessionPath))
  // One more turn, so that an event sent after the error would be noticed.
  await new Promise(setImmediate)
  expect(engine.events.at(-1)).toMatchObject({ status: { error, connected: false } })
  expect(engine.all('snapshot')).toEqual([])
})

test('a load that another start replaces says nothing more', async () => {
  const engine = startReplay()
  const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
  engine.send({ type: 'start-replay', sessionPath: 'other', config })
  await loaded(engine)
  // The first load's opening report, and the second's with one more for each of its 26 files.
  expect(engine.all('load-progress').filter(({ phase }) => phase === 'download')).toHaveLength(28)
  // A single faked timer shows that only the second replay is ticking.
  expect([engine.all('snapshot').length, vi.getTimerCount()]).toEqual([1, 1])
})

test('a file that brings no bytes for 20 s fails the load, however long it has trickled', async () => {
  // Replaces the set faked before each test: timeouts are now advanced by hand, and the date is
  // real again.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let trickle: ReadableStreamDefaultController | undefined
  vi.stubGlobal('fetch', async (url: string, { signal }: RequestInit) => {
    if (!url.includes('LapCount')) return new Response('')
    // The stubbed fetch has to honour the signal itself; without this, the read would hang after
    // an abort.
    signal?.addEventListener('abort', () => trickle?.error(signal.reason))
    return new Response(new ReadableStream({ start: (controller) => (trickle = controller) }))
  })
  const engine = new EngineProbe()
  const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
  engine.send({ type: 'start-replay', sessionPath: 'race', config })

  // Three waits of 19 s make 57 s in all, yet no single gap reaches 20 s, so the load must still
  // be going on.
  for (let chunk = 0; chunk < 3; chunk++) {
    await vi.advanceTimersByTimeAsync(19_000)
    trickle?.enqueue(new Uint8Array([32]))
    // Lets the chunk be read before time moves on.
    await new Promise(setImmediate)
  }
  expect(engine.status?.error).toBeUndefined()
  await vi.advanceTimersByTimeAsync(20_000)
  expect((await loaded(engine)).status).toMatchObject({
    error: 'connection',
    errorDetail: { name: 'ArchiveStallError' },
  })
})
