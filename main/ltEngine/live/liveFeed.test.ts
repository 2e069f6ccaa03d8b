/*
 * Plays sessions through the engine against a scripted hub and a fake clock, so that each expected
 * lap or playhead can be worked out in seconds. A test starts the engine with startLive, pushes
 * messages with sendMessage or driveLaps, lets time pass with wait, and then reads the events that
 * EngineProbe has gathered. The shared hub object holds the connections made so far and the answer
 * to the next subscription; sendMessage talks to the newest connection. With a lap a second from
 * time zero, lap n is sent at n - 1 s, so a playhead at 3 s shows lap 4.
 */
import { deflateRawSync } from 'node:zlib'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { EngineFeedConfig } from '../../../shared/liveTiming/engineProtocol.ts'
import { emptyEngineView, reduceSliceEvent } from '../../../shared/liveTiming/engineView.ts'
import { DEFAULT_LIVE_TIMING_SOURCE } from '../../../shared/liveTiming/sources.ts'
import { EngineProbe } from '../../../test/support/engineProbe.ts'

// These tests need exact times and waits of minutes, so the hub client is a script here and time is
// faked. engine.weekend.test.ts meets a real hub.

/** The server's clock runs an hour behind ours. */
const SKEW_MS = 3_600_000
/**
 * A message stamped with this and delivered at once measures a latency of exactly SKEW_MS, so the
 * playhead comes out as this time less the delay.
 */
const serverNow = () => Date.now() - SKEW_MS

class ScriptedConnection {
  state = 'Disconnected'
  feed = (_topic: string, _data: unknown, _time: string) => {}
  reconnecting = () => {}
  reconnected = () => {}
  close = () => {}

  constructor(readonly url: string) {}

  /**
   * The event name is ignored and one handler is kept, so a second registration would replace the
   * first.
   */
  on = (_event: string, handler: typeof this.feed) => (this.feed = handler)
  onreconnecting = (handler: () => void) => (this.reconnecting = handler)
  onreconnected = (handler: () => void) => (this.reconnected = handler)
  onclose = (handler: () => void) => (this.close = handler)
  /**
   * Looks the answer up at the time of the call, so a test can change it between two attempts on
   * connections that exist already.
   */
  invoke = () => hub.answer()

  async start() {
    this.state = 'Connected'
  }

  /**
   * Calls the close handler too, so the subscription also hears of a close that it caused itself.
   */
  async stop() {
    this.state = 'Disconnected'
    this.close()
  }
}

const hub = {
  connections: [] as ScriptedConnection[],
  answer: async (): Promise<object> => ({}),
  get current() {
    return this.connections.at(-1) as ScriptedConnection
  },
}

// Vitest lifts this call above the imports, so the factory may run before hub has its value. Only
// the body of buildHubConnection touches hub, and that runs later, when an engine connects.
vi.mock('./hubConnection.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  buildHubConnection(url: string) {
    hub.connections.push(new ScriptedConnection(url))
    return hub.current
  },
}))

// Months count from zero, so the clock starts at 15:00 UTC on 6 July and the server's at 14:00.
// The connections and the answer are set anew because tests replace them.
beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2025, 6, 6, 15) })
  hub.connections = []
  hub.answer = async () => ({
    SessionInfo: { Path: 'race', _kf: true },
    LapCount: { CurrentLap: 0 },
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * The async variant also lets pending promises settle, so wait(0) is enough for a scripted answer
 * to arrive.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/**
 * Returns once the hub's first answer, if it gives one at once, has been taken in. A delay of 0
 * does not put the playhead at the newest message: the clock source holds it at least 1800 ms
 * back, unless the config names another minimum.
 */
async function startLive(
  delayMs = 0,
  liveFeedSource = DEFAULT_LIVE_TIMING_SOURCE,
  more: Partial<EngineFeedConfig> = {},
) {
  const engine = new EngineProbe()
  const config = { liveFeedSource, f1LivetimingProxyBaseURL: '', ...more }
  engine.send({ type: 'start-live', authToken: 'secret', config })
  engine.send({ type: 'set-user-delay', delayMs })
  await wait(0)
  return engine
}

/**
 * A positive ageMs backdates the message but delivers it now, which makes it a late one and also
 * adds a latency sample that is larger by that age.
 */
function sendMessage(topic: string, data: unknown, ageMs = 0) {
  hub.current.feed(topic, data, new Date(serverNow() - ageMs).toISOString())
}

/** A lap a second. */
async function driveLaps(first: number, last: number) {
  // Each lap is sent before its second passes, so on return the last lap is one second old.
  for (let CurrentLap = first; CurrentLap <= last; CurrentLap++) {
    sendMessage('LapCount', { CurrentLap })
    await wait(1000)
  }
}

const raceAnswer = (Path: string) => ({
  SessionInfo: { Path, Type: 'Race' },
  SessionStatus: { Status: 'Started' },
})
const lapDone = (lap: number) => ({
  Lines: { 7: { NumberOfLaps: lap, LastLapTime: { Value: `1:3${lap}.000` } } },
})
const lapsOf = ({ state }: EngineProbe) => Object.keys(state.LapTimeSeries?.[7] ?? {})

/**
 * nest(2) gives { Lines: { Lines: {} } }.
 */
function nest(levels: number): object {
  return levels > 0 ? { Lines: nest(levels - 1) } : {}
}

/**
 * Keeps the same connection and runs only its callbacks; the new subscription then asks hub.answer
 * again, so a test must set that beforehand.
 */
async function reconnect() {
  hub.current.reconnecting()
  hub.current.reconnected()
  await wait(0)
}

describe('the playhead', () => {
  test('catches up for the length of the delay, then stays that far behind the server', async () => {
    const engine = await startLive(5000)
    expect(engine.last('snapshot')).toMatchObject({
      epoch: 0,
      state: { SessionInfo: { Path: 'race' } },
    })

    // Two seconds after the first message the target still lies 3 s before it, so 1 - 3000 / 5000
    // = 0.4 of the delay has been caught up.
    await driveLaps(1, 2)
    expect(engine.status).toMatchObject({ bufferingPhase: 'catching-up', bufferingFraction: 0.4 })
    expect(engine.all('delta')).toEqual([])

    // At 8 s the playhead is at 3 s, the moment at which lap 4 was sent.
    await driveLaps(3, 8)
    expect(engine.status).toEqual({ mode: 'live', connected: true, buffering: false })
    expect(engine.clock?.offset).toBe(serverNow() - 5000)
    expect(engine.state.LapCount).toEqual({ CurrentLap: 4 })
    // One record comes with the hub's answer and one when playing starts, since the start time
    // then moves from the connect time to the first message. After that the drift is zero and the
    // record stays.
    expect(new Set(engine.all('clock').map((event) => event.legacyClock.systemTime)).size).toBe(2)
  })

  test('reaches the answer of a silent hub after the delay, and catches up with a first message', async () => {
    const engine = await startLive(0, undefined, { minEdgeDelayMs: 4000 })
    await wait(3900)
    expect(engine.status?.buffering).toBe(true)
    await wait(200)
    // Without a message the server's clock is unknown, so the silent playhead is counted on the
    // local clock.
    expect([engine.status?.buffering, engine.clock?.offset]).toEqual([false, Date.now() - 4000])

    // The first message, sent at 4.1 s, becomes the floor. Three seconds later the target is still
    // 1 s before it, so the feed buffers again and keeps showing the answer's lap 0.
    await driveLaps(1, 3)
    expect([engine.status?.bufferingPhase, engine.state.LapCount]).toEqual([
      'catching-up',
      { CurrentLap: 0 },
    ])
    // Now the target is exactly on the floor, which counts as playing and shows lap 1.
    await driveLaps(4, 4)
    expect([engine.status?.buffering, engine.state.LapCount]).toEqual([false, { CurrentLap: 1 }])
  })

  test('goes back with a snapshot and forward with a delta, and holds for a small step back', async () => {
    const engine = await startLive()
    await driveLaps(1, 20)
    const withDelay = async (delayMs: number) => {
      engine.send({ type: 'set-user-delay', delayMs })
      await wait(100)
      return [engine.state.LapCount?.CurrentLap, engine.last('snapshot')?.epoch]
    }
    // From 1800 to 2500 ms is 700 ms back, within the 750 ms of hysteresis, so the playhead holds
    // at lap 19 and no new epoch begins.
    expect(await withDelay(2500)).toEqual([19, 0])
    // At 20.2 s the playhead goes back to 8.2 s, where lap 9 is the newest; only a snapshot can
    // undo the later laps, hence epoch 1.
    expect(await withDelay(12_000)).toEqual([9, 1])
    expect(await withDelay(0)).toEqual([19, 1])
  })
})

describe('messages', () => {
  test('that come too late are folded once, and alike in a later refold', async () => {
    const engine = await startLive()
    await driveLaps(1, 10)
    // The playhead is at 8.2 s. The first message belongs to 1.5 s and the second to a time before
    // the session's first message, so both fall behind what has been folded already.
    sendMessage('LapCount', { CurrentLap: 2, TotalLaps: 50 }, 8500)
    sendMessage('TrackStatus', { Status: '4' }, 60_000)
    await wait(100)
    expect(engine.state.LapCount).toEqual({ CurrentLap: 2, TotalLaps: 50 })
    await driveLaps(11, 15)

    const folded = engine.all('delta').flatMap(({ patches }) => patches.map(({ ts }) => ts))
    // At 15.1 s the playhead is at 13.3 s and has passed 14 laps; the two late messages make 16. A
    // late one folded twice would raise the count.
    expect(folded).toHaveLength(14 + 2)
    // Late patches must carry a ts that fits the order in which they were folded. The default sort
    // compares as text, which works because these times in milliseconds have equally many digits.
    expect(folded).toEqual(folded.toSorted())

    // This leads back to about 8.2 s, where the playhead stood when the late messages came.
    // Folding anew must again end with lap 2 on top of lap 9, as it did live.
    engine.send({ type: 'set-user-delay', delayMs: 7000 })
    await wait(100)
    expect(engine.last('snapshot')?.state).toMatchObject({
      LapCount: { CurrentLap: 2, TotalLaps: 50 },
      TrackStatus: { Status: '4' },
    })
  })

  test('without a time or with a broken payload are lost alone', async () => {
    const engine = await startLive()
    hub.current.feed('TrackStatus', { Status: '4' }, 'soon')
    sendMessage('Position.z', 'broken')
    await driveLaps(1, 3)
    // Compares the whole state, so a trace of either lost message would fail it. Lap 2 shows that
    // the messages after them still arrive.
    expect(engine.state).toEqual({ SessionInfo: { Path: 'race' }, LapCount: { CurrentLap: 2 } })
  })

  test.each<[string, payload: unknown]>([
    ['a list', []],
    ['nothing', null],
    ['a text', 'Lines'],
    ['nested too deeply to be copied', nest(3000)],
  ])('whose payload is %s leave their topic as it was', async (_name, payload) => {
    // The payload comes in by three ways: in the hub's answer, as a plain message between two good
    // ones, and compressed as car data.
    hub.answer = async () => ({ TimingData: payload, LapCount: { CurrentLap: 1 } })
    const engine = await startLive()
    sendMessage('TimingData', lapDone(1))
    sendMessage('TimingData', payload)
    sendMessage('CarData.z', deflateRawSync(JSON.stringify(payload)).toString('base64'))
    sendMessage('TimingData', { Lines: { 7: { NumberOfPitStops: 1 } } })
    await wait(3000)
    // Lap 1 was sent before the bad payload and the pit stop after it, so it may neither wipe what
    // stands nor block what follows.
    expect(engine.state.TimingData?.Lines?.[7]).toMatchObject({
      NumberOfLaps: 1,
      NumberOfPitStops: 1,
    })
    expect(engine.state.CarData).toBeUndefined()
  })

  test('reach the lookahead once each, though positions are put in among those it has passed', async () => {
    const engine = await startLive(5000)
    engine.send({ type: 'set-lookahead', request: { windowMs: 30_000, topics: ['LapCount'] } })
    for (let lap = 1; lap <= 9; lap++) {
      // Half a second old, it is inserted by its time and not at the end, which shifts the indexes
      // the lookahead counts by. A miscount would show as a lap sent twice or left out.
      sendMessage('Position.z', deflateRawSync('{}').toString('base64'), 500)
      await driveLaps(lap, lap)
    }
    const ahead = engine.all('slice').flatMap(({ patches }) => patches.map(({ data }) => data))
    expect(ahead).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9].map((CurrentLap) => ({ CurrentLap })))
  })

  test.each([
    ['of one moment', 200, [8, 9]],
    ['in the wrong order', 300, [9, 8]],
  ])("%s, ticks apart, both end up in a window's lookahead", async (_name, ageMs, laps) => {
    const engine = await startLive(5000)
    engine.send({ type: 'set-lookahead', request: { windowMs: 30_000, topics: ['LapCount'] } })
    await driveLaps(1, 7)
    // Lap 8 is stamped 7.0 s. Lap 9 is sent at 7.2 s, so an age of 200 ms gives it the same time
    // and 300 ms puts it at 6.9 s, before lap 8. The playhead ends at 2.3 s, so laps 4 and up lie
    // ahead.
    sendMessage('LapCount', { CurrentLap: 8 })
    await wait(200)
    sendMessage('LapCount', { CurrentLap: 9 }, ageMs)
    await wait(100)

    const { lookahead } = engine.all('slice').reduce(reduceSliceEvent, emptyEngineView())
    expect(lookahead.patches.map(({ data }) => data)).toEqual(
      [4, 5, 6, 7, ...laps].map((CurrentLap) => ({ CurrentLap })),
    )
  })
})

describe('the connection', () => {
  const connecting = {
    mode: 'live',
    connected: false,
    buffering: true,
    bufferingPhase: 'connecting',
  }

  test('shows as lost while the client mends it, and the playhead goes on', async () => {
    const engine = await startLive(5000)
    await driveLaps(1, 8)
    hub.current.reconnecting()
    // At 14 s the playhead is at 9 s and has passed lap 8, sent at 7 s before the loss.
    await wait(6000)
    expect(engine.status).toEqual(connecting)
    expect(engine.state.LapCount).toEqual({ CurrentLap: 8 })
  })

  test.each<[string, () => void]>([
    ['the client gives up', () => hub.current.close()],
    ['subscribing again fails', () => hub.current.reconnected()],
    ['the hub goes on to another session', () => sendMessage('SessionInfo', { Path: 'next' })],
  ])('is tried until it works when %s', async (_name, interrupt) => {
    const engine = await startLive()
    // Kept so that the working answer can come back after ten minutes of refusals.
    const { answer } = hub
    hub.answer = () => Promise.reject(new Error('refused'))
    interrupt()
    await wait(600_000)
    // Carries no attempt count: a connection that has worked is tried again without a limit being
    // shown.
    expect(engine.status).toEqual(connecting)

    hub.answer = answer
    await wait(10_000)
    expect(engine.status?.connected).toBe(true)
  })

  test.each<[string, hasWorked: boolean, message: string]>([
    ['the hub has never answered', false, 'refused'],
    ['the address has been blocked since', true, 'Request blocked.'],
    ['the sign-in has expired since', true, "Status code '401'"],
  ])('fails for good after ten attempts when %s', async (_name, hasWorked, message) => {
    // The address with its token stands in the error text, so that the check below can catch it
    // leaking into an event.
    const refuse = () => Promise.reject(new Error(`${message}: /signalrcore?authToken=secret`))
    if (!hasWorked) hub.answer = refuse
    const engine = await startLive()
    hub.answer = refuse
    if (hasWorked) hub.current.close()
    await wait(45_000)
    // Unlike a plain refusal, which the test above repeats for ten minutes, these two messages
    // bring in the limit even after the hub has worked.
    expect(engine.status).toEqual({ ...connecting, connectAttempt: 9, connectMaxAttempts: 10 })

    await wait(2000)
    expect(engine.status?.error).toBe('connection')
    expect(JSON.stringify(engine.events)).not.toContain('secret')
    expect(new Set(hub.connections.map(({ state }) => state))).toEqual(new Set(['Disconnected']))
    // Neither the tick nor another attempt may be left waiting after the final failure.
    expect(vi.getTimerCount()).toBe(0)
  })

  test('is not tried again after a stop between two attempts', async () => {
    hub.answer = () => Promise.reject(new Error('refused'))
    const engine = await startLive()
    engine.send({ type: 'stop' })
    await wait(60_000)
    expect(hub.connections).toHaveLength(1)
  })

  test('counts a "Subscribe" that stays unanswered for 20 s as a failed attempt', async () => {
    // This promise never settles, so only a timeout can end the attempt.
    hub.answer = () => new Promise(() => {})
    const engine = await startLive()
    await wait(19_900)
    expect(engine.status?.connectAttempt).toBe(1)
    await wait(300)
    expect(engine.status?.connectAttempt).toBe(2)
  })

  test.each([
    ['race', ['1', '2']],
    ['next', []],
  ])('that comes back to the session "%s" has the laps %j, played or not', async (Path, laps) => {
    hub.answer = async () => raceAnswer('race')
    const engine = await startLive(5000)
    sendMessage('TimingData', lapDone(1))
    // After 6 s the playhead is at 1 s and has passed lap 1. Lap 2, sent now, would be played only
    // 5 s later, so it is still waiting in the buffer when the connection comes back.
    await wait(6000)
    sendMessage('TimingData', lapDone(2))
    hub.answer = async () => raceAnswer(Path)
    await reconnect()
    // The new answer has no lap times, so the ones seen here can only have been carried over from
    // the earlier connection.
    expect(lapsOf(engine)).toEqual(laps)
  })

  test('is made anew when the hub goes on to another session', async () => {
    const engine = await startLive()
    sendMessage('SessionInfo', { Path: 'next' })
    await wait(2000)
    // The playhead reaches the new path after 1.8 s. The patches of that step are not sent on, so
    // the view keeps the old session until a new answer comes.
    expect([engine.status, engine.state.SessionInfo]).toEqual([connecting, { Path: 'race' }])

    // The next connection is made 5 s after the change was noticed, at about 6.8 s, which this
    // wait to 7 s just covers.
    hub.answer = async () => ({ SessionInfo: { Path: 'next' } })
    await wait(5000)
    expect(engine.last('snapshot')?.epoch).toBe(1)
    expect(engine.state).toEqual({ SessionInfo: { Path: 'next' } })
  })

  test("carries the token to the sport's own hub only", async () => {
    await startLive()
    await startLive(0, 'https://elsewhere.example/signalr')
    expect(hub.connections.map(({ url }) => url)).toEqual([
      `${DEFAULT_LIVE_TIMING_SOURCE}core?authToken=secret`,
      'https://elsewhere.example/signalrcore',
    ])
  })

  test('sends nothing more when it is stopped after a reconnect', async () => {
    const engine = await startLive()
    await reconnect()
    engine.send({ type: 'stop' })
    const sentCount = engine.events.length
    await wait(5000)
    // A second answer must not start a second tick timer, since stopping clears just one.
    expect([engine.events.length, vi.getTimerCount()]).toEqual([sentCount, 0])
  })

  test.each<[string, (answer: PromiseWithResolvers<object>) => void]>([
    ['comes', ({ resolve }) => resolve({})],
    ['fails', ({ reject }) => reject(new Error('stopped'))],
  ])('leaves nothing behind when it is stopped before the answer %s', async (_name, settle) => {
    const answer = Promise.withResolvers<object>()
    // Held open so that the stop comes between the question and its answer.
    hub.answer = () => answer.promise
    const engine = await startLive()
    engine.send({ type: 'stop' })
    settle(answer)
    await wait(0)
    expect(engine.events.at(-1)).toEqual({
      type: 'status',
      series: 'f1',
      status: { connected: false, buffering: false },
    })
    expect([hub.current.state, vi.getTimerCount()]).toEqual(['Disconnected', 0])
  })
})

describe('the relay', () => {
  // The two slashes at the end of the base address must not reach the request, as the first test
  // below checks.
  const RELAY = {
    relayEnabled: true,
    timelineEngineEnabled: true,
    liveTimingRelayBaseURL: 'https://relay.test//',
    relayMinBufferedEvents: 3,
  }
  // The delay of 15 s is long enough that playing after 3 s can only be the relay's doing.
  const startWithRelay = (more?: Partial<EngineFeedConfig>) =>
    startLive(15_000, undefined, { ...RELAY, ...more })
  const outcomes = (engine: EngineProbe) =>
    engine.all('relay-fuse').map(({ event }) => event.outcome)
  const relayed = (topic: string, data: unknown, originalTs: number) => ({
    topic,
    data,
    originalTs,
  })

  // Returns the mock so that a test can look at the requests; afterEach takes it out again.
  function answerWith(answer: (url: string, request: RequestInit) => Promise<Response> | Response) {
    const fetch = vi.fn(async (url: string, request: RequestInit) => answer(url, request))
    vi.stubGlobal('fetch', fetch)
    return fetch
  }

  test('lets the feed play at once, and loses no patch of the moment at which it ends', async () => {
    const engine = await startWithRelay()
    const ts = serverNow()
    const fetch = answerWith(() =>
      Response.json({
        keyframe: { ts: ts - 20_000, state: { SessionInfo: { Path: 'race' } } },
        patches: [
          relayed('TrackStatus', { Status: '2' }, ts - 14_000),
          relayed('TrackStatus', { Status: '4' }, ts - 5000),
          relayed('WeatherData', { AirTemp: '21' }, ts),
        ],
      }),
    )
    sendMessage('WeatherData', { AirTemp: '21' })
    sendMessage('WeatherData', { Rainfall: '1' })
    await driveLaps(1, 2)
    // Four messages, one more than the minimum, have come by now, and still nothing is requested.
    expect([engine.status?.bufferingPhase, fetch.mock.calls]).toEqual(['fuse', []])

    await driveLaps(3, 3)
    expect(fetch.mock.lastCall?.[0]).toBe(
      'https://relay.test/api/v1/backfill?path=race&delay=20&sub=none',
    )
    // Of five own messages only the air temperature is also in the backfill. The rainfall has the
    // same time as the backfill's last patch but differs from it, so it must be kept.
    expect(engine.last('relay-fuse')?.event).toMatchObject({ ok: true, ownDropped: 1, ownKept: 4 })
    // The playhead is 12 s before the connection, between the track status of -14 s and that of -5
    // s.
    expect([engine.status?.buffering, engine.state.TrackStatus]).toEqual([false, { Status: '2' }])
    await wait(12_500)
    expect(engine.state.WeatherData).toEqual({ AirTemp: '21', Rainfall: '1' })
  })

  test('after a cut keeps the earlier laps, and shows none before its time', async () => {
    hub.answer = async () => raceAnswer('race')
    // The first connection gets only two messages, too few to fire, so the reconnect closes its
    // fuse as never fired.
    const engine = await startWithRelay({ relayMinBufferedEvents: 4 })
    sendMessage('TimingData', lapDone(1))
    await wait(60_000)
    const ts = serverNow()
    sendMessage('TimingData', lapDone(2))
    await reconnect()

    answerWith(() =>
      Response.json({
        keyframe: { ts: ts - 17_000, state: raceAnswer('race') },
        patches: [relayed('TimingData', lapDone(2), ts), relayed('LapCount', {}, ts)],
      }),
    )
    await driveLaps(1, 4)
    // The playhead is 11 s before lap 2. That lap is known already from the old connection, but it
    // lies after the keyframe and must not be shown before the playhead gets there.
    expect([outcomes(engine), lapsOf(engine)]).toEqual([['never-fired', 'fused'], ['1']])
    await wait(12_000)
    expect(lapsOf(engine)).toEqual(['1', '2'])
  })

  test('gives the telemetry the laps from before the connection, joined to its own', async () => {
    const engine = await startWithRelay()
    const ts = serverNow()
    const carData = {
      Entries: [{ Utc: '2025-07-06T14:00:00Z', Cars: { 7: { Channels: { 2: 250 } } } }],
    }
    answerWith(() =>
      Response.json({
        keyframe: { ts: ts - 200_000, state: { ...raceAnswer('race'), TimingData: lapDone(1) } },
        patches: [
          relayed('CarData', carData, ts - 190_000),
          relayed('TimingData', lapDone(2), ts - 170_000),
          relayed('TimingData', lapDone(3), ts - 85_000),
          relayed('TimingData', lapDone(4), ts),
        ],
      }),
    )
    sendMessage('TimingData', lapDone(4))
    await driveLaps(1, 30)
    sendMessage('TimingData', lapDone(5))
    await driveLaps(31, 55)

    const query = { kind: 'laps' } as const
    engine.send({ type: 'telemetry-query', requestId: 't1', upToTs: serverNow(), query })
    // Lap 3 is the first with both its ends among the patches, at -170 s and -85 s. Lap 4 ends in
    // the backfill and in the feed's own message alike, yet may appear once only.
    expect(engine.last('telemetry-result')?.result).toMatchObject({
      catchingUp: false,
      drivers: [{ laps: [{ lap: 3 }, { lap: 4 }, { lap: 5 }] }],
    })
  })

  // The track status gives a leak away: it must be missing from the state after a failed backfill.
  const keyframe = { ts: 1, state: { TrackStatus: { Status: '5' } } }
  // Never answers and rejects only when the request is aborted, so its outcome depends on the
  // caller giving up.
  const stall = (_url: string, { signal }: RequestInit) =>
    new Promise<Response>((_, reject) =>
      signal?.addEventListener('abort', () => reject(signal.reason)),
    )

  test.each<[outcome: string, Parameters<typeof answerWith>[0]]>([
    ['http-error', () => new Response('', { status: 503 })],
    ['unreachable', stall],
    ['unreachable', () => new Response('<html>')],
    ['unreachable', () => Response.json({ keyframe, patches: [{ topic: 'LapCount' }] })],
    ['empty-backfill', () => Response.json({ keyframe, patches: [] })],
    [
      'insufficient-overlap',
      () => Response.json({ keyframe, patches: [relayed('LapCount', {}, 2)] }),
    ],
  ])('that ends in "%s" leaves the feed to start as without it', async (outcome, answer) => {
    answerWith(answer)
    const engine = await startWithRelay()
    await driveLaps(1, 14)
    // By 14 s each kind of failure must be over, with the phase no longer that of the fuse. The
    // target is then still 1 s before the first message.
    expect(engine.status?.bufferingPhase).toBe('catching-up')
    // At 23 s the playhead is at 8 s, the time of lap 9, just as it would be without a relay.
    await driveLaps(15, 23)
    expect([outcomes(engine), engine.status?.buffering, engine.state]).toEqual([
      [outcome],
      false,
      { SessionInfo: { Path: 'race' }, LapCount: { CurrentLap: 9 } },
    ])
  })

  test('says nothing more once the feed is stopped, except that it never fired', async () => {
    answerWith(stall)
    const asking = await startWithRelay()
    // Must come before the second start, because messages go to the newest connection. Thus the
    // first engine has a request open and the second has not received a message.
    await driveLaps(1, 3)
    const waiting = await startWithRelay()
    for (const engine of [asking, waiting]) engine.send({ type: 'stop' })
    await wait(0)
    expect([outcomes(asking), outcomes(waiting), vi.getTimerCount()]).toEqual([
      [],
      ['never-fired'],
      0,
    ])
  })
})

test('telemetry takes each lap count in once, also one that comes late behind a rewound playhead', async () => {
  const engine = await startLive()
  const count = (NumberOfLaps: number, ageMs = 0, car = '44') =>
    sendMessage('TimingData', { Lines: { [car]: { NumberOfLaps } } }, ageMs)
  const setDelay = async (delayMs: number) => {
    engine.send({ type: 'set-user-delay', delayMs })
    await wait(100)
  }
  const Channels = { 2: 250 }
  sendMessage('CarData', {
    Entries: [{ Utc: '2025-07-06T14:00:00Z', Cars: { 44: { Channels }, 1: { Channels } } }],
  })
  count(1, 0, '1')
  // The counts come at 0, 10, 20 and 30 s. Count 5 only marks where lap 6 begins, so lap 5 itself
  // is not expected in the result.
  for (let lap = 5; lap <= 8; lap++) {
    count(lap)
    await driveLaps(1, 10)
  }
  await setDelay(35_000)
  // Stamped 15.1 s, it is ahead of the playhead, rewound to 5.1 s, but behind the 38 s that
  // telemetry had reached before.
  count(2, 25_000, '1')
  await setDelay(0)
  // Stamped 32.2 s, while the playhead is back at about 38.4 s, so this one is late in the plain
  // sense.
  count(9, 8000)
  await driveLaps(1, 10)

  engine.send({
    type: 'telemetry-query',
    requestId: 't1',
    upToTs: serverNow(),
    query: { kind: 'laps' },
  })
  const laps = (...numbers: number[]) => ({ laps: numbers.map((lap) => ({ lap })) })
  // Arrays must match in length here, so a lap taken in twice would fail as well as a missing one.
  expect(engine.last('telemetry-result')?.result).toMatchObject({
    drivers: [laps(2), laps(6, 7, 8, 9)],
  })
})
