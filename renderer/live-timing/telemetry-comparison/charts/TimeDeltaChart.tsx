/*
 * Draws the running time difference between the two laps around a zero line, tinted by which side
 * is ahead. The bound is found first, from the data and from the last bound for the same laps;
 * scale, ticks and the limits printed at the right all follow from it. The remaining text names
 * the leader at the last drawn point.
 */
import { useTheme } from '@mui/material/styles'
import { Fragment, useEffect, useId, useRef } from 'react'
import { roundTo, signedValue } from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { buildAxisTicks, padDomain, scaleX, scaleY, timeDeltaBound } from './geometry.ts'
import type { StackLayout } from './PanelRow.tsx'
import { distanceScaleOf, HorizontalGrid, PanelRow, textEndOf, VerticalGrid } from './PanelRow.tsx'
import { linePath } from './paths.ts'

interface TimeDeltaChartProps {
  readonly distance: Float64Array
  /** Seconds; positive where the reference lap is ahead. */
  readonly cumulativeTimeDelta: Float64Array
  readonly labels: BySide<string>
  readonly colors: BySide<string>
  readonly timeDecimals: number
  /** Names the pair of laps. For one pair the range only grows, so a running lap doesn't make it pump. */
  readonly lapKey: string
  readonly layout: StackLayout
  readonly height: number
  readonly includesPitLane: boolean
  readonly pitColor: string
}

/** Above and below the plot, for the texts. */
const TEXT_BAND_PX = 16
const STROKE_PX = 1.1
/**
 * Below this density the grid is left out. A chart 138 px high has a plot of 106, so its ticks go
 * once the bound passes about 17.7 seconds.
 */
const MIN_PX_PER_SECOND = 3

export function TimeDeltaChart(props: TimeDeltaChartProps) {
  const { distance, cumulativeTimeDelta: deltas, labels, colors, layout, height } = props
  const { palette } = useTheme()
  const clipId = useId()
  const bound = useGrowingBound(props.lapKey, deltas)

  // The floor of one pixel keeps the scale from collapsing or turning over when the height is less
  // than the two text bands.
  const plotHeight = Math.max(1, height - 2 * TEXT_BAND_PX)
  const scale = {
    ...distanceScaleOf(layout),
    yDomain: padDomain([-bound, bound], plotHeight, STROKE_PX / 2),
    height: plotHeight,
  }
  const zeroY = scaleY(0, scale)
  const curve = linePath(distance, deltas, scale)
  // Closes the curve into a shape: straight to the zero line, back along it to the first distance,
  // and shut. An empty curve stays empty, since a path can't begin with V.
  const area = curve && `${curve}V${zeroY}H${scaleX(distance[0] ?? 0, scale).toFixed(2)}Z`
  // A lap with a stay in the garage is minutes behind, and its lines would merge into one grey block.
  const ticks =
    plotHeight / (2 * bound) >= MIN_PX_PER_SECOND ? buildAxisTicks('delta', [-bound, bound]) : []
  // Positive deltas lie above zero, where the reference is ahead. Both halves fill the same area
  // and differ in their clip rectangle, so the colour changes exactly at the zero line without
  // splitting the curve at its crossings.
  const halves = [
    { side: 'reference', top: 0, fill: palette.error.main, arrow: '▲', limit: bound, y: 10 },
    {
      side: 'comparison',
      top: zeroY,
      fill: palette.success.main,
      arrow: '▼',
      limit: -bound,
      y: height - 4,
    },
  ] as const

  // Only the plot is moved down by the text band. The vertical grid and the texts stay outside the
  // group and use the full row height.
  return (
    <PanelRow title="Time delta" layout={layout} height={height}>
      <g transform={`translate(0 ${TEXT_BAND_PX})`}>
        {halves.map(({ side, top, fill }) => (
          <Fragment key={side}>
            <clipPath id={clipId + side}>
              <rect y={top} width={layout.width} height={plotHeight / 2} />
            </clipPath>
            <path d={area} fill={fill} fillOpacity={0.25} clipPath={`url(#${clipId + side})`} />
          </Fragment>
        ))}
        <HorizontalGrid ticks={ticks} scale={scale} />
        <line x2={layout.width} y1={zeroY} y2={zeroY} stroke="currentColor" strokeOpacity={0.35} />
        <path
          d={curve}
          fill="none"
          stroke="currentColor"
          strokeOpacity={0.7}
          strokeWidth={STROKE_PX}
        />
      </g>
      <VerticalGrid layout={layout} height={height} />
      <LeaderText {...props} />
      {halves.map(({ side, arrow, limit, y }) => (
        <text key={side} x={textEndOf(layout)} y={y} textAnchor="end">
          <tspan fontWeight={700} fill={colors[side]}>
            {labels[side]} faster {arrow}
          </tspan>
          <tspan dx={6} fill={palette.text.secondary}>
            {signedValue(limit, 1).text}
          </tspan>
          <tspan fill={palette.text.disabled}> s</tspan>
        </text>
      ))}
    </PanelRow>
  )
}

function LeaderText(props: TimeDeltaChartProps) {
  const { cumulativeTimeDelta, timeDecimals, labels, colors, includesPitLane, pitColor } = props
  const { text } = useTheme().palette
  // Rounding comes before the comparison, so a gap that would print as zero reads as level: 0.0004
  // at three decimals gives 0. No data counts as level too.
  const gap = roundTo(cumulativeTimeDelta.at(-1) ?? 0, timeDecimals)
  // A gap of zero also lands on 'comparison', but colour and text both test for zero before they
  // use the leader.
  const leader = gap > 0 ? 'reference' : 'comparison'
  const color = gap === 0 ? text.primary : colors[leader]
  return (
    <text x={4} y={10} fontWeight={700} fill={includesPitLane ? text.disabled : color}>
      {gap === 0
        ? 'Level over the lap'
        : `${labels[leader]} ahead by ${Math.abs(gap).toFixed(timeDecimals)} s`}
      {includesPitLane && (
        <tspan dx={8} fill={pitColor}>
          PIT LANE
        </tspan>
      )}
    </text>
  )
}

/**
 * Remembers the bound for the current pair of laps and passes it to timeDeltaBound as the least to
 * return: after 1.5, a largest delta of 0.4 still gives 1.5. A new lap key discards the memory, so
 * the next pair starts from its own data.
 */
function useGrowingBound(lapKey: string, deltas: Float64Array): number {
  const last = useRef<{ lapKey: string; bound: number }>(undefined)
  // Math.max passes NaN on, so a single NaN makes the result NaN; with no previous bound,
  // timeDeltaBound turns that into 0.5.
  const largest = deltas.reduce((most, delta) => Math.max(most, Math.abs(delta)), 0)
  const previous = last.current?.lapKey === lapKey ? last.current.bound : undefined
  const bound = timeDeltaBound(previous, largest)
  // Stored after the commit, so that rendering itself only reads the ref and a discarded render
  // leaves no trace in it.
  useEffect(() => {
    last.current = { lapKey, bound }
  }, [lapKey, bound])
  return bound
}
