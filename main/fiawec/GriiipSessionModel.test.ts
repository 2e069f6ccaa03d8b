/*
 * Feeds small provider records into a session model and checks the state that comes out: order,
 * gaps, best laps, sectors, track positions and log texts. Most tests go through `start`, which
 * seeds a model with three fixed cars and returns helpers to send one batch and to read one car.
 * The last test puts the model's states into a snapshot ring to check sharing and expiry.
 */
import { expect, test } from 'vitest'
import { GriiipSessionModel } from './GriiipSessionModel.ts'
import type { GriiipBootstrap, GriiipRaceLogItem } from './providerRecords.ts'
import { SnapshotRing } from './SnapshotRing.ts'

/**
 * The two drivers differ on purpose: the first has stray spaces and a three-letter name, the
 * second a numeric `driverId` and no short name, so the fallbacks show in the results.
 */
const CREW = [
  { externalDriverID: 'a', displayName: ' Ana  de Vries ', threeLettersName: 'VRI' },
  { externalDriverID: 'b', driverId: 12, displayName: 'Bo', countryCodeTwo: 'SE' },
]
/**
 * Cars 1 and 2 share class GT while car 3 is alone in P2, which lets the tests tell a class best
 * from an overall one. Only car 1 has a crew.
 */
const PARTICIPANTS = [
  { pid: 1, carNumber: '007', classId: 'GT', drivers: CREW, currentDriverId: 'b', lastname: 'Ek' },
  { pid: 2, carNumber: '8', classId: 'GT' },
  { pid: 3, carNumber: '9', classId: 'P2' },
]

/**
 * `bootstrap` is spread after the participants, so a test adds only the records it is about.
 */
function start(bootstrap: GriiipBootstrap = {}) {
  const model = new GriiipSessionModel(41)
  model.seed({ participants: PARTICIPANTS, ...bootstrap })
  // `car` builds the whole state anew on each call, so it shows the effect of the latest `send`. A
  // result kept from an earlier call would not change.
  return {
    model,
    send: (channel: string, view: unknown) => model.applyBatch({ channel, view }),
    car: (id = '1') => model.toState().session.participants.find((one) => one.id === id),
  }
}

test('cars are ordered by rank, the unranked last, with their class and crew', () => {
  // Only car 3 has a rank, so it leads although its place is 2, and the other two keep the order
  // in which they were seeded. P2 is not among the session's classes, so its label falls back to
  // the class id and its colour to grey.
  const { model, car } = start({
    sessionInfo: { sessionClasses: [{ classId: 'GT', className: 'LMGT3', classColor: '#0b0' }] },
    ranks: [{ pid: 3, overallPosition: 2, position: 1 }],
    raceFlags: [{ flag: 'Red' }, { flag: 'Checkered' }],
  })
  const { participants, liveStatus, currentLap } = model.toState().session
  expect(
    participants.map(({ number, category }) => [number, category.label, category.color]),
  ).toEqual([
    ['9', 'P2', '#888888'],
    ['007', 'LMGT3', '#0b0'],
    ['8', 'LMGT3', '#0b0'],
  ])
  // The last flag in the list is the current one, and the lap is null because no car has completed
  // any.
  expect([liveStatus.currentFlag.type, currentLap]).toEqual(['Finish', null])
  expect(car()).toMatchObject({
    driver: { id: '12', firstName: 'Bo', lastName: 'Ek', countryShort: 'SE' },
    drivers: [{ id: 'a', firstName: 'Ana', lastName: 'de Vries' }, { lastName: '' }],
  })
})

test.each<
  [name: string, reports: [number | null, number][], timeMs: number | null, laps: number | null]
>([
  [
    'one report of a lap is not believed',
    [
      [12_000, 0],
      [-1, 1],
    ],
    12_000,
    null,
  ],
  [
    'two in a row are',
    [
      [12_000, 0],
      [-1, 1],
      [-1, 1],
    ],
    null,
    1,
  ],
  [
    'a time between them starts the count again',
    [
      [5, 0],
      [-1, 1],
      [900, 0],
      [-1, 1],
    ],
    900,
    null,
  ],
  [
    'two laps are believed at once',
    [
      [12_000, 0],
      [-1, 2],
    ],
    null,
    2,
  ],
  ['a null time is no time', [[null, 1]], null, 1],
  [
    'an empty report changes nothing',
    [
      [700, 0],
      [null, 0],
    ],
    700,
    null,
  ],
])('gaps: %s', (_name, reports, timeMilliseconds, lapDifference) => {
  // Each row starts from a car with no gap. With 12,000 ms held, a first report of one lap only
  // raises the streak to 1; a second raises it to 2 and the lap replaces the time. With no time
  // held, one lap is taken at once.
  const { send, car } = start()
  for (const [gapToAheadMillis, gapToAheadLaps] of reports) {
    send('gaps', { pid: 1, gapToAheadMillis, gapToAheadLaps })
  }
  expect(car()?.previousParticipantGap).toEqual({ timeMilliseconds, lapDifference })
})

test('a fresh bootstrap keeps the top speeds and the messages that it no longer holds', () => {
  // The earlier model hears a, b and c. The newer one is seeded with d and c, newest first as a
  // page lists them, so c is in both and must appear once in the result.
  const items = ['a', 'b', 'c', 'd'].map((raceLogItemId) => ({ raceLogItemId, type: 'PitIn' }))
  const before = start({
    latestSpeedTraps: [
      { pid: 1, speed: 318 },
      { pid: 2, speed: 301 },
    ],
  })
  for (const item of items.slice(0, 3)) before.send('race-log', item)

  const { model, car } = start({
    latestSpeedTraps: [
      { pid: 1, speed: 290 },
      { pid: 2, speed: 305 },
    ],
    raceLogFirstPage: { items: items.slice(2).reverse() },
  })
  // Car 1 keeps the 318 from before because its new 290 is lower, while car 2 keeps its new 305
  // over the old 301.
  model.carryOver(before.model)
  expect([car()?.bestTopSpeedKMH, car('2')?.bestTopSpeedKMH]).toEqual([318, 305])
  expect(model.toState().raceControl.map(({ id }) => id)).toEqual(['d', 'c', 'b', 'a'])
})

test('a faster valid lap becomes the best, which is purple until its own class beats it', () => {
  const { send, car } = start({ bestLaps: [{ pid: 1, lapTimeMillis: 95_000, color: 'Purple' }] })
  // None of these laps may touch car 1's best: 91,000 is invalid, a time of 0 does not count, and
  // 80,000 belongs to another class. Lap 4 stays the last lap although lap 3 arrives after it.
  send('laps', [
    { pid: 1, lapNumber: 4, lapTimeMillis: 91_000, isValid: false, color: 'Purple' },
    { pid: 1, lapNumber: 3, lapTimeMillis: 0 },
    { pid: 3, lapNumber: 4, lapTimeMillis: 80_000, color: 'Purple' },
  ])
  expect(car()).toMatchObject({
    lastLap: { timeMilliseconds: 91_000, state: 'Invalid' },
    bestLap: { timeMilliseconds: 95_000, state: 'OverallBest' },
  })

  // One millisecond under 95,000 in the same class is enough to turn car 1's purple lap into a
  // personal best.
  send('laps', { pid: 2, lapNumber: 4, lapTimeMillis: 94_999, color: 'Purple' })
  expect([car()?.bestLap?.state, car('2')?.bestLap?.state]).toEqual(['PersonalBest', 'OverallBest'])
})

test('a best lap that is deleted afterwards gives way to the fastest lap that stands', () => {
  const { send, car } = start({ bestLaps: [{ pid: 1, lapNumber: 2, lapTimeMillis: 95_000 }] })
  const laps = [94_000, 93_000].map((lapTimeMillis, i) => ({
    pid: 1,
    lapNumber: 7 + i,
    lapTimeMillis,
  }))
  send('laps', laps)
  // The callback sends as it maps, so the order matters. Deleting lap 8 (93,000) leaves lap 7 at
  // 94,000; deleting lap 7 as well leaves only the seeded 95,000 of lap 2, which the lap history
  // never held.
  const bests = laps.toReversed().map((lap) => {
    send('laps', { ...lap, isValid: false })
    return car()?.bestLap?.timeMilliseconds
  })
  expect(bests).toEqual([94_000, 95_000])
})

test('a new lap clears the sectors, and a late sector of an old lap is ignored', () => {
  const sector = (lapNumber: number, sectorNumber: number) => {
    return { pid: 1, lapNumber, sectorNumber, sectorTimeMillis: 100 * lapNumber + sectorNumber }
  }
  // Sector times encode lap and sector, so 701 is sector 1 of lap 7. Had the late sector of lap 6
  // been accepted, 603 would stand in third place.
  const { send, car } = start({ sectors: [sector(6, 1), sector(6, 2), sector(6, 3)] })
  send('sector-cross-updates', { sectors: [sector(7, 1), sector(6, 3)] })
  expect(car()?.lastCompletedSectors.map(({ lapTime }) => lapTime)).toEqual([701, null, null])
})

test('the official ranking counts only when the bootstrap prefers it', () => {
  const official = { pid: 1, position: 3, gapToNextMillis: 450 }
  // Preferring the official ranking is read from the bootstrap alone, so a later `session-info`
  // does not switch it on and the official rank reports no changed part.
  const plain = start()
  plain.send('session-info', { preferOfficialRanking: true })
  expect(plain.send('official-rank', official)).toEqual([])

  const { send, car } = start({
    sessionInfo: { preferOfficialRanking: true },
    ranks: [{ pid: 1, overallPosition: 9, position: 2 }],
  })
  // The official position 3 replaces the overall 9, while the position in class stays 2 because
  // the official record has none.
  expect(send('official-rank', official)).toEqual(['session'])
  expect(car()).toMatchObject({
    position: 3,
    positionInCategory: 2,
    previousParticipantGap: { timeMilliseconds: 450 },
  })
})

test('cars are placed on the outline, which the marks cut into sectors', () => {
  const { model, send } = start({ carLocations: [{ pid: 2, carLocation: 'Pit' }] })
  // The points are given out of order, and x is 100 times the distance, so an expected longitude
  // can be read straight off a car's distance.
  const points = [0.9, 0.1, 0.5].map((share) => ({ relativeDistance: share, x: 100 * share, y: 7 }))
  const marks = [0.8, 0.5].map((relativeDistance) => ({
    markType: 'TrackSector',
    relativeDistance,
  }))
  model.setTrackMap(points, marks)
  // Distances wrap round the lap: -0.25 becomes 0.75, which lies between the points at 50 and 90
  // and gives 75. 0.05 and 1.95 fall outside the first and last points and take the nearest one.
  // Car 4 is no participant and must be missing from the result.
  const items = [
    { pid: 2, rd: -0.25 },
    { pid: 1, rd: 0.05 },
    { pid: 3, rd: 1.95 },
    { pid: 4, rd: 0.3 },
  ]
  send('cars-geo-locations', { items })

  expect(model.toState().positions).toMatchObject([
    { participantNumber: '8', longitude: 75, isInPit: true },
    { participantNumber: '007', longitude: 10, isInPit: false },
    { participantNumber: '9', longitude: 90 },
  ])
  // The first line is the whole outline, then one line per sector. The point at 0.5 lies on a
  // mark, so it ends one sector and starts the next.
  const { features = [] } = model.trackProjector?.buildGeoJSON(marks) ?? {}
  expect(features.map(({ geometry }) => geometry.coordinates.map(([x]) => x))).toEqual([
    [10, 50, 90],
    [10, 50],
    [50],
    [90],
  ])
})

test.each<[item: GriiipRaceLogItem, text: string]>([
  [{ type: 'RaceFlag', flag: 'FullYellow' }, 'Full course yellow'],
  [{ type: 'RaceFlag', flag: 'Blue' }, 'Blue flag'],
  [{ type: 'FastestLap', carNumber: 8, lapTimeMillis: 95_123 }, '#8 fastest lap 1:35.123'],
  [{ type: 'FastestLap', lapTimeMillis: 5500 }, 'fastest lap 05.500'],
  [
    { type: 'DriverSwap', pid: 1, previousDriverId: 'a', newDriverId: 'b' },
    'driver change: VRI → Bo',
  ],
  [{ type: 'DriverSwap', pid: 1, newDriverId: 'a' }, 'driver change to VRI'],
  [{ type: 'WeatherUpdate', sky: 'Rain', temperature: 0 }, 'Weather: rain, air 0.0°C'],
  [{ type: 'SlowCar', carNumber: '007' }, '#007 Slow Car'],
])('the log item %j reads "%s"', (item, text) => {
  // The driver changes name people from car 1's crew, so the seeded participants are needed even
  // though the item holds only ids.
  const { model, send } = start()
  // The id is there because the model drops log items without one.
  send('race-log', { raceLogItemId: 'x', ...item })
  expect(model.toState().raceControl[0]?.text).toBe(text)
})

test('the log keeps its newest 60 items, and none without an id', () => {
  // Ids run from 170 down to 101, newest first. The cap leaves 170 to 111; sending 170 again adds
  // a second copy and pushes out 111, so 112 is last.
  const items = Array.from({ length: 70 }, (_, index) => ({ raceLogItemId: 170 - index }))
  const { model, send } = start({ raceLogFirstPage: { items } })
  send('race-log', { raceLogItemId: 170 })
  send('race-log', { text: 'no id' })
  const ids = model.toState().raceControl.map(({ id }) => id)
  expect([ids.length, ...ids.slice(0, 3), ids.at(-1)]).toEqual([60, 170, 170, 169, 112])
})

test('snapshots share the cars that did not change, and last five minutes', () => {
  const { model, send } = start()
  const ring = new SnapshotRing<ReturnType<typeof model.toState>>()
  const carsAt = (ts: number) => ring.stateAt(ts)?.session.participants
  ring.add(1000, model.toState())
  send('pit-in', { pid: 2 })
  // Exactly 300,000 ms after the first snapshot, which is still kept. One millisecond more, as in
  // the last `add`, drops it.
  ring.add(301_000, model.toState())

  expect([300_999, 301_000].map((ts) => carsAt(ts)?.[1]?.pitStopCount)).toEqual([0, 1])
  // `toBe` compares identity: `toState` builds new cars each time, so the ring has to put the
  // earlier object back for a car that is equal.
  expect(carsAt(301_000)?.[0]).toBe(carsAt(1000)?.[0])
  ring.add(301_001, model.toState())
  expect(carsAt(300_999)).toBeUndefined()
})
