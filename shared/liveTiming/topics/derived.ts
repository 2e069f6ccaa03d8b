import type { ByDriver } from '../feedList.ts'
import type { TimingSegment } from './timing.ts'

/** By racing number, then by lap number. */
export type LapTimeSeries = ByDriver<Readonly<Record<number, LapTimeEntry>>>

export interface LapTimeEntry {
  readonly ts: number
  readonly SessionPart?: number
  readonly Value: string
}

export interface PitStopTimeCollection {
  readonly PitStops?: ByDriver<DriverPitStops>
}

/** By the line's `NumberOfPitStops` at the time of the stop. */
export type DriverPitStops = Readonly<Record<number, PitStopEntry>>

export interface PitStopEntry {
  readonly LapNumber?: number
  /** Feed time. */
  readonly InPitTime?: number
  readonly InPitPosition?: string
  /** Feed time. */
  readonly PitOutTime?: number
  readonly PitOutPosition?: string
  /** Seconds. */
  readonly PitStopTime?: number
  /** Seconds. */
  readonly PitLaneTime?: number
}

/** By gap-series key: one bucket for every mini-sector of every lap. */
export type SegmentGapTimeSeries = Readonly<Record<string, SegmentGapBucket>>

export interface SegmentGapBucket {
  /** When a car of typical pace completes the mini-sector. */
  readonly ReferenceTs?: number
  readonly TrackStatus?: string
  readonly Drivers?: ByDriver<SegmentGapDriverEntry>
}

export interface SegmentGapDriverEntry {
  /** Absent for a car that stopped here; an estimate for one in the pit lane. */
  readonly ts?: number
  /** Milliseconds since the mini-sector before. */
  readonly SegmentDelta?: number
  /** Seconds. */
  readonly GapToLeader?: number
  /** Seconds. */
  readonly IntervalToPositionAhead?: number
  readonly Position?: number
  readonly Segment?: TimingSegment
}

/** By gap-series key without its lap: each car's latest time for that mini-sector. */
export type SegmentDeltaFIFO = Readonly<Record<string, ByDriver<SegmentDeltaSample>>>

export interface SegmentDeltaSample {
  readonly ts: number
  readonly SegmentDelta?: number
}
