/*
 * Tells from one lap's speed, throttle, brake and gear bins whether it took the circuit's turns
 * flat out, with a lift or on the brake. The alignment turns a marker's circuit fraction into a
 * place on the lap, and the lowest throttle and highest brake in the stretch around it decide the
 * effort. `cornerReadings` first turns away displaced laps, then hands over to
 * `classifyCornerEfforts`. A turn that fails the range checks is left out, so the result can be
 * shorter than the marker list.
 */
import { modulo } from '../numbers.ts'
import type { CornerEffort, CornerMarker } from './circuitCorners.ts'
import { lowestGear, MIN_CORNER_BINS, ringSlice } from './detectCorners.ts'
import {
  type AlignedCircuit,
  type AlignmentVerdict,
  type CircuitAlignment,
  lapFraction,
} from './lapAlignment.ts'
import type { ResampledTrace } from './lapComparison.ts'
import { FULL_LAP_COVERAGE } from './lapTrace.ts'
import { isBrakeOn } from './signals.ts'

const READ_BEFORE_METRES = 120
const READ_AFTER_METRES = 60
const FLAT_THROTTLE = 90

export const cornerEffortLabels = {
  flat: { label: 'Flat out', hint: 'throttle never comes off', verb: 'Flat' },
  lift: { label: 'Lift', hint: 'off the throttle, no brake', verb: 'Lifted' },
  braked: { label: 'Braked', hint: 'on the brake', verb: 'Braked' },
} as const satisfies Record<CornerEffort, unknown>

/** How one lap took one of the circuit's turns. */
export interface CornerReading {
  readonly marker: CornerMarker
  readonly driverNumber: string
  readonly effort: CornerEffort
  readonly entryFraction: number
  /** Below `entryFraction` when the stretch wraps round the line. */
  readonly exitFraction: number
  readonly minSpeed: number
  readonly minGear: number
  readonly minThrottle: number
  readonly maxBrake: number
}

/** A lap whose corners don't lie on the circuit's turns has no readings. */
export function cornerReadings(
  lap: ResampledTrace,
  circuit: AlignedCircuit | undefined,
  verdict: AlignmentVerdict,
  coverage = 1,
  alignment = circuit?.alignment,
  floorFraction = 0,
): CornerReading[] {
  if (!circuit || !alignment || verdict === 'displaced') return []
  return classifyCornerEfforts(lap, circuit.markers, alignment, coverage, floorFraction)
}

/** Reads every turn that lies wholly between `floorFraction` and `coverage`. */
export function classifyCornerEfforts(
  lap: ResampledTrace,
  markers: readonly CornerMarker[],
  alignment: CircuitAlignment,
  coverage = 1,
  floorFraction = 0,
): CornerReading[] {
  const { speed, throttle, brake, gear } = lap.values
  if (!speed || speed.length < MIN_CORNER_BINS) return []
  const { lapMetres, scale = 1 } = alignment
  const isWhole = coverage >= FULL_LAP_COVERAGE
  // A turn's stretch ends half-way to its neighbour, so that it doesn't take over the other's braking.
  const reach = (gap: number, metres: number) =>
    Math.min(modulo(gap, 1) / 2, metres / lapMetres) * scale

  return markers.flatMap((marker, index) => {
    const previous = markers.at(index - 1) ?? marker
    const next = markers[(index + 1) % markers.length] ?? marker
    const centre = lapFraction(marker.fraction, alignment)
    const entry = centre - reach(marker.fraction - previous.fraction, READ_BEFORE_METRES)
    const exit = centre + reach(next.fraction - marker.fraction, READ_AFTER_METRES)
    const isDriven = isWhole || (entry >= 0 && exit <= coverage)
    // With a scale above 1, a turn can lie past the end of the lap, hence `centre > 1`. A floor of
    // 0 skips the last test; otherwise a whole lap would lose a turn whose stretch starts before
    // the line, as its entry is negative.
    if (centre > 1 || !isDriven || (floorFraction > 0 && entry < floorFraction)) return []

    // Not wrapped yet: with 501 bins, an entry of -0.01 gives bin -5. `ringSlice` takes its length
    // from `to - from` and wraps each bin itself.
    const from = Math.round(entry * (speed.length - 1))
    const to = Math.round(exit * (speed.length - 1))
    // A missing throttle or brake signal gives an empty slice, which leaves 100 and 0.
    const minThrottle = Math.min(100, ...ringSlice(throttle, from, to))
    const maxBrake = Math.max(0, ...ringSlice(brake, from, to))
    return {
      marker,
      driverNumber: lap.driverNumber,
      effort: effortOf(minThrottle, maxBrake),
      entryFraction: modulo(entry, 1),
      exitFraction: modulo(exit, 1),
      minSpeed: Math.min(...ringSlice(speed, from, to)),
      minGear: lowestGear(ringSlice(gear, from, to)),
      minThrottle,
      maxBrake,
    }
  })
}

function effortOf(minThrottle: number, maxBrake: number): CornerEffort {
  // The brake is tested first, since a braked turn usually has a low throttle too and would pass
  // for a lift.
  if (isBrakeOn(maxBrake)) return 'braked'
  return minThrottle < FLAT_THROTTLE ? 'lift' : 'flat'
}
