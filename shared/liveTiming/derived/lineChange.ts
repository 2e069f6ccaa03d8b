import type { LiveTimingPatch } from '../patches.ts'
import type { F1LiveTimingState, LiveTimingTopic, TimingLine } from '../state.ts'

/** What one `TimingData` patch says about one car. */
export interface LineChange {
  /** As it is before the patch, and before anything derived from the patch. */
  readonly state: F1LiveTimingState
  readonly patch: LiveTimingPatch
  readonly racingNumber: string
  /** Only the fields that the patch carries. */
  readonly change: TimingLine
  readonly previousLine: TimingLine | undefined
  /** The lap that the change is filed under. */
  readonly lapNumber: number
}

/** A count and what it counts can come in separate messages, up to this far apart. */
export const COUNT_TOLERANCE_MS = 10_000

export const NO_PATCHES: readonly LiveTimingPatch[] = []

export function derivedPatch(
  source: LiveTimingPatch,
  topic: LiveTimingTopic,
  data: unknown,
): LiveTimingPatch {
  return { ts: source.ts, originalTs: source.originalTs, topic, data, generated: true }
}

/** Cars still finish their laps after the session has. */
export function areLapsCounting(state: F1LiveTimingState): boolean {
  const status = state.SessionStatus?.Status
  return status === 'Started' || status === 'Finished'
}

export function isRace(state: F1LiveTimingState): boolean {
  return state.SessionInfo?.Type === 'Race'
}
