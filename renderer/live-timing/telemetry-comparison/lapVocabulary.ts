import type { NeutralisationKind } from '../../../shared/liveTiming/neutralisation.ts'
import type { LapTyre } from '../../components/timing/tyreAtLap.ts'

export type Side = 'reference' | 'comparison'
export type BySide<Value> = Readonly<Record<Side, Value>>

/** The order in which legends, tables and pickers list the two laps. */
export const SIDES: readonly Side[] = ['comparison', 'reference']
export const OTHER_SIDE: BySide<Side> = { reference: 'comparison', comparison: 'reference' }

/** How a side chooses its lap. Only the reference side can take the "same" lap as the other. */
export type LapMode = 'fixed' | 'current' | 'same'

export type LapChoice =
  | { readonly mode: 'fixed'; readonly lap: number }
  | { readonly mode: 'current' | 'same' }

export type PitLapKind = 'in' | 'out'

/** A lap that a driver can be compared on. */
export interface LapOption {
  /** The engine's number, by which laps are stored and queried. */
  readonly lap: number
  /** The number that the user sees, and under which the timing topics file the lap. */
  readonly displayLap: number
  /** As the feed published it. */
  readonly lapTime?: string
  readonly neutralisation?: NeutralisationKind
  readonly pit?: PitLapKind
}

/** What the view is told about one of its two laps. */
export interface ComparisonSide {
  readonly driverNumber: string
  readonly label: string
  readonly color: string
  /** The display lap number. */
  readonly lap?: number
  readonly lapTime?: string
  readonly tyre?: LapTyre
  readonly pit?: PitLapKind
  /** When the car turned into the pit lane, counted from the start of the lap. */
  readonly pitInElapsedMs?: number
}

/** When a side that follows the current lap moves on to the lap in progress. */
export type CurrentLapSwitch = (typeof CURRENT_LAP_SWITCH_POINTS)[number]

export const CURRENT_LAP_SWITCH_POINTS = ['start', 'corners', 'shape'] as const

export const CURRENT_LAP_SWITCH_LABELS: Readonly<Record<CurrentLapSwitch, string>> = {
  start: 'As soon as it starts',
  corners: 'After a few corners',
  shape: 'After about a sector',
}

/** Shares of the duration of the lap before. */
export const CURRENT_LAP_SWITCH_FRACTIONS: Readonly<Record<CurrentLapSwitch, number>> = {
  start: 0,
  corners: 0.15,
  shape: 0.3,
}

export function toCurrentLapSwitch(stored: unknown): CurrentLapSwitch {
  return CURRENT_LAP_SWITCH_POINTS.find((point) => point === stored) ?? 'corners'
}

export function bySide<Value>(build: (side: Side) => Value): BySide<Value> {
  return { reference: build('reference'), comparison: build('comparison') }
}

/** "VER", or "VER L12" when the other lap is the same driver's. */
export function sideLabel(side: ComparisonSide, otherSide: ComparisonSide): string {
  const needsLap = side.driverNumber === otherSide.driverNumber && side.lap !== undefined
  return needsLap ? `${side.label} L${side.lap}` : side.label
}
