import type { LiveTimingPatch } from '../patches.ts'
import type { DriverPitStops, F1LiveTimingState, PitStop } from '../state.ts'
import { COUNT_TOLERANCE_MS, derivedPatch, type LineChange, NO_PATCHES } from './lineChange.ts'

/**
 * When a car entered and left the pit lane, and in which position. `NumberOfPitStops` can come a
 * few seconds before `InPit`, with it, or just after it.
 */
export function derivePitLaneTimes(line: LineChange): readonly LiveTimingPatch[] {
  const { state, patch, racingNumber, change, previousLine, lapNumber } = line
  const hasCount = change.NumberOfPitStops !== undefined
  if (change.InPit !== true && change.PitOut !== true && !hasCount) return NO_PATCHES
  if (state.SessionStatus?.Status !== 'Started') return NO_PATCHES

  const stops = state.PitStopTimeCollection?.PitStops?.[racingNumber] ?? {}
  const count = change.NumberOfPitStops ?? previousLine?.NumberOfPitStops ?? 0
  const position = previousLine?.Position
  if (change.InPit === true) {
    const entry = { LapNumber: lapNumber, InPitTime: patch.ts, InPitPosition: position }
    return [pitStopPatch(patch, racingNumber, { [findFreeIndex(line, stops, count)]: entry })]
  }

  const index = latestIndex(stops)
  const stop = stops[index]
  if (!stop?.InPitTime || stop.PitOutTime) return NO_PATCHES
  if (change.PitOut === true && index >= count) {
    const exit = { PitOutTime: patch.ts, PitOutPosition: position }
    return [pitStopPatch(patch, racingNumber, { [index]: exit })]
  }
  // A count that follows its entry gives that entry its number.
  if (index >= count || patch.ts - stop.InPitTime > COUNT_TOLERANCE_MS) return NO_PATCHES
  return [pitStopPatch(patch, racingNumber, { [count]: { ...stop }, _deleted: [String(index)] })]
}

/** Files the official times of a stop with the car's latest entry into the pit lane. */
export function derivePitStopDurations(
  state: F1LiveTimingState,
  patch: LiveTimingPatch,
  change: PitStop,
): readonly LiveTimingPatch[] {
  // The feed leaves out what equals the message before, even the racing number.
  const { RacingNumber, PitStopTime = '', PitLaneTime = '' } = { ...state.PitStop, ...change }
  if (!RacingNumber) return NO_PATCHES
  const line = state.TimingData?.Lines?.[RacingNumber]
  const index = latestIndex(state.PitStopTimeCollection?.PitStops?.[RacingNumber] ?? {})
  if (!line || index < (line.NumberOfPitStops ?? 0)) return NO_PATCHES

  const entry = {
    PitStopTime: Number.parseFloat(PitStopTime),
    PitLaneTime: Number.parseFloat(PitLaneTime),
  }
  return [pitStopPatch(patch, RacingNumber, { [index]: entry })]
}

/** Skips the stops that are over. One may lack its exit, if the car left while the session was halted. */
function findFreeIndex({ previousLine }: LineChange, stops: DriverPitStops, count: number): number {
  let index = count
  while (stops[index]?.PitOutTime || (stops[index] && previousLine?.InPit === false)) index++
  return index
}

/** Returns -1 for a car without stops. */
function latestIndex(stops: DriverPitStops): number {
  return Math.max(-1, ...Object.keys(stops).map(Number))
}

function pitStopPatch(
  source: LiveTimingPatch,
  racingNumber: string,
  change: object,
): LiveTimingPatch {
  const PitStops = { [racingNumber]: change }
  return derivedPatch(source, 'PitStopTimeCollection', { PitStops })
}
