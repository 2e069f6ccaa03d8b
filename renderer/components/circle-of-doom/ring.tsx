// The pieces of the Circle of Doom, drawn around the origin of an SVG picture.
// Angles are in degrees, clockwise from the start/finish line at the top.

import type { SVGProps } from 'react'
import type { CircleOfDoomPalette } from './palette.ts'

export const RING_RADIUS = 110
export const COD_BAND_WIDTH_FACTOR = 1.5
export const PIT_WINDOW_BAND_OPACITY = 0.5

const DOT_RADIUS = 5
const FLAG_SQUARE = 4
const FLAG_SQUARES = [0, 1].flatMap((row) => [0, 1, 2, 3].map((column) => ({ row, column })))
/**
 * The pointer passes through the texts to whatever lies below them.
 */
const TEXT_STYLE = { fontFamily: "'Exo 2Variable', sans-serif", pointerEvents: 'none' } as const

interface Themed {
  readonly palette: CircleOfDoomPalette
}

interface Span {
  readonly fromAngle: number
  readonly toAngle: number
}

/**
 * SVG's y axis points down, hence the minus before the cosine: 0° gives (0, -110), the top, and
 * 90° gives (110, 0), the right.
 */
export function ringPoint(angle: number, radius = RING_RADIUS): { x: number; y: number } {
  const radians = (angle * Math.PI) / 180
  return { x: radius * Math.sin(radians), y: -radius * Math.cos(radians) }
}

/** Runs clockwise. It is drawn in two halves, so that it can also be the whole ring. */
export function ringArcPath({ fromAngle, toAngle }: Span, radius = RING_RADIUS): string {
  // Rounding turns floating-point remnants, such as x = 1.3e-14 at 180°, into 0.000.
  const at = (angle: number) => {
    const { x, y } = ringPoint(angle, radius)
    return `${x.toFixed(3)} ${y.toFixed(3)}`
  }
  // The flags `0 0 1` choose the shorter arc, drawn clockwise. Each half may thus cover 180° at
  // most.
  const arcTo = (angle: number) => `A${radius} ${radius} 0 0 1 ${at(angle)}`
  // SVG omits an arc whose ends coincide, so 0 to 360 has to go by way of 180. A span across the
  // start/finish line must end above 360, such as 350 to 370: with 350 to 10 the middle would be
  // 180, on the far side.
  return `M${at(fromAngle)}${arcTo((fromAngle + toAngle) / 2)}${arcTo(toAngle)}`
}

export function Ring({ palette, fromAngle = 0, toAngle = 360 }: Themed & Partial<Span>) {
  const path = ringArcPath({ fromAngle, toAngle })
  return <path d={path} fill="none" stroke={palette.ring} strokeWidth={3} />
}

/**
 * The band is 2 × 5 × 1.5 = 15 units wide, half as wide again as a car's dot. Its round caps reach
 * 7.5 units, about 4°, beyond either angle.
 */
export function PitWindowBand({ color, ...span }: Span & { color: string }) {
  return (
    <path
      d={ringArcPath(span)}
      fill="none"
      stroke={color}
      strokeOpacity={PIT_WINDOW_BAND_OPACITY}
      strokeWidth={2 * DOT_RADIUS * COD_BAND_WIDTH_FACTOR}
      strokeLinecap="round"
    />
  )
}

export function CornerTick({ palette, angle }: Themed & { angle: number }) {
  return <RingTick angle={angle} halfLength={2.5} color={palette.furniture} width={1} />
}

/**
 * The label's radius of 98 puts it inside the ring, clear of the tick, which ends at 106.
 */
export function SectorTick({ palette, angle, label }: Themed & { angle: number; label: string }) {
  return (
    <>
      <RingTick angle={angle} halfLength={4} color={palette.sectorTick} width={1.5} />
      <RingText {...ringPoint(angle, 98)} fontSize={7} fill={palette.caption}>
        {label}
      </RingText>
    </>
  )
}

/** The line with its chequered flag. */
export function StartFinishMark({ palette }: Themed) {
  // The flag is 16 units wide, so -8 centres it on the line. Its top is at -110 - 5 - 6 = -121 and
  // its lower edge at -113, so it covers the outer end of the tick, which reaches -115 and is
  // painted first.
  const halfLength = 5
  return (
    <>
      <RingTick angle={0} halfLength={halfLength} color={palette.startFinish} width={2} />
      <g transform={`translate(${-2 * FLAG_SQUARE} ${-RING_RADIUS - halfLength - 6})`}>
        {FLAG_SQUARES.map(({ row, column }) => (
          <rect
            key={`${row}-${column}`}
            x={column * FLAG_SQUARE}
            y={row * FLAG_SQUARE}
            width={FLAG_SQUARE}
            height={FLAG_SQUARE}
            fill={(row + column) % 2 === 0 ? '#fff' : '#000'}
          />
        ))}
        <rect x={-0.5} y={-0.5} width={17} height={9} fill="none" stroke={palette.startFinish} />
      </g>
    </>
  )
}

/** Drawn at the origin: the caller moves it to its `ringPoint`. */
export function CarDot({
  palette,
  color,
  isPicked,
}: Themed & { color: string; isPicked: boolean }) {
  // The halo comes first because SVG paints in document order. At twice the dot's radius it shows
  // as a rim of 5 units.
  return (
    <>
      {isPicked && (
        <circle r={2 * DOT_RADIUS} fill={palette.pickHalo} opacity={palette.pickHaloOpacity} />
      )}
      <circle r={DOT_RADIUS} fill={color} stroke={palette.dotRim} strokeWidth={1} />
    </>
  )
}

/** A text that is centred on its point. */
export function RingText(props: SVGProps<SVGTextElement>) {
  // The props come last, so a caller can override the defaults. A `style` of its own replaces
  // `TEXT_STYLE` as a whole, including `pointerEvents`.
  return <text textAnchor="middle" dominantBaseline="central" style={TEXT_STYLE} {...props} />
}

interface RingTickProps {
  readonly angle: number
  readonly halfLength: number
  readonly color: string
  readonly width: number
}

/**
 * The tick lies along the radius, centred on the ring: a half length of 4 runs from 106 to 114.
 */
export function RingTick({ angle, halfLength, color, width }: RingTickProps) {
  const inner = ringPoint(angle, RING_RADIUS - halfLength)
  const outer = ringPoint(angle, RING_RADIUS + halfLength)
  return (
    <line x1={inner.x} y1={inner.y} x2={outer.x} y2={outer.y} stroke={color} strokeWidth={width} />
  )
}
