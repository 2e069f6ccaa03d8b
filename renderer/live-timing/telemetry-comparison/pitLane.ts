import type { ResampledTrace } from '../../../shared/telemetry/lapComparison.ts'
import type { ComparisonSide } from './lapVocabulary.ts'

/** Both ends are included. */
export interface BinRange {
  readonly fromBin: number
  readonly toBin: number
}

/** Above every pit lane's speed limit. */
const OUT_OF_PIT_LANE_KPH = 100

/** The bins of a lap that lie in the pit lane. Where the data can't tell, that is the whole lap. */
export function pitLaneRange(
  { pit, pitInElapsedMs = -Infinity }: Pick<ComparisonSide, 'pit' | 'pitInElapsedMs'>,
  { elapsed, values }: Pick<ResampledTrace, 'elapsed' | 'values'>,
): BinRange | undefined {
  const lastBin = elapsed.length - 1
  if (!pit || lastBin < 0) return undefined
  if (pit === 'in') {
    const fromBin = elapsed.findIndex((ms) => ms >= pitInElapsedMs)
    return fromBin < 0 ? undefined : { fromBin, toBin: lastBin }
  }
  const leftAt = values.speed?.findIndex((kph) => kph > OUT_OF_PIT_LANE_KPH) ?? -1
  return leftAt === 0 ? undefined : { fromBin: 0, toBin: leftAt < 0 ? lastBin : leftAt - 1 }
}

export function touchesPitLane(ranges: readonly BinRange[], fromBin: number, toBin: number) {
  return ranges.some((range) => range.fromBin <= toBin && range.toBin >= fromBin)
}
