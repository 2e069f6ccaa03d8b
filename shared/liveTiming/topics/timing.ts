import type { ByDriver, FeedList } from '../feedList.ts'

export type DriverList = ByDriver<Driver>

export interface Driver {
  readonly RacingNumber?: string
  readonly Tla?: string
  readonly BroadcastName?: string
  readonly FullName?: string
  readonly FirstName?: string
  readonly LastName?: string
  /** "LastNameIsPrimary" puts the last name first. */
  readonly NameFormat?: string
  readonly Line?: number
  readonly TeamName?: string
  /** Hexadecimal, with or without "#". */
  readonly TeamColour?: string
  /** Three letters. */
  readonly CountryCode?: string
  readonly Reference?: string
  readonly HeadshotUrl?: string
}

export interface TimingData {
  readonly Lines?: ByDriver<TimingLine>
  /** The running part of a session in parts, from 1. */
  readonly SessionPart?: number
  /** How many cars take part in each part. */
  readonly NoEntries?: FeedList<number>
  readonly CutOffTime?: string
  readonly CutOffPercentage?: string
  readonly Withheld?: boolean
}

export interface TimingLine {
  readonly RacingNumber?: string
  readonly Line?: number
  readonly Position?: string
  readonly ShowPosition?: boolean
  /** Bits: see `decodeDriverStatusFlags`. */
  readonly Status?: number
  readonly InPit?: boolean
  readonly PitOut?: boolean
  readonly Stopped?: boolean
  readonly Retired?: boolean
  readonly KnockedOut?: boolean
  readonly Cutoff?: boolean
  readonly NumberOfLaps?: number
  /** Derived: the feed time at which `NumberOfLaps` last changed. */
  readonly NumberOfLapsTs?: number
  readonly NumberOfPitStops?: number
  readonly LastLapTime?: TimingValue
  readonly BestLapTime?: BestLapTime
  /** One for each part of the session. */
  readonly BestLapTimes?: FeedList<BestLapTime>
  readonly Sectors?: FeedList<TimingSector>
  readonly Speeds?: BySpeedTrap<TimingValue>

  // Gaps in a race.
  readonly GapToLeader?: string
  readonly IntervalToPositionAhead?: { readonly Value?: string; readonly Catching?: boolean }
  // Gaps in practice.
  readonly TimeDiffToFastest?: string
  readonly TimeDiffToPositionAhead?: string
  /** Gaps in qualifying, one entry for each part. */
  readonly Stats?: FeedList<SessionPartGaps>
}

/** A time or a speed (km/h), as the text to show. */
export interface TimingValue {
  readonly Value?: string
  readonly Status?: number
  readonly OverallFastest?: boolean
  readonly PersonalFastest?: boolean
}

export interface BestLapTime {
  readonly Value?: string
  readonly Lap?: number
}

export interface TimingSector extends TimingValue {
  readonly PreviousValue?: string
  readonly Stopped?: boolean
  readonly Segments?: FeedList<TimingSegment>
}

export interface TimingSegment {
  /** A `SegmentStatus`, or 0 until the car gets there on its current lap. */
  readonly Status?: number
}

export interface SessionPartGaps {
  readonly TimeDiffToFastest?: string
  /** The feed spells this one with a small "to". */
  readonly TimeDifftoPositionAhead?: string
}

/** The two intermediates, the finish line and the speed trap. */
export type SpeedTrap = 'I1' | 'I2' | 'FL' | 'ST'
export type BySpeedTrap<Value> = Readonly<Partial<Record<SpeedTrap, Value>>>

export interface TimingStats {
  readonly Lines?: ByDriver<TimingStatsLine>
  readonly SessionType?: string
  readonly Withheld?: boolean
}

export interface TimingStatsLine {
  readonly RacingNumber?: string
  readonly Line?: number
  readonly PersonalBestLapTime?: RankedValue & BestLapTime
  readonly BestSectors?: FeedList<RankedValue>
  readonly BestSpeeds?: BySpeedTrap<RankedValue>
}

/** A driver's best, and its rank among those of all drivers. */
export interface RankedValue {
  readonly Value?: string
  readonly Position?: number
}

export interface TimingAppData {
  readonly Lines?: ByDriver<TimingAppLine>
}

export interface TimingAppLine {
  readonly RacingNumber?: string
  readonly Line?: number
  readonly GridPos?: string
  readonly Stints?: FeedList<Stint>
}

export interface Stint {
  readonly Compound?: string
  /** "true" or "false". */
  readonly New?: string
  /** The age of the tyres, laps of earlier sessions included. */
  readonly TotalLaps?: number
  readonly StartLaps?: number
  readonly TyresNotChanged?: string
  readonly LapFlags?: number
  readonly LapTime?: string
  readonly LapNumber?: number
}

export interface TopThree {
  readonly Lines?: FeedList<TopThreeLine>
  readonly SessionPart?: number
  readonly Withheld?: boolean
}

export interface TopThreeLine extends Driver {
  readonly Position?: string
  readonly Team?: string
  readonly LapTime?: string
  readonly DiffToAhead?: string
  readonly DiffToLeader?: string
  readonly OverallFastest?: boolean
  readonly PersonalFastest?: boolean
}

export type LapSeries = ByDriver<{
  readonly RacingNumber?: string
  readonly LapPosition?: FeedList<string>
}>

export interface PitLaneTimeCollection {
  readonly PitTimes?: ByDriver<{
    readonly RacingNumber?: string
    readonly Duration?: string
    readonly Lap?: string
  }>
}

/** The latest stop of any car; the times are seconds. */
export interface PitStop {
  readonly RacingNumber?: string
  readonly PitStopTime?: string
  readonly PitLaneTime?: string
  readonly Lap?: string
}

export interface ChampionshipPrediction {
  readonly Drivers?: ByDriver<PredictedStanding & { readonly RacingNumber?: string }>
  readonly Teams?: Readonly<Record<string, PredictedStanding & { readonly TeamName?: string }>>
}

export interface PredictedStanding {
  readonly CurrentPosition?: number
  readonly PredictedPosition?: number
  readonly CurrentPoints?: number
  readonly PredictedPoints?: number
}
