import type { LiveTimingPatch } from '../patches.ts'
import type { F1LiveTimingState, PitStop, PitStopEntry } from '../state.ts'
import { derivedPatch, type LineChange, NO_PATCHES } from './lineChange.ts'

/** When a car entered and left the pit lane, and in which position. */
export function derivePitLaneTimes(line: LineChange): readonly LiveTimingPatch[] {
  const { state, patch, racingNumber, change, previousLine, lapNumber } = line
  if (change.InPit !== true && change.PitOut !== true) return NO_PATCHES
  if (state.SessionStatus?.Status !== 'Started') return NO_PATCHES

  const stopIndex = change.NumberOfPitStops ?? previousLine?.NumberOfPitStops ?? 0
  const position = previousLine?.Position
  const entries: PitStopEntry[] = []
  if (change.InPit === true) {
    entries.push({ LapNumber: lapNumber, InPitTime: patch.ts, InPitPosition: position })
  }
  if (change.PitOut === true && hasEntered(state, racingNumber, stopIndex)) {
    entries.push({ PitOutTime: patch.ts, PitOutPosition: position })
  }
  return entries.map((entry) => pitStopPatch(patch, racingNumber, stopIndex, entry))
}

/** Files the official times of a stop with the car's latest entry into the pit lane. */
export function derivePitStopDurations(
  state: F1LiveTimingState,
  patch: LiveTimingPatch,
  { RacingNumber, PitStopTime = '', PitLaneTime = '' }: PitStop,
): readonly LiveTimingPatch[] {
  if (!RacingNumber) return NO_PATCHES
  const line = state.TimingData?.Lines?.[RacingNumber]
  const stopIndex = line?.NumberOfPitStops ?? 0
  if (!line || !hasEntered(state, RacingNumber, stopIndex)) return NO_PATCHES

  const entry = {
    PitStopTime: Number.parseFloat(PitStopTime),
    PitLaneTime: Number.parseFloat(PitLaneTime),
  }
  return [pitStopPatch(patch, RacingNumber, stopIndex, entry)]
}

function hasEntered(state: F1LiveTimingState, racingNumber: string, stopIndex: number): boolean {
  return Boolean(state.PitStopTimeCollection?.PitStops?.[racingNumber]?.[stopIndex]?.InPitTime)
}

function pitStopPatch(
  source: LiveTimingPatch,
  racingNumber: string,
  stopIndex: number,
  entry: PitStopEntry,
): LiveTimingPatch {
  const PitStops = { [racingNumber]: { [stopIndex]: entry } }
  return derivedPatch(source, 'PitStopTimeCollection', { PitStops })
}
