/*
 * Turns telemetry values into pixels and decides which axis ranges, ticks and labels a chart gets.
 * A panel's nominal range comes from `panelYDomain`, can be stretched downwards by `drawnYDomain`,
 * and is what `buildAxisTicks` walks through; `placeValueLabels` then thins the labelled ticks for
 * a concrete pixel height. Range extension and tick building share `tickStep`, so both work in the
 * same kind of step. Nothing is remembered between calls, which is why `timeDeltaBound` takes its
 * earlier result as an argument.
 */
import type { Units } from '../../../../shared/config/enumerations.ts'
import { SIGNALS } from '../../../../shared/telemetry/signals.ts'
import { convertSpeed, speedUnit } from '../../../../shared/units.ts'
import type { PanelSignal, TelemetryPanelKey } from '../panels.ts'

export type Domain = readonly [low: number, high: number]

export interface ChartScale {
  readonly xDomain: Domain
  readonly yDomain: Domain
  readonly width: number
  readonly height: number
}

export interface AxisTick {
  readonly key: string
  readonly value: number
  readonly minor: boolean
  readonly labelled: boolean
}

/**
 * Major ticks lie a fixed `step` apart or split the domain into equal `divisions`.
 * `minorsPerMajor` counts the steps from one major to the next, so 2 puts a single minor tick
 * between them.
 */
type TickSpec = ({ readonly step: number } | { readonly divisions: number }) & {
  readonly minorsPerMajor?: number
  readonly labelEvery?: number
}

export const TITLE_COLUMN_PX = 20
/** The title column and the stack's border. */
export const PLOT_LEFT_PX = TITLE_COLUMN_PX + 1

const PANEL_TICK_SPECS: Readonly<Partial<Record<TelemetryPanelKey, TickSpec>>> = {
  speed: { divisions: 4, minorsPerMajor: 2 },
  throttle: { divisions: 4 },
  rpm: { step: 1000 },
  gear: { step: 1, labelEvery: 2 },
  delta: { step: 1, minorsPerMajor: 2 },
}

/** With a top that is a multiple of this, each of the speed panel's eight steps is a multiple of 5. */
const SPEED_TOP_MULTIPLE = 40
const LOWEST_RPM = 4000
const MIN_LABEL_GAP_PX = 13.5
const END_LABEL_ROOM_PX = 70
const DELTA_BOUND_STEP_S = 0.5
/**
 * Absorbs floating-point error before rounding, so that a quotient a hair above or below a whole
 * number counts as that number.
 */
const EPSILON = 1e-9

export function scaleX(value: number, { xDomain, width }: Pick<ChartScale, 'xDomain' | 'width'>) {
  return shareOf(value, xDomain) * width
}

/**
 * SVG's y grows downwards, so the share is taken off the height. Values outside the domain aren't
 * clamped and land outside the plot.
 */
export function scaleY(value: number, { yDomain, height }: ChartScale): number {
  return height - shareOf(value, yDomain) * height
}

/** Widens a domain so that `padPx` stay free above and below it. */
export function padDomain([low, high]: Domain, height: number, padPx: number): Domain {
  // For 0 to 100 on 120 px with 10 px of padding, 100 px stay usable and each end moves out by 10,
  // giving -10 to 110. If the padding uses up the height, the domain is left as it is.
  const usable = height - 2 * padPx
  const extra = usable > 0 ? ((high - low) * padPx) / usable : 0
  return [low - extra, high + extra]
}

export function panelYDomain(signal: PanelSignal, units: Units): Domain {
  const [low, high] = SIGNALS[signal].domain
  if (signal !== 'speed') return [signal === 'rpm' ? LOWEST_RPM : low, high]
  // A converted top of 350 is rounded up to 360.
  return [0, Math.ceil(convertSpeed(high, units) / SPEED_TOP_MULTIPLE) * SPEED_TOP_MULTIPLE]
}

export function panelUnit(signal: PanelSignal, units: Units): string {
  return signal === 'speed' ? speedUnit(units) : SIGNALS[signal].unit
}

/** The nominal domain, extended downwards by whole ticks when a trace falls below it. */
export function drawnYDomain(
  panelKey: TelemetryPanelKey,
  nominal: Domain,
  traces: readonly Float64Array[],
): Domain {
  let lowest = nominal[0]
  for (const trace of traces) {
    for (const value of trace) if (value < lowest && Number.isFinite(value)) lowest = value
  }
  if (lowest === nominal[0]) return nominal
  const step = tickStep(panelKey, nominal)
  // With an rpm step of 1000, a lowest value of 3400 moves the bottom to 3000. A panel without a
  // tick spec has step 0 and ends exactly at its lowest value.
  return [step > 0 ? Math.floor(lowest / step) * step : lowest, nominal[1]]
}

/** From the top down. */
export function buildAxisTicks(panelKey: TelemetryPanelKey, domain: Domain): AxisTick[] {
  const step = tickStep(panelKey, domain)
  const { minorsPerMajor = 1, labelEvery = 1 } = PANEL_TICK_SPECS[panelKey] ?? {}
  const ticks: AxisTick[] = []
  if (!(step > 0)) return ticks

  let majors = 0
  const lowestIndex = Math.ceil(domain[0] / step - EPSILON)
  // Ticks are whole multiples of the step, not offsets from the domain's low end, so zero is a
  // tick whenever it is in range.
  for (let index = Math.floor(domain[1] / step + EPSILON); index >= lowestIndex; index--) {
    const minor = index % minorsPerMajor !== 0
    // `majors` only advances on major ticks, because `&&` stops at a minor one. Counting starts at
    // the top: gears from 8 down are labelled 8, 6, 4, 2.
    const labelled = !minor && majors++ % labelEvery === 0
    ticks.push({ key: `${panelKey}-${index}`, value: index * step, minor, labelled })
  }
  return ticks
}

/** The labelled ticks with their baselines, thinned out evenly until they don't crowd each other. */
export function placeValueLabels(ticks: readonly AxisTick[], scale: ChartScale) {
  const labels = ticks
    .filter(({ labelled }) => labelled)
    .map((tick) => {
      const y = scaleY(tick.value, scale)
      // A label near the top edge goes below its line to stay visible. That eats into the gap to
      // the next one: ticks at 0 and 25 px get baselines 9 and 22, only 13 px apart, so room is
      // measured between baselines.
      return { ...tick, baseline: y < 2 ? y + 9 : y - 3 }
    })
  if (labels.length < 3) return labels

  const gaps = labels.length - 1
  const every = (stride: number) => labels.filter((_label, index) => index % stride === 0)
  for (let stride = 1; stride < gaps; stride++) {
    // Only a stride that divides the gaps evenly keeps both the first and the last label. Nine
    // labels have 8 gaps, so strides 1, 2 and 4 are tried before just the two ends remain.
    if (gaps % stride !== 0) continue
    const kept = every(stride)
    const hasRoom = kept.every(
      ({ baseline }, index) =>
        baseline - (kept[index - 1]?.baseline ?? -Infinity) >= MIN_LABEL_GAP_PX,
    )
    if (hasRoom) return kept
  }
  return every(gaps)
}

/** Round distances in metres, and the end of the axis. */
export function distanceTicks(axisLength: number, plotWidth: number): number[] {
  const step = axisLength > 6000 ? 1000 : 500
  // Round ticks stop short of the end label. On 5000 m over 700 px the limit is 4500, which gives
  // 0 to 4000 in steps of 500, then 5000. A plot narrower than the reserved room yields just the
  // end.
  const limit = axisLength * (1 - END_LABEL_ROOM_PX / plotWidth)
  const count = Number.isFinite(limit) ? Math.ceil(limit / step) : 0
  return [...Array.from({ length: count }, (_none, index) => index * step), axisLength]
}

/** Half the range of the time-delta chart, in seconds. It never falls below `previous`. */
export function timeDeltaBound(previous: number | undefined, largest: number): number {
  // A largest gap of 1.2 s takes three steps, so the bound is 1.5. Zero or a non-finite value
  // still gives one step, which keeps the chart's range from collapsing.
  const steps = Number.isFinite(largest) ? Math.ceil(largest / DELTA_BOUND_STEP_S - EPSILON) : 1
  return Math.max(previous ?? 0, Math.max(steps, 1) * DELTA_BOUND_STEP_S)
}

function tickStep(panelKey: TelemetryPanelKey, [low, high]: Domain): number {
  const spec = PANEL_TICK_SPECS[panelKey]
  if (!spec || high <= low) return 0
  // A speed domain of 0 to 360 has majors every 90 and a step of 45.
  return ('step' in spec ? spec.step : (high - low) / spec.divisions) / (spec.minorsPerMajor ?? 1)
}

function shareOf(value: number, [low, high]: Domain): number {
  // An empty domain would divide by zero, so every value maps to its low end.
  return high === low ? 0 : (value - low) / (high - low)
}
