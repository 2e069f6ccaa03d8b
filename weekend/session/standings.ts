import { MINI_SECTORS_PER_LAP } from './circuit.ts'
import type { Driver } from './drivers.ts'
import { itemAt } from './lists.ts'
import {
  type CarEvent,
  type Compound,
  type Plan,
  type PlanEvent,
  RACE_LAPS,
  type SessionEvent,
  type SessionStatus,
  type TrackStatus,
} from './plan.ts'

export interface Stint {
  readonly compound: Compound
  readonly startLaps: number
  /** The age of the set, `startLaps` included. */
  totalLaps: number
}

interface TimedLap {
  readonly ms: number
  readonly lap: number
}

/** How far a car is behind another. */
export type Gap = { readonly ms: number } | { readonly laps: number }

/** What the timekeepers know of one car. */
export class Entry {
  readonly driver: Driver
  /** In a race the laps completed; otherwise the laps begun, as the feed counts them. */
  laps = 0
  /** When the lap that is being timed began. */
  lapStartMs: number | undefined
  lastLapMs: number | undefined
  /** The time of the lap that ended at its latest crossing of the line; out-laps have none. */
  timedLapMs: number | undefined
  /** Without the deleted ones. In qualifying, of the last part that the car took part in. */
  validLaps: TimedLap[] = []
  /** Absent for the leader, and while there is nothing to compare. */
  gap: Gap | undefined
  interval: Gap | undefined
  pitStops = 0
  readonly stints: Stint[] = []
  /** When it finished each mini-sector of the race. */
  readonly passedMs: number[] = []
  inPit: boolean
  isLeavingPits = false
  isStopped = false
  isRetired = false
  isKnockedOut = false
  hasTakenFlag = false

  constructor(driver: Driver, isRace: boolean) {
    this.driver = driver
    this.inPit = !isRace
    this.lapStartMs = isRace ? 0 : undefined
  }

  get bestLap(): TimedLap | undefined {
    return this.validLaps.toSorted((a, b) => a.ms - b.ms)[0]
  }
}

/** The timekeepers' view of a session, brought up to date event by event. */
export class Standings {
  readonly isRace: boolean
  /** The leader first. A new list whenever the order or the gaps of several cars change. */
  order: readonly Entry[]
  status: SessionStatus = 'Inactive'
  trackStatus: TrackStatus = 'AllClear'
  /** The part of a qualifying. */
  part: number | undefined
  #clock = { atMs: 0, remainingMs: 0, isRunning: false }
  readonly #entries: ReadonlyMap<Driver, Entry>

  constructor({ kind, startOrder }: Plan) {
    this.isRace = kind === 'race'
    this.order = startOrder.map((driver) => new Entry(driver, this.isRace))
    this.#entries = new Map(this.order.map((entry) => [entry.driver, entry]))
  }

  static at(plan: Plan, sessionMs: number): Standings {
    const standings = new Standings(plan)
    for (const event of plan.events) {
      if (event.atMs > sessionMs) break
      standings.apply(event)
    }
    return standings
  }

  /** The lap that the leader of a race is on. */
  get lap(): number {
    return Math.min(RACE_LAPS, itemAt(this.order, 0).laps + 1)
  }

  remainingMsAt(sessionMs: number): number {
    const { atMs, remainingMs, isRunning } = this.#clock
    return remainingMs - (isRunning ? sessionMs - atMs : 0)
  }

  entryOf(driver: Driver): Entry {
    const entry = this.#entries.get(driver)
    if (!entry) throw new Error(`Car ${driver.number} isn't entered.`)
    return entry
  }

  apply(event: PlanEvent): void {
    if ('driver' in event) this.#applyToCar(this.entryOf(event.driver), event)
    else this.#applyToSession(event)
  }

  #applyToSession(event: SessionEvent): void {
    switch (event.type) {
      case 'status':
        this.status = event.status
        break
      case 'trackStatus':
        this.trackStatus = event.status
        break
      case 'clock':
        this.#clock = event
        break
      case 'part':
        this.part = event.part
        for (const entry of this.order.filter(({ isKnockedOut }) => !isKnockedOut)) {
          entry.validLaps = []
          entry.lastLapMs = undefined
          entry.hasTakenFlag = false
        }
        this.#rankByBestLap()
    }
  }

  #applyToCar(entry: Entry, event: CarEvent): void {
    switch (event.type) {
      case 'miniSector':
        if (entry.hasTakenFlag) break
        if (event.index === MINI_SECTORS_PER_LAP - 1) this.#crossLine(entry, event.atMs)
        if (this.isRace) this.#rankOnRoad(entry, event.atMs)
        break
      case 'pitIn':
        entry.inPit = true
        if (!(this.isRace && entry.hasTakenFlag)) entry.pitStops++
        if (!this.isRace) entry.lapStartMs = undefined
        break
      case 'pitOut':
        entry.inPit = false
        entry.isLeavingPits = true
        if (!this.isRace) entry.laps++
        break
      case 'upToSpeed':
        entry.isLeavingPits = false
        break
      case 'tyres': {
        const { compound, startLaps } = event
        entry.stints.push({ compound, startLaps, totalLaps: startLaps })
        break
      }
      case 'lapDeleted':
        entry.validLaps.pop()
        if (!this.isRace) this.#rankByBestLap()
        break
      case 'stopped':
        entry.isStopped = true
        entry.gap = undefined
        entry.interval = undefined
        break
      case 'retired':
        entry.isRetired = true
        break
      case 'knockedOut':
        entry.isKnockedOut = true
        break
      case 'chequered':
        entry.hasTakenFlag = true
    }
  }

  #crossLine(entry: Entry, atMs: number): void {
    itemAt(entry.stints, -1).totalLaps++
    // Outside a race, a lap that ends in the pit lane is neither counted nor timed.
    if (!this.isRace && entry.inPit) return
    const { lapStartMs } = entry
    entry.laps++
    entry.lapStartMs = atMs
    entry.timedLapMs = lapStartMs === undefined ? undefined : atMs - lapStartMs
    if (entry.timedLapMs === undefined) return

    entry.lastLapMs = entry.timedLapMs
    entry.validLaps.push({ ms: entry.lastLapMs, lap: this.isRace ? entry.laps : entry.laps - 1 })
    if (!this.isRace) this.#rankByBestLap()
  }

  /** A car goes ahead of everyone who hasn't got as far yet. */
  #rankOnRoad(entry: Entry, atMs: number): void {
    const done = entry.passedMs.push(atMs)
    const oldIndex = this.order.indexOf(entry)
    let index = oldIndex
    while (index > 0 && itemAt(this.order, index - 1).passedMs.length < done) index--
    const passed = this.order.slice(index, oldIndex)
    if (passed.length > 0) this.order = this.order.toSpliced(oldIndex, 1).toSpliced(index, 0, entry)

    entry.gap = index > 0 ? gapOnRoad(entry, itemAt(this.order, 0)) : undefined
    entry.interval = index > 0 ? gapOnRoad(entry, itemAt(this.order, index - 1)) : undefined
    // Until they get here themselves, the cars just passed count as level with this one.
    for (const other of passed.filter(({ isStopped }) => !isStopped)) {
      other.gap = entry.gap ?? { ms: 0 }
      other.interval = { ms: 0 }
    }
  }

  #rankByBestLap(): void {
    const timeOf = (entry: Entry) => entry.bestLap?.ms ?? Number.MAX_SAFE_INTEGER
    const contenders = this.order
      .filter((entry) => !entry.isKnockedOut)
      .sort((a, b) => timeOf(a) - timeOf(b))
    for (const [index, entry] of contenders.entries()) {
      const behind = (otherIndex: number) =>
        entry.bestLap && index > 0
          ? { ms: timeOf(entry) - timeOf(itemAt(contenders, otherIndex)) }
          : undefined
      entry.gap = behind(0)
      entry.interval = behind(index - 1)
    }
    this.order = [...contenders, ...this.order.slice(contenders.length)]
  }
}

export function gapOnRoad(entry: Entry, ahead: Entry): Gap {
  const done = entry.passedMs.length
  const laps = Math.floor((ahead.passedMs.length - done) / MINI_SECTORS_PER_LAP)
  if (laps > 0) return { laps }
  return { ms: itemAt(entry.passedMs, -1) - itemAt(ahead.passedMs, done - 1) }
}
