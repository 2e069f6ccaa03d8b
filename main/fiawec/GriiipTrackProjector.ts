/*
 * Turns a share of the lap into a place on the track by linear interpolation between neighbouring
 * outline points. The constructor sorts the points once, and the binary search behind `project`
 * relies on that order. The same sorted points are cut at the sector marks into the GeoJSON lines
 * that `buildGeoJSON` returns.
 */
import type { FIAWECTrackOutline } from '../../shared/fiawec/state.ts'
import { clamp } from '../../shared/numbers.ts'
import type { GriiipTrackMark, GriiipTrackPoint } from './providerRecords.ts'

/** The provider's outline of a track, on which it places cars by their share of the lap. */
export class GriiipTrackProjector {
  readonly #points: readonly GriiipTrackPoint[]

  constructor(points: readonly GriiipTrackPoint[]) {
    this.#points = points.toSorted((a, b) => a.relativeDistance - b.relativeDistance)
  }

  /**
   * One point is enough for `project`, but a line needs two.
   */
  get hasPoints(): boolean {
    return this.#points.length >= 2
  }

  /** A distance before the first point gives that point, and one beyond the last gives the last. */
  project(relativeDistance: number): { x: number; y: number } | null {
    // Whole laps drop out, so 1.25 becomes 0.25, -0.1 becomes 0.9 and exactly 1 becomes 0.
    const distance = relativeDistance - Math.floor(relativeDistance)
    const index = this.#findLastAtOrBefore(distance)
    const from = this.#points[index]
    if (!from) return null
    const to = this.#points[index + 1] ?? from
    // The span is 0 at the last point and between points at equal distances; 1 then avoids
    // dividing by zero.
    const span = to.relativeDistance - from.relativeDistance || 1
    // Between points at 0.2 and 0.4, a distance of 0.25 gives a share of 0.25. A distance of 0.1
    // gives -0.5, which is clamped to 0.
    const share = clamp((distance - from.relativeDistance) / span, 0, 1)
    return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
  }

  buildGeoJSON(trackMarks: readonly GriiipTrackMark[] = []): FIAWECTrackOutline {
    // Without marks the lap is cut into thirds. Marks after the second are ignored.
    const [s1End = 1 / 3, s2End = 2 / 3] = trackMarks
      .filter(({ markType }) => markType === 'TrackSector')
      .map(({ relativeDistance }) => relativeDistance ?? 0)
      .sort((a, b) => a - b)

    const feature = (id: string, from: number, to: number, properties = {}) => {
      const coordinates = this.#points
        .filter(({ relativeDistance }) => relativeDistance >= from && relativeDistance <= to)
        .map(({ x, y }) => [x, y] as const)
      const geometry = { type: 'LineString', coordinates } as const
      return { type: 'Feature', id, properties, geometry } as const
    }
    return {
      type: 'FeatureCollection',
      features: [
        feature('track', -Infinity, Infinity, { s1End, s2End }),
        feature('sector-1', 0, s1End),
        feature('sector-2', s1End, s2End),
        feature('sector-3', s2End, 1),
      ],
    }
  }

  #findLastAtOrBefore(distance: number): number {
    let [low, high] = [0, this.#points.length - 1]
    while (low < high) {
      // Rounding up keeps the loop moving: with `low` 0 and `high` 1, rounding down would try 0
      // again and again.
      const middle = Math.ceil((low + high) / 2)
      if ((this.#points[middle]?.relativeDistance ?? 0) <= distance) low = middle
      else high = middle - 1
    }
    return low
  }
}
