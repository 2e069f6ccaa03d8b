import type { Theme } from '@mui/material/styles'
import type { Units } from '../../../shared/config/enumerations.ts'
import { formatGear } from '../../../shared/liveTiming/carChannels.ts'
import { convertSpeed, speedUnit } from '../../../shared/units.ts'

/** A change as it is shown, and the rounded number that the text stands for. */
export interface SignedValue {
  readonly text: string
  readonly value: number
}

export const NO_DATA = 'no data'

const METRES_PER_FOOT = 0.3048
const METRES_PER_MILE = 1609.344

export function distanceUnitLabel(units: Units): string {
  return units === 'imperial' ? 'ft' : 'm'
}

export function toDisplayDistance(metres: number, units: Units): number {
  return units === 'imperial' ? metres / METRES_PER_FOOT : metres
}

/** Returns the same array when there is nothing to convert. */
export function toDisplaySpeeds(speeds: Float64Array, units: Units): Float64Array {
  return units === 'metric' ? speeds : speeds.map((kph) => convertSpeed(kph, units))
}

export function formatSpeed(kph: number, units: Units): string {
  return `${roundTo(convertSpeed(kph, units))} ${speedUnit(units)}`
}

export function formatDistance(metres: number, units: Units): string {
  return `${roundTo(toDisplayDistance(metres, units))} ${distanceUnitLabel(units)}`
}

export function formatLapDistance(metres: number, units: Units): string {
  return units === 'imperial'
    ? `${(metres / METRES_PER_MILE).toFixed(1)} mi`
    : `${(metres / 1000).toFixed(1)} km`
}

/** "1:23.5", for a lap whose time we measured ourselves. */
export function formatTenthsLapTime(ms: number): string {
  const tenths = Math.round(ms / 100)
  const seconds = ((tenths % 600) / 10).toFixed(1)
  return `${Math.floor(tenths / 600)}:${seconds.padStart(4, '0')}`
}

/** Rounds halves away from zero, and never returns a negative zero. */
export function roundTo(value: number, decimals = 0): number {
  const factor = 10 ** decimals
  return (Math.sign(value) * Math.round(Math.abs(value) * factor)) / factor + 0
}

export function signedValue(unrounded: number, decimals = 0): SignedValue {
  const value = roundTo(unrounded, decimals)
  return { text: `${value > 0 ? '+' : ''}${value.toFixed(decimals)}`, value }
}

/** The change from `a` to `b` after both were rounded, so that it matches the two figures shown. */
export function valueDelta(a: number, b: number, decimals = 0): SignedValue {
  return signedValue(roundTo(b, decimals) - roundTo(a, decimals), decimals)
}

export function speedDelta(referenceKph: number, comparisonKph: number, units: Units) {
  return valueDelta(convertSpeed(referenceKph, units), convertSpeed(comparisonKph, units))
}

/** `sense` says which direction is good. A change of zero has no colour. */
export function deltaColour({ palette }: Theme, { value }: SignedValue, sense: 'higher' | 'lower') {
  if (value === 0) return undefined
  return value > 0 === (sense === 'higher') ? palette.success.main : palette.error.main
}

export function unitSuffix(unit: string): string {
  return unit === '' || unit === '%' ? unit : ` ${unit}`
}

export function gearLabel(value: number): string {
  return formatGear(value < 1 ? 0 : Math.round(value))
}

export function ordinalGear(gear: number): string {
  return `${gear}${['st', 'nd', 'rd'][gear - 1] ?? 'th'} gear`
}
