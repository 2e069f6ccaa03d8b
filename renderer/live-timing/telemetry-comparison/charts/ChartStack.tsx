/*
 * Works out one shared layout for the whole comparison stack and draws the marker strip, the
 * panels and the distance labels against it. Plot width, gutter and grid lines are computed once
 * per render, so every row uses the same distance axis. Trace data goes from the analysis through
 * a trim to the bins drawn so far, then into the signal, brake or delta chart that the panel's
 * kind selects. The cursor layer sits beside the frame rather than inside it, and keeps the
 * pointer position in its own state, so a pointer move doesn't render the charts.
 */
import { alpha, styled, useTheme } from '@mui/material/styles'
import type { Units } from '../../../../shared/config/enumerations.ts'
import { ChartWatermark } from '../../../components/charts/ChartWatermark.tsx'
import { translucent } from '../../../components/timing/customColors.ts'
import type { ComparisonAnalysis } from '../analysis.ts'
import { trimToDrawn } from '../analysis.ts'
import { formatDistance, formatLapDistance, toDisplaySpeeds } from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { bySide, SIDES } from '../lapVocabulary.ts'
import type { PanelSignal, TelemetryPanel } from '../panels.ts'
import type { SideDriver } from '../tags.tsx'
import { BrakeBandsChart, findBrakeBands } from './BrakeBandsChart.tsx'
import { CornerMarkerStrip } from './CornerMarkerStrip.tsx'
import { CursorLayer } from './CursorLayer.tsx'
import {
  distanceTicks,
  PLOT_LEFT_PX,
  panelUnit,
  panelYDomain,
  scaleX,
  TITLE_COLUMN_PX,
} from './geometry.ts'
import { buildGridLines, buildSectorDividers, buildStripMarkers } from './landmarks.ts'
import type { StackLayout } from './PanelRow.tsx'
import { distanceScaleOf } from './PanelRow.tsx'
import { SignalTraceChart } from './SignalTraceChart.tsx'
import { TimeDeltaChart } from './TimeDeltaChart.tsx'

interface ChartStackProps {
  readonly analysis: ComparisonAnalysis
  readonly panels: readonly TelemetryPanel[]
  readonly drivers: BySide<SideDriver>
  /** The room for the whole stack, inside its border. */
  readonly width: number
  readonly panelHeight: number
  readonly axisValuesInGutter: boolean
  readonly units: Units
  readonly pitColor: string
}

/**
 * Added to the right of the plot when the axis values have a column of their own; the plot gives
 * up this much width for it.
 */
const VALUE_GUTTER_PX = 72
/**
 * Keeps the plot width positive when the room is narrower than the title column and gutter. The
 * cursor layer divides by this width, so zero must not get through.
 */
const MIN_PLOT_WIDTH_PX = 120
/**
 * The delta chart needs room for text bands above and below its curve: a panel height of 92 gives
 * it 138.
 */
const DELTA_HEIGHT_FACTOR = 1.5
const WATERMARK_STYLE = {
  position: 'absolute',
  left: '25%',
  top: '50%',
  translate: '0 -50%',
} as const

const Frame = styled('div')(({ theme: { palette, shape } }) => ({
  position: 'relative',
  padding: '4px 0',
  contain: 'content',
  border: `1px solid ${alpha(palette.text.primary, 0.1)}`,
  borderRadius: shape.borderRadius,
  backgroundColor: palette.background.default,
}))

/** The corner markers, one chart for each panel, and the distances under them. */
export function ChartStack({ width, axisValuesInGutter, ...props }: ChartStackProps) {
  // What remains in props is spread into each PanelChart, which is how panelHeight gets there
  // without being named here.
  const { analysis, panels, drivers, units, pitColor } = props
  const { palette } = useTheme()
  const valueGutter = axisValuesInGutter ? VALUE_GUTTER_PX : 0
  const chartWidth = Math.max(MIN_PLOT_WIDTH_PX, width - TITLE_COLUMN_PX - valueGutter)
  // Markers, dividers and ticks have to exist before the grid lines, which are built from all
  // three. The same ticks are labelled under the stack.
  const markers = buildStripMarkers(analysis, palette)
  const dividers = buildSectorDividers(analysis)
  const ticks = distanceTicks(analysis.axisLength, chartWidth)
  const gridLines = buildGridLines(analysis, markers, dividers, ticks)
  const layout = { xMax: analysis.axisLength, width: chartWidth, valueGutter, gridLines }
  // The strip shows this text only when there are no markers, so it is worked out even if it isn't
  // needed.
  const note = analysis.partial.reference
    ? 'Corner markers need a finished lap'
    : 'No corners found on this lap'

  // The outer box is as wide as its rows, which may exceed the given width once the minimum plot
  // width applies. The inner box is what the cursor layer's inset of 0 refers to, so the cursor
  // covers the rows but not the distance labels.
  return (
    <div style={{ width: 'max-content' }}>
      <div style={{ position: 'relative' }}>
        <Frame>
          <ChartWatermark
            width="50%"
            color={translucent(palette.text.disabled, 0.08)}
            style={WATERMARK_STYLE}
          />
          <CornerMarkerStrip markers={markers} dividers={dividers} note={note} layout={layout} />
          {panels.map((panel) => (
            <PanelChart key={panel.key} {...props} panel={panel} layout={layout} />
          ))}
        </Frame>
        <CursorLayer
          analysis={analysis}
          panels={panels}
          drivers={drivers}
          chartWidth={chartWidth}
          units={units}
          pitColor={pitColor}
        />
      </div>
      <DistanceLabels ticks={ticks} layout={layout} units={units} />
    </div>
  )
}

/**
 * The two omitted props have already gone into the layout; the charts read their widths from
 * there.
 */
interface PanelChartProps extends Omit<ChartStackProps, 'width' | 'axisValuesInGutter'> {
  readonly panel: TelemetryPanel
  readonly layout: StackLayout
}

function PanelChart(props: PanelChartProps) {
  const { panel, layout, analysis, drivers, panelHeight, units, pitColor } = props
  const { comparison, sides, drawn, firstValidBin } = analysis
  // Distances and values must be trimmed with the same bin count, so that one index still means
  // the same point on the track in both arrays.
  const trim = (values: Float64Array, bins: number) => trimToDrawn(values, bins, firstValidBin)
  // Gives one trace for each side that has the signal; a side without it drops out instead of
  // becoming an empty trace. Each side is cut at its own drawn count, so one lap's line may end
  // before the other's.
  const tracesOf = (signal: PanelSignal | 'brake') =>
    SIDES.flatMap((id) => {
      const values = comparison[id].values[signal]
      return values
        ? [{ id, x: trim(analysis.distance, drawn[id]), y: trim(values, drawn[id]) }]
        : []
    })

  switch (panel.kind) {
    case 'signal': {
      // Speeds are converted here because the axis domain and the unit below are also in display
      // units. Other signals go through as they are.
      const series = tracesOf(panel.signal).map(({ id, x, y }) => ({
        id,
        x,
        y: panel.signal === 'speed' ? toDisplaySpeeds(y, units) : y,
        color: drivers[id].color,
        dashed: id === 'reference',
      }))
      // The last series is painted on top, so reversing puts the first side over the second.
      // reverse() works in place, but on the array that map has just made.
      return (
        <SignalTraceChart
          panelKey={panel.key}
          title={panel.label}
          unit={panelUnit(panel.signal, units)}
          series={series.reverse()}
          yDomain={panelYDomain(panel.signal, units)}
          layout={layout}
          height={panelHeight}
          step={panel.step}
        />
      )
    }
    case 'brake': {
      const series = tracesOf('brake').map(({ id, x, y }) => ({
        id,
        driver: drivers[id],
        bands: findBrakeBands(x, y),
        striped: id === 'reference',
      }))
      return <BrakeBandsChart series={series} units={units} layout={layout} />
    }
    // A time difference needs both laps, so distance and delta are cut at the count drawn for
    // both. The lap key joins driver number and lap for each side: driver 1 on lap 12 against
    // driver 44 on lap 15 gives 1-12-44-15, in the order of SIDES.
    case 'delta':
      return (
        <TimeDeltaChart
          distance={trim(analysis.distance, drawn.both)}
          cumulativeTimeDelta={trim(comparison.cumulativeTimeDelta, drawn.both)}
          labels={analysis.labels}
          colors={bySide((side) => drivers[side].color)}
          timeDecimals={analysis.confidence.timeDecimals}
          lapKey={SIDES.flatMap((side) => [sides[side].driverNumber, sides[side].lap]).join('-')}
          layout={layout}
          height={Math.round(panelHeight * DELTA_HEIGHT_FACTOR)}
          includesPitLane={analysis.pitRanges.length > 0}
          pitColor={pitColor}
        />
      )
  }
}

/**
 * The left margin starts this drawing at the plot's edge, so the distance scale of the rows puts
 * each label under its grid line.
 */
function DistanceLabels(props: { ticks: readonly number[]; layout: StackLayout; units: Units }) {
  const { ticks, layout, units } = props
  const { text } = useTheme().palette
  // The outer labels are anchored inwards, as a centred text would be cut off at the edge of the
  // drawing. The tolerance of one metre lets a rounded last tick count as the end: with an axis of
  // 5800.4, a tick at 5800 is past 5799.4 and gets 'end'.
  const anchorOf = (metres: number) => {
    if (metres === 0) return 'start'
    return metres >= layout.xMax - 1 ? 'end' : 'middle'
  }
  return (
    <svg
      aria-hidden
      width={layout.width}
      height={16}
      fontSize={10}
      fill={text.secondary}
      style={{ display: 'block', marginLeft: PLOT_LEFT_PX }}
    >
      {ticks.map((metres) => (
        <text
          key={metres}
          x={scaleX(metres, distanceScaleOf(layout))}
          y={12}
          textAnchor={anchorOf(metres)}
        >
          {metres === 0 ? formatDistance(0, units) : formatLapDistance(metres, units)}
        </text>
      ))}
    </svg>
  )
}
