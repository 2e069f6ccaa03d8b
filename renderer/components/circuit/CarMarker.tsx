import { memo, type Ref, useLayoutEffect, useRef } from 'react'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { useContrastText } from '../timing/customColors.ts'
import { type Glide, glideTo, type Placement, standAt } from './glide.ts'

interface CarMarkerProps extends Placement {
  /** Up to three characters: a car's number or a driver's code. */
  readonly label: string
  readonly color: string
  readonly opacity?: number
}

const RADIUS = 10

/** A car on a map, as a disc that is centred on its place. */
export const CarMarker = memo(function CarMarker({
  label,
  color,
  opacity,
  ref,
  ...place
}: CarMarkerProps & { ref?: Ref<SVGGElement> }) {
  const contrastText = useContrastText()
  return (
    <g ref={ref} data-car={label} opacity={opacity} style={{ transform: toTransform(place) }}>
      <circle r={RADIUS} fill={color} />
      <text
        dy="0.35em"
        fill={contrastText(color)}
        fontFamily={DISPLAY_FONT}
        fontSize={8}
        fontWeight={800}
        textAnchor="middle"
        style={{ userSelect: 'none' }}
      >
        {label}
      </text>
    </g>
  )
})

/** Glides from place to place. `durationMs` is the expected wait, until the real one is known. */
export const AnimatedCarMarker = memo(function AnimatedCarMarker({
  durationMs,
  ...marker
}: CarMarkerProps & { durationMs: number }) {
  const { x, y, size } = marker
  const ref = useRef<SVGGElement>(null)
  const lastGlide = useRef<Glide>(undefined)

  // A CSS transition would be cut short whenever an overtake changes the markers' order.
  useLayoutEffect(() => {
    const [place, nowMs] = [{ x, y, size }, performance.now()]
    if (!lastGlide.current) {
      lastGlide.current = standAt(place, nowMs)
      return
    }
    const glide = glideTo(lastGlide.current, place, nowMs, durationMs)
    lastGlide.current = glide
    const transform = [glide.from, glide.to].map(toTransform)
    const animation = ref.current?.animate({ transform }, glide.durationMs)
    return () => animation?.cancel()
  }, [x, y, size, durationMs])

  return <CarMarker ref={ref} {...marker} />
})

function toTransform({ x, y, size }: Placement): string {
  return `translate(${x}px, ${-y}px) scale(${size / (2 * RADIUS)})`
}
