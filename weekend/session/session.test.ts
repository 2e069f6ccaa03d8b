/*
 * Reads the recorded sessions as a client of the feed would and checks them against each other and
 * against the truth taken from the plan. The recordings are made once, by kind, and shared by the
 * tests. Helpers turn a topic's file into lines, fold those lines into the state at a moment, or
 * unpack telemetry frames. The last tests also run other seeds, or simulate directly.
 */
import { inflateRawSync } from 'node:zlib'
import { describe, expect, test, vi } from 'vitest'
import { type Line, readLines, type Value, withChange } from '../../test/support/feedReader.ts'
import { Recording } from '../timing/recording.ts'
import { createCalendar, MINUTE_MS, SESSION_KINDS, type SessionKind } from './calendar.ts'
import { CIRCUIT, MINI_SECTORS_PER_LAP, SECTORS } from './circuit.ts'
import { simulateQualifying } from './driving/timedSessions.ts'
import { TELEMETRY_HOLE } from './feed/frameGrid.ts'
import type { Topic } from './feed/messages.ts'
import { RACE_LAPS } from './plan.ts'
import { DEFAULT_SEED, getPlan } from './plans.ts'
import { Random } from './random.ts'
import { runAtOnce } from './steps.ts'
import { findMoment, getTruth } from './truth.ts'

vi.setConfig({ testTimeout: 120_000 })

const { sessions, recordedRace } = createCalendar('race', Date.now())
/**
 * Keyed by kind, so if several recorded sessions are of one kind, the last of them stays.
 */
const recordings = new Map(
  sessions.filter(({ state }) => state === 'recorded').map((one) => [one.kind, new Recording(one)]),
)

async function linesOf(kind: SessionKind, topic: Topic) {
  return readLines(String(await recordings.get(kind)?.getFile(topic)))
}

/**
 * Without `atMs` this is the final state, because every line lies before Infinity.
 */
async function valueAt(kind: SessionKind, topic: Topic, atMs = Infinity): Promise<Value> {
  const lines = (await linesOf(kind, topic)).filter(({ sessionMs }) => sessionMs <= atMs)
  return lines.reduce((value, { data }) => withChange(value, data), undefined)
}

/** Every change of a car's timing line after the opening state, with all lines as they are then. */
async function* timingChanges(kind: SessionKind) {
  const [first, ...rest] = await linesOf(kind, 'TimingData')
  const state = first?.data
  for (const { sessionMs, data } of rest) {
    // The result is dropped because the merge changes `state` itself. The yielded `line` and
    // `lines` are therefore live: read them before asking for the next change. If a message names
    // several cars, its changes are all merged before the first is yielded.
    withChange(state, data)
    for (const [number, change] of Object.entries<Value>(data.Lines ?? {})) {
      yield { sessionMs, number, change, line: state.Lines[number], lines: state.Lines }
    }
  }
}

async function framesOf(
  recording: Recording | undefined,
  topic: Topic,
  fromMs: number,
  toMs: number,
) {
  // The bounds apply to the time of the message, not to the frames packed in it. A message holds a
  // batch in base64 and raw deflate, under `Entries` or `Position` depending on the topic, and the
  // batches are joined into one list.
  return readLines(String(await recording?.getFile(topic)))
    .filter(({ sessionMs }) => sessionMs > fromMs && sessionMs <= toMs)
    .map(({ data }) => JSON.parse(String(inflateRawSync(Buffer.from(data, 'base64')))))
    .flatMap(({ Entries, Position }) => Entries ?? Position)
}

function msOf(text: string): number {
  // "1:23.456" goes 1, then 1 * 60 + 23.456 = 83.456, then 83456. Rounding removes the
  // floating-point remainder. A leading "+" is accepted, and an empty text gives 0.
  return Math.round(1000 * text.split(':').reduce((sum, part) => sum * 60 + Number(part), 0))
}

describe.each(SESSION_KINDS)('a recorded %s', (kind) => {
  test('has laps that equal the sum of their sectors, and never two cars in one place', async () => {
    let lapCount = 0
    for await (const { change, line, lines } of timingChanges(kind)) {
      // Cars that swap places must do so within one message, or two of them would share a position
      // here.
      if (change.Position) {
        expect(new Set(Object.values<Value>(lines).map((one) => one.Position)).size).toBe(20)
      }
      // The sectors are compared only when a lap time arrives, as they then still belong to the
      // lap just finished.
      if (!change.LastLapTime?.Value) continue
      const sum = line.Sectors.reduce((ms: number, { Value }: Value) => ms + msOf(Value), 0)
      expect(sum).toBe(msOf(line.LastLapTime.Value))
      lapCount++
    }
    expect(lapCount).toBeGreaterThan(80)
  })

  test('finishes mini-sectors one at a time and in order, each from 0', async () => {
    const lastFinished = new Map<string, number>()
    const faults = []
    for await (const { sessionMs, number, change, line } of timingChanges(kind)) {
      // Translates sector and segment into the index within the lap. The statuses 0 and 2068 do
      // not count as finishing a mini-sector.
      const finished = Object.entries<Value>(change.Sectors ?? {}).flatMap(
        ([sector, { Segments }]) =>
          Object.entries<Value>(Segments ?? {})
            .filter(([, { Status }]) => Status !== 0 && Status !== 2068)
            .map(([segment]) => SECTORS[Number(sector)]?.[Number(segment)]),
      )
      // The message that clears a lap names the first mini-sector only if its status changes.
      const clearsLap =
        change.Sectors?.[2]?.Segments?.[7]?.Status === 0 && line.Sectors[0].Segments[0].Status
      // The last mini-sector was cleared while the first holds a status, so the first was finished
      // with the same status as a lap ago and is missing from the change.
      if (clearsLap && finished.length === 0) finished.push(0)
      if (finished.length === 0) continue
      // A car not seen before starts at -1 and so expects 0; after the last mini-sector the count
      // wraps to 0 again.
      const next = ((lastFinished.get(number) ?? -1) + 1) % MINI_SECTORS_PER_LAP
      const segments = line.Sectors.flatMap((sector: Value) => sector.Segments)
      const isRestClear = segments.slice(next + 1).every(({ Status }: Value) => Status === 0)
      // Two mini-sectors in one message would read "5,6" and not equal "5", so this also catches a
      // car that finishes more than one at a time.
      if (String(finished) !== String(next) || !isRestClear) faults.push({ sessionMs, number })
      lastFinished.set(number, next)
    }
    expect([lastFinished.size, faults]).toEqual([20, []])
  })

  test('has named all tyres rightly by the end', async () => {
    const plan = getPlan(kind, DEFAULT_SEED)
    const { Lines } = await valueAt(kind, 'TimingAppData')
    const told = getTruth(plan, plan.endMs).cars.map(({ number, pitStops, tyres }) => {
      // A car that never stopped can still have a second stint in the feed, so its first one is
      // taken; otherwise the latest is the set it is on.
      const stint = Lines[number].Stints.at(pitStops > 0 ? -1 : 0)
      return [{ compound: stint.Compound, ageLaps: stint.TotalLaps }, tyres]
    })
    expect(told.map(([inFeed]) => inFeed)).toEqual(told.map(([, real]) => real))
  })

  test('shows what the truth tells', async () => {
    for (const minutes of [9, 31, 57]) {
      const atMs = minutes * MINUTE_MS
      const { Lines } = await valueAt(kind, 'TimingData', atMs)
      for (const car of getTruth(getPlan(kind, DEFAULT_SEED), atMs).cars) {
        // A line without `NumberOfLaps` stands for a car with no finished lap.
        const { Position, NumberOfLaps = 0, InPit, BestLapTime } = Lines[car.number]
        expect(car).toMatchObject({
          position: Number(Position),
          laps: NumberOfLaps,
          inPit: InPit,
          bestLapMs: msOf(BestLapTime.Value) || undefined,
        })
      }
    }
  })
})

test.each<SessionKind>(['qualifying', 'race'])(
  'a lap time deleted in the %s is no best lap any more',
  async (kind) => {
    const timingData = await linesOf(kind, 'TimingData')
    const timingStats = await linesOf(kind, 'TimingStats')
    // The copy is needed because merging writes into the first change it starts from, and these
    // parsed lines are folded again for the next notice.
    const lineAt = (lines: Line[], number: string, atMs: number) =>
      lines
        .filter(({ sessionMs, data }) => sessionMs <= atMs && data.Lines?.[number])
        .reduce(
          (line, { data }) => withChange(line, structuredClone(data.Lines[number])),
          undefined as Value,
        )

    let lostBests = 0
    const notices = await linesOf(kind, 'RaceControlMessages')
    for (const { sessionMs, data } of notices) {
      const [, number, time] = /CAR (\d+) \S+ TIME (\S+) DELETED/.exec(JSON.stringify(data)) ?? []
      // A time that is given back later is left out, since these checks hold only for a deletion
      // that stands.
      if (!number || JSON.stringify(notices).includes(`${time} WILL BE REINSTATED`)) continue
      // Compares the state one millisecond before the notice with the state at it. The count
      // proves that at least one deletion really took away a best lap, so the checks below are not
      // met by chance.
      if (lineAt(timingData, number, sessionMs - 1).BestLapTime.Value === time) lostBests++
      const { LastLapTime, BestLapTime } = lineAt(timingData, number, sessionMs)
      expect(LastLapTime).toMatchObject({ Value: time, PersonalFastest: false })
      expect(BestLapTime.Value).not.toBe(time)
      expect(lineAt(timingStats, number, sessionMs).PersonalBestLapTime.Value).toBe(
        BestLapTime.Value,
      )
    }
    expect(lostBests).toBeGreaterThan(0)
  },
)

describe('the race', () => {
  test('has gaps at the line that follow from the lap times', async () => {
    // Time since the start by laps done: index 0 holds 0, and index n the time at the end of lap
    // n.
    const elapsedMs = new Map<string, number[]>()
    let gapCount = 0
    for await (const { sessionMs, number, change, line, lines } of timingChanges('race')) {
      // Each pass adds one entry, so a lap count sent along with a pit exit must not be taken for
      // another lap.
      if (!change.NumberOfLaps || change.PitOut) continue
      const times = elapsedMs.get(number) ?? [0]
      // The first lap has no time, but it began at session time 0.
      const lapMs = change.NumberOfLaps === 1 ? sessionMs : msOf(line.LastLapTime.Value)
      times.push((times.at(-1) ?? 0) + lapMs)
      elapsedMs.set(number, times)
      // Leaves out the leader and lapped cars, whose gap is no time.
      if (!line.GapToLeader.startsWith('+')) continue
      const leader = Object.keys(lines).find((one) => lines[one].Position === '1') ?? ''
      // The leader is measured at the same lap count, not at the same moment. With 185100 ms after
      // two laps against the leader's 183000, the gap must read "+2.100". If the leader has no
      // entry for that lap, NaN makes the comparison fail.
      const leaderMs = elapsedMs.get(leader)?.[change.NumberOfLaps] ?? Number.NaN
      expect(msOf(line.GapToLeader)).toBe((times.at(-1) ?? 0) - leaderMs)
      gapCount++
    }
    expect(gapCount).toBeGreaterThan(700)
  })

  test('has everything that a viewer may wait for', async () => {
    const statuses = (await linesOf('race', 'TrackStatus')).map(({ data }) => data.Status)
    // One digit for each change in order, so an extra, missing or swapped status fails.
    expect(statuses.join('')).toBe('12671241541')

    const { Messages } = await valueAt('race', 'RaceControlMessages')
    const texts = Messages.map(({ Message }: Value) => Message).join('\n')
    for (const text of [
      'DELETED - TRACK LIMITS',
      'UNDER INVESTIGATION',
      'PENALTY SERVED',
      'BLUE FLAG',
      'VSC DEPLOYED',
      'WILL BE REINSTATED',
      'REVIEWED NO FURTHER INVESTIGATION',
    ]) {
      expect(texts).toContain(text)
    }
    expect(texts).toMatch(/CARS \d+ \(\w+\), \d+ \(\w+\) AND \d+/)

    const lines = Object.values<Value>((await valueAt('race', 'TimingData')).Lines)
    expect(lines.filter((line) => line.Retired)).toHaveLength(2)
    // `Status` is a set of bits, so one is tested by itself. These 18 and the 2 retired cars make
    // up the field of 20.
    expect(lines.filter((line) => line.Status & 1024)).toHaveLength(18)
    expect(lines.map((line) => line.GapToLeader)).toContain('1L')
    expect((await linesOf('race', 'PitStop')).length).toBeGreaterThan(20)

    let overtakes = 0
    for await (const { sessionMs, change, lines } of timingChanges('race')) {
      const isAnyInPits = Object.values<Value>(lines).some((line) => line.InPit || line.PitOut)
      // An overtake changes the position of two cars, and each counts for half. Changes while a
      // car is in or leaving the pits are skipped, as a stop may have caused them.
      if (change.Position && !isAnyInPits && sessionMs > 55 * MINUTE_MS) overtakes += 0.5
    }
    expect(overtakes).toBeGreaterThan(10)
  })

  test('is as rough as a real one', async () => {
    const { Lines } = await valueAt('race', 'TimingData', 2.5 * MINUTE_MS)
    expect(Lines[8]).toMatchObject({
      NumberOfLaps: 1,
      LastLapTime: { Value: '', PersonalFastest: true },
    })
    // The field is absent before the first stop, not 0, which clients have to cope with.
    expect(Lines[8]).not.toHaveProperty('NumberOfPitStops')
    expect(Lines[8].Sectors.map(({ Segments }: Value) => Segments.length)).toEqual([9, 7, 8])
    expect((await linesOf('race', 'PitStop')).some(({ data }) => !data.Lap)).toBe(true)

    expect(JSON.stringify(await linesOf('race', 'TimingAppData'))).toContain('UNKNOWN')
    const finalLines = (await valueAt('race', 'TimingData')).Lines
    const neverStopped = Object.values<Value>(
      (await valueAt('race', 'TimingAppData')).Lines,
    ).filter(({ RacingNumber }) => !finalLines[RacingNumber].NumberOfPitStops)
    // Exactly two cars never stopped, and the first of them has a second stint of no laps all the
    // same.
    expect(neverStopped).toMatchObject([{ Stints: [{}, { StartLaps: 0, TotalLaps: 0 }] }, {}])

    const race = recordings.get('race')
    const { fromMs, toMs } = TELEMETRY_HOLE
    const cars = await framesOf(race, 'CarData.z', fromMs - 20_000, toMs + 20_000)
    // After `slice(1)`, `index` points at the frame before the current one. Many different gaps
    // show that frames come unevenly, and the largest shows the hole.
    const gapsMs = cars
      .slice(1)
      .map(({ Utc }, index) => Date.parse(Utc) - Date.parse(cars[index].Utc))
    expect([new Set(gapsMs).size > 50, Math.max(...gapsMs) >= 4000]).toEqual([true, true])
    const [place] = await framesOf(race, 'Position.z', -Infinity, -14 * MINUTE_MS)
    expect(place.Entries[8]).toEqual({ Status: 'OnTrack', X: 0, Y: 0, Z: 0 })
    const standing = await framesOf(race, 'CarData.z', -12 * MINUTE_MS, -11 * MINUTE_MS)
    expect(new Set(standing.map(({ Cars }) => Cars[8].Channels[5]))).toEqual(new Set([0, 104]))
  })

  test('has exact car data whose speed carries a car from position to position, but while it is frozen', async () => {
    // A recording of its own, because the shared ones have uneven frames that could not be paired
    // by index.
    const exact = new Recording(recordedRace, DEFAULT_SEED, undefined, { exactFrames: true })
    const cars = await framesOf(exact, 'CarData.z', 0, 5 * MINUTE_MS)
    const places = await framesOf(exact, 'Position.z', 0, 5 * MINUTE_MS)
    const errors = places.slice(1).map(({ Entries }, index) => {
      const [from, to] = [places[index].Entries['8'], Entries['8']]
      const meanKph =
        (cars[index].Cars['8'].Channels[2] + cars[index + 1].Cars['8'].Channels[2]) / 2
      const seconds = (Date.parse(cars[index + 1].Utc) - Date.parse(cars[index].Utc)) / 1000
      // Positions are in tenths of a metre. At a mean of 180 km/h a car does 50 metres a second,
      // so in a frame of 0.3 seconds it must move 15 metres, or 150 units.
      return Math.abs(Math.hypot(to.X - from.X, to.Y - from.Y) / 10 - (meanKph / 3.6) * seconds)
    })
    // Five minutes of 300 ms frames are about 1000, so nearly none may be missing.
    expect(errors.length).toBeGreaterThan(990)
    expect(Math.max(...errors)).toBeLessThan(1.5)

    const frozenMs = findMoment(getPlan('race', DEFAULT_SEED), 'frozenCarData')
    const frozen = await framesOf(exact, 'CarData.z', frozenMs + 2000, frozenMs + 10_000)
    // With the car data frozen, all frames in this window are the same text, which leaves one
    // entry in the set.
    expect(new Set(frozen.map(({ Cars }) => JSON.stringify(Cars))).size).toBe(1)
  })

  test.each([2, 3, 4])('is run to the flag within its schedule for seed %i', (seed) => {
    const plan = getPlan('race', seed)
    const { startTs = 0, endTs = 0 } = sessions.at(-1) ?? {}
    const [winner] = getTruth(plan, plan.endMs).cars
    expect(plan.endMs).toBeLessThan(endTs - startTs)
    expect(winner).toMatchObject({ laps: RACE_LAPS, hasTakenFlag: true, inPit: true })
    // Distance goes on after the flag while `laps` stays at 48: the winner has driven one more
    // full lap before it stands in the pits.
    expect(Math.floor((winner?.metres ?? 0) / CIRCUIT.lengthMetres)).toBe(RACE_LAPS + 1)
  })
})

test('qualifying knocks out the five slowest twice, and sets the grid', async () => {
  const { Lines, SessionPart } = await valueAt('qualifying', 'TimingData')
  const lines = Object.values<Value>(Lines).sort((a, b) => a.Position - b.Position)
  const partsOf = (line: Value) => line.BestLapTimes.filter((best: Value) => best.Value).length
  // Ten cars set a time in three parts, five in two and five in one, which in order of position
  // gives this text.
  expect([SessionPart, lines.map(partsOf).join('')]).toEqual([3, '33333333332222211111'])
  expect(lines.findIndex((line) => line.KnockedOut)).toBe(10)

  for (const [part, through] of [15, 10, 1].entries()) {
    // A car without a time in this part counts as Infinity, so it ranks behind those that have
    // one.
    const times = lines.map((line) => msOf(line.BestLapTimes[part].Value ?? '') || Infinity)
    // The slowest car to go through may not be slower than the next in order: 15th against 16th,
    // then 10th against 11th, and finally first against second.
    expect(Math.max(...times.slice(0, through))).toBeLessThanOrEqual(times[through] ?? 0)
  }

  const { Lines: stats } = await valueAt('qualifying', 'TimingStats')
  const last = lines.at(-1)
  // The last car drove in the first part only, so its best there is its best of the session.
  expect(stats[last.RacingNumber].PersonalBestLapTime.Value).toBe(last.BestLapTimes[0].Value)

  const grid = (await valueAt('race', 'TimingAppData')).Lines
  for (const line of lines) expect(grid[line.RacingNumber].GridPos).toBe(line.Position)
})

test('a seed decides the session', () => {
  // Simulates directly, since `getPlan` would hand back the kept plan for a repeated seed and the
  // comparison would prove nothing.
  const eventsOf = (seed: number) =>
    JSON.stringify(runAtOnce(simulateQualifying(new Random(seed))).events)
  const [first, again, other] = [7, 7, 8].map(eventsOf)
  expect([again === first, other === first]).toEqual([true, false])
})
