import {
  bestOffset,
  bestSample,
  correctedNow,
  getClockOffsetMs,
  roundTripMs,
  setClockOffsetMs,
} from '../../shared/clockOffset.ts'
import { CLOCK_LOG_PREFIX } from '../../shared/logPrefixes.ts'
import { globalConfig } from '../config/store.ts'
import {
  isStoredOffsetUsable,
  loadStoredClockOffset,
  saveStoredClockOffset,
  storedOffsetAgeMs,
} from './storedOffset.ts'
import { takeSamples } from './timeService.ts'

const MATCHING_BELOW_MS = 100

/** Keeps this process's clock offset: the last known one at first, then what the time service says. */
export class ClockMeter {
  readonly #onChange: (offsetMs: number) => void
  #announcedMs?: number
  #isMeasuring = false
  #hasMeasured = false

  constructor(onChange: (offsetMs: number) => void) {
    this.#onChange = onChange
  }

  get hasMeasured(): boolean {
    return this.#hasMeasured
  }

  async restore(): Promise<void> {
    const stored = await loadStoredClockOffset()
    if (!stored || !globalConfig.correctClockSkew) return
    if (!isStoredOffsetUsable(stored, Date.now())) {
      return log('the last known offset is too old to trust, starting from zero')
    }
    setClockOffsetMs(stored.offsetMs)
    if (getClockOffsetMs() !== stored.offsetMs) return

    const age = describeAge(storedOffsetAgeMs(stored, Date.now()))
    const offset = Math.round(stored.offsetMs)
    log(`using the last known offset (${offset}ms, measured ${age}) until a fresh reading lands`)
    this.#announce()
  }

  /** Whether the offset is as it should be now. A failure leaves it as it was. */
  async measure(): Promise<boolean> {
    if (!globalConfig.correctClockSkew) {
      setClockOffsetMs(0)
      this.#announce()
      return true
    }
    if (this.#isMeasuring) return this.#hasMeasured

    this.#isMeasuring = true
    const samples = await takeSamples()
    this.#isMeasuring = false
    // The user may have switched the correction off in the meantime.
    if (!globalConfig.correctClockSkew) return this.measure()

    const best = bestSample(samples)
    const offsetMs = bestOffset(samples)
    if (!best || offsetMs === undefined) {
      console.warn(
        `${CLOCK_LOG_PREFIX} could not measure the clock offset from ${globalConfig.f1rvAPIEndpoint}, keeping ${getClockOffsetMs()}ms`,
      )
      return false
    }

    setClockOffsetMs(offsetMs)
    this.#hasMeasured = true
    log(describeReading(Math.round(offsetMs), Math.round(roundTripMs(best))))
    this.#announce()
    await saveStoredClockOffset({ offsetMs, measuredAt: correctedNow() })
    return true
  }

  #announce(): void {
    if (this.#announcedMs === getClockOffsetMs()) return
    this.#announcedMs = getClockOffsetMs()
    this.#onChange(this.#announcedMs)
  }
}

function log(text: string): void {
  console.info(`${CLOCK_LOG_PREFIX} ${text}`)
}

function describeReading(offsetMs: number, tripMs: number): string {
  const seconds = (Math.abs(offsetMs) / 1000).toFixed(1)
  const verdict =
    Math.abs(offsetMs) < MATCHING_BELOW_MS
      ? 'matches real time'
      : `is ${seconds}s ${offsetMs < 0 ? 'fast' : 'slow'}`
  return `system clock ${verdict} (offset ${offsetMs}ms, round trip ${tripMs}ms)`
}

function describeAge(ageMs: number): string {
  const minutes = Math.max(Math.round(ageMs / 60_000), 0)
  if (minutes < 60) return `${minutes}m ago`
  const hours = Math.round(minutes / 60)
  return hours < 48 ? `${hours}h ago` : `${Math.round(hours / 24)}d ago`
}
