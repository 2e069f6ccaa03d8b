import { type CarDataHoldReport, carDataHold } from './carDataHold.ts'
import type { ByLapAxis, LapAxis } from './lapAxis.ts'
import { at, last, lastKnownIndex, type Series, tabulate } from './series.ts'
import { integrateDistance, KPH_PER_METRE_PER_SECOND, type TraceSamples } from './traceSamples.ts'

interface AxisCandidate {
  /** Metres from the first sample. */
  readonly distance: Float64Array
  /** Whether there were enough samples to test the axis's length. */
  readonly settled: boolean
  readonly repairedMetres: number
  readonly repairedSteps: number
}

export interface LapDistanceMeasure extends AxisCandidate {
  readonly source: LapAxis
  /** Every axis that passed its tests. The speed always does. */
  readonly offers: ByLapAxis<Float64Array>
  readonly carDataHeldMs: number
}

/** What a recorded axis is tested against. */
interface SpeedEvidence {
  readonly ts: Series
  readonly speed: Series
  readonly speedDistance: Float64Array
  readonly hold: CarDataHoldReport
}

interface AxisRules {
  /** The share by which a step may differ from the car's own path. */
  readonly pathSlack: number
  /** Whether steps that are too short are repaired too. */
  readonly symmetric: boolean
  /** Positions that stop updating repeat their value. */
  readonly minDistinctShare: number
  readonly maxRepairedSteps: number
  /** The shares by which the whole axis may be longer or shorter than the speed's integral. */
  readonly maxExcess: number
  readonly maxShortfall: number
}

const TRACK_RULES: AxisRules = {
  pathSlack: 1 / 3,
  symmetric: true,
  minDistinctShare: 0,
  maxRepairedSteps: 6,
  maxExcess: 0.08,
  maxShortfall: 0.05,
}
const POSITION_RULES: AxisRules = {
  pathSlack: 0,
  symmetric: false,
  minDistinctShare: 0.5,
  maxRepairedSteps: 3,
  maxExcess: 0.02,
  maxShortfall: 0.02,
}

const SETTLED_SAMPLES = 16
const MAX_TAIL_GAP_MS = 3000
/** The preferred axis is tested more leniently, so that a growing lap doesn't flip between two. */
const PREFERRED_RELIEF = 0.2
const TIMING_TOLERANCE_SECONDS = 0.15
const MAX_ACCELERATION = 50
const STEP_SLACK_METRES = 1
const SMOOTHING_HALF_WIDTH = 6

/** Measures a lap on the best axis that agrees with the car's speed, and on none above `preferred`. */
export function lapDistance(
  samples: TraceSamples,
  preferred?: LapAxis,
): LapDistanceMeasure | undefined {
  const {
    ts,
    values: { speed },
  } = samples
  if (!speed || ts.length < 2) return undefined
  const speedDistance = integrateDistance(ts, speed)
  const hold = carDataHold(samples)
  const evidence = { ts, speed, speedDistance, hold }

  let track: AxisCandidate | undefined
  let position: AxisCandidate | undefined
  if (preferred === undefined || preferred === 'track') {
    track = axisCandidate(evidence, samples.trackDistance, TRACK_RULES, preferred === 'track')
    if (track && !hold.frozen)
      track = { ...track, distance: smoothOnIntegral(track.distance, speedDistance) }
  }
  if (preferred !== 'speed') {
    position = axisCandidate(evidence, samples.distance, POSITION_RULES, preferred === 'position')
  }

  const common = {
    offers: {
      speed: speedDistance,
      ...(track && { track: track.distance }),
      ...(position && { position: position.distance }),
    },
    carDataHeldMs: hold.longestMs,
  }
  if (track) return { ...track, ...common, source: 'track' }
  if (position) return { ...position, ...common, source: 'position' }
  const settled = ts.length >= SETTLED_SAMPLES
  return {
    distance: speedDistance,
    settled,
    repairedMetres: 0,
    repairedSteps: 0,
    ...common,
    source: 'speed',
  }
}

function axisCandidate(
  evidence: SpeedEvidence,
  axis: Series | undefined,
  rules: AxisRules,
  isPreferred: boolean,
): AxisCandidate | undefined {
  const { ts, speedDistance, hold } = evidence
  if (!axis || axis.length < ts.length) return undefined
  const relief = isPreferred ? PREFERRED_RELIEF : 0

  // Positions lag behind car data, so the last samples of a running lap have no distance yet.
  const count = Math.min(ts.length, lastKnownIndex(axis) + 1)
  if (count < 2 || last(ts) - at(ts, count - 1) > MAX_TAIL_GAP_MS * (1 + relief)) return undefined
  const known = tabulate(count, (index) => at(axis, index))
  if (!known.every(Number.isFinite)) return undefined
  if (
    rules.minDistinctShare > 0 &&
    new Set(known).size / count < rules.minDistinctShare * (1 - relief)
  )
    return undefined

  const repaired = repairedDistance(evidence, known, rules)
  const axisMetres = last(repaired.distance)
  const speedMetres = at(speedDistance, count - 1)
  if (repaired.steps > rules.maxRepairedSteps || !(axisMetres > 0 && speedMetres > 0))
    return undefined

  const settled = count >= SETTLED_SAMPLES
  const isTooLong =
    axisMetres - speedMetres > rules.maxExcess * (1 + relief) * speedMetres + hold.blindExcessM
  const isTooShort =
    speedMetres - axisMetres >
    rules.maxShortfall * (1 + relief) * speedMetres + hold.blindShortfallM
  if (settled && (isTooLong || isTooShort)) return undefined

  const distance = speedDistance.map((metres) => axisMetres + metres - speedMetres)
  distance.set(repaired.distance)
  return { distance, settled, repairedMetres: repaired.metres, repairedSteps: repaired.steps }
}

/** Replaces each step that no car could have made by the step that the speed gives. */
function repairedDistance(
  { ts, speed, speedDistance, hold }: SpeedEvidence,
  axis: Series,
  { symmetric, pathSlack }: AxisRules,
) {
  const distance = new Float64Array(axis.length)
  let metres = 0
  let steps = 0
  for (let index = 1; index < axis.length; index++) {
    const seconds = (at(ts, index) - at(ts, index - 1)) / 1000
    const speedSum = (at(speed, index - 1) + at(speed, index)) / KPH_PER_METRE_PER_SECOND
    const speedStep = at(speedDistance, index) - at(speedDistance, index - 1)
    const excess = at(axis, index) - at(axis, index - 1) - speedStep
    const allowance =
      TIMING_TOLERANCE_SECONDS * speedSum +
      (MAX_ACCELERATION * seconds ** 2) / 4 +
      STEP_SLACK_METRES +
      pathSlack * Math.abs(speedStep)
    if (!hold.frozenSteps[index] && (symmetric ? Math.abs(excess) : excess) > allowance) {
      metres += excess
      steps++
    }
    distance[index] = at(axis, index) - at(axis, 0) - metres
  }
  return { distance, metres, steps }
}

/** Keeps the detail of the speed's integral and the long-run level of the circuit's line. */
function smoothOnIntegral(track: Float64Array, speedDistance: Float64Array): Float64Array {
  const { length } = track
  if (length < 3) return track
  const residualSums = new Float64Array(length + 1)
  for (let index = 0; index < length; index++) {
    residualSums[index + 1] = at(residualSums, index) + at(track, index) - at(speedDistance, index)
  }
  return speedDistance.map((metres, index) => {
    const half = Math.min(SMOOTHING_HALF_WIDTH, index, length - 1 - index)
    return (
      metres +
      (at(residualSums, index + half + 1) - at(residualSums, index - half)) / (2 * half + 1)
    )
  })
}
