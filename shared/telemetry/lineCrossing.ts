import { mean } from '../numbers.ts'
import { at, lerp, lowerMedian, type Series, upperMedian } from './series.ts'
import { integrateDistance, type TraceSamples } from './traceSamples.ts'

/** A longer step is a jump of the projection, not a drive over the line. */
const LONGEST_STEP_METRES = 250
const CLUSTER_GAP_MS = 1500
const REFINE_HALF_WIDTH = 8
const REFINE_MIN_OFFSETS = 4
const REFINE_AGREEMENT_MS = 150

interface Crossing {
  /** The track distance of the timing line. */
  readonly line: number
  readonly ts: number
  /** The index of the sample after the crossing. */
  readonly step: number
  readonly isForward: boolean
}

/** When the car crossed the timing line between `fromTs` and `toTs`; of several, the nearest to `nearTs`. */
export function lineCrossingTs(
  samples: TraceSamples,
  lapMetres: number,
  fromTs: number,
  toTs: number,
  nearTs: number,
): number | undefined {
  const { trackDistance } = samples
  if (!trackDistance || !(lapMetres > 0)) return undefined

  let best: number | undefined
  for (const cluster of clusterCrossings(findCrossings(samples.ts, trackDistance, lapMetres))) {
    // Jitter can take a car back over the line. It has crossed if it ends up on the far side.
    const forward = cluster.filter(({ isForward }) => isForward)
    const backwardCount = cluster.length - forward.length
    if (!forward[0] || forward.length - backwardCount !== 1) continue

    const meanTs = mean(cluster.map(({ ts }) => ts))
    const refinedTs =
      crossingBySpeed(samples, trackDistance, forward[0].step, forward[0].line) ?? meanTs
    const ts = Math.abs(refinedTs - meanTs) <= REFINE_AGREEMENT_MS ? refinedTs : meanTs
    if (ts < fromTs || ts > toTs) continue
    if (best === undefined || Math.abs(ts - nearTs) < Math.abs(best - nearTs)) best = ts
  }
  return best
}

/**
 * Finds a crossing on the speed's integral, which is far smoother than the positions. The median
 * offset between the two around `step` tells where on the integral the line lies.
 */
function crossingBySpeed(
  { ts, values: { speed } }: TraceSamples,
  trackDistance: Series,
  step: number,
  line: number,
): number | undefined {
  if (!speed) return undefined
  const from = Math.max(0, step - REFINE_HALF_WIDTH)
  const integral = integrateDistance(
    ts,
    speed,
    from,
    Math.min(ts.length - 1, step - 1 + REFINE_HALF_WIDTH),
  )
  const offsets = Array.from(
    integral,
    (metres, index) => at(trackDistance, from + index) - metres,
  ).filter(Number.isFinite)
  if (offsets.length < REFINE_MIN_OFFSETS) return undefined

  const target = line - (lowerMedian(offsets) + upperMedian(offsets)) / 2
  for (let index = 1; index < integral.length; index++) {
    const before = at(integral, index - 1)
    const after = at(integral, index)
    if (after < target || after <= before) continue
    if (before > target) return undefined
    return lerp(
      at(ts, from + index - 1),
      at(ts, from + index),
      (target - before) / (after - before),
    )
  }
  return undefined
}

function findCrossings(ts: Series, trackDistance: Series, lapMetres: number): Crossing[] {
  const crossings: Crossing[] = []
  for (let step = 1; step < ts.length; step++) {
    const before = at(trackDistance, step - 1)
    const after = at(trackDistance, step)
    const line = Math.floor(Math.max(before, after) / lapMetres) * lapMetres
    if (line > Math.min(before, after) && Math.abs(after - before) <= LONGEST_STEP_METRES) {
      const crossedAt = lerp(at(ts, step - 1), at(ts, step), (line - before) / (after - before))
      crossings.push({ line, ts: crossedAt, step, isForward: after > before })
    }
  }
  return crossings
}

function clusterCrossings(crossings: readonly Crossing[]): Crossing[][] {
  const clusters: Crossing[][] = []
  for (const [index, crossing] of crossings.entries()) {
    const previous = crossings[index - 1]
    const continues =
      previous?.line === crossing.line && crossing.ts - previous.ts <= CLUSTER_GAP_MS
    if (continues) clusters.at(-1)?.push(crossing)
    else clusters.push([crossing])
  }
  return clusters
}
