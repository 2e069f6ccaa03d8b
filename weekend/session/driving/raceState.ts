import { CIRCUIT } from '../circuit.ts'
import type { Driver } from '../drivers.ts'
import type { Random } from '../random.ts'
import type { Car } from './car.ts'
import { drsNotice } from './notices.ts'
import { type Condition, Simulation } from './simulation.ts'

export const GRID_SLOT_METRES = 8

/** What race control, the stewards and the drivers of a race all know. */
export class Race extends Simulation {
  /** How the field has to drive. */
  regime: 'formation' | 'racing' | 'virtualSafetyCar' | 'safetyCar' | 'suspended' = 'formation'
  isDrsEnabled = false
  /** The cars that wait at the pit exit while the race is suspended, the first in front. */
  readonly queue: Car[] = []
  /** Time penalties that are still to be served. */
  readonly penaltiesMs = new Map<Car, number>()

  constructor(random: Random, grid: readonly Driver[]) {
    // The formation lap is still ahead.
    super('race', random, grid, (_, index) => gridSlot(index) - CIRCUIT.lengthMetres)
  }

  get runners(): Car[] {
    return this.cars.filter((car) => !car.isOut)
  }

  get leader(): Car {
    return this.cars.reduce((best, car) => (car.metres > best.metres ? car : best))
  }

  /** Holds once the leader has done `laps`, which may be a fraction. */
  leaderHasDone(laps: number): Condition {
    const metres = laps * CIRCUIT.lengthMetres
    return () => this.cars.some((car) => car.metres >= metres)
  }

  setDrs(isEnabled: boolean): void {
    this.isDrsEnabled = isEnabled
    this.announce(drsNotice(isEnabled ? 'ENABLED' : 'DISABLED'))
  }
}

export function gridSlot(index: number): number {
  return -(index + 1) * GRID_SLOT_METRES
}
