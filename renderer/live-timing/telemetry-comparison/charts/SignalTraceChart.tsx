/*
 * Draws one signal as a line or step trace per side, with grid and axis values. The vertical scale
 * starts from the panel's nominal domain, widens to hold the traces and is then padded for the
 * stroke. Grid, paths and labels all use that one scale, so they agree on where a value lies.
 */
import { useTheme } from '@mui/material/styles'
import { gearLabel, unitSuffix } from '../format.ts'
import type { Side } from '../lapVocabulary.ts'
import type { TelemetryPanelKey } from '../panels.ts'
import { REFERENCE_DASH } from '../tags.tsx'
import type { Domain } from './geometry.ts'
import { buildAxisTicks, drawnYDomain, padDomain, placeValueLabels } from './geometry.ts'
import type { StackLayout } from './PanelRow.tsx'
import { distanceScaleOf, HorizontalGrid, PanelRow, textEndOf, VerticalGrid } from './PanelRow.tsx'
import { linePath, stepPath } from './paths.ts'

export interface TraceSeries {
  readonly id: Side
  readonly color: string
  /** Metres. */
  readonly x: Float64Array
  /** Display units. */
  readonly y: Float64Array
  readonly dashed: boolean
}

interface SignalTraceChartProps {
  readonly panelKey: TelemetryPanelKey
  readonly title: string
  readonly unit: string
  /** The last series lies on top. */
  readonly series: readonly TraceSeries[]
  readonly yDomain: Domain
  readonly layout: StackLayout
  readonly height: number
  /**
   * Holds each value level until the next sample and then jumps, where a sloping line would
   * suggest values in between.
   */
  readonly step?: boolean
  /**
   * Limits the points of a line trace; a step trace ignores it.
   */
  readonly maxPoints?: number
}

const STROKE_PX = 1.6

export function SignalTraceChart(props: SignalTraceChartProps) {
  const { panelKey, title, unit, series, yDomain, layout, height, step, maxPoints } = props
  const { text } = useTheme().palette
  const traces = series.map(({ y }) => y)
  // The domain widens first and is padded after: an rpm axis of 4000 to 14000 with a sample of
  // 2500 grows down to 2000. The half stroke of padding keeps a line at the very edge from being
  // cut in half.
  const scale = {
    ...distanceScaleOf(layout),
    yDomain: padDomain(drawnYDomain(panelKey, yDomain, traces), height, STROKE_PX / 2),
    height,
  }
  // Ticks come from the nominal domain, not the widened one, so an outlying sample moves the axis
  // values but doesn't change which ones are candidates.
  const ticks = buildAxisTicks(panelKey, yDomain)

  return (
    <PanelRow title={title} layout={layout} height={height}>
      <HorizontalGrid ticks={ticks} scale={scale} />
      <VerticalGrid layout={layout} height={height} />
      {series.map(({ id, color, x, y, dashed }) => (
        <path
          key={id}
          data-side={id}
          d={step ? stepPath(x, y, scale) : linePath(x, y, scale, maxPoints)}
          fill="none"
          stroke={color}
          strokeWidth={STROKE_PX}
          strokeLinejoin="round"
          strokeDasharray={dashed ? REFERENCE_DASH : undefined}
          vectorEffect="non-scaling-stroke"
        />
      ))}
      {placeValueLabels(ticks, scale).map(({ key, value, baseline }) => (
        <text key={key} x={textEndOf(layout)} y={baseline} textAnchor="end" fill={text.secondary}>
          {panelKey === 'gear' ? gearLabel(value) : Math.round(value)}
          <tspan fill={text.disabled}>{unitSuffix(unit)}</tspan>
        </text>
      ))}
    </PanelRow>
  )
}
