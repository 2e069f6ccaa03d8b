/*
 * Dates each change of a car's lap count and files its lap times by lap number. The two work
 * across messages: the stored stamp later tells whether a time sent alone belongs to the lap just
 * counted or to the one under way. A count sent without a time repeats the car's previous time,
 * unless the car has left the pits since its last filed lap.
 */
import type { LiveTimingPatch } from '../patches.ts'
import type { LapTimeEntry, TimingData } from '../state.ts'
import {
  areLapsCounting,
  COUNT_TOLERANCE_MS,
  derivedPatch,
  type LineChange,
  NO_PATCHES,
} from './lineChange.ts'

export function deriveNumberOfLapsTs(line: LineChange): readonly LiveTimingPatch[] {
  const { patch, racingNumber, change, previousLine } = line
  const laps = change.NumberOfLaps
  if (laps === undefined || laps === previousLine?.NumberOfLaps) return NO_PATCHES
  const Lines = { [racingNumber]: { NumberOfLapsTs: patch.ts } }
  return [derivedPatch(patch, 'TimingData', { Lines })]
}

export function deriveLapTime(line: LineChange): readonly LiveTimingPatch[] {
  const { state, patch, racingNumber, change, previousLine } = line
  const sentValue = change.LastLapTime?.Value
  if (change.NumberOfLaps === undefined && sentValue === undefined) return NO_PATCHES
  if (!areLapsCounting(state) || change.PitOut === true) return NO_PATCHES

  // A missing count becomes Infinity, so a time sent alone is not mistaken for a lap taken back.
  const isTakenBack = (change.NumberOfLaps ?? Infinity) < (previousLine?.NumberOfLaps ?? 0)
  if (isTakenBack && sentValue === undefined) return NO_PATCHES

  // The feed doesn't send a time that equals the last one, nor any time for an out lap.
  const Value =
    sentValue ?? (hasPitOutAfterLastLap(line) ? undefined : previousLine?.LastLapTime?.Value)
  // An empty sent value stops here too, since `??` doesn't replace it with the previous time.
  if (!Value) return NO_PATCHES

  const SessionPart = (patch.data as TimingData).SessionPart ?? state.TimingData?.SessionPart
  const entry: LapTimeEntry = { ts: patch.ts, ...(SessionPart != null && { SessionPart }), Value }
  return [derivedPatch(patch, 'LapTimeSeries', { [racingNumber]: { [lapOfTime(line)]: entry } })]
}

/** A time that follows its count replaces the previous time, which the count alone has filed. */
function lapOfTime({ patch, change, previousLine, lapNumber }: LineChange): number {
  // Without a stamp the difference is Infinity, so the time goes to the lap under way.
  const sinceCountMs = patch.ts - (previousLine?.NumberOfLapsTs ?? -Infinity)
  const followsCount = change.NumberOfLaps === undefined && sinceCountMs <= COUNT_TOLERANCE_MS
  return followsCount ? lapNumber - 1 : lapNumber
}

function hasPitOutAfterLastLap({ state, racingNumber }: LineChange): boolean {
  const stops = Object.values(state.PitStopTimeCollection?.PitStops?.[racingNumber] ?? {})
  const laps = Object.values(state.LapTimeSeries?.[racingNumber] ?? {})
  // The zeros keep both maxima finite when there are no stops or laps.
  const lastPitOutTs = Math.max(0, ...stops.map((stop) => stop.PitOutTime ?? 0))
  return lastPitOutTs > Math.max(0, ...laps.map((lap) => lap.ts))
}
