import type { Stint } from '../../../shared/liveTiming/state.ts'
import { isUsedSet, TyreCompound, tyreCompoundNames } from './tyreCompounds.ts'

export interface LapTyre {
  readonly compound: string
  /** The laps on the set at the end of that lap, those of earlier stints included. */
  readonly age: number
  readonly lapsBeforeStint: number
  readonly fresh: boolean
}

/**
 * The tyre on which a display lap was driven. `startsStint` says that the lap follows a stop: the
 * feed announces the new set late, and until then the lap must not show the old one. `stints` are
 * those of `countedStints`.
 */
export function tyreAtLap(
  stints: readonly Stint[],
  lap: number,
  startsStint = false,
): LapTyre | undefined {
  if (lap < 1) return undefined
  let firstLap = 1
  for (const [index, stint] of stints.entries()) {
    const { Compound: compound, StartLaps: lapsBeforeStint = 0, TotalLaps = 0 } = stint
    const countedLaps = Math.max(TotalLaps - lapsBeforeStint, 0)
    const lapOfStint = lap - firstLap + 1
    if (lapOfStint > countedLaps) {
      firstLap += countedLaps
      if (index < stints.length - 1) continue
      if (startsStint && lapOfStint > 1) return undefined
    }
    if (!compound || compound === TyreCompound.UNKNOWN) return undefined
    return {
      compound,
      age: lapsBeforeStint + lapOfStint,
      lapsBeforeStint,
      fresh: !isUsedSet(stint),
    }
  }
  return undefined
}

/** "Lap 4 of the stint on scrubbed soft tyres, 7 laps on the set." */
export function describeLapTyre({ compound, age, lapsBeforeStint, fresh }: LapTyre): string {
  const name = tyreCompoundNames[compound] ?? compound.toLowerCase()
  const stint = `Lap ${age - lapsBeforeStint} of the stint on ${fresh ? 'new' : 'scrubbed'} ${name} tyres`
  return lapsBeforeStint > 0 ? `${stint}, ${age} laps on the set.` : `${stint}.`
}
