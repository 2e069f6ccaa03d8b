/*
 * Draws a gauge as two dashed circles, a full background arc and over it a foreground arc cut to
 * the value. By default the gap is centred at the bottom, since the arc starts half its length
 * before the top.
 */
import type { SVGProps } from 'react'
import { clamp } from '../../../shared/numbers.ts'

interface ArcGaugeProps extends Omit<SVGProps<SVGGElement>, 'radius' | 'strokeWidth'> {
  /** From 0 to 1. */
  readonly value: number
  readonly radius: number
  readonly foreground: string
  readonly background: string
  readonly arcDegrees?: number
  /** Degrees counter-clockwise from the top. */
  readonly startAngle?: number
  readonly strokeWidth?: number
}

/** An arc around the origin of the enclosing picture, filled clockwise. A `transition` smooths it. */
export function ArcGauge({
  value,
  radius,
  foreground,
  background,
  arcDegrees = 220,
  startAngle = arcDegrees / 2,
  strokeWidth = radius * 0.3,
  ...group
}: ArcGaugeProps) {
  // Half of a 220 degree arc is 110. At 0 the foreground is left out, as round caps would still
  // draw a dot.
  const filledDegrees = arcDegrees * clamp(value, 0, 1)
  // A pathLength of 360 lets dashes be given in degrees at any radius. Circles start at three
  // o'clock, hence the -90.
  const arc = (degrees: number, color: string) => (
    <circle
      r={radius - strokeWidth / 2}
      pathLength={360}
      stroke={color}
      strokeDasharray={`${degrees} 360`}
      transform={`rotate(${-90 - startAngle})`}
      style={{ transition: 'inherit' }}
    />
  )
  return (
    <g fill="none" strokeLinecap="round" strokeWidth={strokeWidth} {...group}>
      {arc(arcDegrees, background)}
      {filledDegrees > 0 && arc(filledDegrees, foreground)}
    </g>
  )
}
