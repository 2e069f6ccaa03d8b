import type { CircuitData } from '../../../shared/maker/circuitData.ts'
import { modulo } from '../../../shared/numbers.ts'
import {
  MAX_CLOSURE_SHARE,
  PATH_UNITS_PER_METRE,
} from '../../../shared/telemetry/circuitCorners.ts'
import { at, lerp } from '../../../shared/telemetry/series.ts'

const MIN_POINTS = 8
const MIN_POINT_GAP_METRES = 0.5
const SEARCH_RADIUS_SEGMENTS = 40
/** A fix further off the line than this may belong to another part of the circuit. */
const REACQUIRE_METRES = 80

/** A circuit's line as a closed loop, in metres. */
export interface TrackPolyline {
  readonly x: Float64Array
  readonly y: Float64Array
  /** The distance along the line at each point. */
  readonly arc: Float64Array
  readonly segments: number
  readonly lapMetres: number
}

interface TrackProjection {
  readonly arc: number
  /** The distance from the line. */
  readonly lateral: number
  readonly segment: number
}

/** Returns `undefined` unless the circuit's path is a loop. */
export function buildTrackPolyline({ trackPath }: CircuitData): TrackPolyline | undefined {
  if (!trackPath) return undefined
  type Point = { x: number; y: number }
  const gap = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

  const points: Point[] = []
  for (let index = 0; index < Math.min(trackPath.x.length, trackPath.y.length); index++) {
    const point = {
      x: at(trackPath.x, index) / PATH_UNITS_PER_METRE,
      y: at(trackPath.y, index) / PATH_UNITS_PER_METRE,
    }
    const previous = points.at(-1)
    if (!previous || gap(previous, point) >= MIN_POINT_GAP_METRES) points.push(point)
  }
  const [first] = points
  if (!first || points.length < MIN_POINTS) return undefined
  const closureMetres = gap(first, points.at(-1) ?? first)
  if (closureMetres >= MIN_POINT_GAP_METRES) points.push(first)

  let lapMetres = 0
  const arc = Float64Array.from(points, (point, index) => {
    lapMetres += gap(points[index - 1] ?? point, point)
    return lapMetres
  })
  if (closureMetres > MAX_CLOSURE_SHARE * lapMetres) return undefined
  return {
    x: Float64Array.from(points, ({ x }) => x),
    y: Float64Array.from(points, ({ y }) => y),
    arc,
    segments: points.length - 1,
    lapMetres,
  }
}

/** Follows one car along the line, counting on from lap to lap. */
export class TrackCursor {
  /** The metres along the line at the last fix. */
  total: number
  readonly #track: TrackPolyline
  #fix: TrackProjection | undefined

  /** With `resumeMetres`, the first fix is counted into the lap that lies nearest to it. */
  constructor(track: TrackPolyline, resumeMetres = Number.NaN) {
    this.#track = track
    this.total = resumeMetres
  }

  advance(x: number, y: number): TrackProjection {
    const { lapMetres } = this.#track
    const previous = this.#fix
    const fix = this.#project(x, y)
    this.#fix = fix

    if (previous) {
      let step = fix.arc - previous.arc
      if (Math.abs(step) > lapMetres / 2) step -= Math.sign(step) * lapMetres
      this.total += step
    } else {
      const laps = Number.isFinite(this.total) ? Math.round((this.total - fix.arc) / lapMetres) : 0
      this.total = fix.arc + laps * lapMetres
    }
    return fix
  }

  /** Searching near the last fix is fast, and keeps a car off another straight that runs alongside. */
  #project(x: number, y: number): TrackProjection {
    if (!this.#fix) return nearestOnTrack(this.#track, x, y)
    const near = nearestOnTrack(this.#track, x, y, this.#fix.segment, SEARCH_RADIUS_SEGMENTS)
    if (near.lateral <= REACQUIRE_METRES) return near
    const anywhere = nearestOnTrack(this.#track, x, y)
    return anywhere.lateral < near.lateral / 2 ? anywhere : near
  }
}

/** This loop runs some 40 million times for a race, so it reads the arrays directly and takes one root. */
function nearestOnTrack(
  track: TrackPolyline,
  x: number,
  y: number,
  around = 0,
  radius = Infinity,
): TrackProjection {
  const { x: xs, y: ys, arc, segments } = track
  let segment = radius >= segments ? 0 : modulo(around - radius, segments)
  let bestSquare = Infinity
  let bestSegment = segment
  let bestShare = 0
  for (let left = Math.min(segments, 2 * radius + 1); left > 0; left--) {
    const startX = xs[segment] as number
    const startY = ys[segment] as number
    const alongX = (xs[segment + 1] as number) - startX
    const alongY = (ys[segment + 1] as number) - startY
    const dot = (x - startX) * alongX + (y - startY) * alongY
    const lengthSquare = alongX * alongX + alongY * alongY
    const share = dot <= 0 ? 0 : dot >= lengthSquare ? 1 : dot / lengthSquare
    const offX = x - startX - share * alongX
    const offY = y - startY - share * alongY
    const square = offX * offX + offY * offY
    if (square < bestSquare) {
      bestSquare = square
      bestSegment = segment
      bestShare = share
    }
    if (++segment === segments) segment = 0
  }
  return {
    arc: lerp(at(arc, bestSegment), at(arc, bestSegment + 1), bestShare),
    lateral: Math.sqrt(bestSquare),
    segment: bestSegment,
  }
}
