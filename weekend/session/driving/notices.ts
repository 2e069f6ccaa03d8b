/*
 * Builds race control's notices as plain values, for scripts to hand to `announce`. The fixed ones
 * are made once, as the module loads, and shared between uses; the others are made per call from a
 * car, a place or a status. Nothing here reports or keeps state.
 */
import { CIRCUIT, MARSHAL_SECTORS, wrapToLap } from '../circuit.ts'
import type { Notice } from '../plan.ts'
import type { Car } from './car.ts'

/**
 * `trackFlag` and `remark` can be called above their declarations because function declarations
 * are hoisted; as arrow functions in constants they would fail at load.
 */
export const PIT_EXIT_OPEN = trackFlag('GREEN', 'GREEN LIGHT - PIT EXIT OPEN')
export const TRACK_CLEAR = trackFlag('CLEAR', 'TRACK CLEAR')
export const RED_FLAG = trackFlag('RED', 'RED FLAG')
export const CHEQUERED_FLAG = trackFlag('CHEQUERED', 'CHEQUERED FLAG')
export const RISK_OF_RAIN = remark('RISK OF RAIN FOR THIS SESSION IS 10%')

export function remark(Message: string): Notice {
  return { Category: 'Other', Message }
}

export function drsNotice(Status: 'ENABLED' | 'DISABLED'): Notice {
  return { Category: 'Drs', Status, Message: `DRS ${Status}` }
}

export function safetyCarNotice(
  Mode: 'SAFETY CAR' | 'VSC',
  Status: 'DEPLOYED' | 'IN THIS LAP' | 'ENDING',
): Notice {
  return { Category: 'SafetyCar', Mode, Status, Message: `${Mode} ${Status}` }
}

export function sectorFlag(Flag: 'YELLOW' | 'DOUBLE YELLOW' | 'CLEAR', metres: number): Notice {
  // Sectors count from 1, and `metres` may lie laps into the race, so it is wrapped first. At 3.5
  // laps the share is 0.5, which with 20 sectors would give sector 11.
  const Sector = Math.floor((wrapToLap(metres) / CIRCUIT.lengthMetres) * MARSHAL_SECTORS) + 1
  const Message = `${Flag} IN TRACK SECTOR ${Sector}`
  return { Category: 'Flag', Flag, Scope: 'Sector', Sector, Message }
}

export function driverFlag(Flag: string, car: Car, Message: string): Notice {
  return { Category: 'Flag', Flag, Scope: 'Driver', RacingNumber: car.driver.number, Message }
}

export function carNotice(car: Car, what: string): Notice {
  const RacingNumber = car.driver.number
  return { Category: 'CarEvent', RacingNumber, Message: `CAR ${nameOf(car)} ${what}` }
}

/** "8 (VAR)" */
export function nameOf({ driver }: Car): string {
  return `${driver.number} (${driver.tla})`
}

function trackFlag(Flag: string, Message: string): Notice {
  return { Category: 'Flag', Flag, Scope: 'Track', Message }
}
