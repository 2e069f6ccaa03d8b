import type { SessionKind } from './calendar.ts'
import type { Driver } from './drivers.ts'

/** Everything that happens in one session, in session time. Feed and truth are both read from it. */
export interface Plan {
  readonly kind: SessionKind
  /** The order before anyone has driven; in a race, the grid. */
  readonly startOrder: readonly Driver[]
  /** Earliest first. */
  readonly events: readonly PlanEvent[]
  readonly traces: ReadonlyMap<Driver, Trace>
  readonly endMs: number
}

export const FRAME_MS = 300

/** One car, frame by frame from the beginning of the feed. */
export interface Trace {
  /** Keeps growing lap after lap; in a race, 0 is the finish line at the start. */
  readonly metres: number[]
  /** In metres a second. */
  readonly speeds: number[]
  readonly drs: DrsState[]
  readonly inPitLane: boolean[]
}

export const RACE_LAPS = 48
/** The number of cars in each part of qualifying. */
export const QUALIFYING_ENTRIES = [20, 15, 10]

export type DrsState = 'disabled' | 'closed' | 'eligible' | 'open'
export type Compound = 'SOFT' | 'MEDIUM' | 'HARD'
export type SessionStatus = 'Inactive' | 'Started' | 'Aborted' | 'Finished' | 'Finalised' | 'Ends'
export type TrackStatus = 'AllClear' | 'Yellow' | 'SCDeployed' | 'Red' | 'VSCDeployed' | 'VSCEnding'

/** A race-control message, without its time and lap. */
export interface Notice {
  readonly Category: 'Flag' | 'Drs' | 'SafetyCar' | 'CarEvent' | 'Other'
  readonly Message: string
  readonly Flag?: string
  readonly Scope?: 'Track' | 'Sector' | 'Driver'
  readonly Sector?: number
  readonly RacingNumber?: string
  readonly Status?: string
  readonly Mode?: string
}

export type CarHappening =
  /** The end of a mini-sector, counted from 0 within the lap; the last is the finish line. */
  | { readonly type: 'miniSector'; readonly index: number; readonly speedKph: number }
  | { readonly type: 'speedTrap'; readonly speedKph: number }
  | { readonly type: 'pitIn' | 'pitOut' | 'upToSpeed' }
  | { readonly type: 'tyres'; readonly compound: Compound; readonly startLaps: number }
  /** Follows the pit exit of a stop for tyres. */
  | { readonly type: 'pitStop'; readonly stationaryMs: number }
  /** The time of the car's last finished lap is deleted. */
  | { readonly type: 'lapDeleted' }
  | { readonly type: 'stopped' | 'retired' | 'knockedOut' | 'chequered' | 'radio' }

export type SessionHappening =
  | { readonly type: 'status'; readonly status: SessionStatus }
  | { readonly type: 'trackStatus'; readonly status: TrackStatus }
  | { readonly type: 'clock'; readonly remainingMs: number; readonly isRunning: boolean }
  | { readonly type: 'part'; readonly part: number }
  /** `aboutMs` is the time of the incident, which the text then ends with. */
  | { readonly type: 'notice'; readonly notice: Notice; readonly aboutMs?: number }
  | { readonly type: 'carDataFreezes'; readonly forMs: number }

export type CarEvent = CarHappening & { readonly atMs: number; readonly driver: Driver }
export type SessionEvent = SessionHappening & { readonly atMs: number }
export type PlanEvent = CarEvent | SessionEvent
