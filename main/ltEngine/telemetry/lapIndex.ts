import type { LapRecord } from '../../../shared/telemetry/queries.ts'

/** A crossing sooner after a standstill is the way out of the garage or off the grid, not a lap. */
const MIN_FIRST_LAP_MS = 45_000

type UntaggedLap = Omit<LapRecord, 'pit' | 'pitInTs'>

/** One driver's laps, cut from the moments at which the timing feed counted them. */
export class LapIndex {
  /** In lap order. */
  readonly #laps: LapRecord[] = []
  readonly #pitIns: number[] = []
  readonly #pitOuts: number[] = []
  #lastCrossing: { readonly lap: number; readonly ts: number } | undefined
  #standingStartTs: number | undefined
  #joinedMidSession = false

  get hasCrossed(): boolean {
    return this.#lastCrossing !== undefined
  }

  /** The standing start, until the first crossing. */
  get firstLapStart(): number | undefined {
    return this.#standingStartTs
  }

  /** Offers a moment at which the car stood still. The latest one is its standing start. */
  seedFirstLap(ts: number): void {
    if (this.hasCrossed || this.#joinedMidSession) return
    this.#standingStartTs = Math.max(ts, this.#standingStartTs ?? ts)
  }

  forgetFirstLapStart(): void {
    this.#standingStartTs = undefined
  }

  /** The driver had laps before we saw them, so a standstill is no start. */
  markJoinedMidSession(): void {
    if (this.hasCrossed) return
    this.#joinedMidSession = true
    this.forgetFirstLapStart()
  }

  /** A count that jumps or steps back cuts no lap; it only starts the next one. */
  recordCrossing(lap: number, ts: number): void {
    const previous = this.#lastCrossing
    const standingStartTs = this.#standingStartTs
    this.#lastCrossing = { lap, ts }
    this.forgetFirstLapStart()

    if (lap === 1 && standingStartTs !== undefined && ts - standingStartTs >= MIN_FIRST_LAP_MS) {
      this.#store({ lap, startTs: standingStartTs, endTs: ts, fromStandstill: true })
    } else if (previous?.lap === lap - 1 && ts > previous.ts && !this.lap(lap)) {
      this.#store({ lap, startTs: previous.ts, endTs: ts })
    }
  }

  recordPitIn(ts: number): void {
    this.#pitIns.push(ts)
    this.#retagLapAt(ts)
  }

  recordPitOut(ts: number): void {
    this.#pitOuts.push(ts)
    this.#retagLapAt(ts)
  }

  lap(number: number): LapRecord | undefined {
    return this.#laps.find(({ lap }) => lap === number)
  }

  lapsUpTo(ts: number): LapRecord[] {
    return this.#laps.filter(({ endTs }) => endTs <= ts)
  }

  /** The lap in progress at `ts`, as a record that ends there. */
  openLapAt(ts: number): LapRecord | undefined {
    const finished = this.lapsUpTo(ts).at(-1)
    const lap = finished
      ? { lap: finished.lap + 1, startTs: finished.endTs, endTs: ts }
      : (this.#openFirstLap(ts) ?? this.#lapAfterFirstCrossing(ts))
    return lap && ts > lap.startTs ? this.#tag(lap) : undefined
  }

  #openFirstLap(ts: number): UntaggedLap | undefined {
    const stored = this.lap(1)
    const startTs = stored?.startTs ?? this.#standingStartTs
    if (this.#joinedMidSession || startTs === undefined || ts - startTs < MIN_FIRST_LAP_MS)
      return undefined
    const fromStandstill = !stored || stored.fromStandstill
    return { lap: 1, startTs, endTs: ts, ...(fromStandstill && { fromStandstill }) }
  }

  #lapAfterFirstCrossing(ts: number): UntaggedLap | undefined {
    const [first] = this.#laps
    if (first)
      return first.fromStandstill
        ? undefined
        : { lap: first.lap, startTs: first.startTs, endTs: ts }
    const crossing = this.#lastCrossing
    return crossing && { lap: crossing.lap + 1, startTs: crossing.ts, endTs: ts }
  }

  #store(lap: UntaggedLap): void {
    this.#laps.push(this.#tag(lap))
    this.#laps.sort((a, b) => a.lap - b.lap)
  }

  #retagLapAt(ts: number): void {
    const index = this.#laps.findIndex((lap) => holds(lap, ts))
    const lap = this.#laps[index]
    if (lap) this.#laps[index] = this.#tag(lap)
  }

  #tag(lap: UntaggedLap): LapRecord {
    const entries = this.#pitIns.filter((ts) => holds(lap, ts))
    if (entries.length > 0) return { ...lap, pit: 'in', pitInTs: Math.max(...entries) }
    return this.#pitOuts.some((ts) => holds(lap, ts)) ? { ...lap, pit: 'out' } : lap
  }
}

/** A moment exactly on a crossing belongs to the lap that ends there. */
function holds({ startTs, endTs }: UntaggedLap, ts: number): boolean {
  return startTs < ts && ts <= endTs
}
