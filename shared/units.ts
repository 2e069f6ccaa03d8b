/*
 * Turns metric speeds and temperatures into the user's units for display.
 */
import type { Units } from './config/enumerations.ts'

export const KILOMETRES_PER_MILE = 1.60934

export function convertSpeed(kph: number, units: Units): number {
  return units === 'metric' ? kph : kph / KILOMETRES_PER_MILE
}

export function speedUnit(units: Units): string {
  return units === 'metric' ? 'km/h' : 'mph'
}

export function formatTemperature(celsius: number | string, units: Units): string {
  const degrees = Number.parseFloat(String(celsius))
  // British units mix both systems: speeds are in mph, but temperatures stay in Celsius. Otherwise
  // 20 becomes 9 * 20 / 5 + 32, "68.0 °F".
  const isCelsius = units === 'metric' || units === 'british'
  return isCelsius ? `${degrees.toFixed(1)} °C` : `${((9 * degrees) / 5 + 32).toFixed(1)} °F`
}
