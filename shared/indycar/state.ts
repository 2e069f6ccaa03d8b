// The records of IndyCar's timing protocol, as far as we read them. Times are in ten-thousandths
// of a second, speeds in miles per hour and lengths in miles.

export const INDYCAR_SERIES = 'indycar'
export const TIME_UNITS_PER_SECOND = 10_000

export enum IndycarResultMarker {
  NONE = 0,
  IN_CURRENT_LAP = 1,
  MISSED_ONE_LAP = 2,
  MISSED_SEVERAL_LAPS = 3,
  RANKING_IMPROVED = 4,
  RANKING_DECLINED = 5,
  FINISHED = 6,
  IN_PIT = 7,
}

export enum IndycarFlag {
  GREEN = 'GREEN',
  YELLOW = 'YELLOW',
  RED = 'RED',
  UNFLAGGED = 'UNFLAGGED',
  WHITE = 'WHITE',
  CHECKERED = 'CHECKERED',
  WARM = 'WARM',
  COLD = 'COLD',
}

export interface ErpOverallResults {
  readonly carNumber: string
  readonly firstName: string
  readonly lastName: string
  readonly team: string
  readonly marker: IndycarResultMarker
  readonly rank: number
  readonly overallRank: number
  readonly startPosition: number
  readonly laps: number
  readonly sincePitLaps: number
  readonly bestLapTime: number
  readonly lastLapTime: number
  readonly lap1QualTime: number
  readonly lap2QualTime: number
  readonly lap3QualTime: number
  readonly lap4QualTime: number
  readonly totalQualTime: number
  readonly behindLeader: string
  readonly gapPreceding: string
  readonly tireType: string
  readonly bestSpeed: string
  readonly lastSpeed: string
  readonly averageSpeed: string
  readonly overtakeActive: boolean
  /** In seconds. */
  readonly overtakeRemain: number
}

export interface ErpTelemetry {
  readonly carNumber: string
  readonly vehicleSpeed: number
  readonly engineSpeed: number
  readonly gear: number
  readonly throttle: number
  /** The brake pedal. */
  readonly breakPercentage: number
  /** From -1 to 1. */
  readonly steering: number
  /** The hybrid system's charge. */
  readonly pctRemain: number
  readonly deployActive: boolean
  readonly regenActive: boolean
}

export interface ErpHeartBeat {
  readonly header: { readonly preamble: string }
  readonly eventName: string
  readonly trackName: string
  readonly currentFlag: string
  /** Whole seconds. */
  readonly overallTimeToGo: string
  readonly timeOfDay: string
  readonly totalLaps: number
  readonly completedLaps: number
}

/** What one frame carries. A list is never empty. */
export interface ErpMessage {
  readonly overallResults?: readonly ErpOverallResults[]
  readonly heartbeats?: readonly ErpHeartBeat[]
  readonly telemetryMessages?: readonly ErpTelemetry[]
  readonly trackInformation?: readonly { readonly trackLength: number }[]
  readonly messages?: readonly object[]
  readonly entries?: readonly object[]
  readonly lineCrossings?: readonly object[]
  readonly completedLapResult?: readonly object[]
  readonly leaderMesssage?: readonly object[]
  readonly version?: object
  readonly isDifferential?: boolean
}

/** Each field as the latest frame that carried it had it. */
export type IndycarTimingState = ErpMessage
