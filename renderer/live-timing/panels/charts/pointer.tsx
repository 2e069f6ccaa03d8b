import { useTheme } from '@mui/material/styles'
import { figures } from '../../../components/timing/timingStyle.ts'
import type { Plot } from './LapAxisChart.tsx'

/** In pixels from the plot's top left corner. */
export interface PlotPoint {
  readonly x: number
  readonly y: number
}

const LINE_PX = 20
const CHARACTER_PX = 7.2
const PADDING_PX = 10
const DISTANCE_PX = 14
/** Marks for values that are off the scale stand above the plot, and can be pointed at too. */
const ABOVE_PLOT_PX = 20

/** An invisible sheet over the plot that reports where the pointer is, and `undefined` when it leaves. */
export function PointerSheet({
  plot,
  onPoint,
}: {
  plot: Plot
  onPoint: (point: PlotPoint | undefined) => void
}) {
  return (
    <rect
      y={-ABOVE_PLOT_PX}
      width={plot.width}
      height={plot.height + ABOVE_PLOT_PX}
      fill="transparent"
      onPointerMove={({ currentTarget, clientX, clientY }) => {
        const { left, top } = currentTarget.getBoundingClientRect()
        onPoint({ x: clientX - left, y: clientY - top - ABOVE_PLOT_PX })
      }}
      onPointerLeave={() => onPoint(undefined)}
    />
  )
}

/** A few lines of text beside a point, kept within the plot. */
export function Readout({
  plot,
  at,
  lines,
}: {
  plot: Plot
  at: PlotPoint
  lines: readonly string[]
}) {
  const { palette } = useTheme()
  const width = 2 * PADDING_PX + CHARACTER_PX * Math.max(...lines.map((line) => line.length))
  const height = PADDING_PX + LINE_PX * lines.length
  const fitsRight = at.x + DISTANCE_PX + width < plot.width
  const left = fitsRight ? at.x + DISTANCE_PX : Math.max(0, at.x - DISTANCE_PX - width)
  const top = Math.max(0, Math.min(at.y - height - DISTANCE_PX, plot.height - height))
  return (
    <g
      className="readout"
      transform={`translate(${left} ${top})`}
      pointerEvents="none"
      style={{ ...figures, fontSize: 13 }}
    >
      <rect
        width={width}
        height={height}
        rx={6}
        fill={palette.background.paper}
        stroke={palette.text.disabled}
      />
      {[...new Set(lines)].map((line, index) => (
        <text
          key={line}
          x={PADDING_PX}
          y={LINE_PX * (index + 1)}
          fill={palette.text.primary}
          fontWeight={index === 0 ? 700 : 500}
        >
          {line}
        </text>
      ))}
    </g>
  )
}
