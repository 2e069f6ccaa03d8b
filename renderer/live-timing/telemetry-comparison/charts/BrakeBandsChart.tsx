/*
 * Finds the stretches of a lap on which the brake is on and draws them as one row of bars per lap.
 * Bands are held as distances and turned into pixels only while drawing, so the same bands also
 * give the total braking distance printed at the end of each row. A striped series gets its own
 * SVG pattern in place of a plain fill, so it can be told apart without relying on colour.
 */
import { useId } from 'react'
import type { Units } from '../../../../shared/config/enumerations.ts'
import { isBrakeOn } from '../../../../shared/telemetry/signals.ts'
import { useContrastText } from '../../../components/timing/customColors.ts'
import { formatDistance } from '../format.ts'
import type { Side } from '../lapVocabulary.ts'
import type { SideDriver } from '../tags.tsx'
import { scaleX } from './geometry.ts'
import type { StackLayout } from './PanelRow.tsx'
import { distanceScaleOf, PanelRow, textEndOf, VerticalGrid } from './PanelRow.tsx'

export interface BrakeBand {
  /**
   * A distance on the chart's axis, not a pixel position; scaleX converts it when the bar is
   * drawn.
   */
  readonly startX: number
  readonly endX: number
}

export interface BrakeSeries {
  readonly id: Side
  readonly driver: SideDriver
  readonly bands: readonly BrakeBand[]
  readonly striped: boolean
}

interface BrakeBandsChartProps {
  readonly series: readonly BrakeSeries[]
  readonly units: Units
  readonly layout: StackLayout
}

/**
 * Fits two rows: they start at 5 and 22, and with 13 px bars the second ends at 35. A third would
 * start at 39 and run out of the panel.
 */
const HEIGHT_PX = 40
const BAR_HEIGHT_PX = 13
const BAR_OPACITY = 0.85

export function BrakeBandsChart({ series, units, layout }: BrakeBandsChartProps) {
  // Pattern ids are global to the page, so each chart needs its own prefix. The side is added to
  // it, as both series may be striped.
  const stripesId = useId()
  const contrastText = useContrastText()
  const scale = distanceScaleOf(layout)
  const topOf = (row: number) => 5 + 17 * row

  // Grid lines come after the bars and the labels after those, since SVG paints later elements on
  // top. A bar is at least 1 px wide, so a very short touch of the brake stays visible.
  return (
    <PanelRow title="Brake" layout={layout} height={HEIGHT_PX}>
      {series.map(({ id, driver: { color }, bands, striped }, row) => (
        <g key={id} transform={`translate(0 ${topOf(row)})`}>
          {striped && (
            <pattern
              id={stripesId + id}
              width={6}
              height={6}
              patternUnits="userSpaceOnUse"
              patternTransform="rotate(45)"
            >
              <rect width={6} height={6} fill={color} fillOpacity={BAR_OPACITY} />
              <rect width={3} height={6} fill={contrastText(color)} fillOpacity={0.5} />
            </pattern>
          )}
          <rect
            width={layout.width}
            height={BAR_HEIGHT_PX}
            fill="currentColor"
            fillOpacity={0.05}
          />
          {bands.map(({ startX, endX }) => (
            <rect
              key={startX}
              x={scaleX(startX, scale)}
              width={Math.max(1, scaleX(endX, scale) - scaleX(startX, scale))}
              height={BAR_HEIGHT_PX}
              fill={striped ? `url(#${stripesId + id})` : color}
              fillOpacity={striped ? 1 : BAR_OPACITY}
            />
          ))}
        </g>
      ))}
      <VerticalGrid layout={layout} height={HEIGHT_PX} />
      {series.map(({ id, driver, bands }, row) => (
        <text
          key={id}
          x={textEndOf(layout)}
          y={topOf(row) + 9}
          textAnchor="end"
          fontSize={9}
          fontWeight={700}
          fill={driver.color}
        >
          {driver.tla} {formatDistance(totalMetres(bands), units)}
        </text>
      ))}
    </PanelRow>
  )
}

/** The stretches on which the brake is on. One that is still open ends at the last distance. */
export function findBrakeBands(distance: Float64Array, brake: Float64Array): BrakeBand[] {
  // With distances 0, 10, 20 and 30 and the brake on at 10 and 20, the result is one band from 10
  // to 30: a band closes at the first bin where the brake is off again.
  const bands: BrakeBand[] = []
  let startX: number | undefined
  distance.forEach((x, bin) => {
    // A bin beyond the end of the brake series is read as 0.
    const isOn = isBrakeOn(brake[bin] ?? 0)
    // Sets the start only if no band is open. A start at distance 0 survives, because the operator
    // tests for a missing value and not for a falsy one.
    if (isOn) startX ??= x
    // Carries on while no band is open, or while the brake stays on before the last bin. If it
    // first comes on in the last bin, the band has no length: it adds nothing to the total but is
    // still drawn 1 px wide.
    if (startX === undefined || (isOn && bin < distance.length - 1)) return
    bands.push({ startX, endX: x })
    // Without this reset the next band would begin at the old start and overlap the one just
    // stored.
    startX = undefined
  })
  return bands
}

/**
 * Sums the true lengths, not the drawn widths, so the 1 px minimum doesn't inflate the figure. No
 * bands give 0.
 */
function totalMetres(bands: readonly BrakeBand[]): number {
  return bands.reduce((sum, { startX, endX }) => sum + endX - startX, 0)
}
