import { memo, useId } from 'react'
import type { MapPoint } from './mapLayout.ts'

interface FinishLineProps {
  /** Its width across the track. */
  readonly size: number
  readonly start: MapPoint
  /** The direction of travel, as `getStartHeading` gives it. */
  readonly rotation: number
}

export const FinishLine = memo(function FinishLine({ size, start, rotation }: FinishLineProps) {
  const patternId = useId()
  // The shape is drawn in squares of the chequer, eight of them across the track.
  return (
    <g transform={`translate(${start.x} ${-start.y}) rotate(${-rotation}) scale(${size / 8})`}>
      <pattern id={patternId} width={2} height={2} patternUnits="userSpaceOnUse">
        <rect width={2} height={2} fill="#000" />
        <path d="M0 0h1v2h1V1H0z" fill="#fff" />
      </pattern>
      <rect x={-2} y={-4} width={4} height={8} fill={`url(#${patternId})`} />
    </g>
  )
})
