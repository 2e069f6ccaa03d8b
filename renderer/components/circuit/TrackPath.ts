import type { CircuitData } from '../../../shared/maker/circuitData.ts'
import { modulo } from '../../../shared/numbers.ts'
import { at, lerp, upperBound } from '../../../shared/telemetry/series.ts'
import type { MapPoint } from './mapLayout.ts'

/** A direction is measured this far to either side, which evens out the noise of a traced path. */
const HEADING_REACH = 120
const STRETCH_STEP = 50

/** A circuit's closed path, addressed by the distance from its first point. Distances wrap around. */
export class TrackPath {
  readonly points: readonly MapPoint[]
  readonly lapLength: number
  /** 1 when the infield is on the driver's left, -1 when it is on the right. */
  readonly infieldSide: number
  readonly #distances = [0]

  /** Returns `undefined` for a circuit without a usable path. */
  static of(circuit: CircuitData | undefined): TrackPath | undefined {
    const { x = [], y = [] } = circuit?.trackPath ?? {}
    const path = new TrackPath(x.slice(0, y.length).map((x, index) => ({ x, y: at(y, index) })))
    return path.lapLength > 0 ? path : undefined
  }

  constructor(points: readonly MapPoint[]) {
    this.points = points
    let [length, area] = [0, 0]
    for (const [index, from] of points.entries()) {
      const to = this.#point(index + 1)
      length += Math.hypot(to.x - from.x, to.y - from.y)
      area += from.x * to.y - to.x * from.y
      this.#distances.push(length)
    }
    this.lapLength = length
    this.infieldSide = area >= 0 ? 1 : -1
  }

  /** The point at a distance, moved `offset` to the driver's left. */
  pointAt(distance: number, offset = 0): MapPoint {
    const wrapped = modulo(distance, this.lapLength)
    const index = Math.min(upperBound(this.#distances, wrapped), this.points.length) - 1
    const start = at(this.#distances, index)
    const share = (wrapped - start) / (at(this.#distances, index + 1) - start || 1)
    const [from, to] = [this.#point(index), this.#point(index + 1)]
    const heading = offset === 0 ? 0 : this.#headingAt(distance)
    return {
      x: lerp(from.x, to.x, share) - offset * Math.sin(heading),
      y: lerp(from.y, to.y, share) + offset * Math.cos(heading),
    }
  }

  /** The points from one distance onwards to another. `offsetAt` gets the share of the way. */
  stretch(from: number, to: number, offsetAt: (share: number) => number = () => 0): MapPoint[] {
    const length = modulo(to - from, this.lapLength)
    const steps = Math.max(1, Math.ceil(length / STRETCH_STEP))
    return Array.from({ length: steps + 1 }, (_, step) =>
      this.pointAt(from + (length * step) / steps, offsetAt(step / steps)),
    )
  }

  /** 1 where the track turns left, -1 where it turns right. */
  turnAt(distance: number): number {
    const change =
      this.#headingAt(distance + HEADING_REACH) - this.#headingAt(distance - HEADING_REACH)
    return Math.sin(change) >= 0 ? 1 : -1
  }

  /** The distance of the path's nearest point to `point`, searched for around a first guess. */
  project(point: MapPoint, guess: number): number {
    let distance = guess
    for (let round = 0; round < 4; round++) {
      const { x, y } = this.pointAt(distance)
      const heading = this.#headingAt(distance)
      distance += (point.x - x) * Math.cos(heading) + (point.y - y) * Math.sin(heading)
    }
    return distance
  }

  #headingAt(distance: number): number {
    const behind = this.pointAt(distance - HEADING_REACH)
    const ahead = this.pointAt(distance + HEADING_REACH)
    return Math.atan2(ahead.y - behind.y, ahead.x - behind.x)
  }

  #point(index: number): MapPoint {
    return this.points[index % this.points.length] ?? { x: 0, y: 0 }
  }
}
