// The timing provider's records, as far as we read them. It may leave out any field, or send null.

import type { ProviderId } from '../../shared/fiawec/state.ts'
import { isRecord } from '../../shared/records.ts'

/**
 * Each field may be undefined or null, so readers need `??` or a check for both. This reaches one
 * level down; nested records are sparse through their own types.
 */
type Sparse<Fields> = { readonly [Name in keyof Fields]?: Fields[Name] | null }
type OfCar<Fields> = Sparse<Fields & { pid: ProviderId }>
/**
 * A list wrapped in an object, which `recordsOf` unwraps.
 */
type Page<Item> = Sparse<{ items: readonly Item[] }>

/**
 * It carries no series, which is why `findLiveSession` needs the bootstrap to learn it.
 */
export type GriiipLiveSession = Sparse<{ sid: ProviderId; currentViewersCount: number }>

/**
 * A session's whole state at one moment, which seeds a model at the start and after each
 * reconnect. Batches bring the changes in between.
 */
export type GriiipBootstrap = Sparse<{
  sessionInfo: GriiipSessionInfo
  sessionClock: GriiipSessionClock
  sessionLengthLimit: GriiipLengthLimit
  weather: GriiipWeather
  raceFlags: readonly GriiipFlag[]
  participants: readonly GriiipParticipant[]
  ranks: readonly GriiipRank[]
  gaps: readonly GriiipGap[]
  laps: readonly GriiipLap[]
  bestLaps: readonly GriiipLap[]
  sectors: readonly GriiipSector[]
  carLocations: readonly GriiipCarLocation[]
  runningStatuses: readonly GriiipRunningStatus[]
  latestSpeedTraps: readonly GriiipSpeedTrap[]
  /**
   * Nothing but the car's id is read from these.
   */
  pitIns: readonly OfCar<object>[]
  raceLogFirstPage: Page<GriiipRaceLogItem>
  carsGeoLocations: Page<GriiipTrackPosition>
  trackDetails: Sparse<{ trackMarks: readonly GriiipTrackMark[] }>
}>

/**
 * The shape of `view` depends on `channel`, and it may be a single record instead of a list.
 */
export type GriiipBatchItem = Sparse<{ channel: string; view: unknown }>

export type GriiipSessionInfo = Sparse<{
  sessionName: string
  eventName: string
  startTime: string
  isRaceSession: boolean
  isStarted: boolean
  hasSeenChequered: boolean
  preferOfficialRanking: boolean
  sessionClasses: readonly GriiipClass[]
  seriesId: number
}>
export type GriiipClass = Sparse<{ classId: ProviderId; className: string; classColor: string }>
export type GriiipSessionClock = Sparse<{ startTime: string }>
export type GriiipLengthLimit = Sparse<{ lapsLimit: number; timeLimitSeconds: number }>
export type GriiipFlag = Sparse<{ flag: string }>
export type GriiipWeather = Sparse<
  Record<'humidity' | 'temperature' | 'trackTemperature' | 'windSpeedKph' | 'pressure', number>
>

export type GriiipParticipant = OfCar<{
  carNumber: ProviderId
  classId: ProviderId
  teamName: string
  manufacturer: string
  /**
   * Refers to a driver's `externalDriverID`, not to `driverId`.
   */
  currentDriverId: ProviderId
  /**
   * This name and `lastname` are shown for the current driver in preference to the one in
   * `drivers`.
   */
  firstname: string
  lastname: string
  drivers: readonly GriiipDriver[]
}>
export type GriiipDriver = Sparse<{
  /**
   * Preferred as the id given to the application, with `externalDriverID` as the fallback.
   */
  driverId: ProviderId
  externalDriverID: ProviderId
  displayName: string
  threeLettersName: string
  countryCodeTwo: string
}>

/** `position` is the one within the car's class. */
export type GriiipRank = OfCar<{ overallPosition: number; position: number }>
/** Here `position` is the overall one. */
export type GriiipOfficialRank = OfCar<
  Record<'position' | `gapTo${'First' | 'Next'}${'Millis' | 'Laps'}`, number>
>
/**
 * Expands to four fields, from `gapToFirstMillis` to `gapToAheadLaps`. Official ranks say `Next`
 * where these say `Ahead`.
 */
export type GriiipGap = OfCar<Record<`gapTo${'First' | 'Ahead'}${'Millis' | 'Laps'}`, number>>

export type GriiipMarked = Sparse<{ isValid: boolean; color: string }>
export type GriiipLap = GriiipMarked & OfCar<{ lapNumber: number; lapTimeMillis: number }>
export type GriiipSector = GriiipMarked &
  OfCar<{ lapNumber: number; sectorNumber: number; sectorTimeMillis: number }>

export type GriiipCarLocation = OfCar<{ carLocation: string }>
export type GriiipRunningStatus = OfCar<{ status: string }>
export type GriiipSpeedTrap = OfCar<{ speed: number }>
/** `rd` is the relative distance along the lap. */
export type GriiipTrackPosition = OfCar<{ rd: number; lap: number }>

/**
 * One flat type for all kinds of entry, so which fields are filled depends on `type`.
 */
export type GriiipRaceLogItem = OfCar<{
  raceLogItemId: ProviderId
  type: string
  ts: string
  lapNumber: number
  carNumber: ProviderId
  text: string
  flag: string
  lapTimeMillis: number
  sky: string
  temperature: number
  trackTemperature: number
  previousDriverId: ProviderId
  newDriverId: ProviderId
}>

/**
 * Unlike the other records its fields are required, because the projector sorts and interpolates
 * them without checks, and a missing number would turn positions into NaN.
 */
export interface GriiipTrackPoint {
  /** From 0 to 1. */
  readonly relativeDistance: number
  readonly x: number
  readonly y: number
}
/**
 * The projector uses marks of type `TrackSector` as sector ends and reads a missing distance as 0.
 */
export type GriiipTrackMark = Sparse<{ markType: string; relativeDistance: number }>

/** The records of a page with `items`, of a list, or the one record; anything else is dropped. */
export function recordsOf<Item>(view: unknown): Item[] {
  const items = isRecord(view) && Array.isArray(view.items) ? view.items : view
  // Wrapping and flattening turns a single record into a list of one and leaves a list as it is,
  // while null becomes an empty list. The cast checks no fields, so `Item` is the caller's claim.
  return [items].flat().filter(isRecord) as Item[]
}
