/*
 * Tests the telemetry service through its public calls, with patches made up for cars on a
 * circular track. The helpers build patches for one car at a time, and drive joins them into whole
 * laps. start merges the lists, puts them behind a FeedFold and hands that to a service whose
 * timers and circuit request are faked. From there a test either plays on, which ingests at once,
 * or jumps, which leaves the work to turns that run as the fake timers advance.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { type LiveTimingPatch, mergeSortPatches } from '../../../shared/liveTiming/patches.ts'
import type { TimingLine } from '../../../shared/liveTiming/state.ts'
import { patchAt } from '../../../test/support/patches.ts'
import { FeedFold } from '../feedFold.ts'
import { TelemetryService } from './telemetryService.ts'

/**
 * The wall time at feed time 0. Frames dated through utc thus get the feed time of their patch
 * back as sample time.
 */
const TRACK_START = Date.UTC(2025, 6, 6, 14)
const LAP_METRES = 3000
const SESSION = { Path: '2025/meeting/race/', Meeting: { Circuit: { Key: 63, ShortName: 'Ring' } } }

const utc = (ts: number) => new Date(TRACK_START + ts).toISOString()
const timing = (ts: number, line: TimingLine, car = '44') =>
  patchAt(ts, 'TimingData', { Lines: { [car]: line } })
/**
 * One frame for one car. Of the channels used below, 2 is the speed, 3 the gear, 4 the throttle
 * and 5 the brake.
 */
const carData = (ts: number, Channels: object, car = '44') =>
  patchAt(ts, 'CarData', { Entries: [{ Utc: utc(ts), Cars: { [car]: { Channels } } }] })
const position = (ts: number, entry: object, car = '44') =>
  patchAt(ts, 'Position', { Position: [{ Timestamp: utc(ts), Entries: { [car]: entry } }] })

/**
 * A point on a circle whose circumference is one lap, in feed coordinates of ten units per metre.
 * Distances beyond a lap simply go round again.
 */
function pointAt(metres: number) {
  const angle = (2 * Math.PI * metres) / LAP_METRES
  const radius = (10 * LAP_METRES) / (2 * Math.PI)
  return { X: radius * Math.cos(angle), Y: radius * Math.sin(angle) }
}

/**
 * 300 points, 10 m apart, make up the 3000 m. The first point isn't repeated at the end.
 */
const RING = Array.from({ length: 300 }, (_, index) => pointAt(10 * index))
const CIRCUIT = { trackPath: { x: RING.map(({ X }) => X), y: RING.map(({ Y }) => Y) } }

/** Laps of the given seconds round a ring, each at a steady speed. The count is 1 at 10 s. */
function drive(lapSeconds: readonly number[], car = '44'): LiveTimingPatch[] {
  let startTs = 10_000
  return lapSeconds.flatMap((seconds, lap) => {
    // The count comes at the start of each stretch, so the first stretch, begun with count 1, is
    // lap 2, and the next is lap 3.
    const patches = [timing(startTs, { NumberOfLaps: lap + 1 }, car)]
    // The end is excluded: 60 s give 120 samples, the last at 59.5 s, and the next lap starts with
    // its own sample on the line.
    for (let ms = 0; ms < 1000 * seconds; ms += 500) {
      // Channel 0 changes from sample to sample within a lap, so that steady driving doesn't look
      // like the same reading repeated. The speed follows from the lap time: 3000 m in 60 s are
      // 180 km/h.
      patches.push(
        carData(startTs + ms, { 0: 9000 + (ms % 7), 2: (3.6 * LAP_METRES) / seconds }, car),
        position(startTs + ms, pointAt((LAP_METRES * ms) / 1000 / seconds), car),
      )
    }
    startTs += 1000 * seconds
    return patches
  })
}

const fetchCircuit = vi.fn<(url: URL) => Promise<Response>>()
// The timers are faked before a service exists, so its turns, retries and timeouts run only when a
// test advances the clock. Each test gets the circuit unless it sets another answer.
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'fetch',
    fetchCircuit.mockReset().mockImplementation(async () => Response.json(CIRCUIT)),
  )
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Session info at time 0 is put before the given lists, so the service knows its circuit from the
 * start. Advancing by 0 ms lets the faked circuit request be answered before the test goes on.
 */
async function start(...lists: LiveTimingPatch[][]) {
  const fold = new FeedFold(mergeSortPatches([[patchAt(0, 'SessionInfo', SESSION)], ...lists]))
  const service = new TelemetryService('https://maker.test/base/')
  onTestFinished(() => service.dispose())
  fold.jumpTo(0)
  service.startAt(fold)
  await vi.advanceTimersByTimeAsync(0)
  return {
    service,
    fold,
    // Normal playback: the fold applies the patches up to this time, and the service reads just
    // those.
    playTo(ts: number) {
      fold.advanceTo(ts)
      service.ingestApplied(fold)
    },
    // A jump moves the fold at once, but the service catches up in turns, so a test must advance
    // the timers to see the result.
    jumpTo(ts: number) {
      fold.jumpTo(ts)
      service.catchUp(fold)
    },
    // Looks at the first driver only and lists the finished laps before the open one: '2,3 open
    // 4'. With no open lap it ends in 'open undefined'.
    lapsAt(ts: number) {
      const { laps = [], open } = service.laps(ts).drivers[0] ?? {}
      return `${laps.map(({ lap }) => lap).join()} open ${open?.lap}`
    },
  }
}

describe('taking patches in', () => {
  test('readings are normalised, and what is missing, repeated or malformed is passed over', async () => {
    // Count 4 at 900 ms opens lap 5, which is the lap traced below.
    const { service, playTo } = await start([
      timing(900, { NumberOfLaps: 4 }),
      carData(1000, { 2: 200, 3: 9, 4: 104, 5: 100 }),
      carData(1000, { 2: 1 }),
      patchAt(1500, 'CarData', {
        Entries: [null, { Utc: utc(1500) }, { Cars: { 44: {}, 1: null } }],
      }),
      patchAt(2000, 'CarData', {
        Entries: [{ Utc: 'soon', Cars: { 44: { Channels: { 3: 6, 4: 80 } } } }],
      }),
      ...(['CarData', 'Position', 'TimingData'] as const).flatMap((topic) => [
        patchAt(2500, topic, null),
        patchAt(2500, topic, { Entries: 1, Position: {}, Lines: { 44: null } }),
      ]),
      { ...carData(3000, { 2: 210, 3: -1, 5: 104 }), ts: 2600 },
    ])
    playTo(4000)
    const { ts, values } = service.trace('44', 5, 4000)
    // The second sample at 1000 is dropped, and the entries at 1500 have no channels to read.
    // 'soon' is no date, so that frame takes its patch's 2000 and keeps the speed of 200 it
    // doesn't mention. A throttle or brake of 104 reads as 0, and gear -1 leaves the 6 before it.
    // The last sample stays at 3000 although its patch was moved to 2600.
    expect(
      [ts, values.speed, values.gear, values.throttle, values.brake].map((series) =>
        series?.join(),
      ),
    ).toEqual(['1000,2000,3000', '200,200,210', '0,6,6', '0,80,80', '100,100,0'])
  })

  test('distances are interpolated between positions, but no path is guessed over a long gap', async () => {
    const { service, playTo } = await start(
      [
        timing(900, { NumberOfLaps: 4 }),
        ...[950, 2000, 5000, 7500, 8500].map((ts) => carData(ts, { 2: 36 })),
      ],
      [
        position(1000, pointAt(100)),
        position(2000, { X: 0, Y: 0 }),
        position(4000, pointAt(130)),
        position(7001, pointAt(160)),
        position(8001, pointAt(170)),
        position(9000, { X: 1, Y: 90_000 }),
      ],
    )
    playTo(9000)
    const { distance, trackDistance } = service.trace('44', 5, 9000)
    // Nothing is known before the first position. The one at (0, 0) is ignored, so 2000 lies a
    // third of the way from 1000 to 4000 and gets 10 of the 30 m. The gap from 4000 to 7001 is 1
    // ms too long, hence NaN at 5000. It adds no metres either, so 7500 gets 30 + 5.
    expect(distance?.slice(0, 4).map(Math.round).join()).toBe('NaN,10,NaN,35')
    // The place on the track is interpolated even over the long gap: 5000 is a third of the way
    // from 130 to 160 m. The last position is kilometres off the line, so 8500 gets none.
    expect(trackDistance?.map(Math.round).join()).toBe('NaN,110,140,165,NaN')
  })

  // The lap would run from 4 to 64 s on a circuit of 3000 m, of which 70 % are 2100 m. At 180 km/h
  // the car covers nearly 3000 m in that time, at 100 km/h less than 1700 m, so that start is
  // given up.
  test.each<
    [string, stillSamples: number, kph: number, snapshotLaps: number, startTs: number | undefined]
  >([
    ['starts at the last of four samples at rest', 4, 180, 0, 4000],
    ['needs four', 3, 180, 0, undefined],
    ['must cover most of the circuit', 4, 100, 0, undefined],
    ['is not made up for a driver met mid-session', 4, 180, 12, undefined],
  ])('a first lap %s', async (_name, stillSamples, kph, snapshotLaps, startTs) => {
    // Marked as generated, the first line is a snapshot. Its count of 0 changes nothing, while 12
    // tells that the driver was already under way.
    const { service, playTo } = await start(
      [
        { ...timing(0, { NumberOfLaps: snapshotLaps }), generated: true },
        timing(64_000, { NumberOfLaps: 1 }),
      ],
      Array.from({ length: 70 }, (_, index) =>
        carData(1000 * (index + 1), { 2: index < stillSamples ? 0 : kph }),
      ),
    )
    playTo(70_000)
    expect(service.laps(70_000).drivers[0]?.laps[0]?.startTs).toBe(startTs)
  })

  test('a pit entry is the rise of one flag and an exit the fall of the other', async () => {
    const { service, playTo } = await start(drive([60, 60, 60, 60]), [
      timing(65_000, { InPit: true }),
      timing(72_000, { InPit: true }),
      timing(125_000, { InPit: false, PitOut: true }),
      timing(135_000, { PitOut: false }),
    ])
    playTo(200_000)
    // The laps start at 10, 70, 130 and 190 s. InPit rises at 65 s, in lap 2, and its repetition
    // at 72 s is no second entry. PitOut falls at 135 s, which makes lap 4 the out lap, though the
    // flag rose in lap 3.
    expect(service.laps(200_000).drivers[0]?.laps.map(({ pit }) => pit)).toEqual([
      'in',
      undefined,
      'out',
    ])
  })
})

describe('catching up', () => {
  test('takes turns, waits for the circuit, and reads what was played meanwhile afterwards', async () => {
    // The circuit's answer is held back by hand, to show that nothing is read until it is there.
    const answer = Promise.withResolvers<Response>()
    fetchCircuit.mockReturnValue(answer.promise)
    const { service, jumpTo, playTo, lapsAt } = await start(drive(Array(8).fill(60)))
    jumpTo(305_000)
    // Played while the jump is still being caught up. These patches must be read after the older
    // ones, not before.
    playTo(380_000)
    await vi.advanceTimersByTimeAsync(9000)
    expect(service.laps(380_000)).toEqual({ ingestedTs: -Infinity, catchingUp: true, drivers: [] })

    answer.resolve(Response.json(CIRCUIT))
    // Steps from timer to timer and stops after the first turn that has read something, to see the
    // state between two turns.
    while (service.laps(0).ingestedTs < 0) await vi.advanceTimersToNextTimerAsync()
    // The first turn has read some 500 patches, up to 134 s, and gives the thread back before
    // going on.
    expect(service.laps(0)).toMatchObject({ ingestedTs: 134_000, catchingUp: true })
    await vi.runAllTimersAsync()
    expect(service.laps(0)).toMatchObject({ ingestedTs: 380_000, catchingUp: false })
    expect(lapsAt(380_000)).toBe('2,3,4,5,6,7 open 8')
    // Finite throughout, since the positions were read only once the track was known.
    expect(service.trace('44', 3, 380_000).trackDistance?.every(Number.isFinite)).toBe(true)
  })

  test('ends a turn early on a slow machine', async () => {
    const { service, jumpTo } = await start(drive([60, 60]))
    let now = 0
    // Each look at the clock takes 3 ms, so the time for a turn runs out at 11 s of the feed,
    // where the turn in the test above got to 134 s.
    const slowClock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 3))
    jumpTo(100_000)
    await vi.advanceTimersToNextTimerAsync()
    slowClock.mockRestore()
    expect(service.laps(0)).toMatchObject({ ingestedTs: 11_000, catchingUp: true })
  })

  test('loses no lap after a rewind, nor any of the patches that share a time with the end of a turn', async () => {
    // These 700 patches share 310 s with the count that starts lap 7. A turn that ended among them
    // and went on from the next time would lose that count, and with it the lap.
    const filler = Array.from({ length: 700 }, () => timing(310_000, { Position: '3' }))
    const { jumpTo, playTo, lapsAt } = await start(filler, drive(Array(8).fill(60)))
    playTo(200_000)
    jumpTo(100_000)
    // Plays on before any timer has run, so laps 2 and 3 must already be there right after the
    // rewind.
    playTo(140_000)
    expect(lapsAt(140_000)).toBe('2,3 open 4')
    jumpTo(380_000)
    await vi.runAllTimersAsync()
    expect(lapsAt(380_000)).toBe('2,3,4,5,6,7 open 8')
  })

  test('a circuit that fails is tried four times, 30 s apart, and another session starts anew', async () => {
    fetchCircuit.mockImplementation(async () => new Response('', { status: 503 }))
    const { playTo } = await start([
      patchAt(900, 'SessionInfo', { Meeting: { Circuit: { ShortName: 'Mugello' } } }),
    ])
    const counts: number[] = []
    // The waits add up to 29, 30, 60, 90 and 120 s. One second short of 30 there is still a single
    // request, and after the fourth failure no more follow.
    for (const waitMs of [29_000, 1000, 30_000, 30_000, 30_000]) {
      await vi.advanceTimersByTimeAsync(waitMs)
      playTo(1)
      counts.push(fetchCircuit.mock.calls.length)
    }
    playTo(900)
    expect(counts).toEqual([1, 2, 3, 4, 4])
    // The new session is tried although the old one had used up its attempts. Its patch names the
    // circuit by its short name alone, and the request is for that circuit.
    expect(String(fetchCircuit.mock.lastCall?.[0])).toBe(
      'https://maker.test/api/v2/circuits/146/2025',
    )
  })

  test('a circuit request that stays unanswered counts as failed after 20 s', async () => {
    // The first request never settles. The 50 s below are its 20 s limit and the wait of 30 s
    // before the second try.
    fetchCircuit.mockReturnValueOnce(new Promise(() => {}))
    const { playTo } = await start()
    await vi.advanceTimersByTimeAsync(20_000 + 30_000)
    playTo(1)
    expect(fetchCircuit).toHaveBeenCalledTimes(2)
  })
})

describe('queries', () => {
  test('a lap stays open until its tail is in, and a car that has stopped has no lap for long', async () => {
    const { playTo, lapsAt } = await start(drive([60, 60]), [timing(130_000, { NumberOfLaps: 3 })])
    playTo(400_000)
    // Lap 3 is shown as open from 3 s after its count at 70 s. The samples stop at 129.5 s, so the
    // tail of lap 3 never comes, and the lap is closed once more than 5 s have passed since the
    // count at 130 s. Lap 4 then has a start but no samples and is given up just over 180 s after
    // it.
    expect([72_999, 73_000, 135_000, 135_001, 310_001].map(lapsAt)).toEqual([
      '2 open undefined',
      '2 open 3',
      '2 open 3',
      '2,3 open 4',
      '2,3 open undefined',
    ])
  })

  test('a trace ends at the playhead, and a running lap knows how long the last one was', async () => {
    const { service, playTo } = await start(drive([60, 60, 60]))
    playTo(200_000)
    // toEqual passes over undefined properties, so an expectation that leaves out provisional or
    // metres demands that the trace doesn't have them.
    const trace = (lap: number, upToTs: number) => {
      const { ts, found, partial, provisional, expectedLapLength } = service.trace(
        '44',
        lap,
        upToTs,
      )
      return {
        from: ts[0],
        to: ts.at(-1),
        found,
        partial,
        provisional,
        metres: expectedLapLength && Math.round(expectedLapLength),
      }
    }
    // Lap 3 runs from 70 to 130 s, and its trace reaches from 7.5 s before to 3 s after it.
    expect(trace(3, 150_000)).toEqual({ found: true, from: 62_500, to: 133_000, partial: false })
    // The lap is over, but its tail isn't fully in at 131.1 s. The trace is therefore provisional
    // and ends at the playhead itself, between two samples.
    expect(trace(3, 131_100)).toEqual({
      found: true,
      from: 62_500,
      to: 131_100,
      partial: false,
      provisional: true,
    })
    // The running lap is partial, and its expected length is that of the laps before, 3000 m.
    expect(trace(4, 150_100)).toEqual({
      found: true,
      from: 122_500,
      to: 150_100,
      partial: true,
      metres: 3000,
    })
    // At 100 s, lap 4 hasn't begun. The later samples are in the store already, but a query must
    // not look beyond the time it is given.
    expect(trace(4, 100_000)).toEqual({ found: false })
  })
})

describe('hot laps', () => {
  // A status for the third mini-sector of the given sector.
  const segment = (sector: number, Status: number) => ({
    Sectors: { [sector]: { Segments: { 2: { Status } } } },
  })
  // Car 44 starts its laps at 10, 70, 142, 202 and 262 s.
  const LAPS = [60, 72, 60, 60, 65]

  // Each case gives the second at which the verdict is asked for, the expected state, reason and
  // reference, and patches to add to the laps of car 44. The best lap takes 60 s, so the one of 72
  // s is 20 % slower and the one of 65 s about 8 %. The second push lap starts at 202 s and turns
  // hot at 206 s.
  test.each<[string, seconds: number, string | undefined, ...LiveTimingPatch[]]>([
    ['the first lap is a guess', 15, 'hot prior undefined'],
    ['which is given up without a reference', 15.001, undefined],
    ['a lap after a push lap starts cool', 72, 'not-hot prior personal'],
    ['and stays so while it is slow', 100, 'not-hot delta personal'],
    ['a lap after a slow one starts hot', 144, 'hot prior personal'],
    ['a second push lap is still cool after two quick steps', 205.9, 'not-hot delta personal'],
    ['and hot at the third', 206, 'hot delta personal'],
    ['8 % off the pace is not enough to turn hot', 300, 'not-hot delta personal'],
    [
      'a lap that began in the pit lane',
      170,
      'not-hot pit-lap undefined',
      timing(140_000, { Status: 16 }),
      timing(150_000, { Status: 0 }),
    ],
    [
      'a pit mini-sector of this lap',
      170,
      'not-hot pit-segment undefined',
      timing(146_000, segment(0, 2064)),
    ],
    [
      'one left over from the lap before',
      170,
      'hot delta personal',
      timing(146_000, segment(2, 2064)),
    ],
    [
      'a stop',
      170,
      'not-hot stopped-sector undefined',
      timing(165_000, { Sectors: { 1: { Stopped: true } } }),
    ],
    [
      "without a clean lap of one's own, the session's best counts",
      100,
      'not-hot delta session',
      timing(20_000, segment(0, 2052)),
      ...drive([60, 60], '1'),
    ],
  ])('%s', async (_name, seconds, expected, ...extra) => {
    const { service, playTo } = await start(drive(LAPS), extra)
    playTo(330_000)
    // A later verdict first: going back must not keep anything of it.
    service.hotLaps(1000 * seconds + 9000)
    // Looked up by number, because the case with the session's best has a second car in it.
    const verdict = service
      .hotLaps(1000 * seconds)
      .verdicts.find(({ driverNumber }) => driverNumber === '44')
    expect(verdict && `${verdict.state} ${verdict.reason} ${verdict.reference}`).toBe(expected)
  })

  test('a hot lap cools once it has been over 10 % slow for a second', async () => {
    const { service, playTo } = await start(drive([60, 72, 72]))
    // Asks right after each step of playback, as a display would, so the second verdict builds on
    // the first.
    const verdicts = [145_500, 146_000].map((ts) => {
      playTo(ts)
      return service.hotLaps(ts).verdicts[0]
    })
    // Lap 4 follows a slow lap and so starts hot at 142 s. At 72 s against the best of 60 s it is
    // 20 % slow, and by 146 s that has lasted long enough. closeTo with 0 digits accepts less than
    // 0.5 either way.
    expect(verdicts).toMatchObject([
      { state: 'hot' },
      { lap: 4, lapStartTs: 142_000, state: 'not-hot', deltaPct: expect.closeTo(20, 0) },
    ])
  })
})
