import type { NeutralisationKind, NeutralisationPeriod } from '../liveTiming/neutralisation.ts'
import type { LapBounds } from './traceSamples.ts'

const MIN_NEUTRALISED_SHARE = 0.25

/** The kind of safety car that covered most of a lap, if it covered at least a quarter of it. */
export function lapNeutralisation(
  { startTs, endTs }: LapBounds,
  periods: readonly NeutralisationPeriod[],
): NeutralisationKind | undefined {
  const msByKind = new Map<NeutralisationKind, number>()
  for (const { kind, fromTs, toTs } of periods) {
    const overlapMs = Math.min(endTs, toTs) - Math.max(startTs, fromTs)
    if (overlapMs > 0) msByKind.set(kind, (msByKind.get(kind) ?? 0) + overlapMs)
  }
  const [kind, ms = 0] = [...msByKind].sort((a, b) => b[1] - a[1])[0] ?? []
  return ms >= MIN_NEUTRALISED_SHARE * (endTs - startTs) ? kind : undefined
}
