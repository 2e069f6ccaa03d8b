/*
 * Drives the engine through an `EngineProbe` against a simulated race weekend, and compares the
 * state it folds with the truth that the weekend's control gives for the same session time. The
 * tests share one running weekend, so they set their own starting point or fault, and the hooks
 * undo faults and hub delays. A test sends commands, polls the recorded events with `eventually`,
 * then asserts. Live playheads are wall-clock times, while those of a recording are feed times
 * that lie `FEED_LEAD_MS` above session time.
 */
import { afterAll, afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { diagnoseFeedError } from '../../shared/liveTiming/feedErrors.ts'
import { SERVICES_VARIABLE } from '../../shared/services.ts'
import type { EngineProbe } from '../../test/support/engineProbe.ts'
import { getSettledTruth, raceInState, raceInTruth } from '../../test/support/timingTruth.ts'
import { FEED_LEAD_MS, MINUTE_MS } from '../../weekend/session/calendar.ts'
import { ARCHIVE_REFUSALS } from '../../weekend/timing/refusals.ts'
import { startWeekend } from '../../weekend/weekend.ts'

const weekend = await startWeekend({ speed: 30 })
const { control, services } = weekend
const authToken = await control.issueToken()
const config = {
  liveFeedSource: `${services.liveTiming}/signalr`,
  f1LivetimingProxyBaseURL: services.f1LivetimingProxyBaseURL,
}

// The engine learns the sport's host when it is loaded.
vi.stubEnv(SERVICES_VARIABLE, JSON.stringify(services))
// A plain import would run before the stub, and modules cached by the imports above would be
// reused. So the cache is emptied first and the probe loaded last.
vi.resetModules()
const probes = await import('../../test/support/engineProbe.ts')
vi.setConfig({ testTimeout: 120_000 })

afterEach(() => Promise.all([control.clearFaults(), control.delayHubAnswers(0)]))
afterAll(() => weekend.stop())

const eventually = <Value>(check: () => Value) => vi.waitFor(check, { timeout: 90_000 })

describe('a running race', () => {
  beforeEach(() => control.moveSession('pitStop'))

  function startLive(token = authToken): EngineProbe {
    const engine = new probes.EngineProbe()
    engine.send({ type: 'start-live', authToken: token, config })
    return engine
  }

  const isRightAtPlayhead = (engine: EngineProbe) =>
    eventually(async () => {
      // Read anew at each try and before the first await, so state and clock belong to the same
      // moment although the playhead moves on.
      const { state, clock, status } = engine
      expect(status).toEqual({ mode: 'live', connected: true, buffering: false })
      const { sessionMs } = await control.getTruthAtWallTime(clock?.offset ?? 0)
      expect(raceInState(state)).toEqual(raceInTruth(await getSettledTruth(control, sessionMs)))
    })

  test('is shown as it was at the playhead, also after a cut connection', async () => {
    const engine = startLive()
    await eventually(() =>
      expect(Object.keys(engine.state.LapTimeSeries ?? {}).length).toBeGreaterThan(15),
    )
    await isRightAtPlayhead(engine)
    expect(engine.state.CarData?.Entries?.[0]?.Cars).toBeDefined()

    // Statuses count from 0, so the number seen now is the index of the first one after the cut.
    const seenCount = engine.all('status').length
    await control.addFault({ service: 'timing', type: 'cut', times: 0 })
    await eventually(() => expect(engine.last('snapshot')?.epoch).toBeGreaterThan(0))
    expect(engine.all('status')[seenCount]?.status).toMatchObject({
      connected: false,
      bufferingPhase: 'connecting',
    })
    await isRightAtPlayhead(engine)

    // The negotiation is the first request. The socket must bring back the cookie which that one
    // was given.
    const [, socketRequest] = await control.getRequests({ service: 'timing' })
    expect(socketRequest?.headers).toMatchObject({
      origin: services.sportWebsite,
      cookie: expect.stringMatching(/^affinity=[\w-]+$/),
    })
  })

  test('is right at once with the relay, at a playhead from before the connection', async () => {
    await control.setSpeed(5)
    onTestFinished(() => control.setSpeed(30))
    await control.moveSession('safetyCar', 10 * MINUTE_MS)
    // Taken before the engine exists. A playhead below it shows moments that the hub's own
    // messages can't cover, so the state there must come from the relay.
    const startedAt = Date.now()
    const engine = new probes.EngineProbe()
    const { liveTimingRelayBaseURL } = services
    const relay = { relayEnabled: true, timelineEngineEnabled: true, liveTimingRelayBaseURL }
    engine.send({ type: 'start-live', authToken, config: { ...config, ...relay } })
    engine.send({ type: 'set-user-delay', delayMs: 110_000 })

    await isRightAtPlayhead(engine)
    expect(engine.clock?.offset).toBeLessThan(startedAt)
    const event = engine.last('relay-fuse')?.event
    expect([event?.outcome, (event?.matched ?? 0) >= 10]).toEqual(['fused', true])
  })

  test("loses none of the messages that overtake the hub's answer", async () => {
    await control.delayHubAnswers(1000)
    const engine = startLive()
    await isRightAtPlayhead(engine)
    const answeredAt = engine.all('clock')[0]?.clock.systemTime ?? 0
    // With an answer at 5000, a message stamped 4200 passes because it is below 4500, so it was
    // sent while the answer was held back. Without a clock the limit is -500 and the test fails.
    expect(engine.all('delta')[0]?.patches[0]?.originalTs).toBeLessThan(answeredAt - 500)
  })

  test('that is refused ten times ends in a diagnosis, and no log line holds the token', async () => {
    await control.addFault({ service: 'timing', type: 'refuse', ...ARCHIVE_REFUSALS.blocked })
    const logs = [vi.spyOn(console, 'warn'), vi.spyOn(console, 'error')]
    // The waits between the attempts add up to 45 seconds; the hub client's time-outs stay real.
    const realSetTimeout = setTimeout
    // Matches by function name, so a renamed `tryToConnect` would bring the real waits back. The
    // further arguments must be passed on, as they carry the number of the next attempt.
    const hurry = vi
      .spyOn(globalThis, 'setTimeout')
      .mockImplementation((run, ms, ...args) =>
        realSetTimeout(run, run.name === 'tryToConnect' ? 0 : ms, ...args),
      )
    const engine = startLive()
    await eventually(() => expect(engine.status?.error).toBe('connection'))
    hurry.mockRestore()

    expect(diagnoseFeedError(engine.status?.errorDetail)).toMatchObject({
      cause: 'blocked',
      httpStatus: 403,
    })
    expect(JSON.stringify([engine.events, logs.map((log) => log.mock.calls)])).not.toContain(
      authToken,
    )
  })
})

describe('a recorded race', async () => {
  const { recordedRace } = await control.getCalendar()

  async function startReplay(token = authToken): Promise<EngineProbe> {
    const engine = new probes.EngineProbe()
    engine.send({ type: 'start-replay', sessionPath: recordedRace.path, authToken: token, config })
    // Buffering also ends when loading fails, which the sign-in test relies on, so a returned
    // engine may hold an error instead of a race.
    await eventually(() => expect(engine.status?.buffering).toBe(false))
    return engine
  }

  async function seek(engine: EngineProbe, toTs: number) {
    // Must be read before the command, or the snapshot that answers it could pass for the old one.
    const epoch = engine.last('snapshot')?.epoch
    engine.send({ type: 'replay-seek', toTs })
    await eventually(() => expect(engine.last('snapshot')?.epoch).not.toBe(epoch))
    return engine.state
  }

  test('is the same at a time however it got there, and is what happened then', async () => {
    // Where the archive lacks a file the mirror steps in, and that refuses a request with a token.
    await control.addFault({
      service: 'timing',
      path: '/TimingData',
      type: 'refuse',
      ...ARCHIVE_REFUSALS.accessDenied,
    })
    // The test of the refused connection spies on the same method, and its calls must not count
    // here.
    const logError = vi.spyOn(console, 'error').mockClear()
    const engine = await startReplay()

    // Through the safety car and up to the red flag.
    await seek(engine, FEED_LEAD_MS + (await control.findMoment('safetyCar')) - MINUTE_MS)
    const redFlagTs = FEED_LEAD_MS + (await control.findMoment('redFlag'))
    // At this rate a tick of 100 ms covers 30 seconds of the race, so the pause falls somewhere
    // past the red flag, and the comparison uses the playhead actually reached.
    engine.send({ type: 'replay-set-rate', rate: 300 })
    await eventually(() =>
      expect(engine.last('delta')?.patches.at(-1)?.ts).toBeGreaterThan(redFlagTs),
    )
    engine.send({ type: 'replay-pause' })
    const ts = engine.clock?.offset ?? 0
    const truth = raceInTruth(await getSettledTruth(control, ts - FEED_LEAD_MS))
    // Ticks keep their order with this timer: by now the pause has been folded up to.
    await new Promise((resolve) => setTimeout(resolve, 200))
    const played = engine.state
    expect(raceInState(played)).toEqual(truth)

    // Three more ways to `ts`: forward from the start, from five seconds before, and back from the
    // end. Each must equal the state that was built up tick by tick.
    await seek(engine, 0)
    expect(await seek(engine, ts)).toEqual(played)
    await seek(engine, ts - 5000)
    expect(await seek(engine, ts)).toEqual(played)
    const end = await seek(engine, Number.MAX_SAFE_INTEGER)
    expect(await seek(engine, ts)).toEqual(played)

    const [winner] = (await control.getTruth(await control.findMoment('end'), 'race')).cars
    const stops = Object.values(end.PitStopTimeCollection?.PitStops?.[winner?.number ?? ''] ?? {})
    // Integer keys of an object come in ascending order, so the last is the highest lap: of 1, 2
    // and 10 it is 10.
    expect(Object.keys(end.LapTimeSeries?.[winner?.number ?? ''] ?? {}).at(-1)).toBe(
      `${winner?.laps}`,
    )
    expect(stops.some(({ PitLaneTime = 0 }) => PitLaneTime > 0)).toBe(true)
    expect(logError).not.toHaveBeenCalled()
  })

  test("isn't loaded without a sign-in, and says why", async () => {
    const { status } = await startReplay('expired')
    expect([status?.error, diagnoseFeedError(status?.errorDetail)?.cause]).toEqual([
      'connection',
      'sign_in_rejected',
    ])
  })
})
