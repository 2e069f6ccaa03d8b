import { countLeading, countUpTo } from '../../../shared/liveTiming/patches.ts'
import type { TimingLine } from '../../../shared/liveTiming/state.ts'
import { decodeDriverStatusFlags, SegmentStatus } from '../../../shared/liveTiming/timingCodes.ts'
import type { TimingSign } from '../../../shared/telemetry/queries.ts'

/** For this long after the line, news of the second and third sector is about the previous lap. */
const SEGMENT_CARRY_MS = 10_000
const MIN_CLEAN_LAP_MS = 30_000

const SIGN_BY_STATUS = new Map<number, TimingSign>([
  [SegmentStatus.IN_PIT, 'pit-segment'],
  [SegmentStatus.STOPPED, 'stopped-segment'],
  [SegmentStatus.RETIRED, 'retired-segment'],
])

export interface LineCrossing {
  readonly lap: number
  readonly ts: number
  /** False for the first count of a driver met mid-session, whose time isn't that of a crossing. */
  readonly anchored: boolean
}

export interface TimedLap {
  readonly startTs: number
  readonly endTs: number
  readonly durationMs: number
}

/** What the timing feed has said about one driver, as far as it tells push laps from others. */
export class TimingHistory {
  /** These three lists are in time order. */
  readonly #crossings: LineCrossing[] = []
  readonly #pitChanges: { readonly ts: number; readonly on: boolean }[] = []
  readonly #tells: { readonly ts: number; readonly sector: number; readonly sign: TimingSign }[] =
    []
  readonly #pitFlags = { inPit: false, pitOut: false, status: false }
  readonly #sectors = new Map<string, { isStopped: boolean; statuses: Map<string, number> }>()
  readonly #isCleanByStart = new Map<number, boolean>()
  #lastLapSeen: number | undefined

  ingest(line: TimingLine, ts: number): void {
    this.#noteLapCount(line.NumberOfLaps, ts)
    this.#notePitFlags(line, ts)
    if (line.Sectors) this.#noteSectors(line.Sectors, ts)
  }

  /** The crossing that starts the lap in progress at `ts`. */
  crossingAt(ts: number): LineCrossing | undefined {
    return this.#crossings[countUpTo(this.#crossings, ts) - 1]
  }

  /** The latest lap that ended by `ts`, if both its ends are known. */
  lapBefore(ts: number): TimedLap | undefined {
    return this.#lapEndingAt(countUpTo(this.#crossings, ts) - 1)
  }

  /** The laps that ended by `ts` without a visit to the pits or a stop. */
  cleanLapsBy(ts: number): TimedLap[] {
    return Array.from({ length: countUpTo(this.#crossings, ts) }, (_, index) =>
      this.#lapEndingAt(index),
    ).filter((lap): lap is TimedLap => !!lap && this.#isClean(lap))
  }

  /** The first thing from a lap's start up to `toTs` that rules out a push lap. */
  signBetween(startTs: number, toTs: number): TimingSign | undefined {
    const changes = this.#pitChanges
    const atStart = Math.max(0, countUpTo(changes, startTs) - 1)
    if (changes.slice(atStart, countUpTo(changes, toTs)).some(({ on }) => on)) return 'pit-lap'

    return this.#tells
      .slice(
        countLeading(this.#tells, ({ ts }) => ts < startTs),
        countUpTo(this.#tells, toTs),
      )
      .find(({ ts, sector }) => sector === 0 || ts - startTs >= SEGMENT_CARRY_MS)?.sign
  }

  #lapEndingAt(index: number): TimedLap | undefined {
    const start = this.#crossings[index - 1]
    const end = this.#crossings[index]
    if (!start?.anchored || end?.lap !== start.lap + 1) return undefined
    return { startTs: start.ts, endTs: end.ts, durationMs: end.ts - start.ts }
  }

  #isClean({ startTs, endTs, durationMs }: TimedLap): boolean {
    const isClean =
      this.#isCleanByStart.get(startTs) ??
      (durationMs >= MIN_CLEAN_LAP_MS && !this.signBetween(startTs, endTs - 1))
    this.#isCleanByStart.set(startTs, isClean)
    return isClean
  }

  #noteLapCount(lap: number | undefined, ts: number): void {
    if (typeof lap !== 'number' || lap === this.#lastLapSeen) return
    const anchored = this.#lastLapSeen !== undefined || lap <= 1
    if (ts > (this.#crossings.at(-1)?.ts ?? -Infinity)) this.#crossings.push({ lap, ts, anchored })
    this.#lastLapSeen = lap
  }

  #notePitFlags({ InPit, PitOut, Status }: TimingLine, ts: number): void {
    const flags = this.#pitFlags
    if (typeof InPit === 'boolean') flags.inPit = InPit
    if (typeof PitOut === 'boolean') flags.pitOut = PitOut
    if (typeof Status === 'number') {
      const bits = decodeDriverStatusFlags(Status)
      flags.status = bits.InPit || bits.PitOut
    }
    const on = flags.inPit || flags.pitOut || flags.status
    if (on !== (this.#pitChanges.at(-1)?.on ?? false)) this.#pitChanges.push({ ts, on })
  }

  #noteSectors(sectors: NonNullable<TimingLine['Sectors']>, ts: number): void {
    for (const [key, sector] of Object.entries(sectors)) {
      const known = this.#sectors.get(key) ?? { isStopped: false, statuses: new Map() }
      this.#sectors.set(key, known)
      const tell = (sign: TimingSign | undefined) =>
        sign && this.#tells.push({ ts, sector: Number(key), sign })

      if (sector?.Stopped === true && !known.isStopped) tell('stopped-sector')
      if (typeof sector?.Stopped === 'boolean') known.isStopped = sector.Stopped
      for (const [index, segment] of Object.entries(sector?.Segments ?? {})) {
        const status = segment?.Status
        if (typeof status !== 'number' || status === known.statuses.get(index)) continue
        known.statuses.set(index, status)
        tell(SIGN_BY_STATUS.get(status))
      }
    }
  }
}
