import type { FeedList } from '../feedList.ts'
import type { RaceControlMessageSubCategory } from '../raceControlCategories.ts'

export interface SessionInfo {
  readonly Meeting?: Meeting
  readonly Key?: number
  /** "Practice", "Qualifying" or "Race"; a sprint is a "Race". */
  readonly Type?: string
  readonly Name?: string
  readonly Number?: number
  /** Local time at the track, without a zone: see `GmtOffset`. */
  readonly StartDate?: string
  readonly EndDate?: string
  readonly GmtOffset?: string
  /** The session's folder in the archive. */
  readonly Path?: string
  readonly ArchiveStatus?: ArchiveStatus
}

export interface Meeting {
  readonly Key?: number
  readonly Name?: string
  readonly OfficialName?: string
  readonly Number?: number
  readonly Location?: string
  readonly Country?: { readonly Key?: number; readonly Code?: string; readonly Name?: string }
  readonly Circuit?: { readonly Key?: number; readonly ShortName?: string }
}

export interface ArchiveStatus {
  /** "Complete" once the recording is finished. */
  readonly Status?: string
}

export type SessionStatusName =
  | 'Inactive'
  | 'Started'
  | 'Aborted'
  | 'Finished'
  | 'Finalised'
  | 'Ends'

export interface SessionStatus {
  readonly Status?: SessionStatusName
}

export interface SessionData {
  readonly Series?: FeedList<{
    readonly Utc?: string
    readonly Lap?: number
    readonly QualifyingPart?: number
  }>
  readonly StatusSeries?: FeedList<{
    readonly Utc?: string
    readonly TrackStatus?: string
    readonly SessionStatus?: SessionStatusName
  }>
}

export interface ExtrapolatedClock {
  /** The moment at which `Remaining` held. */
  readonly Utc?: string
  /** "hh:mm:ss". */
  readonly Remaining?: string
  /** Whether the session clock runs. */
  readonly Extrapolating?: boolean
}

export interface Heartbeat {
  readonly Utc?: string
}

export interface LapCount {
  readonly CurrentLap?: number
  readonly TotalLaps?: number
}

export interface TrackStatus {
  /** A number written as text; "1" is a clear track. */
  readonly Status?: string
  readonly Message?: string
}

export interface RaceControlMessages {
  readonly Messages?: FeedList<RaceControlMessage>
}

export interface RaceControlMessage {
  readonly Utc?: string
  readonly Lap?: number
  readonly Message?: string
  readonly Category?: string
  /** Not sent by the feed: see `enhanceRaceControlMessage`. */
  readonly SubCategory?: RaceControlMessageSubCategory
  readonly Flag?: string
  readonly Scope?: string
  readonly Sector?: number
  readonly RacingNumber?: string
  readonly Status?: string
  readonly Mode?: string
}

export interface TeamRadio {
  readonly Captures?: FeedList<{
    readonly Utc?: string
    readonly RacingNumber?: string
    /** Of the recording, below the session's folder in the archive. */
    readonly Path?: string
  }>
}

export interface MediaStreams {
  readonly Streams?: FeedList<{
    readonly Type?: string
    readonly Name?: string
    readonly Language?: string
    readonly Uri?: string
    readonly Path?: string
    readonly Utc?: string
  }>
}

/** Numbers written as texts. */
export interface WeatherData {
  readonly AirTemp?: string
  readonly TrackTemp?: string
  readonly Humidity?: string
  readonly Pressure?: string
  readonly Rainfall?: string
  readonly WindDirection?: string
  readonly WindSpeed?: string
}

export interface WeatherDataSeries {
  readonly Series?: FeedList<{ readonly Timestamp?: string; readonly Weather?: WeatherData }>
}
