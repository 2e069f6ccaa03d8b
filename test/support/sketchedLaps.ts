/*
 * Builds synthetic laps by simulation: a speed profile with a dip at each apex is driven in short
 * time steps, and the places reached give the speeds and timestamps of an engine-style answer. The
 * second function turns that same answer into a trace. Both share the constants and defaults, so a
 * lap without options fits the exported geometry.
 */
import { invariant } from '../../shared/invariant.ts'
import type { CircuitGeometry } from '../../shared/telemetry/circuitCorners.ts'
import type { LapTrace } from '../../shared/telemetry/lapTrace.ts'
import { buildLapTraceFromSamples } from '../../shared/telemetry/lapTrace.ts'
import type { LapRecord, LapTraceResult } from '../../shared/telemetry/queries.ts'
import { at, last, lerp } from '../../shared/telemetry/series.ts'

// Laps of a made-up circuit, in the form in which the engine answers for them.

export interface LapSketch {
  readonly driverNumber?: string
  readonly lap?: number
  /** Where the slowest points lie, in metres from the line. */
  readonly apexes?: readonly number[]
  readonly apexKph?: number
  /** How far the car has come, for a lap that is still running. */
  readonly upToMetres?: number
  /** Without it, the lap has only its speed to tell the distance. */
  readonly isOnTrack?: boolean
}

export const SKETCH_LAP_METRES = 4800
export const SKETCH_APEXES = [600, 1450, 2150, 3300, 4100]

const TOP_KPH = 290
const CORNER_REACH_METRES = 220
const SAMPLE_MS = 250
const START_TS = 731_000

/**
 * The fractions come from the default apexes, e.g. 600 / 4800 = 0.125, so a sketch with apexes of
 * its own doesn't match these markers.
 */
export const SKETCH_GEOMETRY: CircuitGeometry = {
  lapMetres: SKETCH_LAP_METRES,
  sectors: [],
  markers: SKETCH_APEXES.map((metres, index) => ({
    number: index + 1,
    label: String(index + 1),
    fraction: metres / SKETCH_LAP_METRES,
  })),
}

export function sketchLapAnswer(sketch: LapSketch = {}): LapTraceResult & { bounds: LapRecord } {
  const { driverNumber = '44', lap = 7, apexes = SKETCH_APEXES, apexKph = 95 } = sketch
  const { upToMetres = SKETCH_LAP_METRES, isOnTrack = true } = sketch
  // Distance counts both ways round the lap, so an apex at 4750 m also slows the car at 50 m. 110
  // m from an apex is half the reach, about 192.5 km/h. Without apexes the minimum is Infinity and
  // the car runs at top speed.
  function speedAt(metres: number): number {
    const gaps = apexes.map((apex) => Math.abs(metres - apex))
    const gap = Math.min(...gaps.map((one) => Math.min(one, SKETCH_LAP_METRES - one)))
    // The ripple keeps the straights from looking like frozen data.
    return lerp(apexKph, TOP_KPH, Math.min(1, gap / CORNER_REACH_METRES)) + Math.sin(metres) / 100
  }

  const places = [0]
  // The push runs after the body, so it stores the new place, and the last one is exactly
  // `upToMetres`. Speeds must stay positive, or the loop doesn't end.
  for (let metres = 0; metres < upToMetres; places.push(metres)) {
    metres = Math.min(upToMetres, metres + (speedAt(metres) / 3600) * SAMPLE_MS)
  }
  const speed = Float64Array.from(places, speedAt)
  const ts = new Float64Array(places.length).fill(START_TS)
  // Metres over km/h times 3600 is milliseconds: 20 m at a mean of 288 km/h take 250 ms.
  for (let index = 1; index < ts.length; index++) {
    const meanKph = (at(speed, index - 1) + at(speed, index)) / 2
    ts[index] = at(ts, index - 1) + ((at(places, index) - at(places, index - 1)) / meanKph) * 3600
  }

  return {
    driverNumber,
    lap,
    found: true,
    bounds: { lap, startTs: START_TS, endTs: last(ts) },
    ts,
    values: {
      speed,
      brake: speed.map((kph, index) => (at(speed, index + 1) < kph - 1 ? 100 : 0)),
      gear: speed.map((kph) => Math.ceil(kph / 40)),
    },
    trackDistance: isOnTrack ? Float64Array.from(places) : undefined,
    trackLapMetres: SKETCH_LAP_METRES,
    partial: upToMetres < SKETCH_LAP_METRES,
  }
}

export function sketchLap(sketch?: LapSketch): LapTrace {
  const answer = sketchLapAnswer(sketch)
  const { driverNumber, bounds, partial, trackLapMetres } = answer
  const trace = buildLapTraceFromSamples(
    driverNumber,
    bounds,
    answer,
    undefined,
    undefined,
    partial,
    trackLapMetres,
  )
  invariant(trace, 'A sketched lap gives a trace')
  return trace
}
