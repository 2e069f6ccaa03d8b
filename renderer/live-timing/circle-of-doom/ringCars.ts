import { listEntries } from '../../../shared/liveTiming/feedList.ts'
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import type {
  F1LiveTimingState,
  SegmentGapDriverEntry,
  SegmentGapTimeSeries,
} from '../../../shared/liveTiming/state.ts'
import {
  isTakenChequered,
  isUnusableSegmentStatus,
} from '../../../shared/liveTiming/timingCodes.ts'
import { modulo } from '../../../shared/numbers.ts'
import { at, lerp } from '../../../shared/telemetry/series.ts'
import { getDriversInOrder, isOut } from '../../components/timing/classification.ts'
import { getLapKeys, type LapDivision, type ReferenceLap } from './referenceLap.ts'

export interface RingCar {
  readonly driverNumber: string
  readonly position: number
  readonly isInPit: boolean
  /** The mini-sector that the car is in, counted from 0 within the lap. */
  readonly segment: number
  /** When it entered that mini-sector. Unknown on the grid and in the pit lane. */
  readonly enteredTs?: number
  /** How long the mini-sector before took. */
  readonly previousMs?: number
  /** When it will leave, if the lookahead reaches that far. */
  readonly leavesTs?: number
}

/** A car that took this many times the reference time is expected to stay that slow. */
const SLOW_PACE = { from: 1.15, atMost: 3 }

/** The running cars, leader first. Outside a race, those in the pits are left out. */
export function getRingCars(
  state: F1LiveTimingState,
  division: LapDivision,
  ahead: readonly LiveTimingPatch[],
): RingCar[] {
  const isRace = state.SessionInfo?.Type === 'Race'
  const seriesAhead = ahead.flatMap(({ topic, data }) =>
    topic === 'SegmentGapTimeSeries' ? [data as SegmentGapTimeSeries] : [],
  )
  const keysByLap: string[][] = []
  const keysOf = (lap: number) => (keysByLap[lap] ??= getLapKeys(division, lap))

  function findLastCrossing(driverNumber: string, countedLaps: number) {
    // The count of laps can be a little ahead of the mini-sectors or behind them.
    for (let lap = countedLaps + 2; lap >= Math.max(0, countedLaps - 1); lap--) {
      const entryAt = (key = '') => state.SegmentGapTimeSeries?.[key]?.Drivers?.[driverNumber]
      const keys = keysOf(lap)
      const index = keys.findLastIndex(entryAt)
      if (index < 0) continue
      const nextKey = keys[index + 1] ?? keysOf(lap + 1)[0]
      return { entry: entryAt(keys[index]), segment: (index + 1) % keys.length, nextKey }
    }
    // Just after joining a session, only the colours of the car's mini-sectors tell where it is.
    const keys = keysOf(countedLaps + 1)
    const sectors = listEntries(state.TimingData?.Lines?.[driverNumber]?.Sectors)
    const passed = sectors.flatMap(({ Segments }) => listEntries(Segments))
    const segment = (passed.findLastIndex(({ Status }) => Status) + 1) % keys.length
    return { entry: undefined, segment, nextKey: keys[segment] }
  }

  return getDriversInOrder(state).flatMap((driverNumber, index) => {
    const line = state.TimingData?.Lines?.[driverNumber]
    const isInPit = Boolean(line?.InPit)
    if (isOut(line) || (isRace ? isTakenChequered(line?.Status ?? 0) : isInPit)) return []
    const { entry, segment, nextKey = '' } = findLastCrossing(driverNumber, line?.NumberOfLaps ?? 0)
    const next = seriesAhead.map((series) => series[nextKey]?.Drivers?.[driverNumber])
    return {
      driverNumber,
      position: index + 1,
      isInPit,
      segment,
      enteredTs: measuredTsOf(entry),
      previousMs: entry?.SegmentDelta,
      leavesTs: next.map(measuredTsOf).find((ts) => ts !== undefined),
    }
  })
}

/** How far through its mini-sector a car is at a feed time, from 0 to 1. It waits at the end. */
export function getSegmentShare(car: RingCar, { lapMs, phases }: ReferenceLap, ts: number): number {
  const { segment, enteredTs, leavesTs, previousMs = 0 } = car
  const referenceMsOf = (index: number) => lapMs * (at(phases, index + 1) - at(phases, index))
  const pace = previousMs / referenceMsOf(modulo(segment - 1, phases.length - 1))
  const expectedMs =
    referenceMsOf(segment) * (pace > SLOW_PACE.from ? Math.min(pace, SLOW_PACE.atMost) : 1)

  const fromTs = enteredTs ?? (leavesTs === undefined ? ts : leavesTs - referenceMsOf(segment))
  const toTs = leavesTs ?? fromTs + expectedMs
  return toTs > fromTs ? Math.max(0, Math.min(1, (ts - fromTs) / (toTs - fromTs))) : 1
}

export function getPhase({ phases }: ReferenceLap, segment: number, share: number): number {
  return lerp(at(phases, segment), at(phases, segment + 1), share)
}

/** The times of a car in the pit lane are estimates, as if it had stayed out. */
function measuredTsOf(entry: SegmentGapDriverEntry | undefined): number | undefined {
  return entry?.Segment && !isUnusableSegmentStatus(entry.Segment.Status) ? entry.ts : undefined
}
