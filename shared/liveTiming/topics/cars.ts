import type { ByDriver } from '../feedList.ts'
import type { CarDataChannel, PositionStatus } from '../timingCodes.ts'

/** The latest batch of telemetry frames. */
export interface CarData {
  readonly Entries?: readonly CarDataFrame[]
}

export interface CarDataFrame {
  readonly Utc: string
  readonly Cars: ByDriver<CarDataEntry>
}

export interface CarDataEntry {
  readonly Channels: Readonly<Partial<Record<CarDataChannel, number>>>
}

/** The latest batch of places on the track. */
export interface Position {
  readonly Position?: readonly PositionFrame[]
}

export interface PositionFrame {
  readonly Timestamp: string
  readonly Entries: ByDriver<PositionEntry>
}

/** Coordinates are in decimetres. */
export interface PositionEntry {
  readonly Status?: PositionStatus
  readonly X: number
  readonly Y: number
  readonly Z?: number
}
