import { notNull } from '../../../../shared/notNull.ts'
import type { Series } from '../../../../shared/telemetry/series.ts'
import type { ChartScale } from './geometry.ts'
import { scaleX, scaleY } from './geometry.ts'

/** An SVG path through the points, or through the `maxPoints` that keep its shape best. */
export function linePath(xs: Series, ys: Series, scale: ChartScale, maxPoints = Infinity): string {
  const points = downsampleLttb(xs, ys, maxPoints).map((index) =>
    point(xs[index], ys[index], scale),
  )
  return joinPoints(points)
}

/** An SVG path that runs level to each new distance and then jumps to the new value. */
export function stepPath(xs: Series, ys: Series, scale: ChartScale): string {
  const points = allIndices(xs, ys).flatMap((index) => [
    index > 0 ? point(xs[index], ys[index - 1], scale) : undefined,
    point(xs[index], ys[index], scale),
  ])
  return joinPoints(points)
}

/** The indices that "largest triangle, three buckets" keeps: the ends, and one of each bucket. */
export function downsampleLttb(xs: Series, ys: Series, threshold: number): number[] {
  const indices = allIndices(xs, ys)
  if (threshold >= indices.length || threshold < 3) return indices

  const size = (indices.length - 2) / (threshold - 2)
  const bucketAt = (at: number) =>
    indices.slice(Math.floor(at * size) + 1, Math.floor((at + 1) * size) + 1)
  const x = (index: number) => xs[index] ?? 0
  const y = (index: number) => ys[index] ?? 0

  const kept = [0]
  for (let at = 0; at < threshold - 2; at++) {
    const last = kept[at] ?? 0
    const next = bucketAt(at + 1)
    const meanOf = (read: typeof x) =>
      next.reduce((sum, index) => sum + read(index), 0) / Math.max(1, next.length)
    const [meanX, meanY] = [meanOf(x), meanOf(y)]
    const area = (index: number) =>
      Math.abs((x(last) - meanX) * (y(index) - y(last)) - (x(last) - x(index)) * (meanY - y(last)))
    kept.push(bucketAt(at).reduce((best, index) => (area(index) > area(best) ? index : best)))
  }
  return [...kept, indices.length - 1]
}

function allIndices(xs: Series, ys: Series): number[] {
  return Array.from({ length: Math.min(xs.length, ys.length) }, (_none, index) => index)
}

/** A point without a finite value is left out, and the line joins its neighbours. */
function point(x = Number.NaN, y = Number.NaN, scale: ChartScale): string | undefined {
  if (!Number.isFinite(x + y)) return undefined
  return `${scaleX(x, scale).toFixed(2)},${scaleY(y, scale).toFixed(2)}`
}

function joinPoints(points: readonly (string | undefined)[]): string {
  const drawn = points.filter(notNull)
  return drawn.length > 0 ? `M${drawn.join('L')}` : ''
}
