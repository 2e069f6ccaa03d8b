import type { HotLapState, HotLapVerdict } from '../../../shared/telemetry/queries.ts'
import { Odometer } from './odometer.ts'
import type { TelemetryStore } from './telemetryStore.ts'
import { type TimedLap, TimingHistory } from './timingHistory.ts'
import { changedLines } from './timingLines.ts'

/** A lap turns hot at or below the first delta and cools above the second; between them it stays as it is. */
const HOT_DELTA_PCT = 7
const COOL_DELTA_PCT = 10
const HOT_LAP_HOLD_MS = 1000
const HOT_LAP_STEP_MS = 500
/** The first seconds of a lap are judged by the previous lap alone. */
const PRIOR_WINDOW_MS = 3000
const PRIOR_ONLY_GRACE_MS = 2000
const PRIOR_PUSH_RATIO = 1.07
const MIN_REFERENCE_MS = 500

interface HotLapReference extends TimedLap {
  readonly driverNumber: string
}

interface Hysteresis {
  readonly state: HotLapState
  /** Since when, in ms into the lap, the deltas have been asking for the other state. */
  readonly pendingSinceMs?: number
}

/** How far a lap has been judged. */
interface HotLapWalk {
  readonly lapStartTs: number
  readonly reference: HotLapReference | undefined
  readonly tickMs: number
  readonly hysteresis: Hysteresis
  readonly lastDelta?: number
}

/** Tells push laps from the others, by the timing's signs and by the pace against a reference lap. */
export class HotLapTracker {
  readonly #store: TelemetryStore
  readonly #histories = new Map<string, TimingHistory>()
  readonly #odometers = new Map<string, Odometer>()
  readonly #walks = new Map<string, HotLapWalk>()

  constructor(store: TelemetryStore) {
    this.#store = store
  }

  ingestTimingData(data: unknown, ts: number): void {
    for (const [driverNumber, line] of changedLines(data)) {
      const history = this.#histories.get(driverNumber) ?? new TimingHistory()
      this.#histories.set(driverNumber, history)
      history.ingest(line, ts)
    }
  }

  /** What lies beyond `horizonTs` may still change, so it is judged again at the next call. */
  verdicts(upToTs: number, horizonTs = upToTs): HotLapVerdict[] {
    return [...this.#histories].flatMap(
      ([driverNumber, history]) => this.#verdict(driverNumber, history, upToTs, horizonTs) ?? [],
    )
  }

  #verdict(
    driverNumber: string,
    history: TimingHistory,
    upToTs: number,
    horizonTs: number,
  ): HotLapVerdict | undefined {
    const start = history.crossingAt(upToTs)
    if (!start) return undefined
    const lap = { driverNumber, lap: start.lap + 1, lapStartTs: start.ts }
    const sign = history.signBetween(start.ts, upToTs)
    if (sign) return { ...lap, state: 'not-hot', reason: sign }
    if (!start.anchored) return undefined

    const saved = this.#walks.get(driverNumber)
    const canResume = saved?.lapStartTs === start.ts && start.ts + saved.tickMs <= upToTs
    const from = canResume ? saved : this.#startWalk(driverNumber, history, start.ts)
    const settled = this.#walk(driverNumber, from, Math.min(upToTs, horizonTs))
    // A walk that starts beyond the horizon may have missed its reference lap.
    if (start.ts <= horizonTs) this.#walks.set(driverNumber, settled)
    const { hysteresis, lastDelta, reference } = this.#walk(driverNumber, settled, upToTs)

    if (lastDelta === undefined && upToTs - start.ts > PRIOR_WINDOW_MS + PRIOR_ONLY_GRACE_MS)
      return undefined
    return {
      ...lap,
      state: hysteresis.state,
      reason: lastDelta === undefined ? 'prior' : 'delta',
      deltaPct: lastDelta,
      reference: reference && (reference.driverNumber === driverNumber ? 'personal' : 'session'),
    }
  }

  #startWalk(driverNumber: string, history: TimingHistory, lapStartTs: number): HotLapWalk {
    const laps = this.#referencesBy(lapStartTs)
    const [sessionBest] = laps
    const previous = history.lapBefore(lapStartTs)
    // A push lap is usually followed by a lap to cool down.
    const followsPushLap =
      previous && sessionBest && previous.durationMs <= PRIOR_PUSH_RATIO * sessionBest.durationMs
    return {
      lapStartTs,
      reference: laps.find((lap) => lap.driverNumber === driverNumber) ?? sessionBest,
      tickMs: 0,
      hysteresis: { state: followsPushLap ? 'not-hot' : 'hot' },
    }
  }

  /** Each driver's best clean lap that has car data, the fastest first. */
  #referencesBy(ts: number): HotLapReference[] {
    const byDuration = (a: TimedLap, b: TimedLap) => a.durationMs - b.durationMs
    return [...this.#histories]
      .flatMap(([driverNumber, history]) => {
        const odometer = this.#odometer(driverNumber)
        const best = history
          .cleanLapsBy(ts)
          .sort(byDuration)
          .find(
            ({ startTs, endTs }) =>
              odometer && Number.isFinite(odometer.metresAt(endTs) - odometer.metresAt(startTs)),
          )
        return best ? { ...best, driverNumber } : []
      })
      .sort(byDuration)
  }

  #walk(driverNumber: string, walk: HotLapWalk, toTs: number): HotLapWalk {
    const lastSampleTs = this.#store.get(driverNumber)?.ts.last() ?? -Infinity
    let { tickMs, hysteresis, lastDelta } = walk
    for (let ms = tickMs + HOT_LAP_STEP_MS; walk.lapStartTs + ms <= toTs; ms += HOT_LAP_STEP_MS) {
      if (ms >= PRIOR_WINDOW_MS) {
        if (walk.lapStartTs + ms > lastSampleTs) break
        const delta = this.#deltaPct(driverNumber, walk, ms)
        hysteresis = stepHysteresis(hysteresis, ms, delta)
        lastDelta = delta ?? lastDelta
      }
      tickMs = ms
    }
    return { ...walk, tickMs, hysteresis, lastDelta }
  }

  /** How much longer the driver has needed for the lap so far than the reference did. */
  #deltaPct(
    driverNumber: string,
    { lapStartTs, reference }: HotLapWalk,
    elapsedMs: number,
  ): number | undefined {
    const odometer = this.#odometer(driverNumber)
    if (!odometer || !reference) return undefined
    const metres = odometer.metresAt(lapStartTs + elapsedMs) - odometer.metresAt(lapStartTs)
    const referenceMs =
      this.#odometer(reference.driverNumber)?.timeToCover(
        reference.startTs,
        reference.endTs,
        metres,
      ) ?? 0
    return referenceMs >= MIN_REFERENCE_MS
      ? ((elapsedMs - referenceMs) / referenceMs) * 100
      : undefined
  }

  #odometer(driverNumber: string): Odometer | undefined {
    const samples = this.#store.get(driverNumber)
    if (samples && !this.#odometers.has(driverNumber))
      this.#odometers.set(driverNumber, new Odometer(samples))
    return this.#odometers.get(driverNumber)
  }
}

function stepHysteresis(
  { state, pendingSinceMs }: Hysteresis,
  ms: number,
  deltaPct: number | undefined,
): Hysteresis {
  const asksForChange =
    deltaPct !== undefined &&
    (state === 'hot' ? deltaPct > COOL_DELTA_PCT : deltaPct <= HOT_DELTA_PCT)
  if (!asksForChange) return { state }
  const sinceMs = pendingSinceMs ?? ms
  if (ms - sinceMs < HOT_LAP_HOLD_MS) return { state, pendingSinceMs: sinceMs }
  return { state: state === 'hot' ? 'not-hot' : 'hot' }
}
