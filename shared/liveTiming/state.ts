import type { CarData, Position } from './topics/cars.ts'
import type {
  LapTimeSeries,
  PitStopTimeCollection,
  SegmentDeltaFIFO,
  SegmentGapTimeSeries,
} from './topics/derived.ts'
import type * as Session from './topics/session.ts'
import type * as Timing from './topics/timing.ts'

export type * from './topics/cars.ts'
export type * from './topics/derived.ts'
export type * from './topics/session.ts'
export type * from './topics/timing.ts'

/**
 * Everything known of a session at one moment. A topic that never got a patch has no key.
 *
 * A state is never changed once handed out, and shares with its predecessor whatever stayed the same.
 */
export interface F1LiveTimingState {
  readonly ArchiveStatus?: Session.ArchiveStatus
  readonly AudioStreams?: Session.MediaStreams
  readonly CarData?: CarData
  readonly ChampionshipPrediction?: Timing.ChampionshipPrediction
  readonly ContentStreams?: Session.MediaStreams
  readonly DriverList?: Timing.DriverList
  readonly ExtrapolatedClock?: Session.ExtrapolatedClock
  readonly Heartbeat?: Session.Heartbeat
  readonly LapCount?: Session.LapCount
  readonly LapSeries?: Timing.LapSeries
  readonly PitLaneTimeCollection?: Timing.PitLaneTimeCollection
  readonly PitStop?: Timing.PitStop
  readonly Position?: Position
  readonly RaceControlMessages?: Session.RaceControlMessages
  readonly SessionData?: Session.SessionData
  readonly SessionInfo?: Session.SessionInfo
  readonly SessionStatus?: Session.SessionStatus
  readonly TeamRadio?: Session.TeamRadio
  readonly TimingAppData?: Timing.TimingAppData
  readonly TimingData?: Timing.TimingData
  readonly TimingStats?: Timing.TimingStats
  readonly TopThree?: Timing.TopThree
  readonly TrackStatus?: Session.TrackStatus
  readonly WeatherData?: Session.WeatherData
  readonly WeatherDataSeries?: Session.WeatherDataSeries
  /** Carried and stored, never read. */
  readonly DriverTracker?: unknown

  readonly LapTimeSeries?: LapTimeSeries
  readonly PitStopTimeCollection?: PitStopTimeCollection
  readonly SegmentGapTimeSeries?: SegmentGapTimeSeries
  readonly SegmentDeltaFIFO?: SegmentDeltaFIFO
}

export type LiveTimingTopic = keyof F1LiveTimingState
