import { invariant } from '../invariant.ts'
import { isRecord } from '../records.ts'
import type { FeedList } from './feedList.ts'
import { type SessionType, sessionTypeFromSessionInfo } from './sessionInfo.ts'
import type {
  CarData,
  CarDataEntry,
  CarDataFrame,
  Driver,
  DriverPitStops,
  F1LiveTimingState,
  TimingAppLine,
  TimingLine,
  TimingStatsLine,
} from './state.ts'
import { parseLapTime } from './timingValues.ts'

/** What an on-board window needs of the state. It holds the state's own objects. */
export interface DriverTimingCore {
  readonly driverNumber: string
  readonly timingData?: TimingLine
  readonly timingStats?: TimingStatsLine
  readonly timingAppData?: TimingAppLine
  readonly driver?: Driver
  readonly sessionPart?: number
  readonly noEntries?: FeedList<number>
  readonly sessionType?: SessionType
  readonly overallFastestLapTime?: string
  readonly pitStops?: DriverPitStops
}

export interface DriverTiming extends DriverTimingCore {
  readonly carData: readonly DriverCarDataFrame[]
}

export interface DriverCarDataFrame {
  readonly Utc: string
  readonly Car?: CarDataEntry
}

// Every on-board window slices the same frames.
const isReadableByFrame = new WeakMap<CarDataFrame, boolean>()

/** The timing lines by racing number. A line that is no record is skipped. */
export function getTimingLines(state: F1LiveTimingState): [string, TimingLine][] {
  return Object.entries(state.TimingData?.Lines ?? {}).filter(([, line]) => isRecord(line))
}

/** The best lap of the drivers who are still in the session, as the feed wrote it. */
export function getOverallFastestLapTime(state: F1LiveTimingState): string | undefined {
  let fastest: string | undefined
  let fastestSeconds = Infinity
  for (const [, line] of getTimingLines(state)) {
    const lapTime = line.BestLapTime?.Value
    if (line.KnockedOut || !lapTime) continue
    const seconds = parseLapTime(lapTime)
    if (seconds < fastestSeconds) [fastest, fastestSeconds] = [lapTime, seconds]
  }
  return fastest
}

/** Nothing until the driver is in the driver list and in all three timing topics. */
export function getDriverTimingCore(
  state: F1LiveTimingState,
  overallFastestLapTime: string | undefined,
  driverNumber: string,
): DriverTimingCore | undefined {
  const core = readDriver(state, overallFastestLapTime, driverNumber)
  return core.driver && core.timingData && core.timingAppData && core.timingStats ? core : undefined
}

/** Whether a state has all the topics that `getDriverTiming` reads. */
export function hasDriverTimingTopics(state: F1LiveTimingState): boolean {
  const { DriverList, TimingData, TimingAppData, TimingStats, CarData } = state
  return Boolean(
    DriverList && TimingData?.Lines && TimingAppData && TimingStats && CarData?.Entries,
  )
}

/** Fails when a topic is missing; a driver who is missing from a topic only leaves a field absent. */
export function getDriverTiming(
  state: F1LiveTimingState,
  overallFastestLapTime: string | undefined,
  driverNumber: string,
): DriverTiming {
  invariant(hasDriverTimingTopics(state), "The state lacks a topic of a driver's timing")
  const carData = (state.CarData?.Entries ?? []).map((frame) => frameOf(frame, driverNumber))
  return { ...readDriver(state, overallFastestLapTime, driverNumber), carData }
}

/** The driver's part of every frame whose time can be read. */
export function sliceDriverCarData(
  carData: CarData | undefined,
  driverNumber: string,
): DriverCarDataFrame[] {
  return (carData?.Entries ?? [])
    .filter((frame) => frame && hasReadableTime(frame))
    .map((frame) => frameOf(frame, driverNumber))
}

/** Whatever the state has of the driver so far. */
export function readDriver(
  state: F1LiveTimingState,
  overallFastestLapTime: string | undefined,
  driverNumber: string,
): DriverTimingCore {
  return {
    driverNumber,
    timingData: state.TimingData?.Lines?.[driverNumber],
    timingStats: state.TimingStats?.Lines?.[driverNumber],
    timingAppData: state.TimingAppData?.Lines?.[driverNumber],
    driver: state.DriverList?.[driverNumber],
    sessionPart: state.TimingData?.SessionPart,
    noEntries: state.TimingData?.NoEntries,
    sessionType: state.SessionInfo && sessionTypeFromSessionInfo(state.SessionInfo),
    overallFastestLapTime,
    pitStops: state.PitStopTimeCollection?.PitStops?.[driverNumber],
  }
}

function frameOf({ Utc, Cars }: CarDataFrame, driverNumber: string): DriverCarDataFrame {
  return { Utc, Car: Cars?.[driverNumber] }
}

function hasReadableTime(frame: CarDataFrame): boolean {
  const isReadable = isReadableByFrame.get(frame) ?? !Number.isNaN(Date.parse(frame.Utc))
  isReadableByFrame.set(frame, isReadable)
  return isReadable
}
