/*
 * Replays a planned session as the messages and bootstraps of a timing provider. Each `takeItems`
 * applies the plan's events up to the stage's clock, first to the shared standings and then to the
 * records of the car concerned, and collects the messages that result. `getBootstrap` builds its
 * snapshot from those same standings and records, so a client that loads it can go on with the
 * next batch. Events are consumed strictly in order and never undone, so going back in time takes
 * a new feed.
 */
import { FEED_LEAD_MS } from '../session/calendar.ts'
import {
  CIRCUIT,
  locateMiniSector,
  MINI_SECTORS_PER_LAP,
  SECTORS,
  wrapToLap,
} from '../session/circuit.ts'
import type { Driver } from '../session/drivers.ts'
import { frameAt } from '../session/feed/telemetry.ts'
import { itemAt } from '../session/lists.ts'
import type { CarEvent, Plan, SessionEvent, TrackStatus } from '../session/plan.ts'
import type { Stage } from '../session/stage.ts'
import { type Entry, type Gap, gapOnRoad, Standings } from '../session/standings.ts'
import { CLASSES, classOf, describeParticipant, driverIdAfter, pidOf } from './entryList.ts'

export interface BatchItem {
  readonly channel: string
  readonly view: unknown
}

/** A live session as the provider tells it. */
export interface ProviderFeed {
  /** What has happened since the last call. */
  takeItems(): BatchItem[]
  /** The session as it stood at the last `takeItems`. */
  getBootstrap(): object
}

export const FIAWEC_SERIES_ID = 10

const POSITIONS_EVERY_MS = 1000
/** Like a real bootstrap, ours holds only each car's latest laps. */
const BOOTSTRAP_LAPS = 30
const TIME_LIMIT_SECONDS = { practice: 3600, qualifying: 3600, race: 7200 }

/**
 * Both virtual safety car states map to one flag, so passing from one to the other announces
 * nothing.
 */
const FLAGS: Readonly<Record<TrackStatus, string>> = {
  AllClear: 'Green',
  Yellow: 'Yellow',
  SCDeployed: 'SafetyCar',
  Red: 'Red',
  VSCDeployed: 'FullYellow',
  VSCEnding: 'FullYellow',
}

/** The simulated session as a race of three classes, from its beginning up to the stage's clock. */
export class SimulatedFeed implements ProviderFeed {
  readonly #plan: Plan
  readonly #stage: Stage
  readonly #standings: Standings
  readonly #cars: ReadonlyMap<Driver, CarRecords>
  /** The times that colours are measured against, by what was timed and by whom. */
  readonly #bestMs = new Map<string, number>()
  /**
   * Oldest first, and never trimmed, because the items' ids are made from its length.
   */
  readonly #raceLog: object[] = []
  /**
   * Starts as green, so a first start on a clear track sends no flag. It is empty only between a
   * restart after the chequered flag and the flag shown next.
   */
  #flag = 'Green'
  #isStarted = false
  #items: BatchItem[] = []
  /**
   * Index of the first event in the plan that hasn't been applied yet.
   */
  #nextEvent = 0
  /**
   * While events are applied this is the time of the current event, and afterwards the time of the
   * whole batch.
   */
  #nowMs = -Infinity

  constructor(plan: Plan, stage: Stage) {
    this.#plan = plan
    this.#stage = stage
    this.#standings = new Standings(plan)
    this.#cars = new Map(plan.startOrder.map((car) => [car, new CarRecords(car, plan)]))
  }

  takeItems(): BatchItem[] {
    const beforeMs = this.#nowMs
    // Time never runs backwards here, even if the clock does, and starts no earlier than the
    // feed's lead before the session.
    const nowMs = Math.max(-FEED_LEAD_MS, beforeMs, this.#stage.clock.now())
    const orderBefore = this.#standings.order
    // A new array for each batch, so one that was handed out earlier doesn't change.
    this.#items = []
    for (;;) {
      const event = this.#plan.events[this.#nextEvent]
      if (!event || event.atMs > nowMs) break
      // Must move on before the event is told: `#willBeDeleted` searches from this index for what
      // comes after the current event.
      this.#nextEvent++
      // Sector times and log entries are stamped with the event's own time, however late the poll
      // comes.
      this.#nowMs = event.atMs
      if ('driver' in event) this.#tellOfCar(event)
      else this.#tellOfSession(event)
    }
    this.#nowMs = nowMs

    // Compared by identity, which relies on the standings putting a new array in place when the
    // order changes. However many events a batch covers, the ranks go out once, at its end.
    if (this.#standings.order !== orderBefore) this.#send('ranks', { items: this.#getRanks() })
    // Going from 1900 to 2050 ms crosses a second, going from 2050 to 2900 doesn't. The first call
    // starts from -Infinity and so sends the positions.
    const hasSecondPassed =
      Math.floor(nowMs / POSITIONS_EVERY_MS) > Math.floor(beforeMs / POSITIONS_EVERY_MS)
    if (hasSecondPassed) this.#send('cars-geo-locations', { items: this.#getPositions() })
    return this.#items
  }

  getBootstrap(): object {
    const cars = [...this.#cars.values()]
    const startTime = this.#timeText(0)
    // Cars without a gap or a best lap yet are left out of those lists, while `pitIns` repeats a
    // car once for every counted visit.
    return {
      sessionInfo: { ...this.#getSessionInfo(), startTime },
      sessionClock: { startTime },
      sessionLengthLimit: { lapsLimit: 0, timeLimitSeconds: TIME_LIMIT_SECONDS[this.#plan.kind] },
      // biome-ignore format: one reading
      weather: { humidity: 58, temperature: 19.4, trackTemperature: 27.8, windSpeedKph: 11.2, pressure: 1008.6 },
      raceFlags: [{ flag: this.#flag }],
      participants: cars.map(({ car, stops }) => describeParticipant(car, stops)),
      ranks: this.#getRanks(),
      gaps: cars.flatMap(({ gap }) => gap ?? []),
      laps: cars.flatMap(({ laps }) => laps.slice(-BOOTSTRAP_LAPS)),
      bestLaps: cars.flatMap(({ bestLap }) => bestLap ?? []),
      sectors: cars.flatMap(({ sectors }) => sectors.slice(-3)),
      carLocations: cars.map(({ pid, carLocation }) => ({ pid, carLocation })),
      runningStatuses: cars.map(({ pid, status }) => ({ pid, status })),
      latestSpeedTraps: cars.map(({ pid, speed }) => ({ pid, speed })),
      pitIns: cars.flatMap(({ pid, pitIns }) => Array.from({ length: pitIns }, () => ({ pid }))),
      raceLogFirstPage: { items: this.#raceLog.slice(-100).reverse() },
      carsGeoLocations: { items: this.#getPositions() },
      trackDetails: {
        trackMarks: SECTORS.map((miniSectors) => ({
          markType: 'TrackSector',
          relativeDistance: (itemAt(miniSectors, -1) + 1) / MINI_SECTORS_PER_LAP,
        })),
      },
    }
  }

  /**
   * The standings are updated first, because the flag and the log entries below read the track
   * status and lap from them.
   */
  #tellOfSession(event: SessionEvent): void {
    this.#standings.apply(event)
    if (event.type === 'trackStatus') this.#showFlag(FLAGS[event.status])
    if (event.type === 'notice' && event.notice.Category === 'Other') {
      this.#log('RCMessage', { text: event.notice.Message })
    }
    if (event.type !== 'status') return
    // Stays true once set, so a suspended session still counts as started.
    this.#isStarted ||= event.status === 'Started'
    // `#showFlag` holds on to the chequered flag, so a session that starts again has to clear it
    // first. The empty value also differs from green, so the next line announces the flag even on
    // a clear track.
    if (event.status === 'Started' && this.#flag === 'Chequered') this.#flag = ''
    if (event.status === 'Started') this.#showFlag(FLAGS[this.#standings.trackStatus])
    if (event.status === 'Finished') this.#showFlag('Chequered')
    if (event.status === 'Ends') this.#send('session-closed', {})
    this.#send('session-info', this.#getSessionInfo())
  }

  #tellOfCar(event: CarEvent): void {
    const entry = this.#standings.entryOf(event.driver)
    const records = this.#cars.get(event.driver)
    // Copied before the event is applied, since the standings update this same entry. Comparing
    // the copies with the entry afterwards shows whether the event completed a lap or counted as a
    // pit stop.
    const { laps, pitStops, hasTakenFlag } = entry
    this.#standings.apply(event)
    if (!records) return
    const { pid, car } = records
    const about = { pid, carNumber: car.number }
    const moveTo = (carLocation: string) => {
      records.carLocation = carLocation
      this.#send('car-location-on-track', { pid, carLocation })
    }

    switch (event.type) {
      case 'miniSector': {
        const { sector, endsSector } = locateMiniSector(event.index)
        // This tests the flag as it was before the event, so the crossing that sets it is still
        // timed and later ones are ignored.
        if (hasTakenFlag || !endsSector) break
        // Sectors are counted from 0 in the plan and from 1 by the provider. The lap under way is
        // one more than the laps completed before this event.
        this.#crossSector(entry, records, sector + 1, laps + 1)
        if (entry.laps > laps) this.#finishLap(entry, records)
        break
      }
      case 'speedTrap':
        records.speed = event.speedKph
        this.#send('participant-top-speed', { pid, speed: records.speed })
        break
      case 'pitIn':
        moveTo('Pit')
        // An entry to the pits that the standings didn't count as a stop changes the car's
        // location and nothing else.
        if (entry.pitStops === pitStops) break
        records.pitIns++
        this.#send('pit-in', { pid })
        this.#log('PitIn', about)
        break
      case 'pitOut':
        moveTo('OutLap')
        this.#log('PitOut', about)
        // Outside a race the first sector is timed from the pit exit, which keeps the time in the
        // garage out of it. In a race the stop remains part of the sector.
        if (!this.#standings.isRace) records.sectorStartMs = event.atMs
        break
      case 'pitStop': {
        // The count rises between the two calls, so a first stop hands over from seat 0 to seat 1.
        const previousDriverId = driverIdAfter(car, records.stops++)
        const newDriverId = driverIdAfter(car, records.stops)
        this.#send('participants', describeParticipant(car, records.stops))
        this.#log('DriverSwap', { ...about, previousDriverId, newDriverId })
        break
      }
      case 'upToSpeed':
        moveTo('Track')
        break
      case 'stopped':
      case 'retired':
        records.status = event.type === 'stopped' ? 'Stopped' : 'Retired'
        this.#send('participants-running-status', { pid, status: records.status })
    }
  }

  /**
   * Times the sector from the previous crossing, then renews the car's gaps. Moving
   * `sectorStartMs` before the time is taken would make it zero.
   */
  #crossSector(entry: Entry, records: CarRecords, sectorNumber: number, lapNumber: number): void {
    const { pid, car } = records
    const sectorTimeMillis = this.#nowMs - records.sectorStartMs
    const color = this.#colorOf(car, `sector ${sectorNumber}`, sectorTimeMillis)
    const sector = { pid, lapNumber, sectorNumber, sectorTimeMillis, color }
    records.sectorStartMs = this.#nowMs
    records.sectors.push(sector)

    // Filtering keeps the overall order, so the first of `ahead` leads the class and the last is
    // the next car up the road. For the class leader the list is empty, and both gaps become 0.
    const rivals = this.#standings.order.filter(({ driver }) => classOf(driver) === classOf(car))
    const ahead = rivals.slice(0, rivals.indexOf(entry))
    const [gapToFirstMillis, gapToFirstLaps] = toPair(this.#gapTo(ahead[0], entry))
    const [gapToAheadMillis, gapToAheadLaps] = toPair(this.#gapTo(ahead.at(-1), entry))
    records.gap = { pid, gapToFirstMillis, gapToFirstLaps, gapToAheadMillis, gapToAheadLaps }
    this.#send('sector-cross-updates', { sectors: [sector], gaps: { items: [records.gap] } })
  }

  #finishLap(entry: Entry, records: CarRecords): void {
    const { pid, car } = records
    // The position carries the lap count, which mustn't lag behind the lap time.
    this.#send('cars-geo-locations', { items: [this.#getPosition(entry)] })
    const lapTimeMillis = entry.timedLapMs
    // A lap without a time still moved the lap count above, but isn't listed as a lap.
    if (lapTimeMillis === undefined) return

    // A lap that will be deleted mustn't set a best time, or later laps would be coloured against
    // it. It is therefore known as invalid from the moment it is sent.
    const isValid = !this.#willBeDeleted(car)
    const color = isValid ? this.#colorOf(car, 'lap', lapTimeMillis) : 'None'
    const lap = { pid, lapNumber: entry.laps, lapTimeMillis, isValid, color }
    records.laps.push(lap)
    if (color !== 'None') records.bestLap = lap
    this.#send('laps', lap)
    if (color === 'Purple') this.#log('FastestLap', { pid, carNumber: car.number, lapTimeMillis })
  }

  /** Whether the stewards delete the lap that the car has just finished. */
  #willBeDeleted(car: Driver): boolean {
    // Looks ahead in the plan from the event after the current one, and gives up where the same
    // car finishes its next lap, since a later deletion would concern that lap.
    const { events } = this.#plan
    for (let index = this.#nextEvent; index < events.length; index++) {
      const event = itemAt(events, index)
      if (!('driver' in event) || event.driver !== car) continue
      if (event.type === 'lapDeleted') return true
      if (event.type === 'miniSector' && event.index === MINI_SECTORS_PER_LAP - 1) break
    }
    return false
  }

  #colorOf(car: Driver, timed: string, timeMs: number): string {
    // Both bests are updated before either is judged. If a car laps in 95.0 s and a class rival in
    // 94.5 s, both are purple in turn. The first car's next lap of 94.8 s is green, and one of
    // 94.9 s after that has no colour.
    const [isOwnBest, isClassBest] = [car.number, classOf(car)].map((holder) => {
      const key = `${timed} of ${holder}`
      const isBest = timeMs < (this.#bestMs.get(key) ?? Infinity)
      if (isBest) this.#bestMs.set(key, timeMs)
      return isBest
    })
    if (isClassBest) return 'Purple'
    return isOwnBest ? 'Green' : 'None'
  }

  #gapTo(ahead: Entry | undefined, entry: Entry): Gap | undefined {
    // Nobody ahead means a gap of zero, whereas an undefined result means that the gap isn't
    // known.
    if (!ahead) return { ms: 0 }
    if (this.#standings.isRace) return gapOnRoad(entry, ahead)
    // Outside a race the gap is between best laps, and is undefined until both cars have one.
    return entry.bestLap && ahead.bestLap && { ms: entry.bestLap.ms - ahead.bestLap.ms }
  }

  #showFlag(flag: string): void {
    // Repeats are dropped, and nothing replaces the chequered flag until a new start clears it.
    if (flag === this.#flag || this.#flag === 'Chequered') return
    this.#flag = flag
    this.#send('race-flags', { flag })
    this.#log('RaceFlag', { flag })
  }

  #getSessionInfo() {
    return {
      seriesId: FIAWEC_SERIES_ID,
      eventName: `2 Hours of ${CIRCUIT.name}`,
      sessionName: this.#stage.calendar.running.name,
      isRaceSession: this.#standings.isRace,
      isStarted: this.#isStarted,
      hasSeenChequered: this.#flag === 'Chequered',
      sessionClasses: CLASSES,
    }
  }

  /**
   * If the order holds classes A, B, A, the overall positions are 1, 2, 3 and those within the
   * class 1, 1, 2.
   */
  #getRanks() {
    const cars = this.#standings.order.map(({ driver }) => driver)
    return cars.map((car, index) => ({
      pid: pidOf(car),
      overallPosition: index + 1,
      position: cars.slice(0, index + 1).filter((one) => classOf(one) === classOf(car)).length,
    }))
  }

  #getPositions() {
    return this.#standings.order.map((entry) => this.#getPosition(entry))
  }

  #getPosition({ driver, laps }: Entry) {
    // Capped at the plan's end, so that a clock running on beyond it keeps showing the final
    // positions.
    const frame = frameAt(Math.min(this.#nowMs, this.#plan.endMs))
    const metres = this.#plan.traces.get(driver)?.metres[frame] ?? 0
    // `rd` is the share of the lap covered, so the distance since the start is first reduced to
    // one lap.
    return { pid: pidOf(driver), rd: wrapToLap(metres) / CIRCUIT.lengthMetres, lap: laps }
  }

  #log(type: string, fields: object): void {
    // The lap number is 0 outside a race, where the field has no common lap.
    const item = {
      raceLogItemId: `log-${this.#raceLog.length + 1}`,
      type,
      ts: this.#timeText(this.#nowMs),
      lapNumber: this.#standings.isRace ? this.#standings.lap : 0,
      ...fields,
    }
    this.#raceLog.push(item)
    this.#send('race-log', item)
  }

  #send(channel: string, view: unknown): void {
    this.#items.push({ channel, view })
  }

  #timeText(sessionMs: number): string {
    return new Date(this.#stage.clock.wallTsAt(sessionMs)).toISOString()
  }
}

/** What has been sent about one car, kept for bootstraps. */
class CarRecords {
  readonly car: Driver
  readonly pid: number
  readonly laps: object[] = []
  readonly sectors: object[] = []
  bestLap?: object
  gap?: object
  carLocation: string
  status = 'Running'
  speed = 0
  pitIns = 0
  stops = 0
  sectorStartMs = 0

  /**
   * A race car begins on the track with its first sector timed from session time 0. In other
   * sessions it begins in the pits, and its first exit sets the sector's start.
   */
  constructor(car: Driver, { kind }: Plan) {
    this.car = car
    this.pid = pidOf(car)
    this.carLocation = kind === 'race' ? 'Track' : 'Pit'
  }
}

/** The provider writes -1 for a gap that has no time. */
function toPair(gap: Gap | undefined): [millis: number, laps: number] {
  // A gap of 1500 ms becomes [1500, 0], one of two laps [-1, 2], and an unknown one [-1, 0].
  if (!gap) return [-1, 0]
  return 'ms' in gap ? [gap.ms, 0] : [-1, gap.laps]
}
