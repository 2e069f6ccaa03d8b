import { modulo } from '../numbers.ts'
import type { CornerMarker } from './circuitCorners.ts'
import { type CircuitAlignment, MAX_MEAN_MISS_METRES, MIN_FITTED_APEXES } from './lapAlignment.ts'
import { at, upperMedian } from './series.ts'

export const MIN_CIRCUIT_TURNS = 4
export const MIN_ALIGNMENT_LAPS = 6

const STEPS_PER_LAP = 2000
/** The feed counts a lap late rather than early, so a lap mostly starts past the line. */
const EARLIEST_OFFSET_METRES = -150
const LATEST_OFFSET_METRES = 450
const AGREEMENT_METRES = 60
const MIN_AGREEMENT = 0.7
const MIN_SEPARATION = 1.5

/** Finds the offset that lays the laps' apexes onto the circuit's turns. `markers` are in lap order. */
export function searchCircuitAlignment(
  apexLists: readonly (readonly number[])[],
  markers: readonly CornerMarker[],
  lapMetres: number,
): CircuitAlignment | undefined {
  if (markers.length < MIN_CIRCUIT_TURNS || !(lapMetres > 0)) return undefined
  const stepMetres = lapMetres / STEPS_PER_LAP
  const firstStep = Math.ceil(EARLIEST_OFFSET_METRES / stepMetres)
  const lastStep = Math.floor(LATEST_OFFSET_METRES / stepMetres)

  const turns = unrollTurns(markers)
  const laps = apexLists
    .filter((apexes) => apexes.length >= MIN_FITTED_APEXES)
    .map((apexes) => {
      const costs = costsByStep(apexes, turns, lapMetres)
      const costAt = (step: number) => at(costs, modulo(step, STEPS_PER_LAP))
      let bestStep = firstStep
      for (let step = firstStep + 1; step <= lastStep; step++) {
        if (costAt(step) < costAt(bestStep)) bestStep = step
      }
      return { costAt, bestStep }
    })
    .filter(({ costAt, bestStep }) => costAt(bestStep) <= MAX_MEAN_MISS_METRES)
  if (laps.length < MIN_ALIGNMENT_LAPS) return undefined

  const chosenStep = upperMedian(laps.map(({ bestStep }) => bestStep))
  const agreeing = laps.filter(
    ({ bestStep }) => Math.abs(bestStep - chosenStep) * stepMetres <= AGREEMENT_METRES,
  )
  const meanCostAt = (step: number) =>
    laps.reduce((sum, { costAt }) => sum + costAt(step), 0) / laps.length
  const residualMetres = meanCostAt(chosenStep)
  let rivalMetres = Infinity
  for (let step = lastStep + 1; step < STEPS_PER_LAP + firstStep; step++) {
    rivalMetres = Math.min(rivalMetres, meanCostAt(step))
  }
  return {
    offset: modulo(chosenStep, STEPS_PER_LAP) / STEPS_PER_LAP,
    residualMetres,
    separation: residualMetres > 0 ? rivalMetres / residualMetres : Infinity,
    agreement: agreeing.length / laps.length,
    laps: laps.length,
    lapMetres,
  }
}

export function isAlignmentAccepted({ laps, agreement, separation }: CircuitAlignment): boolean {
  return laps >= MIN_ALIGNMENT_LAPS && agreement >= MIN_AGREEMENT && separation > MIN_SEPARATION
}

/** The turns of four laps in a row, so that an apex can be moved on by a whole lap without wrapping. */
function unrollTurns(markers: readonly CornerMarker[]): Float64Array {
  return Float64Array.from(
    [-1, 0, 1, 2].flatMap((lap) => markers.map(({ fraction }) => lap + fraction)),
  )
}

/**
 * The mean distance from the apexes to their nearest turns, for every step of the offset. Each apex
 * is swept once round the lap, so only the turns on either side of it have to be looked at.
 */
function costsByStep(
  apexes: readonly number[],
  turns: Float64Array,
  lapMetres: number,
): Float64Array {
  const costs = new Float64Array(STEPS_PER_LAP)
  const weight = lapMetres / apexes.length
  for (const apex of apexes) {
    const start = modulo(apex, 1)
    let step = 0
    for (let turn = 1; turn < turns.length && step < STEPS_PER_LAP; turn++) {
      const behind = at(turns, turn - 1) - start
      const ahead = at(turns, turn) - start
      for (; step < STEPS_PER_LAP && step / STEPS_PER_LAP <= ahead; step++) {
        const offset = step / STEPS_PER_LAP
        costs[step] = (costs[step] ?? 0) + Math.min(offset - behind, ahead - offset) * weight
      }
    }
  }
  return costs
}
