// The FIA WEC timing state as it is published. The local API hands it out unchanged.

/** The key of the state in the universal live-timing store. */
export const FIAWEC_SERIES = 'fiawec'

export enum FIAWECFlag {
  RED = 'Red',
  GREEN = 'Green',
  YELLOW = 'Yellow',
  FULL_YELLOW = 'FullYellow',
  SAFETY_CAR = 'SafetyCar',
  VIRTUAL_SAFETY_CAR = 'VirtualSafetyCar',
  FLAG_INFO = 'FlagInfo',
  FINISH = 'Finish',
}

export enum FIAWECCarStatus {
  IN_PIT = 'InBox',
  PIT_OUT = 'FirstLapAfterPit',
  ON_TRACK = 'OnTrack',
  STOPPED = 'StoppedOnTrack',
}

export enum FIAWECSectorStatus {
  NEUTRAL = 'Neutral',
  INVALID = 'Invalid',
  OVERALL_BEST = 'OverallBest',
  PERSONAL_BEST = 'PersonalBest',
}

/** An id or a car number, of whichever type the provider sends. */
export type ProviderId = string | number

export interface FIAWECLiveTimingState {
  readonly session: FIAWECSession
  /** Empty while the track's outline is unknown. */
  readonly positions: readonly FIAWECCarPosition[]
  /** Newest first. */
  readonly raceControl: readonly FIAWECRaceControlMessage[]
}

export interface FIAWECSession {
  readonly id: string
  readonly name: string | null
  readonly startsAt: string | null
  /** In seconds. */
  readonly duration: number | null
  readonly isRace: boolean | null
  readonly currentLap: number | null
  readonly totalLaps: number | null
  readonly race: { readonly id: string; readonly name: string; readonly timezone: string | null }
  readonly weather: {
    readonly humidityPercent: number
    readonly ambientTemperatureEx: { readonly celsiusDegrees: number | null }
    readonly trackTemperatureEx: { readonly celsiusDegrees: number | null }
    readonly windSpeed: { readonly kmPerHour: number | null }
    readonly pressure: { readonly mBar: number | null }
  }
  readonly liveStatus: {
    readonly sessionStartTime: string | null
    readonly isSessionRunning: boolean
    readonly isStarted: boolean
    readonly isClosed: boolean
    readonly finalDurationSeconds: number | null
    /** A `FIAWECFlag`, or the provider's own word for a flag that we don't know. */
    readonly currentFlag: { readonly type: string }
  }
  readonly sectorFlags: readonly never[]
  /** In overall order. */
  readonly participants: readonly FIAWECParticipant[]
}

export interface FIAWECParticipant {
  readonly id: string
  readonly number: ProviderId | undefined
  readonly categoryId: ProviderId | undefined
  readonly position: number | null
  readonly positionInCategory: number | null
  readonly status: FIAWECCarStatus
  /** Retired, or did not start. */
  readonly isOut: boolean
  readonly hasSeenCheckeredFlag: boolean
  readonly completeLapsCount: number | null
  readonly bestTopSpeedKMH: number | null
  readonly pitStopCount: number
  readonly category: FIAWECCategory
  readonly team: { readonly id: string; readonly name: string | null }
  readonly car: { readonly id: string; readonly name: string | null }
  /** Who is at the wheel. */
  readonly driver: FIAWECDriver | null
  readonly drivers: readonly FIAWECDriver[]
  readonly firstParticipantGap: FIAWECGap
  readonly previousParticipantGap: FIAWECGap
  /** The three sectors of the lap that the car is on. */
  readonly lastCompletedSectors: readonly {
    readonly lapTime: number | null
    readonly state: FIAWECSectorStatus
  }[]
  readonly lastLap: FIAWECLap | null
  readonly bestLap: FIAWECLap | null
}

interface FIAWECCategory {
  readonly id: ProviderId | undefined
  readonly label: string
  readonly color: string
}

export interface FIAWECDriver {
  readonly id: string
  readonly shortName: string | null
  readonly firstName: string
  readonly lastName: string
  /** Two letters, or empty. */
  readonly countryShort: string
}

export interface FIAWECGap {
  readonly timeMilliseconds: number | null
  readonly lapDifference: number | null
}

export interface FIAWECLap {
  readonly timeMilliseconds: number | null
  readonly state: FIAWECSectorStatus
}

export interface FIAWECCarPosition {
  readonly participantNumber: ProviderId | undefined
  /** The x of the outline's plane, in spite of its name. */
  readonly longitude: number
  /** The y of that plane. */
  readonly latitude: number
  readonly isInPit: boolean
  readonly isRetired: boolean
  readonly isOfficialCar: boolean
  readonly participant: { readonly id: string; readonly category: Omit<FIAWECCategory, 'label'> }
}

export interface FIAWECRaceControlMessage {
  /** Not unique: the provider may send an item twice. */
  readonly id: ProviderId
  readonly text: string
  readonly backgroundColor: string
  readonly dayTime: string | null
  readonly lapNumber: number | null
  readonly kind: 'message' | 'event'
}

export interface FIAWECLapTimeSeries {
  readonly pid: ProviderId
  readonly carNumber: ProviderId | undefined
  readonly classId: ProviderId | undefined
  readonly classColor: string
  readonly driverShort: string | null
  readonly teamName: string | null
  readonly position: number | null
  readonly laps: readonly {
    readonly lapNumber: number
    readonly lapTimeMillis: number | null
    readonly isValid: boolean
    readonly state: FIAWECSectorStatus
  }[]
  /** Changes whenever `laps` does, and is never the same for two cars or sessions. */
  readonly lapsRevision: number
}

/** GeoJSON with the features "track", "sector-1", "sector-2" and "sector-3". */
export interface FIAWECTrackOutline {
  readonly type: 'FeatureCollection'
  readonly features: readonly {
    readonly type: 'Feature'
    readonly id: string
    readonly properties: Readonly<Record<string, number>>
    readonly geometry: {
      readonly type: 'LineString'
      readonly coordinates: readonly (readonly [x: number, y: number])[]
    }
  }[]
}
