import type { Stint } from '../../../../shared/liveTiming/state.ts'
import { isUsedSet, TyreCompound } from '../../../components/timing/tyreCompounds.ts'

export interface StintBar {
  /** Stints count from 1. */
  readonly number: number
  /** The laps that the car had done before the stint. */
  readonly fromLap: number
  readonly laps: number
  readonly compound: string
  readonly isUsed: boolean
}

/** Lays the stints that count end to end. An earlier stint without a lap takes no room and has no bar. */
export function getStintBars(stints: readonly Stint[]): StintBar[] {
  const bars: StintBar[] = []
  let fromLap = 0
  for (const [index, stint] of stints.entries()) {
    const laps = Math.max((stint.TotalLaps ?? 0) - (stint.StartLaps ?? 0), 0)
    if (laps === 0 && index < stints.length - 1) continue
    const compound = stint.Compound || TyreCompound.PENDING
    bars.push({ number: bars.length + 1, fromLap, laps, compound, isUsed: isUsedSet(stint) })
    fromLap += laps
  }
  return bars
}
