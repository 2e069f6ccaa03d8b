import type { Config } from '../../../shared/config/config.ts'

/** A place on a circuit's plane, whose y axis points up. The drawing shows it at (x, -y). */
export interface MapPoint {
  readonly x: number
  readonly y: number
}

type SizeSettings = Pick<
  Config,
  `telemetryTrackMap${'Track' | 'Car' | 'CornerNumber' | 'MarshalLight' | 'MarshalSector'}Size`
>

export type MapLayout = ReturnType<typeof getMapLayout>

/** The size settings count in units, of which this many span the circuit's longer side. */
const UNITS_ACROSS = 500
const SPARE_UNITS = 4

/** The view box of a map, and the user's sizes in its coordinates. `points` must not be empty. */
export function getMapLayout(points: readonly MapPoint[], settings: SizeSettings) {
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)]
  const [minX, maxY] = [Math.min(...xs), Math.max(...ys)]
  const [width, height] = [Math.max(...xs) - minX, maxY - Math.min(...ys)]
  const unit = Math.max(width, height) / UNITS_ACROSS

  const trackOuterSize = unit * settings.telemetryTrackMapTrackSize
  const carSize = unit * settings.telemetryTrackMapCarSize
  const cornerNumberSize = unit * settings.telemetryTrackMapCornerNumberSize
  const marshalLightSize = unit * settings.telemetryTrackMapMarshalLightSize
  const besideTrack = Math.max(cornerNumberSize, marshalLightSize)
  const margin =
    Math.max(carSize, Math.max(carSize, trackOuterSize) / 2 + besideTrack) + SPARE_UNITS * unit

  return {
    viewBox: [minX - margin, -maxY - margin, width + 2 * margin, height + 2 * margin].join(' '),
    unit,
    trackBackdropSize: 1.5 * trackOuterSize,
    trackOuterSize,
    trackInnerSize: trackOuterSize / 6,
    finishLineSize: 2 * trackOuterSize,
    sectorSize: unit * settings.telemetryTrackMapMarshalSectorSize,
    carSize,
    cornerNumberSize,
    marshalLightSize,
  }
}

/** The direction of travel at the first point, in degrees from the x axis. */
export function getStartHeading(points: readonly MapPoint[]): number {
  const [start] = points
  const ahead = points[3] ?? points[1]
  return start && ahead ? (Math.atan2(ahead.y - start.y, ahead.x - start.x) * 180) / Math.PI : 0
}
