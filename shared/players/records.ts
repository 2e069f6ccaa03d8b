import type { AdditionalStreamType } from '../f1tv/enumerations.ts'
import type { SavedPlayerState } from './playerData.ts'

export enum SessionKind {
  PRACTICE_1 = 'fp1',
  PRACTICE_2 = 'fp2',
  PRACTICE_3 = 'fp3',
  SPRINT_SHOOTOUT = 'ss',
  SPRINT = 'sprint',
  QUALIFYING = 'quali',
  RACE = 'race',
  UNKNOWN = 'unknown',
}

/** What the header of an on-board stream shows. */
export enum DriverHeaderMode {
  NONE = 'none',
  OBC_LIVE_TIMING = 'obc_live_timing',
  DRIVER_HEADER = 'driver_header',
}

/** The channel id under which a timing window takes part in a sync; its title tells which window. */
export const LIVE_TIMING_CHANNEL_ID = -1

/** Which stream a window shows. */
export interface StreamData {
  /** The address came from a TME manifest, whose streams have sync offsets of their own. */
  readonly manifestV2: boolean
  /** A main feed's name, or the driver's three letters. */
  readonly title: string
  readonly contentId: string
  readonly meetingKey: string
  readonly sessionKey: string
  readonly channelId: number
  readonly type: AdditionalStreamType
  readonly sessionType?: SessionKind
}

/** A stream as the sync knows it. The pseudo streams of the timing windows have no content. */
export type SyncStream = Omit<StreamData, 'contentId'> & { readonly contentId?: string }

/** The driver of an on-board stream. Unknown names are empty. */
export interface DriverData {
  readonly driverNumber: number
  readonly firstName: string
  readonly lastName: string
  readonly teamName: string
  readonly tla: string
}

/** What a setup saves of a player window, and hands back to it. */
export interface PlayerWindowState {
  readonly streamData?: StreamData
  readonly driverData?: DriverData
  readonly live?: boolean
  /** "contain" when absent. */
  readonly videoSizing?: 'contain' | 'cover'
  readonly speedometerEnabled?: boolean
  /** `OBC_LIVE_TIMING` when absent. */
  readonly driverHeaderMode?: DriverHeaderMode
  readonly playerState?: SavedPlayerState
  readonly radioGateEnabled?: boolean
  readonly radioGateThreshold?: number
  readonly radioGateClosedVolume?: number
  /** True when absent. */
  readonly radioGateOutlineEnabled?: boolean
}

/** Where a player stands in its stream. */
export interface PlaybackData {
  /** When the report was taken, in milliseconds since 1970. */
  readonly ts?: number
  /** Media time in seconds; a live leader on the Classic engine gives seconds since 1970. */
  readonly currentTime?: number
  readonly paused?: boolean
  /** When the stream's timeline began; only the Classic engine knows it. */
  readonly startTimestamp?: Date
  /** Whether the stream is live; a leader of a recorded stream may leave it out. */
  readonly isLive?: boolean
  /** The latency that a live leader's user wants, in seconds, even if the leader is further behind now. */
  readonly wantedLatency?: number
}
