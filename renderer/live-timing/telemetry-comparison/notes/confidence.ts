import { MAX_CAR_DATA_HOLD_MS } from '../../../../shared/telemetry/carDataHold.ts'
import type { AxisReport, LapComparison } from '../../../../shared/telemetry/lapComparison.ts'
import type { BySide, Side } from '../lapVocabulary.ts'
import { bySide, SIDES } from '../lapVocabulary.ts'

/** From best to worst. */
const LEVELS = ['measured', 'approximate', 'unreliable'] as const
type ConfidenceLevel = (typeof LEVELS)[number]

/** How far one lap's distance axis can be trusted. */
export interface SideConfidence {
  readonly level: ConfidenceLevel
  /** The distance was worked out from the speed. */
  readonly integrated: boolean
  readonly onTrackAxis: boolean
  readonly frozen: boolean
  readonly heldMs: number
  readonly metres: number
  /** The share by which the lap came out longer than the circuit. */
  readonly lengthError?: number
  readonly unreliableBecause?: 'circuit' | 'frozen' | 'disagreement'
}

export interface TelemetryConfidence extends BySide<SideConfidence> {
  readonly level: ConfidenceLevel
  /** The decimals that the gap over the whole lap may claim. */
  readonly timeDecimals: number
  /** The decimals that times within the lap may claim. */
  readonly interiorTimeDecimals: number
  readonly cornerNumbering: 'circuit' | 'displaced' | 'unaligned' | 'unpublished'
  readonly cornerBands: 'measured' | 'thisLap'
  readonly circuitMetres?: number
}

export interface ConfidenceInputs {
  readonly comparison: Pick<LapComparison, `${Side}${'Axis' | 'Partial' | 'LapTimePublished'}`>
  readonly circuitMetres?: number
  readonly cornersPublished?: boolean
  readonly cornersAligned?: boolean
  readonly lapPlaced?: boolean
  readonly cornerBandsMeasured?: boolean
}

const DECIMALS = {
  measured: { published: 3, interior: 2 },
  approximate: { published: 2, interior: 1 },
  unreliable: { published: 1, interior: 1 },
}
const MAX_LENGTH_ERROR = 0.1
const MAX_LENGTH_DISAGREEMENT = 0.2

export function rateComparisonConfidence(inputs: ConfidenceInputs): TelemetryConfidence {
  const { comparison, circuitMetres, cornerBandsMeasured } = inputs
  const metres = bySide((side) => lengthOf(comparison[`${side}Axis`], comparison[`${side}Partial`]))
  // Without the circuit's length, the two laps can only be checked against each other.
  const lengthsDisagree =
    !circuitMetres &&
    Math.abs(metres.reference - metres.comparison) / Math.max(metres.reference, metres.comparison) >
      MAX_LENGTH_DISAGREEMENT
  const sides = bySide((side) =>
    rateSideConfidence(comparison[`${side}Axis`], metres[side], circuitMetres, lengthsDisagree),
  )
  const level =
    LEVELS.findLast((one) => SIDES.some((side) => sides[side].level === one)) ?? 'measured'
  const isPublished = SIDES.every(
    (side) => !comparison[`${side}Partial`] && comparison[`${side}LapTimePublished`],
  )

  return {
    ...sides,
    level,
    timeDecimals: DECIMALS[level][isPublished ? 'published' : 'interior'],
    interiorTimeDecimals: DECIMALS[level].interior,
    cornerNumbering: rateCornerNumbering(inputs),
    cornerBands: cornerBandsMeasured ? 'measured' : 'thisLap',
    circuitMetres,
  }
}

function rateSideConfidence(
  { source, carDataHeldMs: heldMs }: AxisReport,
  metres: number,
  circuitMetres: number | undefined,
  lengthsDisagree: boolean,
): SideConfidence {
  const lengthError = circuitMetres ? (metres - circuitMetres) / circuitMetres : undefined
  const integrated = source === 'speed'
  const frozen = heldMs > MAX_CAR_DATA_HOLD_MS
  const facts = { integrated, onTrackAxis: source === 'track', frozen, heldMs, metres, lengthError }
  const unreliable = { ...facts, level: 'unreliable' } as const

  if (Math.abs(lengthError ?? 0) > MAX_LENGTH_ERROR)
    return { ...unreliable, unreliableBecause: 'circuit' }
  if (integrated && frozen) return { ...unreliable, unreliableBecause: 'frozen' }
  if (lengthsDisagree) return { ...unreliable, unreliableBecause: 'disagreement' }
  return { ...facts, level: integrated || frozen ? 'approximate' : 'measured' }
}

/** A running lap is judged by the length that it is expected to reach. */
function lengthOf(axis: AxisReport, isPartial: boolean): number {
  return isPartial ? axis.metres : axis.coveredMetres
}

function rateCornerNumbering({
  cornersAligned,
  cornersPublished,
  lapPlaced = true,
}: ConfidenceInputs) {
  if (cornersAligned) return lapPlaced ? 'circuit' : 'displaced'
  return cornersPublished ? 'unaligned' : 'unpublished'
}
