import { styled } from '@mui/material/styles'
import { memo, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { useWindowSize } from '../../main_window/kit/useWindowSize.ts'

export interface Marker {
  readonly id: string
  /** The box around the marker's origin that holds its drawing, in the units of the view box. */
  readonly width: number
  readonly height: number
  readonly drawing: ReactNode
}

/** In the coordinates of the view box; the rotation is in degrees, clockwise. */
export interface MarkerPlace {
  readonly x: number
  readonly y: number
  readonly rotation?: number
}

interface MovingMarkersProps {
  /** The view box of the drawing that fills the window below the markers. */
  readonly viewBox: string
  /** Later markers lie over earlier ones. */
  readonly markers: readonly Marker[]
  /** Called for every frame. A marker without a place is hidden. */
  readonly getPlaces: () => ReadonlyMap<string, MarkerPlace>
  /** Moves the markers in steps this far apart, instead of on every frame. */
  readonly stepMs?: number
}

const Layer = styled('div')({
  position: 'absolute',
  inset: 0,
  overflow: 'hidden',
  isolation: 'isolate',
  pointerEvents: 'none',
  userSelect: 'none',
  '& > div': {
    position: 'absolute',
    contain: 'strict',
    willChange: 'transform',
    visibility: 'hidden',
  },
  // The page's baseline says "inherit", which would restyle a marker's whole drawing whenever it moves.
  '& *': { boxSizing: 'border-box' },
  '& svg': { display: 'block', width: '100%', height: '100%' },
})

/**
 * Moves small drawings over a still one. Each is a compositor layer of its own and is moved
 * without React, so a frame costs neither a render nor a repaint.
 */
export function MovingMarkers({ viewBox, markers, getPlaces, stepMs }: MovingMarkersProps) {
  const [elements] = useState(() => new Map<string, HTMLElement>())
  const room = useWindowSize()
  const [minX = 0, minY = 0, width = 1, height = 1] = viewBox.split(' ').map(Number)
  const scale = Math.min(room.width / width, room.height / height)
  const left = room.width / 2 - (minX + width / 2) * scale
  const top = room.height / 2 - (minY + height / 2) * scale

  const move = useEffectEvent(() => {
    const places = getPlaces()
    for (const [id, { style }] of elements) {
      const place = places.get(id)
      const visibility = place ? 'visible' : 'hidden'
      if (style.visibility !== visibility) style.visibility = visibility
      if (!place) continue
      const translation = `translate(${toHundredths(left + place.x * scale)}px,${toHundredths(top + place.y * scale)}px)`
      style.transform = place.rotation
        ? `${translation} rotate(${toHundredths(place.rotation)}deg)`
        : translation
    }
  })
  useLayoutEffect(() => move(), [left, top, scale])
  useEffect(() => {
    if (stepMs) {
      const timer = setInterval(() => move(), stepMs)
      return () => clearInterval(timer)
    }
    let request = requestAnimationFrame(function onFrame() {
      request = requestAnimationFrame(onFrame)
      move()
    })
    return () => cancelAnimationFrame(request)
  }, [stepMs])

  return <MarkerBoxes markers={markers} scale={scale} elements={elements} />
}

interface MarkerBoxesProps {
  readonly markers: readonly Marker[]
  readonly scale: number
  readonly elements: Map<string, HTMLElement>
}

const MarkerBoxes = memo(function MarkerBoxes({ markers, scale, elements }: MarkerBoxesProps) {
  // The document's order stays the same after an overtake, since a moved element is painted anew.
  const boxes = markers
    .map((marker, zIndex) => ({ ...marker, zIndex }))
    .sort((a, b) => (a.id < b.id ? -1 : 1))
  return (
    <Layer>
      {boxes.map(({ id, width, height, drawing, zIndex }) => (
        <div
          key={id}
          data-marker={id}
          ref={(element) => void (element ? elements.set(id, element) : elements.delete(id))}
          style={{
            width: width * scale,
            height: height * scale,
            left: (-width * scale) / 2,
            top: (-height * scale) / 2,
            zIndex,
          }}
        >
          <svg role="presentation" viewBox={`${-width / 2} ${-height / 2} ${width} ${height}`}>
            {drawing}
          </svg>
        </div>
      ))}
    </Layer>
  )
})

/** Finer steps can't be seen, and their digits would have to be written and parsed on every frame. */
function toHundredths(value: number): number {
  return Math.round(value * 100) / 100
}
