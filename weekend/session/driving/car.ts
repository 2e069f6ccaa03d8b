import {
  accelerationAt,
  CIRCUIT,
  idealSpeedAt,
  KPH_PER_METRE_PER_SECOND,
  MINI_SECTORS_PER_LAP,
  wrapToLap,
} from '../circuit.ts'
import { type Driver, TEAMS } from '../drivers.ts'
import { itemAt } from '../lists.ts'
import type { CarHappening, Compound, DrsState, PlanEvent, Trace } from '../plan.ts'
import type { Random } from '../random.ts'
import { tyrePace } from './tyres.ts'

export const STEP_MS = 100
const STEP_S = STEP_MS / 1000

const PIT_LANE_SPEED = 80 / KPH_PER_METRE_PER_SECOND
const HARDEST_BRAKING = 50
const PIT_ENTRY_BRAKING = 30
const PARKING_BRAKING = 16
const CAR_LENGTH = 6
const HEADWAY_S = 0.45

type Mark = { readonly metres: number } & (
  | { readonly type: 'miniSector'; readonly index: number }
  | { readonly type: 'speedTrap' | 'pitEntry' | 'pitExit' | 'pitExitRoadEnd' }
)

/** The places of a lap at which something is timed or decided, in driving order. */
const MARKS = (
  [
    ...CIRCUIT.miniSectorEnds.map((metres, index): Mark => ({ type: 'miniSector', metres, index })),
    { type: 'pitExit', metres: CIRCUIT.pitLane.exit },
    { type: 'pitExitRoadEnd', metres: CIRCUIT.pitLane.exit + 400 },
    { type: 'speedTrap', metres: CIRCUIT.speedTrap },
    { type: 'pitEntry', metres: CIRCUIT.pitLane.entry },
  ] satisfies Mark[]
).sort((a, b) => a.metres - b.metres)

/** A car on the circuit. Scripts set its controls; it drives, and reports the places it passes. */
export class Car {
  readonly driver: Driver
  readonly trace: Trace = { metres: [], speeds: [], drs: [], inPitLane: [] }
  /** When it crossed the finish line, lap by lap. */
  readonly lineTimesMs: number[] = []
  metres: number
  speed = 0
  inPitLane: boolean
  isOut = false

  /** Speed as a share of the ideal lap's. */
  pace = 1
  topSpeed = Number.POSITIVE_INFINITY
  /** The place where the car comes to rest, and stays until this is cleared. */
  stopAt: number | undefined
  /** The car that it has to stay behind. */
  heldUpBy: Car | undefined
  wantsPitLane = false
  drs: DrsState = 'closed'

  readonly #events: PlanEvent[]
  readonly #random: Random
  #tyres = { compound: 'SOFT' as Compound, newAtMetres: 0 }
  #lapForm = 1
  #form = 1
  #isLeavingPits = false
  #lapStartMetres = 0
  #nextMark: number

  /** Nothing is timed before `metres` 0, nor as the car first gets there. */
  constructor(driver: Driver, metres: number, events: PlanEvent[], random: Random) {
    this.driver = driver
    this.metres = metres
    this.stopAt = metres
    this.inPitLane = metres > 0
    this.#events = events
    this.#random = random
    this.#nextMark = MARKS.findIndex((mark) => mark.metres > metres)
  }

  /** The lap it is on, from 1. */
  get lap(): number {
    return this.lineTimesMs.length + 1
  }

  /** What driver and tyres are good for just now. */
  get ownPace(): number {
    const { compound, newAtMetres } = this.#tyres
    const ageLaps = (this.metres - newAtMetres) / CIRCUIT.lengthMetres
    return this.driver.pace * tyrePace(compound, ageLaps)
  }

  get isParked(): boolean {
    return this.metres === this.stopAt
  }

  /** Where it next gets to a place of the lap. */
  next(place: number): number {
    return this.metres + wrapToLap(place - this.metres)
  }

  report(happening: CarHappening, atMs: number): void {
    this.#events.push({ atMs, driver: this.driver, ...happening })
  }

  fitTyres(compound: Compound, startLaps: number, atMs: number): void {
    this.#tyres = { compound, newAtMetres: this.metres - startLaps * CIRCUIT.lengthMetres }
    this.report({ type: 'tyres', compound, startLaps }, atMs)
  }

  /** Drives on for one step, which begins at `fromMs`. */
  advance(fromMs: number): void {
    if (this.isParked) {
      this.speed = 0
      return
    }
    const slowest = this.speed - HARDEST_BRAKING * STEP_S
    // A little more than the ideal lap needs, so that a car that was held up gets back to its speed.
    const fastest = this.speed + (accelerationAt(this.speed) + 1.5) * STEP_S
    const speed = Math.max(0, slowest, Math.min(fastest, this.#wantedSpeed()))
    const fromMetres = this.metres
    this.metres += ((this.speed + speed) / 2) * STEP_S
    if (this.stopAt !== undefined && this.metres > this.stopAt) this.metres = this.stopAt
    this.speed = speed

    for (;;) {
      const mark = itemAt(MARKS, this.#nextMark)
      const markMetres = this.#lapStartMetres + mark.metres
      if (markMetres > this.metres) return
      const share = (markMetres - fromMetres) / (this.metres - fromMetres)
      this.#pass(mark, Math.round(fromMs + share * STEP_MS))
      this.#nextMark = (this.#nextMark + 1) % MARKS.length
    }
  }

  recordFrame(): void {
    this.trace.metres.push(this.metres)
    this.trace.speeds.push(this.speed)
    this.trace.drs.push(this.drs)
    this.trace.inPitLane.push(this.inPitLane)
  }

  #wantedSpeed(): number {
    const ahead = this.metres + this.speed * STEP_S
    let speed = Math.min(this.topSpeed, idealSpeedAt(ahead) * this.pace * this.#form)
    if (this.inPitLane) speed = PIT_LANE_SPEED
    else if (this.wantsPitLane) {
      const room = this.next(CIRCUIT.pitLane.entry) - ahead
      speed = Math.min(speed, speedToSlowFrom(room, PIT_LANE_SPEED, PIT_ENTRY_BRAKING))
    }
    if (this.stopAt !== undefined) {
      speed = Math.min(speed, speedToSlowFrom(this.stopAt - ahead, 1, PARKING_BRAKING))
    }
    if (this.heldUpBy) {
      const gap = wrapToLap(this.heldUpBy.metres - this.metres)
      // A car that is too close drops back gently.
      speed = Math.min(speed, Math.max((gap - CAR_LENGTH) / HEADWAY_S, this.heldUpBy.speed * 0.93))
    }
    return speed
  }

  #pass(mark: Mark, atMs: number): void {
    const speedKph = Math.round(this.speed * KPH_PER_METRE_PER_SECOND)
    switch (mark.type) {
      case 'miniSector':
        this.report({ type: 'miniSector', index: mark.index, speedKph }, atMs)
        if (mark.index === MINI_SECTORS_PER_LAP - 1) {
          this.lineTimesMs.push(atMs)
          this.#lapStartMetres += CIRCUIT.lengthMetres
          this.#lapForm = this.#random.between(0.997, 1.002)
        }
        this.#form = this.#lapForm * this.#random.between(0.993, 1.007)
        break
      case 'speedTrap':
        this.report({ type: 'speedTrap', speedKph }, atMs)
        break
      case 'pitEntry':
        if (!this.wantsPitLane) break
        this.wantsPitLane = false
        this.inPitLane = true
        this.report({ type: 'pitIn' }, atMs)
        break
      case 'pitExit':
        if (!this.inPitLane) break
        this.inPitLane = false
        this.#isLeavingPits = true
        this.report({ type: 'pitOut' }, atMs)
        break
      case 'pitExitRoadEnd':
        if (this.#isLeavingPits) this.report({ type: 'upToSpeed' }, atMs)
        this.#isLeavingPits = false
    }
  }
}

/** The place of the team's garage. */
export function pitBoxOf(driver: Driver): number {
  return CIRCUIT.pitLane.firstBox + 10 * TEAMS.indexOf(driver.team)
}

/** The highest speed from which a car gets down to `speed` within `metres`. */
function speedToSlowFrom(metres: number, speed: number, braking: number): number {
  return Math.sqrt(speed ** 2 + 2 * braking * Math.max(0, metres))
}
