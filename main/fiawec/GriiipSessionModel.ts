/*
 * Turns the provider's records for one session into the live timing state. `seed` loads a
 * bootstrap into a new model, `carryOver` may then fill it up from the model it replaces, and
 * `applyBatch` folds in live items; the first and last share one channel switch, so both kinds of
 * record follow the same rules. Records are kept by car id in separate maps, and `toState` joins
 * them only when asked, so a car's timing may arrive before its entry.
 */
import {
  type FIAWECCarPosition,
  FIAWECFlag,
  type FIAWECLapTimeSeries,
  type FIAWECLiveTimingState,
  type FIAWECParticipant,
  type FIAWECSession,
  type ProviderId,
} from '../../shared/fiawec/state.ts'
import { isRecord } from '../../shared/records.ts'
import { CarTiming } from './CarTiming.ts'
import { describeCrew } from './crew.ts'
import { GriiipTrackProjector } from './GriiipTrackProjector.ts'
import type * as Provider from './providerRecords.ts'
import { recordsOf } from './providerRecords.ts'
import { describeRaceLogItem } from './raceLog.ts'

type StatePart = keyof FIAWECLiveTimingState

const RACE_LOG_LENGTH = 60
/**
 * Sorts after real positions. It is used only for ordering, and a car without a rank is still
 * published with a null position.
 */
const UNRANKED = 9999
const DEFAULT_CLASS_COLOR = '#888888'

/** Folds one session's bootstrap and batches into the timing state. It does no input or output. */
export class GriiipSessionModel {
  readonly sid: ProviderId
  #sessionInfo: Provider.GriiipSessionInfo = {}
  #sessionClock: Provider.GriiipSessionClock = {}
  #sessionLengthLimit: Provider.GriiipLengthLimit = {}
  #weather: Provider.GriiipWeather = {}
  #latestFlag: Provider.GriiipFlag = {}
  /**
   * Set by `session-closed` and not reset by later batches or by `seed`.
   */
  #closed = false
  /**
   * Read from the bootstrap in `seed` and then fixed, so a later `session-info` cannot change
   * which ranking is used halfway through.
   */
  #preferOfficialRanking = false
  readonly #participants = new Map<ProviderId, Provider.GriiipParticipant>()
  readonly #timings = new Map<ProviderId, CarTiming>()
  readonly #geo = new Map<ProviderId, Provider.GriiipTrackPosition>()
  /**
   * Whole class records by class id, for name as well as colour. Entries are added or replaced but
   * not removed.
   */
  readonly #classColors = new Map<unknown, Provider.GriiipClass>()
  /** Newest first. */
  #raceLog: readonly Provider.GriiipRaceLogItem[] = []
  #projector?: GriiipTrackProjector
  #trackMarks: readonly Provider.GriiipTrackMark[] = []

  constructor(sid: ProviderId) {
    this.sid = sid
  }

  get trackProjector(): GriiipTrackProjector | undefined {
    return this.#projector
  }

  get sessionTrackMarks(): readonly Provider.GriiipTrackMark[] {
    return this.#trackMarks
  }

  /**
   * `carryOver` replaces both of these values, so on a model that takes over from another, set a
   * new map after that call.
   */
  setTrackMap(
    points: readonly Provider.GriiipTrackPoint[],
    trackMarks: readonly Provider.GriiipTrackMark[] = [],
  ): void {
    this.#projector = new GriiipTrackProjector(points)
    this.#trackMarks = trackMarks
  }

  /**
   * Meant for a new model: pit stops are counted per record, so seeding twice would count them
   * twice. The clock, limit, weather and flag are replaced, becoming empty where the bootstrap has
   * none.
   */
  seed(bootstrap: Provider.GriiipBootstrap): void {
    this.#mergeSessionInfo(bootstrap.sessionInfo ?? {})
    this.#preferOfficialRanking = Boolean(this.#sessionInfo.preferOfficialRanking)
    this.#sessionClock = bootstrap.sessionClock ?? {}
    this.#sessionLengthLimit = bootstrap.sessionLengthLimit ?? {}
    this.#weather = bootstrap.weather ?? {}
    // The last flag in the list is taken as the current one.
    this.#latestFlag = bootstrap.raceFlags?.at(-1) ?? {}

    this.#apply('participants', bootstrap.participants)
    this.#apply('ranks', bootstrap.ranks)
    this.#apply('gaps', bootstrap.gaps)
    this.#apply('laps', bootstrap.laps)
    // Has to follow the laps: `seedBestLap` overwrites the best that `applyLap` worked out from
    // the history, so the provider's own best lap wins. A car not in this list keeps the
    // worked-out one.
    this.#forCars<Provider.GriiipLap>(bootstrap.bestLaps, (car, lap) => car.seedBestLap(lap))
    this.#apply('sector-cross-updates', { sectors: bootstrap.sectors })
    this.#apply('car-location-on-track', bootstrap.carLocations)
    this.#apply('running-statuses', bootstrap.runningStatuses)
    this.#apply('participant-top-speed', bootstrap.latestSpeedTraps)
    this.#apply('pit-in', bootstrap.pitIns)
    // The page lists the newest item first, but the `race-log` case puts each item at the front,
    // so the oldest has to go in first.
    for (const item of recordsOf(bootstrap.raceLogFirstPage).reverse()) {
      this.#apply('race-log', item)
    }
    this.#apply('cars-geo-locations', bootstrap.carsGeoLocations)
  }

  /**
   * Takes from an earlier model of the same session what a bootstrap lacks: the track, old laps and
   * messages, and the top speeds, since it has only each car's latest.
   */
  carryOver(earlier: GriiipSessionModel): void {
    // Needs the seeded log to be in place, since its ids decide which earlier messages are new. A
    // log of d, c and an earlier c, b, a give d, c, b, a.
    const heldIds = this.#raceLog.map(({ raceLogItemId }) => raceLogItemId)
    const older = earlier.#raceLog.filter(({ raceLogItemId }) => !heldIds.includes(raceLogItemId))
    this.#raceLog = [...this.#raceLog, ...older].slice(0, RACE_LOG_LENGTH)
    // Taken over even when the earlier model has no track.
    this.#projector = earlier.#projector
    this.#trackMarks = earlier.#trackMarks
    // Ranks, gaps and pit counts are not carried over. A car that only the earlier model knew gets
    // a timing here, but it is not published without a participant.
    for (const [pid, timing] of earlier.#timings) this.#timingOf(pid).carryOver(timing)
  }

  /** Returns the parts of the state that the item's channel may have changed. */
  applyBatch({ channel, view }: Provider.GriiipBatchItem): StatePart[] {
    return this.#apply(channel, view)
  }

  /** A new value each time, which later batches leave as it is. */
  toState(): FIAWECLiveTimingState {
    return {
      session: this.#buildSession(),
      positions: this.#buildPositions(),
      raceControl: this.#raceLog.map((item) =>
        describeRaceLogItem(item, this.#participants.get(item.pid ?? '')),
      ),
    }
  }

  /** Leaves out the laps of a car whose revision the caller holds. */
  getLapTimeSeries(heldRevisions: readonly number[] = []): FIAWECLapTimeSeries[] {
    // Revisions come from one counter shared by all cars, so a flat list of numbers is enough to
    // tell which laps the caller holds. An empty `laps` beside a held revision means "unchanged",
    // not "no laps".
    return this.#inOrder().map(({ pid, participant, timing }) => ({
      pid,
      carNumber: participant.carNumber ?? undefined,
      classId: participant.classId ?? undefined,
      classColor: this.#categoryOf(participant).color,
      driverShort: describeCrew(participant).driver?.shortName ?? null,
      teamName: participant.teamName ?? null,
      position: timing.rank.overallPosition ?? null,
      laps: heldRevisions.includes(timing.lapsRevision) ? [] : timing.describeLaps(),
      lapsRevision: timing.lapsRevision,
    }))
  }

  /**
   * The returned parts tell the caller what may need publishing. Cases that end in `break` report
   * the session; the others name their parts themselves.
   */
  #apply(channel: unknown, view: unknown): StatePart[] {
    const record = isRecord(view) ? view : undefined
    switch (channel) {
      case 'participants':
        for (const one of ofCars<Provider.GriiipParticipant>(view)) {
          // The new record replaces the whole entry. A known car keeps its place in the map, which
          // decides the order of unranked cars.
          this.#participants.set(one.pid, one)
        }
        break
      case 'ranks':
        this.#forCars<Provider.GriiipRank>(view, (car, rank) => {
          car.rank = rank
        })
        break
      case 'official-rank':
        // Nothing is reported as changed when the official ranking is not in use or the view names
        // no car.
        if (!this.#preferOfficialRanking || ofCars(view).length === 0) return []
        this.#forCars(view, applyOfficialRank)
        break
      case 'gaps':
        this.#forCars<Provider.GriiipGap>(view, (car, gap) => car.mergeGap(gap))
        break
      case 'laps':
        this.#forCars<Provider.GriiipLap>(view, (car, lap) => car.applyLap(lap))
        break
      case 'sector-cross-updates':
        // One view carries three kinds of record, so the ranks and gaps go back through their own
        // cases.
        this.#forCars<Provider.GriiipSector>(record?.sectors, (car, one) => car.applySector(one))
        this.#apply('ranks', record?.ranks)
        this.#apply('gaps', record?.gaps)
        break
      case 'tires':
        break
      case 'car-location-on-track':
        this.#forCars<Provider.GriiipCarLocation>(view, (car, { carLocation }) => {
          // An empty or missing location leaves the last known one standing.
          car.location = carLocation || car.location
        })
        // The location decides both a car's status in the session and `isInPit` in the positions.
        return ['session', 'positions']
      case 'participants-running-status':
      case 'running-statuses':
        this.#forCars<Provider.GriiipRunningStatus>(view, (car, { status }) => {
          car.runningStatus = status || car.runningStatus
        })
        break
      case 'participant-top-speed':
        this.#forCars<Provider.GriiipSpeedTrap>(view, (car, { speed }) => car.applySpeedTrap(speed))
        break
      case 'cars-geo-locations':
        for (const one of ofCars<Provider.GriiipTrackPosition>(view)) this.#geo.set(one.pid, one)
        return ['positions']
      case 'weather':
        // This record replaces the old one as a whole, as do the flag, clock and length limit,
        // whereas session info is merged. A view that is no record changes nothing.
        this.#weather = record ?? this.#weather
        break
      case 'race-flags':
        this.#latestFlag = record ?? this.#latestFlag
        break
      case 'session-clock':
        this.#sessionClock = record ?? this.#sessionClock
        break
      case 'session-info':
        this.#mergeSessionInfo(record ?? {})
        break
      case 'session-length-limit':
        this.#sessionLengthLimit = record ?? this.#sessionLengthLimit
        break
      case 'session-closed':
        this.#closed = true
        break
      case 'pit-in':
        // Each record counts as one stop, so the same record sent twice counts twice.
        this.#forCars(view, (car) => car.pitCount++)
        break
      case 'race-log':
        // `carryOver` matches messages by id, so an item without one is left out. Repeated ids are
        // not looked for here.
        if (record?.raceLogItemId) {
          this.#raceLog = [record, ...this.#raceLog].slice(0, RACE_LOG_LENGTH)
        }
        return ['raceControl']
      default:
        return []
    }
    return ['session']
  }

  #mergeSessionInfo(info: Provider.GriiipSessionInfo): void {
    // A partial update keeps the fields it does not mention, but a field sent as null overwrites
    // the old value.
    this.#sessionInfo = { ...this.#sessionInfo, ...info }
    for (const one of recordsOf<Provider.GriiipClass>(this.#sessionInfo.sessionClasses)) {
      if (isPresent(one.classId)) this.#classColors.set(one.classId, one)
    }
  }

  #forCars<Item>(view: unknown, apply: (car: CarTiming, item: Item) => void): void {
    for (const item of ofCars<Item>(view)) apply(this.#timingOf(item.pid), item)
  }

  /**
   * Creates the timing on first mention, so records about a car that has no entry yet are kept
   * until its participant arrives.
   */
  #timingOf(pid: ProviderId): CarTiming {
    const timing = this.#timings.get(pid) ?? new CarTiming()
    this.#timings.set(pid, timing)
    return timing
  }

  #inOrder() {
    // The sort is stable, so cars with equal places keep the order of the participants map. With
    // only car 3 ranked, at 2, cars 1 and 2 both get 9999 and follow it in that order.
    const placeOf = ({ rank }: CarTiming) => rank.overallPosition ?? UNRANKED
    return [...this.#participants]
      .map(([pid, participant]) => ({ pid, participant, timing: this.#timingOf(pid) }))
      .sort((a, b) => placeOf(a.timing) - placeOf(b.timing))
  }

  #categoryOf({ classId }: Provider.GriiipParticipant): FIAWECParticipant['category'] {
    // An empty name or colour falls back just like a missing class: an unknown 'P2' is labelled
    // "P2" and drawn in the default grey. Without a class id the label is empty.
    const stored = this.#classColors.get(classId)
    return {
      id: classId ?? undefined,
      label: stored?.className || String(classId ?? ''),
      color: stored?.classColor || DEFAULT_CLASS_COLOR,
    }
  }

  #buildSession(): FIAWECSession {
    const [info, weather, id] = [this.#sessionInfo, this.#weather, String(this.sid)]
    const { lapsLimit, timeLimitSeconds = null } = this.#sessionLengthLimit
    // Green is assumed until a flag is known, also when the flag's text is empty.
    const flag = this.#latestFlag.flag || FIAWECFlag.GREEN
    const participants = this.#buildParticipants()
    // The current lap is the highest count of any car, so 12, 14 and null give 14, and a highest
    // count of 0 becomes null. A lap limit of 0 or less means no limit. Both spellings, Chequered
    // and Checkered, become the finish flag.
    return {
      id,
      name: info.sessionName ?? info.eventName ?? null,
      startsAt: info.startTime ?? this.#sessionClock.startTime ?? null,
      duration: timeLimitSeconds,
      isRace: info.isRaceSession ?? null,
      currentLap: Math.max(0, ...participants.map((car) => car.completeLapsCount ?? 0)) || null,
      totalLaps: lapsLimit && lapsLimit > 0 ? lapsLimit : null,
      race: { id, name: info.eventName ?? '', timezone: null },
      weather: {
        humidityPercent: weather.humidity ?? 0,
        ambientTemperatureEx: { celsiusDegrees: weather.temperature ?? null },
        trackTemperatureEx: { celsiusDegrees: weather.trackTemperature ?? null },
        windSpeed: { kmPerHour: weather.windSpeedKph ?? null },
        pressure: { mBar: weather.pressure ?? null },
      },
      liveStatus: {
        sessionStartTime: this.#sessionClock.startTime ?? info.startTime ?? null,
        isSessionRunning: Boolean(info.isStarted) && !info.hasSeenChequered,
        isStarted: Boolean(info.isStarted),
        isClosed: this.#closed,
        finalDurationSeconds: timeLimitSeconds,
        currentFlag: { type: /^Che(qu|ck)ered$/.test(flag) ? FIAWECFlag.FINISH : flag },
      },
      sectorFlags: [],
      participants,
    }
  }

  #buildParticipants(): FIAWECParticipant[] {
    const cars = this.#inOrder()
    // Filled in a first pass over all cars, because a car's best lap can only be judged once its
    // whole class is known. With bests of 95,000 and 94,999 the class value is 94,999, and
    // `describeTimes` turns a purple 95,000 into a personal best. A class without a counting lap
    // stays at Infinity.
    const classBestMs = new Map<unknown, number>()
    const bestOf = ({ classId }: Provider.GriiipParticipant) => classBestMs.get(classId) ?? Infinity
    for (const { participant, timing } of cars) {
      classBestMs.set(participant.classId, Math.min(bestOf(participant), timing.bestTimeMs))
    }

    return cars.map(({ pid, participant, timing }) => {
      const { carNumber, classId, teamName = null, manufacturer = null } = participant
      // The completed laps come from the track position when it has a lap, and otherwise from the
      // last timed lap.
      return {
        id: String(pid),
        number: carNumber ?? undefined,
        categoryId: classId ?? undefined,
        position: timing.rank.overallPosition ?? null,
        positionInCategory: timing.rank.position ?? null,
        status: timing.status,
        isOut: timing.isRetired,
        // No record of the provider says when a single car has finished.
        hasSeenCheckeredFlag: false,
        completeLapsCount: this.#geo.get(pid)?.lap ?? timing.lastLap?.lapNumber ?? null,
        bestTopSpeedKMH: timing.topSpeed ?? null,
        pitStopCount: timing.pitCount,
        category: this.#categoryOf(participant),
        team: { id: `${classId}-${carNumber}`, name: teamName },
        car: { id: manufacturer ?? '', name: manufacturer },
        ...describeCrew(participant),
        ...timing.describeTimes(bestOf(participant)),
      }
    })
  }

  #buildPositions(): FIAWECCarPosition[] {
    const projector = this.#projector
    // Without an outline a distance cannot become a point, so the list stays empty until a track
    // map is set.
    if (!projector?.hasPoints) return []
    return [...this.#geo].flatMap(([pid, { rd }]) => {
      const participant = this.#participants.get(pid)
      // The type check lets a distance of 0, the start of the lap, through, which a test for truth
      // would drop.
      const point = typeof rd === 'number' && projector.project(rd)
      // Cars heard of only through their position are left out, as are distances that give no
      // point.
      if (!participant || !point) return []
      const { location, isRetired } = this.#timingOf(pid)
      const { id, color } = this.#categoryOf(participant)
      return {
        participantNumber: participant.carNumber ?? undefined,
        longitude: point.x,
        latitude: point.y,
        isInPit: location === 'Pit',
        isRetired,
        isOfficialCar: false,
        participant: { id: String(pid), category: { id, color } },
      }
    })
  }
}

function applyOfficialRank(car: CarTiming, official: Provider.GriiipOfficialRank): void {
  // Only the overall position changes; the class position from `ranks` survives the spread. A
  // record without a position makes the car unranked.
  car.rank = { ...car.rank, overallPosition: official.position }
  // The official record's "next" is the car ahead. Going through `mergeGap` applies the same rules
  // as the `gaps` channel, so a missing side keeps its old gap.
  car.mergeGap({
    gapToFirstMillis: official.gapToFirstMillis,
    gapToFirstLaps: official.gapToFirstLaps,
    gapToAheadMillis: official.gapToNextMillis,
    gapToAheadLaps: official.gapToNextLaps,
  })
}

/** The records of a view that name a car. */
function ofCars<Item>(view: unknown) {
  // Only the id is checked here. The item's other fields are typed by assertion, so code that
  // reads them has to allow for missing values.
  return recordsOf<Item & { pid: ProviderId }>(view).filter(({ pid }) => isPresent(pid))
}

function isPresent(id: ProviderId | null | undefined): boolean {
  // An id of 0 counts as present; null, undefined and the empty string do not.
  return (id ?? '') !== ''
}
