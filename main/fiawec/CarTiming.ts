import {
  FIAWECCarStatus,
  type FIAWECGap,
  type FIAWECLap,
  FIAWECSectorStatus,
} from '../../shared/fiawec/state.ts'
import type {
  GriiipGap,
  GriiipLap,
  GriiipMarked,
  GriiipRank,
  GriiipSector,
} from './providerRecords.ts'

/** A gap with the number of reports in a row that gave laps and no time. */
interface HeldGap extends FIAWECGap {
  readonly streak: number
}

const NO_GAP: HeldGap = { timeMilliseconds: null, lapDifference: null, streak: 0 }

let lastLapsRevision = 0

/** What the provider has told of one car's running. It may come before the car's entry does. */
export class CarTiming {
  rank: GriiipRank = {}
  gapToFirst = NO_GAP
  gapToAhead = NO_GAP
  lastLap?: GriiipLap
  lapsRevision = ++lastLapsRevision
  location?: string
  runningStatus?: string
  topSpeed?: number
  pitCount = 0
  #bestLap?: GriiipLap
  /** The bootstrap's best lap, which may be older than any lap in the history. */
  #seededBestLap?: GriiipLap
  readonly #lapHistory = new Map<number, GriiipLap>()
  #sectorLap = 0
  readonly #sectors = new Map<number, GriiipSector>()

  get status(): FIAWECCarStatus {
    if (this.runningStatus && this.runningStatus !== 'Running') return FIAWECCarStatus.STOPPED
    if (this.location === 'Pit') return FIAWECCarStatus.IN_PIT
    return this.location === 'OutLap' ? FIAWECCarStatus.PIT_OUT : FIAWECCarStatus.ON_TRACK
  }

  get isRetired(): boolean {
    return this.runningStatus === 'Retired' || this.runningStatus === 'DidNotStart'
  }

  /** Infinite while the car has no best lap that counts. */
  get bestTimeMs(): number {
    return countingTimeMs(this.#bestLap)
  }

  mergeGap(gap: GriiipGap): void {
    this.gapToFirst = mergeGapSide(this.gapToFirst, gap.gapToFirstMillis, gap.gapToFirstLaps)
    this.gapToAhead = mergeGapSide(this.gapToAhead, gap.gapToAheadMillis, gap.gapToAheadLaps)
  }

  seedBestLap(lap: GriiipLap): void {
    this.#seededBestLap = lap
    this.#bestLap = lap
  }

  applyLap(lap: GriiipLap): void {
    const lapNumber = lap.lapNumber ?? 0
    if (!this.lastLap || lapNumber >= (this.lastLap.lapNumber ?? 0)) this.lastLap = lap
    if (lapNumber >= 1) this.#storeLap(lapNumber, lap)
    // No live channel announces best laps. A best lap that is sent again may have been deleted.
    if (lapNumber >= 1 && lapNumber === this.#bestLap?.lapNumber)
      this.#bestLap = this.#findBestLap()
    else if (countingTimeMs(lap) < this.bestTimeMs) this.#bestLap = lap
  }

  /** Adds the laps that `earlier` has and this car lacks, and its top speed if that was higher. */
  carryOver(earlier: CarTiming): void {
    this.applySpeedTrap(earlier.topSpeed)
    for (const [lapNumber, lap] of earlier.#lapHistory) {
      if (!this.#lapHistory.has(lapNumber)) this.#storeLap(lapNumber, lap)
    }
  }

  applySector(sector: GriiipSector): void {
    const lapNumber = sector.lapNumber ?? 0
    if (!sector.sectorNumber || lapNumber < this.#sectorLap) return
    if (lapNumber > this.#sectorLap) this.#sectors.clear()
    this.#sectorLap = lapNumber
    this.#sectors.set(sector.sectorNumber, sector)
  }

  applySpeedTrap(speed: number | null | undefined): void {
    if (speed && speed > (this.topSpeed ?? 0)) this.topSpeed = speed
  }

  /** The gaps and times of a published participant. `classBestMs` is its class's fastest lap. */
  describeTimes(classBestMs: number) {
    const bestLap = describeLap(this.#bestLap)
    const isBeaten =
      bestLap?.state === FIAWECSectorStatus.OVERALL_BEST && classBestMs < this.bestTimeMs
    return {
      firstParticipantGap: describeGap(this.gapToFirst),
      previousParticipantGap: describeGap(this.gapToAhead),
      lastCompletedSectors: [1, 2, 3].map((number) => {
        const sector = this.#sectors.get(number) ?? {}
        return { lapTime: sector.sectorTimeMillis ?? null, state: markState(sector) }
      }),
      lastLap: describeLap(this.lastLap),
      bestLap: isBeaten ? { ...bestLap, state: FIAWECSectorStatus.PERSONAL_BEST } : bestLap,
    }
  }

  describeLaps() {
    return [...this.#lapHistory]
      .sort(([a], [b]) => a - b)
      .map(([lapNumber, lap]) => ({
        lapNumber,
        lapTimeMillis: lap.lapTimeMillis ?? null,
        isValid: lap.isValid ?? true,
        state: markState(lap),
      }))
  }

  #storeLap(lapNumber: number, lap: GriiipLap): void {
    this.#lapHistory.set(lapNumber, lap)
    this.lapsRevision = ++lastLapsRevision
  }

  #findBestLap(): GriiipLap | undefined {
    const seeded = this.#seededBestLap
    let best = this.#lapHistory.has(seeded?.lapNumber ?? 0) ? undefined : seeded
    for (const lap of this.#lapHistory.values()) {
      if (countingTimeMs(lap) < countingTimeMs(best)) best = lap
    }
    return best
  }
}

function mergeGapSide(held: HeldGap, timeMs?: number | null, laps?: number | null): HeldGap {
  if (typeof timeMs === 'number' && timeMs >= 0) return { ...NO_GAP, timeMilliseconds: timeMs }
  if (!laps || laps < 0) return held
  // A gap of one lap flickers while two cars straddle the line, so it has to be reported twice.
  const streak = held.streak + 1
  const isBelieved = laps >= 2 || streak >= 2 || held.timeMilliseconds === null
  return isBelieved ? { ...NO_GAP, lapDifference: laps, streak } : { ...held, streak }
}

function countingTimeMs(lap: GriiipLap | undefined): number {
  const timeMs = lap?.lapTimeMillis ?? 0
  return timeMs > 0 && lap?.isValid !== false ? timeMs : Infinity
}

function describeGap({ timeMilliseconds, lapDifference }: HeldGap): FIAWECGap {
  return { timeMilliseconds, lapDifference }
}

function describeLap(lap: GriiipLap | undefined): FIAWECLap | null {
  return lap ? { timeMilliseconds: lap.lapTimeMillis ?? null, state: markState(lap) } : null
}

function markState({ isValid, color }: GriiipMarked): FIAWECSectorStatus {
  if (isValid === false) return FIAWECSectorStatus.INVALID
  if (color === 'Purple') return FIAWECSectorStatus.OVERALL_BEST
  return color === 'Green' ? FIAWECSectorStatus.PERSONAL_BEST : FIAWECSectorStatus.NEUTRAL
}
