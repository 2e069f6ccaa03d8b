import { listEntries } from './feedList.ts'
import { SessionType, sessionTypeFromSessionInfo } from './sessionInfo.ts'
import type { F1LiveTimingState, Stint, TimingAppLine, TimingLine } from './state.ts'

/** The fields of a `DriverTimingCore` that decide which stints count. */
interface StintSource {
  readonly timingAppData?: TimingAppLine
  readonly timingData?: TimingLine
  readonly sessionType?: SessionType
}

// The same stints give the same list, so that memoised cells and cards don't render again.
const listsByStints = new WeakMap<object, { all: readonly Stint[]; driven: readonly Stint[] }>()
const NO_STINTS = {}

/**
 * The stints that count, oldest first. Read tyres through this, never from `Stints` itself.
 *
 * In a race the feed can list a set that is never fitted. Until the car's first stop, a later stint
 * without laps of its own is such a set. After a stop it may be the real one on its out-lap.
 */
export function countedStints(source: StintSource): readonly Stint[] {
  const { timingAppData, timingData, sessionType } = source
  const stints = timingAppData?.Stints ?? NO_STINTS
  let lists = listsByStints.get(stints)
  if (!lists) {
    const all = listEntries<Stint>(stints)
    lists = { all, driven: all.filter((stint, index) => index === 0 || hasOwnLaps(stint)) }
    listsByStints.set(stints, lists)
  }
  const isRace = sessionType === SessionType.RACE || sessionType === SessionType.SPRINT_RACE
  return isRace && !timingData?.NumberOfPitStops ? lists.driven : lists.all
}

/** `countedStints` from a state with `TimingAppData`, `TimingData` and `SessionInfo`. */
export function countedStintsOf(state: F1LiveTimingState, driverNumber: string): readonly Stint[] {
  return countedStints({
    timingAppData: state.TimingAppData?.Lines?.[driverNumber],
    timingData: state.TimingData?.Lines?.[driverNumber],
    sessionType: state.SessionInfo && sessionTypeFromSessionInfo(state.SessionInfo),
  })
}

function hasOwnLaps({ TotalLaps, StartLaps }: Stint): boolean {
  return TotalLaps !== StartLaps
}
