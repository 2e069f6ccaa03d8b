import type { FIAWECLapTimeSeries, FIAWECTrackOutline } from '../fiawec/state.ts'

export enum FIAWECLiveTimingChannel {
  GET_LAP_TIME_SERIES = 'fiawec-lt:get-lap-time-series',
  GET_TRACK_MAP = 'fiawec-lt:get-track-map',
}

export interface FIAWECLiveTimingRequests {
  /** A car whose `lapsRevision` the caller already holds comes with an empty `laps`. */
  [FIAWECLiveTimingChannel.GET_LAP_TIME_SERIES]: (
    heldRevisions?: readonly number[],
  ) => readonly FIAWECLapTimeSeries[]
  [FIAWECLiveTimingChannel.GET_TRACK_MAP]: () => FIAWECTrackOutline | null
}
