import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import type { LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import type {
  HotLapsResult,
  LapsResult,
  LapTraceResult,
  TelemetryQuery,
  TelemetryResult,
} from '../../../shared/telemetry/queries.ts'
import type { FeedFold } from '../feedFold.ts'
import { CircuitLoader } from './circuitLoader.ts'
import { HotLapTracker } from './hotLapTracker.ts'
import { queryLaps, queryTrace } from './lapQueries.ts'
import { TelemetryIngest } from './telemetryIngest.ts'

const TELEMETRY_TOPICS: ReadonlySet<LiveTimingTopic> = new Set([
  'CarData',
  'TimingData',
  'Position',
])
const PATCHES_PER_TURN = 500
/** On a slow or busy machine a turn ends early, so that it never delays the feed's next tick. */
const MAX_TURN_MS = 20
const CIRCUIT_WAIT_MS = 25

type Fold = Pick<FeedFold, 'patches' | 'index' | 'ts' | 'state'>

/**
 * Keeps a feed's telemetry and answers the queries about it.
 *
 * It reads the feed's list of patches up to the furthest place that the playhead has reached, and
 * never goes back. It counts by place in the list, since several patches can share a time.
 */
export class TelemetryService {
  readonly #circuit: CircuitLoader
  #ingest = new TelemetryIngest()
  #hotLapTracker = new HotLapTracker(this.#ingest.store)
  #ingestedTs = -Infinity

  #patches: readonly LiveTimingPatch[] = []
  /** The patches from `#nextIndex` up to `#endIndex` are still to be taken in. */
  #nextIndex = 0
  #endIndex = 0
  /** The furthest time that the playhead has jumped to. */
  #jumpTs = -Infinity
  /** Set exactly while the service is catching up. */
  #turnTimer: NodeJS.Timeout | undefined

  /** Without the address of the maker's service, laps are measured without the circuit's line. */
  constructor(apiBaseUrl: string | undefined) {
    this.#circuit = new CircuitLoader(apiBaseUrl, (track) => this.#ingest.setTrack(track))
  }

  /** Forgets everything but the circuit. The next list of patches is read from its beginning. */
  reset(): void {
    clearTimeout(this.#turnTimer)
    this.#turnTimer = undefined
    this.#ingest = new TelemetryIngest(this.#circuit.track)
    this.#hotLapTracker = new HotLapTracker(this.#ingest.store)
    this.#patches = []
    this.#nextIndex = 0
    this.#endIndex = 0
    this.#ingestedTs = -Infinity
    this.#jumpTs = -Infinity
  }

  /** Starts over from where a feed begins. Of what lies before, only a live snapshot's timing is read. */
  startAt(fold: Fold): void {
    this.reset()
    this.#follow(fold)
    this.#nextIndex = fold.index
    for (const patch of fold.patches.slice(0, fold.index)) {
      if (patch.generated && patch.topic === 'TimingData') this.#ingest.ingestPatch(patch)
    }
  }

  /** After a fold has played on. During a catch-up, the new patches wait their turn. */
  ingestApplied(fold: Fold): void {
    this.#follow(fold)
    if (!this.#turnTimer) this.#takeIn(Infinity, Infinity)
  }

  /** After a fold has jumped. What it skipped is read in short turns, between the feed's ticks. */
  catchUp(fold: Fold): void {
    this.#follow(fold)
    this.#jumpTs = Math.max(this.#jumpTs, fold.ts)
    if (!this.#turnTimer) this.#continueCatchingUp()
  }

  /** A late live patch can be inserted among those already read, if the playhead has gone back. */
  noteInsertion(patch: LiveTimingPatch, index: number): void {
    if (index < this.#endIndex) this.#endIndex++
    if (index >= this.#nextIndex) return
    this.#nextIndex++
    this.#apply(patch)
  }

  answer(query: TelemetryQuery, upToTs: number): TelemetryResult | undefined {
    switch (query.kind) {
      case 'laps':
        return this.laps(upToTs)
      case 'hot-laps':
        return this.hotLaps(upToTs)
      case 'trace':
        return this.trace(query.driverNumber, query.lap, upToTs)
    }
  }

  laps(upToTs: number): LapsResult {
    return { ...this.#progress(), drivers: queryLaps(this.#ingest, upToTs) }
  }

  hotLaps(upToTs: number): HotLapsResult {
    const horizonTs = this.#turnTimer ? -Infinity : this.#ingestedTs
    return { ...this.#progress(), verdicts: this.#hotLapTracker.verdicts(upToTs, horizonTs) }
  }

  trace(driverNumber: string, lap: number, upToTs: number): LapTraceResult {
    return queryTrace(this.#ingest, driverNumber, lap, upToTs, this.#circuit.track?.lapMetres)
  }

  dispose(): void {
    this.#circuit.dispose()
    this.reset()
  }

  #progress() {
    return { ingestedTs: this.#ingestedTs, catchingUp: !!this.#turnTimer }
  }

  #follow({ patches, index, state }: Fold): void {
    this.#circuit.setSession(state.SessionInfo)
    this.#patches = patches
    this.#endIndex = Math.max(this.#endIndex, index)
  }

  #continueCatchingUp(delayMs = 0): void {
    if (this.#nextIndex < this.#endIndex) {
      this.#turnTimer = setTimeout(() => this.#takeTurn(), delayMs)
    } else {
      this.#turnTimer = undefined
      this.#ingestedTs = Math.max(this.#ingestedTs, this.#jumpTs)
    }
  }

  #takeTurn(): void {
    // Positions that are read before the circuit is there never get a track distance.
    const isWaiting = this.#circuit.isExpected
    if (!isWaiting) this.#takeIn(PATCHES_PER_TURN, MAX_TURN_MS)
    this.#continueCatchingUp(isWaiting ? CIRCUIT_WAIT_MS : 0)
  }

  #takeIn(maxPatches: number, maxMs: number): void {
    const end = Math.min(this.#endIndex, this.#nextIndex + maxPatches)
    const deadline = performance.now() + maxMs
    while (this.#nextIndex < end) {
      this.#apply(this.#patches[this.#nextIndex++] as LiveTimingPatch)
      if (performance.now() >= deadline) return
    }
  }

  #apply(patch: LiveTimingPatch): void {
    this.#ingestedTs = Math.max(this.#ingestedTs, patch.ts)
    const isTiming = patch.topic === 'TimingData'
    // The car data of a snapshot has no time of its own, and would set the frames' clock wrongly.
    if (!TELEMETRY_TOPICS.has(patch.topic) || (patch.generated && !isTiming)) return
    this.#ingest.ingestPatch(patch)
    if (isTiming) this.#hotLapTracker.ingestTimingData(patch.data, patch.ts)
  }
}
