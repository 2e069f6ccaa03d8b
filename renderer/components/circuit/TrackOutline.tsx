/*
 * Draws a circuit as SVG strokes: the whole lap as a closed outline in three layers, a part of it
 * as one open line. Both components get their path from `toPath`, which negates y because the
 * points' axis points up and SVG's points down.
 */
import { memo } from 'react'
import type { MapPoint } from './mapLayout.ts'

interface TrackOutlineProps {
  readonly rotatedCircuitPoints: readonly MapPoint[]
  readonly trackBackdropSize: number
  readonly trackOuterSize: number
  readonly trackInnerSize: number
  readonly colors?: typeof TRACK_OUTLINE_COLORS
}

interface TrackStrokeProps {
  readonly points: readonly MapPoint[]
  readonly color: string
  readonly size: number
}

export const TRACK_OUTLINE_COLORS = { backdrop: '#121212', outer: '#fff', inner: '#000' }
export const TRACK_SECTOR_COLORS = ['#5757e7', '#e5e452', '#fe0f6d'] as const

/** The whole lap. Its dark backdrop keeps it visible over a video and in the light theme. */
export const TrackOutline = memo(function TrackOutline(props: TrackOutlineProps) {
  const { backdrop, outer, inner } = props.colors ?? TRACK_OUTLINE_COLORS
  // `Z` joins the last point to the first. The three strokes share this path, so each must be
  // narrower than the one before it, or it would hide that one's edges.
  const d = `${toPath(props.rotatedCircuitPoints)}Z`
  return (
    <g fill="none" strokeLinejoin="round">
      <path d={d} stroke={backdrop} strokeOpacity={0.8} strokeWidth={props.trackBackdropSize} />
      <path d={d} stroke={outer} strokeOpacity={0.7} strokeWidth={props.trackOuterSize} />
      <path d={d} stroke={inner} strokeOpacity={0.7} strokeWidth={props.trackInnerSize} />
    </g>
  )
})

/** A stretch of the track in a colour: a sector, a zone, the pit lane. */
export const TrackStroke = memo(function TrackStroke({ points, color, size }: TrackStrokeProps) {
  // Without points the path would be a bare `M`, which is not valid path data.
  if (points.length === 0) return null
  return (
    <path
      d={toPath(points)}
      fill="none"
      stroke={color}
      strokeOpacity={0.8}
      strokeWidth={size}
      strokeLinejoin="round"
    />
  )
})

/**
 * (1, 2) and (3, 4) become `M1 -2L3 -4`.
 */
export function toPath(points: readonly MapPoint[]): string {
  return `M${points.map(({ x, y }) => `${x} ${-y}`).join('L')}`
}
