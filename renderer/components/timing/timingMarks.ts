// What the table and the cards read from a driver's lines for their pills.

import type {
  RankedValue,
  Stint,
  TimingLine,
  TimingStatsLine,
  TimingValue,
} from '../../../shared/liveTiming/state.ts'
import { formatLapTime, parseLapTime } from '../../../shared/liveTiming/timingValues.ts'

export const SECTOR_INDEXES = [0, 1, 2] as const

export function readTimingValue(timed: TimingValue | undefined) {
  return {
    value: timed?.Value,
    personalFastest: timed?.PersonalFastest,
    overallFastest: timed?.OverallFastest,
  }
}

export function readSectorTime(sector: TimingValue | undefined) {
  // `describeTimingValue` takes the last mark that holds, and `notImproved` is last in its list,
  // so it may be set only when both best flags are off.
  const notImproved = !sector?.PersonalFastest && !sector?.OverallFastest
  return { ...readTimingValue(sector), notImproved }
}

export function readBest(best: RankedValue | undefined) {
  // A ranked best is the driver's own best by definition; first place also makes it the overall
  // one, which then wins the colour.
  return { value: best?.Value, personalFastest: true, overallFastest: best?.Position === 1 }
}

export function readLastLap(line: TimingLine | undefined) {
  return {
    ...readTimingValue(line?.LastLapTime),
    inPit: line?.InPit,
    pitOut: line?.PitOut,
    stopped: line?.Stopped,
    retired: line?.Retired,
    knockedOut: line?.KnockedOut,
  }
}

export function readBestLap(line: TimingLine | undefined, overallFastestLapTime?: string) {
  const value = line?.BestLapTime?.Value
  // The times are compared as text. Without the `Boolean` check, a missing lap would equal a
  // missing overall best and be marked as fastest.
  return { value, overallFastest: Boolean(value) && value === overallFastestLapTime }
}

/** Practice, races and qualifying each keep their gaps in a place of their own. */
export function readGap(line: TimingLine | undefined, sessionPart?: number) {
  const ofPart = gapsOfPart(line, sessionPart)?.TimeDiffToFastest
  // `??` skips only null and undefined, so an empty string on the line is kept and hides the later
  // sources.
  return { value: line?.TimeDiffToFastest ?? line?.GapToLeader ?? ofPart }
}

export function readInterval(line: TimingLine | undefined, sessionPart?: number) {
  // The key here has a small "to", unlike `TimeDiffToPositionAhead` on the line itself.
  const ofPart = gapsOfPart(line, sessionPart)?.TimeDifftoPositionAhead
  return {
    value: line?.TimeDiffToPositionAhead ?? line?.IntervalToPositionAhead?.Value ?? ofPart,
    catching: line?.IntervalToPositionAhead?.Catching,
  }
}

/** The sum of the three best sectors, once there are three. */
export function getTheoreticalBestLap(stats: TimingStatsLine | undefined): string | undefined {
  const sectors = SECTOR_INDEXES.map((index) =>
    parseLapTime(stats?.BestSectors?.[index]?.Value ?? ''),
  )
  // Both 0 and NaN are falsy, so one missing or unreadable sector gives no lap at all rather than
  // a sum that is too short.
  if (!sectors.every(Boolean)) return undefined
  return formatLapTime(sectors.reduce((sum, seconds) => sum + seconds))
}

/** `stints` are those that count. */
export function getPitStopCount(line: TimingLine | undefined, stints: readonly Stint[]): number {
  // Without the feed's count, each stint after the first stands for a stop: three stints give 2,
  // and an empty list gives 0 rather than -1.
  return line?.NumberOfPitStops ?? Math.max(stints.length - 1, 0)
}

function gapsOfPart(line: TimingLine | undefined, sessionPart: number | undefined) {
  // Parts count from 1 and `Stats` from 0, so part 2 reads `Stats[1]`.
  return sessionPart === undefined ? undefined : line?.Stats?.[sessionPart - 1]
}
