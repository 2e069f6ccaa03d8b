import type { ByLapAxis } from './lapAxis.ts'
import type { BySignal } from './signals.ts'

export type TelemetryQuery =
  | { readonly kind: 'laps' }
  | { readonly kind: 'hot-laps' }
  | { readonly kind: 'trace'; readonly driverNumber: string; readonly lap: number }

interface ResultsByKind {
  laps: LapsResult
  'hot-laps': HotLapsResult
  trace: LapTraceResult
}

/** Every result describes the session as it stood at the playhead that the query named. */
export type TelemetryResult<Query extends TelemetryQuery = TelemetryQuery> =
  ResultsByKind[Query['kind']]

/** One lap of one driver, between the moments at which the timing feed counted it. */
export interface LapRecord {
  /** The driver's `NumberOfLaps` after the crossing that ends the lap. */
  readonly lap: number
  readonly startTs: number
  /** The playhead, while the lap is in progress. */
  readonly endTs: number
  readonly fromStandstill?: boolean
  /** A lap that both leaves and enters the pit lane is an in-lap. */
  readonly pit?: 'in' | 'out'
  /** The last pit entry of an in-lap. */
  readonly pitInTs?: number
}

interface IngestProgress {
  /** How far the engine has read the feed. It falls only when the engine starts over. */
  readonly ingestedTs: number
  readonly catchingUp: boolean
}

export interface LapsResult extends IngestProgress {
  readonly drivers: readonly DriverLaps[]
}

export interface DriverLaps {
  readonly driverNumber: string
  readonly laps: readonly LapRecord[]
  /** The lap in progress, or the lap just finished while its last samples are still to come. */
  readonly open?: LapRecord
}

export interface HotLapsResult extends IngestProgress {
  readonly verdicts: readonly HotLapVerdict[]
}

export type HotLapState = 'hot' | 'not-hot'

/** What the timing feed can show of a lap that rules out a push lap. */
export type TimingSign =
  | 'pit-lap'
  | 'stopped-sector'
  | 'pit-segment'
  | 'stopped-segment'
  | 'retired-segment'

export interface HotLapVerdict {
  readonly driverNumber: string
  readonly lap: number
  readonly lapStartTs: number
  readonly state: HotLapState
  /** "prior" is a guess from the previous lap, made before the first delta is known. */
  readonly reason: TimingSign | 'delta' | 'prior'
  /** How much longer than the reference lap the driver has needed so far. */
  readonly deltaPct?: number
  readonly reference?: 'personal' | 'session'
}

/** A lap's raw samples, with some seconds before and after it. Unknown distances are NaN. */
export interface LapTraceResult {
  readonly driverNumber: string
  readonly lap: number
  /** When false, `ts` and `values` are empty and nothing else is set. */
  readonly found: boolean
  readonly bounds?: LapRecord
  readonly ts: Float64Array
  readonly values: BySignal<Float64Array>
  readonly distance?: Float64Array
  readonly trackDistance?: Float64Array
  readonly partial?: boolean
  /** The lap is finished, but the playhead cuts off some of the samples after it. */
  readonly provisional?: boolean
  /** For a partial lap, the length of the driver's last finished lap. */
  readonly expectedLapLength?: number
  readonly expectedLapLengths?: ByLapAxis<number>
  readonly trackLapMetres?: number
}
