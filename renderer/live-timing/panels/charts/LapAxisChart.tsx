import { alpha, styled, useTheme } from '@mui/material/styles'
import { type ScaleLinear, scaleLinear } from 'd3-scale'
import { type ReactNode, startTransition, useCallback, useState } from 'react'
import { ChartWatermark } from '../../../components/charts/ChartWatermark.tsx'
import { figures } from '../../../components/timing/timingStyle.ts'
import { formatLapTick, getLapTicks } from './lapTicks.ts'

/** The plot's size in pixels, and the scales from laps and values into it. */
export interface Plot {
  readonly width: number
  readonly height: number
  readonly x: ScaleLinear<number, number>
  readonly y: ScaleLinear<number, number>
}

interface LapAxisChartProps {
  readonly label: string
  /** The laps that were done before the data begin, as in a session that was joined late. */
  readonly firstLap?: number
  /** The axis runs to the end of this lap. */
  readonly lastLap: number
  /** The values at the top and at the bottom edge. */
  readonly range: readonly [top: number, bottom: number]
  /** Round values by default. */
  readonly valueTicks?: readonly number[]
  readonly formatValue: (value: number) => string
  /** Room beside the plot: on the left between it and the values, on the right up to the edge. */
  readonly leftGutterPx?: number
  readonly rightGutterPx?: number
  /** Draws in SVG, with the origin at the plot's top left corner. */
  readonly children: (plot: Plot) => ReactNode
}

const TOP_PX = 24
const BOTTOM_PX = 36
const VALUE_CHARACTER_PX = 7.5
const PIXELS_PER_TICK = 64
const WATERMARK_STYLE = {
  position: 'absolute',
  top: '50%',
  left: '50%',
  translate: '-50% -50%',
} as const

const Area = styled('div')(({ theme }) => ({
  position: 'relative',
  flex: '1 0 min(320px, 100vh)',
  overflow: 'hidden',
  userSelect: 'none',
  '& > svg': { position: 'absolute' },
  '& .axes': { ...figures, fill: theme.palette.text.secondary, fontSize: 12, fontWeight: 500 },
  '& .axes line': {
    stroke: theme.palette.divider,
    strokeOpacity: 0.7,
    shapeRendering: 'crispEdges',
  },
}))

/** The axes and the grid of a chart over laps. It fills the room that its panel has left. */
export function LapAxisChart({
  label,
  firstLap = 0,
  lastLap,
  range,
  formatValue,
  children,
  ...props
}: LapAxisChartProps) {
  const { leftGutterPx = 0, rightGutterPx = 24 } = props
  const { palette } = useTheme()
  const [size, measure] = useElementSize()

  const height = size.height - TOP_PX - BOTTOM_PX
  const y = scaleLinear(range, [0, height])
  const valueTicks = props.valueTicks ?? y.ticks(Math.max(2, height / PIXELS_PER_TICK))
  const valuesPx =
    24 + VALUE_CHARACTER_PX * Math.max(0, ...valueTicks.map((value) => formatValue(value).length))
  const width = size.width - valuesPx - leftGutterPx - rightGutterPx
  const x = scaleLinear([firstLap, lastLap], [0, width])

  return (
    <Area ref={measure}>
      <ChartWatermark
        width="30%"
        color={alpha(palette.text.disabled, 0.035)}
        style={WATERMARK_STYLE}
      />
      {width > 0 && height > 0 && (
        <svg {...size} aria-label={label}>
          <g transform={`translate(${valuesPx + leftGutterPx} ${TOP_PX})`}>
            <g className="axes">
              {valueTicks.map((value) => (
                <g key={value} transform={`translate(0 ${y(value)})`}>
                  <line x2={width} />
                  <text x={-leftGutterPx - 10} dy="0.35em" textAnchor="end">
                    {formatValue(value)}
                  </text>
                </g>
              ))}
              {getLapTicks(firstLap, lastLap, width / PIXELS_PER_TICK).map((lap, index) => (
                <g key={lap} transform={`translate(${x(lap)} 0)`}>
                  <line y2={height} />
                  <text y={height + 20} textAnchor="middle">
                    {formatLapTick(lap, index)}
                  </text>
                </g>
              ))}
            </g>
            {children({ width, height, x, y })}
          </g>
        </svg>
      )}
    </Area>
  )
}

function useElementSize() {
  const [size, setSize] = useState({ width: 0, height: 0 })
  const ref = useCallback((element: HTMLDivElement) => {
    // As a transition, a resize builds the lines in short tasks.
    const observer = new ResizeObserver(() =>
      startTransition(() => setSize({ width: element.clientWidth, height: element.clientHeight })),
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [size, ref] as const
}
