/*
 * Keeps each car's timing line and the session's table of bests up to date. `write` takes an event
 * that the standings have already absorbed, derives mini-sector, sector and lap results from the
 * feed's clock and each car's `Progress`, and finally sends the places if they have changed. New
 * values pass through `#measure`, which compares them with two sets of records: one for the flags
 * in `TimingData`, emptied for each part of qualifying, and one for `TimingStats`, which lasts the
 * whole session.
 */
import { locateMiniSector, MINI_SECTORS_PER_LAP, SECTORS } from '../circuit.ts'
import { itemAt, range } from '../lists.ts'
import { type CarEvent, type Plan, type PlanEvent, QUALIFYING_ENTRIES } from '../plan.ts'
import type { Entry, Standings } from '../standings.ts'
import { lapTimeText, secondsText } from '../texts.ts'
import {
  bestLapFields,
  bySpeedPoint,
  emptyQualifyingFields,
  emptyTimingLine,
  gapFields,
  linesOf,
  NO_VALUE,
  SPEED_POINTS,
  type SpeedPoint,
  statusFields,
} from './lines.ts'
import { byIndex, type FeedWriter, type Fields } from './messages.ts'
import { NO_BEST, Records } from './records.ts'

/**
 * `stopped` and `retired` are also event types, and `#writeCarEvent` looks them up by that name;
 * renaming a key means renaming the event.
 */
const SEGMENT = {
  notImproved: 2048,
  personalBest: 2049,
  overallBest: 2051,
  stopped: 2052,
  inPit: 2064,
  retired: 2068,
}

/**
 * Takes a car out of a ranking: the text is emptied and the `Position` that receivers hold is
 * removed.
 */
const UNRANKED = { Value: '', _deleted: ['Position'] }
/**
 * By sector: the speed taken where that sector ends. The fourth point, `ST`, has an event of its
 * own.
 */
const SECTOR_SPEED_POINTS: readonly SpeedPoint[] = ['I1', 'I2', 'FL']

/** Something that is measured on every lap, and where it stands in a timing line and a stats line. */
interface Measure {
  /** The records of a qualifying's running part, for the flags in the timing lines. */
  readonly records: Records
  /** The records of the whole session, for the stats lines. */
  readonly sessionRecords: Records
  readonly text: (value: number) => string
  /**
   * Wraps the fields in the path they have in a car's `TimingData` line; `inStats` does the same
   * for `TimingStats`. This lets `#measure` treat laps, sectors and speeds alike.
   */
  readonly inLine: (fields: Fields) => Fields
  readonly inStats: (fields: Fields) => Fields
}

/** Where a car is in its lap. */
interface Progress {
  /**
   * The mini-sector the car is driving in now, which is where `#markStop` puts its mark.
   */
  nextMiniSector: number
  miniSectorStartMs: number
  sectorStartMs: number
  /**
   * The finished laps as of the last sector end or pit exit. A higher count in the standings means
   * that a lap has just been completed.
   */
  laps: number
}

/** Writes `TimingData` and `TimingStats`. */
export class TimingTopics {
  readonly #feed: FeedWriter
  readonly #standings: Standings
  readonly #progress = new Map<Entry, Progress>()
  #order: readonly Entry[]

  /**
   * A single set without session records, since `TimingStats` has no mini-sectors.
   */
  readonly #miniSectors = range(MINI_SECTORS_PER_LAP).map(() => new Records('lowest'))
  readonly #lap: Measure = {
    records: new Records('lowest'),
    sessionRecords: new Records('lowest'),
    text: lapTimeText,
    // The parameter's name becomes the key in the message, so renaming it changes the output.
    inLine: (LastLapTime) => ({ LastLapTime }),
    inStats: (PersonalBestLapTime) => ({ PersonalBestLapTime }),
  }
  readonly #sectors = range(3).map(
    (sector): Measure => ({
      records: new Records('lowest'),
      sessionRecords: new Records('lowest'),
      text: secondsText,
      inLine: (fields) => ({ Sectors: { [sector]: fields } }),
      inStats: (fields) => ({ BestSectors: { [sector]: fields } }),
    }),
  )
  /**
   * In the order of `SPEED_POINTS`, which `#measureSpeed` relies on to find a point by its index.
   */
  readonly #speeds = SPEED_POINTS.map(
    (point): Measure => ({
      records: new Records('highest'),
      sessionRecords: new Records('highest'),
      text: String,
      inLine: (fields) => ({ Speeds: { [point]: fields } }),
      inStats: (fields) => ({ BestSpeeds: { [point]: fields } }),
    }),
  )

  constructor(feed: FeedWriter, standings: Standings, { kind }: Plan) {
    this.#feed = feed
    this.#standings = standings
    this.#order = standings.order

    const isQualifying = kind === 'qualifying'
    // Qualifying lines carry fields of their own in place of the gaps, besides the number of
    // entries and the running part.
    feed.open('TimingData', {
      ...(isQualifying && { NoEntries: QUALIFYING_ENTRIES, SessionPart: 1 }),
      ...linesOf(standings.order, (entry, index) => ({
        ...emptyTimingLine(entry, index),
        ...(isQualifying ? emptyQualifyingFields() : gapFields(standings, entry)),
      })),
      Withheld: false,
    })
    feed.open('TimingStats', {
      ...linesOf(standings.order, ({ driver }, index) => ({
        Line: index + 1,
        RacingNumber: driver.number,
        PersonalBestLapTime: { Value: '' },
        BestSectors: range(3).map(() => ({ Value: '' })),
        BestSpeeds: bySpeedPoint({ Value: '' }),
      })),
      Withheld: false,
    })
  }

  /** The standings have taken `event` already. */
  write(event: PlanEvent): void {
    if ('driver' in event) this.#writeCarEvent(this.#standings.entryOf(event.driver), event)
    else if (event.type === 'part') this.#beginPart(event.part)
    // Runs after each event, whatever its type. If `#finishMiniSector` has already sent the new
    // places, this call finds nothing to do.
    this.#writeOrder()
  }

  #writeCarEvent(entry: Entry, event: CarEvent): void {
    switch (event.type) {
      case 'miniSector':
        this.#finishMiniSector(entry, event.index, event.speedKph)
        break
      case 'speedTrap':
        this.#updateLine(entry, this.#measureSpeed(entry, 'ST', event.speedKph))
        break
      case 'pitIn':
        this.#updateLine(entry, {
          ...statusFields(entry),
          NumberOfPitStops: entry.pitStops || undefined,
        })
        break
      case 'pitOut':
        // Settles laps counted up to the pit exit, so the next sector end does not mistake them
        // for a lap just finished.
        this.#progressOf(entry).laps = entry.laps
        this.#updateLine(entry, { ...statusFields(entry), NumberOfLaps: entry.laps || undefined })
        break
      case 'stopped':
      case 'retired':
        this.#markStop(entry, SEGMENT[event.type])
        break
      case 'lapDeleted':
        this.#deleteLap(entry)
        break
      case 'knockedOut':
        this.#updateLine(entry, { ...statusFields(entry), KnockedOut: true })
        break
      case 'upToSpeed':
      case 'chequered':
        this.#updateLine(entry, statusFields(entry))
    }
  }

  #finishMiniSector(entry: Entry, index: number, speedKph: number): void {
    const progress = this.#progressOf(entry)
    const { nowMs } = this.#feed
    // Must be rated before the start time is overwritten below: with a start at 60,000 and the
    // clock at 64,200 the mini-sector took 4,200 ms.
    const status = this.#rateMiniSector(entry, index, nowMs - progress.miniSectorStartMs)
    progress.miniSectorStartMs = nowMs
    // After the last mini-sector this wraps to 0, the first of the next lap.
    progress.nextMiniSector = (index + 1) % MINI_SECTORS_PER_LAP

    // Places first: the mini-sector is filed under the position and the gaps that the line has.
    this.#writeOrder()
    const gaps = gapFields(this.#standings, entry)
    // Receivers take the clearing of the lap before for the end of the first mini-sector; sent at
    // the line, it would give that mini-sector no time and the second one twice its own.
    const segments =
      index === 0 ? { Sectors: clearedSectors(status) } : segmentFields(index, status)
    this.#updateLine(entry, { ...segments, ...gaps })
    const { sector, endsSector } = locateMiniSector(index)
    // A car that has taken the flag still gets its mini-sectors marked, but no more sector, speed
    // or lap times.
    if (endsSector && !entry.hasTakenFlag) this.#finishSector(entry, sector, speedKph)
  }

  #rateMiniSector(entry: Entry, index: number, ms: number): number {
    // The pit exit lies in the first mini-sector, which counts as driven in the pit lane.
    if (entry.inPit || (entry.isLeavingPits && index === 0)) return SEGMENT.inPit
    // Returns before the records are touched, so times from an out-lap, or from before a timed lap
    // has begun, can't become anyone's best.
    if (entry.isLeavingPits || entry.lapStartMs === undefined) return SEGMENT.notImproved
    // `add` also stores the time, so it must run once per mini-sector. An overall best is a
    // personal best as well, hence the overall flag is tested first.
    const { OverallFastest, PersonalFastest } = itemAt(this.#miniSectors, index).add(entry, ms)
    if (OverallFastest) return SEGMENT.overallBest
    return PersonalFastest ? SEGMENT.personalBest : SEGMENT.notImproved
  }

  #finishSector(entry: Entry, sector: number, speedKph: number): void {
    const progress = this.#progressOf(entry)
    const ms = this.#feed.nowMs - progress.sectorStartMs
    // Moved on even if this sector goes untimed, because the next one is measured from here: an
    // out-lap's first sector ending at 200,000 and the second at 228,400 give 28,400 ms.
    progress.sectorStartMs = this.#feed.nowMs
    // The first sector's end blanks the other two, which still show the lap before. Keys count
    // from 0, so 1 and 2 are the second and third sector.
    if (sector === 0) this.#updateLine(entry, { Sectors: { 1: NO_VALUE, 2: NO_VALUE } })

    // An out-lap's first sector would hold the time in the garage.
    const isTimed = sector > 0 || entry.lapStartMs !== undefined
    const measure = itemAt(this.#sectors, sector)
    // The spreads are evaluated before the call, so a former holder loses its flag before this
    // car's line goes out. They merge at the top level only; that works because sector, speed and
    // lap results use different keys.
    this.#updateLine(entry, {
      ...(isTimed ? this.#measure(entry, measure, ms) : measure.inLine(NO_VALUE)),
      ...this.#measureSpeed(entry, itemAt(SECTOR_SPEED_POINTS, sector), speedKph),
      ...(entry.laps > progress.laps && this.#finishLap(entry)),
    })
    // Has to follow the comparison above, or no lap would ever be seen as finished.
    progress.laps = entry.laps
  }

  #finishLap(entry: Entry): Fields {
    const isOpeningLap = this.#standings.isRace && entry.laps === 1
    // A lap without a time, and the first lap of a race, raise the count but enter no records.
    if (entry.timedLapMs === undefined || isOpeningLap) return { NumberOfLaps: entry.laps }
    return {
      NumberOfLaps: entry.laps,
      ...this.#measure(entry, this.#lap, entry.timedLapMs),
      ...bestLapFields(entry, this.#standings.part),
    }
  }

  /** The time stays the car's last lap, but is nobody's best any more. */
  #deleteLap(entry: Entry): void {
    const { records, sessionRecords, inLine, inStats } = this.#lap
    // The standings have already dropped the lap, so `bestLap` is the car's next best. If 80,100
    // is deleted and 80,900 remains, the car is ranked again with 80,900; without another lap it
    // leaves the ranking.
    records.correct(entry, entry.bestLap?.ms)
    sessionRecords.correct(entry, entry.bestLap?.ms)
    this.#updateLine(entry, { ...inLine(NO_BEST), ...bestLapFields(entry, this.#standings.part) })
    // `#writeRanking` sends lines for ranked cars alone, so a car that has left the ranking must
    // be cleared separately.
    if (!entry.bestLap)
      this.#feed.update(
        'TimingStats',
        linesOf([entry], () => inStats(UNRANKED)),
      )
    // Cars behind the deleted time may have moved up.
    this.#writeRanking(this.#lap)
  }

  #measureSpeed(entry: Entry, point: SpeedPoint, speedKph: number): Fields {
    return this.#measure(entry, itemAt(this.#speeds, SPEED_POINTS.indexOf(point)), speedKph)
  }

  /** Sends what a new value changes for others, and gives the fields for the car's own line. */
  #measure(entry: Entry, measure: Measure, value: number): Fields {
    const { records, sessionRecords, text, inLine } = measure
    // Copied before `add`, because `holder` is a getter that would afterwards name the new one.
    const { holder } = records
    const flags = records.add(entry, value)
    // If the car beats its own record the holder stays the same and no flag has to be taken away.
    // The first value of all has no former holder.
    if (holder && holder !== records.holder) {
      this.#updateLine(holder, inLine({ OverallFastest: false }))
    }
    // The flags and the stats can disagree: after a part begins, 81,000 may be the best of that
    // part, yet a car that did 80,500 earlier keeps its stats, and nothing is sent for them.
    if (sessionRecords.add(entry, value).PersonalFastest) this.#writeRanking(measure)
    return inLine({ Value: text(value), ...flags })
  }

  /**
   * Sends all ranked cars, since one insertion shifts the places of those behind it. The ranking
   * is sorted best first, so index + 1 is the place.
   */
  #writeRanking({ sessionRecords: records, text, inStats }: Measure): void {
    const ranked = records.ranking.map((record) => record.entry)
    const statsOf = (_: Entry, index: number) =>
      inStats({ Value: text(itemAt(records.ranking, index).value), Position: index + 1 })
    this.#feed.update('TimingStats', linesOf(ranked, statsOf))
  }

  #markStop(entry: Entry, status: number): void {
    // The car halted inside a mini-sector it has not finished, so the mark goes to the next one
    // due rather than the last one completed.
    const index = this.#progressOf(entry).nextMiniSector
    const { sector } = locateMiniSector(index)
    this.#updateLine(entry, segmentFields(index, status))
    this.#updateLine(entry, {
      ...statusFields(entry),
      ...gapFields(this.#standings, entry),
      Sectors: { [sector]: { Stopped: true } },
    })
  }

  /** Each part of qualifying starts from a clean sheet, except in `TimingStats`. */
  #beginPart(part: number): void {
    for (const records of this.#miniSectors) records.clear()
    // Takes `records` from each measure and leaves `sessionRecords` alone, so the ranking in
    // `TimingStats` carries on across the parts.
    for (const { records } of [this.#lap, ...this.#sectors, ...this.#speeds]) records.clear()

    const { order } = this.#standings
    const sectors = clearedSectors(0, NO_VALUE)
    const cleanLine = (entry: Entry) => ({
      ...statusFields(entry),
      Sectors: sectors,
      Speeds: bySpeedPoint(NO_VALUE),
      LastLapTime: NO_VALUE,
      ...bestLapFields(entry),
    })
    // Cars already knocked out keep the line they ended with.
    const contenders = order.filter((entry) => !entry.isKnockedOut)
    this.#feed.update('TimingData', { SessionPart: part, ...linesOf(contenders, cleanLine) })
  }

  /** All places in one message, so that no two cars ever share one. */
  #writeOrder(): void {
    const { order } = this.#standings
    // Compares arrays by identity, so repeated calls within one event send the places once.
    if (order === this.#order) return
    this.#order = order
    // The gaps go along because a change of place changes which car each one is measured against.
    const placeOf = (entry: Entry, index: number) => ({
      Line: index + 1,
      Position: String(index + 1),
      ...gapFields(this.#standings, entry),
    })
    this.#feed.update('TimingData', linesOf(order, placeOf))
  }

  #updateLine(entry: Entry, fields: Fields): void {
    this.#feed.update('TimingData', { Lines: { [entry.driver.number]: fields } })
  }

  /**
   * Creates the entry on first use and returns the stored object itself, so callers update it by
   * plain assignment. With zeros to begin with, a car's first times are measured from session time
   * 0.
   */
  #progressOf(entry: Entry): Progress {
    const progress = this.#progress.get(entry) ?? {
      nextMiniSector: 0,
      miniSectorStartMs: 0,
      sectorStartMs: 0,
      laps: 0,
    }
    this.#progress.set(entry, progress)
    return progress
  }
}

/** All mini-sectors at 0, but for the first of the lap. */
function clearedSectors(firstStatus: number, fields?: Fields): Fields {
  // `SECTORS` lists mini-sectors by their index in the lap, so index 0 occurs in the first sector
  // alone and the other sectors start with 0 too.
  const segmentsOf = (miniSectors: readonly number[]) =>
    byIndex(miniSectors.map((index) => ({ Status: index === 0 ? firstStatus : 0 })))
  // Without `fields` the spread adds nothing, and the sector's time is left as it was.
  return byIndex(SECTORS.map((miniSectors) => ({ ...fields, Segments: segmentsOf(miniSectors) })))
}

function segmentFields(index: number, Status: number): Fields {
  // Translates an index within the lap to a sector and a segment inside it. The result names that
  // one segment and leaves its neighbours out.
  const { sector, segment } = locateMiniSector(index)
  return { Sectors: { [sector]: { Segments: { [segment]: { Status } } } } }
}
