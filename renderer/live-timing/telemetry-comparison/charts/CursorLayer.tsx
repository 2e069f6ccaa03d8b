import { styled } from '@mui/material/styles'
import type { PointerEvent } from 'react'
import { useCallback, useEffect, useRef, useState } from 'react'
import type { Units } from '../../../../shared/config/enumerations.ts'
import { clamp } from '../../../../shared/numbers.ts'
import type { ComparisonAnalysis } from '../analysis.ts'
import type { BySide } from '../lapVocabulary.ts'
import type { TelemetryPanel } from '../panels.ts'
import type { SideDriver } from '../tags.tsx'
import { STRIP_HEIGHT_PX } from './CornerMarkerStrip.tsx'
import { PLOT_LEFT_PX } from './geometry.ts'
import { buildReadout } from './readout.ts'
import { TraceReadoutCard } from './TraceReadoutCard.tsx'

interface CursorLayerProps {
  readonly analysis: ComparisonAnalysis
  readonly panels: readonly TelemetryPanel[]
  readonly drivers: BySide<SideDriver>
  readonly chartWidth: number
  readonly units: Units
  readonly pitColor: string
}

/** Just under the marker strip. */
const TOP_PX = STRIP_HEIGHT_PX + 5

const Layer = styled('div')({
  position: 'absolute',
  inset: 0,
  zIndex: 1,
  // What changes in the readout then doesn't lay out the rest of the page.
  contain: 'size layout',
  paddingLeft: PLOT_LEFT_PX,
  cursor: 'crosshair',
  '& *': { pointerEvents: 'none' },
})

const CursorLine = styled('div')(({ theme: { palette } }) => ({
  position: 'absolute',
  top: TOP_PX,
  bottom: 1,
  width: 1,
  opacity: 0.5,
  background: `repeating-linear-gradient(${palette.text.primary} 0 3px, transparent 3px 5px)`,
  willChange: 'transform',
}))

/**
 * The cursor and its readout. They lie over the whole stack in layers of their own, so the charts
 * neither render nor paint again when the pointer moves.
 */
export function CursorLayer({ analysis, panels, chartWidth, units, ...card }: CursorLayerProps) {
  const [pointerX, handlers] = usePointerX()
  const x = pointerX === undefined ? undefined : clamp(pointerX, 0, chartWidth)
  return (
    <Layer {...handlers}>
      {x !== undefined && (
        <>
          <CursorLine style={{ transform: `translateX(${Math.round(x)}px)` }} />
          <TraceReadoutCard
            {...card}
            {...buildReadout(analysis, x / chartWidth, panels, units)}
            x={x}
            chartWidth={chartWidth}
            top={TOP_PX}
          />
        </>
      )}
    </Layer>
  )
}

/** Pixels from the plot's left edge. A first move counts at once, later ones with the next frame. */
function usePointerX() {
  const [x, setX] = useState<number>()
  const pending = useRef<{ frame: number; x: number }>(undefined)
  const cancelFrame = useCallback(() => {
    if (pending.current) cancelAnimationFrame(pending.current.frame)
    pending.current = undefined
  }, [])
  useEffect(() => cancelFrame, [cancelFrame])

  function onPointerMove({ nativeEvent }: PointerEvent): void {
    const movedTo = nativeEvent.offsetX - PLOT_LEFT_PX
    if (pending.current) {
      pending.current.x = movedTo
      return
    }
    setX(movedTo)
    const frame = requestAnimationFrame(() => {
      setX(pending.current?.x)
      pending.current = undefined
    })
    pending.current = { frame, x: movedTo }
  }

  function onPointerLeave(): void {
    cancelFrame()
    setX(undefined)
  }

  return [x, { onPointerMove, onPointerLeave }] as const
}
