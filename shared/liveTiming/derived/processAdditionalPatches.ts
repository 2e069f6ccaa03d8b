import type { LiveTimingPatch } from '../patches.ts'
import type { F1LiveTimingState, PitStop, TimingData, TimingLine } from '../state.ts'
import { deriveLapTime, deriveNumberOfLapsTs } from './lapTimes.ts'
import { isRace, type LineChange, NO_PATCHES } from './lineChange.ts'
import { derivePitLaneTimes, derivePitStopDurations } from './pitStops.ts'
import { deriveSegmentGap } from './segmentGaps.ts'
import { evictFromSegmentDeltaFIFO } from './segmentPace.ts'

const LINE_DERIVATIONS = [
  deriveNumberOfLapsTs,
  evictFromSegmentDeltaFIFO,
  derivePitLaneTimes,
  deriveSegmentGap,
  deriveLapTime,
]

/**
 * The feed tells how things stand, not how they came about. These patches keep the history: they
 * are worked out from `state` as it is before `patch`, and applied ahead of it. Never throws.
 */
export function processAdditionalPatches(
  state: F1LiveTimingState,
  patch: LiveTimingPatch,
): readonly LiveTimingPatch[] {
  const isSource = patch.topic === 'TimingData' || patch.topic === 'PitStop'
  if (!isSource || patch.generated || !patch.data) return NO_PATCHES
  try {
    if (patch.topic === 'TimingData') return deriveFromLines(state, patch, patch.data as TimingData)
    return derivePitStopDurations(state, patch, patch.data as PitStop)
  } catch (error) {
    console.error('processAdditionalPatches error', error)
  }
  return NO_PATCHES
}

function deriveFromLines(state: F1LiveTimingState, patch: LiveTimingPatch, { Lines }: TimingData) {
  let derived = NO_PATCHES
  for (const racingNumber in Lines) {
    const change = Lines[racingNumber]
    if (!change) continue
    try {
      derived = joined(derived, deriveDriverPatches(state, patch, racingNumber, change))
    } catch (error) {
      console.error(
        `processAdditionalPatches: failed to derive patches for driver ${racingNumber}`,
        error,
      )
    }
  }
  return derived
}

function deriveDriverPatches(
  state: F1LiveTimingState,
  patch: LiveTimingPatch,
  racingNumber: string,
  change: TimingLine,
) {
  const previousLine = state.TimingData?.Lines?.[racingNumber]
  const lapCount = change.NumberOfLaps ?? (previousLine?.NumberOfLaps ?? 0) + 1
  // Outside races the count includes the lap under way.
  const lapNumber = isRace(state) ? lapCount : lapCount - 1
  const line: LineChange = { state, patch, racingNumber, change, previousLine, lapNumber }

  let derived = NO_PATCHES
  for (const derive of LINE_DERIVATIONS) derived = joined(derived, derive(line))
  return derived
}

/** Nearly always one of the two is empty, and then nothing is allocated. */
function joined(first: readonly LiveTimingPatch[], second: readonly LiveTimingPatch[]) {
  if (second.length === 0) return first
  return first.length === 0 ? second : [...first, ...second]
}
