import type { Compound } from '../plan.ts'

const COMPOUNDS: Readonly<Record<Compound, { grip: number; wearPerLap: number }>> = {
  SOFT: { grip: 1, wearPerLap: 0.0011 },
  MEDIUM: { grip: 0.995, wearPerLap: 0.0007 },
  HARD: { grip: 0.99, wearPerLap: 0.0005 },
}

/** Speed as a share of that on new soft tyres. */
export function tyrePace(compound: Compound, ageLaps: number): number {
  const { grip, wearPerLap } = COMPOUNDS[compound]
  return grip - wearPerLap * ageLaps
}
