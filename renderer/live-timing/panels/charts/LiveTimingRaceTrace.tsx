/*
 * Draws how far each car is behind a reference over a race, one line per car, with optional bands
 * for safety car laps. The configured defaults and the window's saved choices are merged and
 * passed down with the live state. From these the panel works out the driver order, then the
 * checkpoints, then the projected lines, and the chart smooths the lines before it scales and
 * draws them. The controls never change a line themselves: they report a changed choice upwards,
 * and the new props set off the projection again.
 */
import SsidChart from '@mui/icons-material/SsidChart'
import FormControlLabel from '@mui/material/FormControlLabel'
import Switch from '@mui/material/Switch'
import { useTheme } from '@mui/material/styles'
import ToggleButton from '@mui/material/ToggleButton'
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup'
import { memo, useMemo } from 'react'
import { F1RaceTraceProjectionType as Projection } from '../../../../shared/config/enumerations.ts'
import { listEntries, listLength } from '../../../../shared/liveTiming/feedList.ts'
import { NeutralisationKind } from '../../../../shared/liveTiming/neutralisation.ts'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { DriverSelect } from '../../../components/drivers/DriverSelect.tsx'
import { getDriversInOrder } from '../../../components/timing/classification.ts'
import { TrackStatusCode, trackStatusColors } from '../../../components/timing/TrackStatusBadge.tsx'
import { caption } from '../../../components/timing/timingStyle.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { DriverLines, TAG_GUTTER_PX } from './DriverLines.tsx'
import { LapAxisChart, type Plot } from './LapAxisChart.tsx'
import type { LinePoint } from './lineLayout.ts'
import {
  type Checkpoint,
  getCheckpoints,
  getStatusBands,
  getTraceRange,
  projectTrace,
  type StatusBand,
  withoutSpikes,
} from './raceTrace.ts'

/**
 * The driver is optional because there is no configured default for it. Until one is chosen, the
 * first driver in the current order stands in.
 */
interface RaceTraceChoices {
  readonly projection: Projection
  readonly driverNumber?: string
  readonly showsBands: boolean
}

/**
 * `onChange` takes only the choices that changed, so a control needn't know the others.
 */
interface RaceTraceProps extends RaceTraceChoices {
  readonly state: F1LiveTimingState
  readonly onChange: (change: Partial<RaceTraceChoices>) => void
}

interface TraceChartProps {
  readonly label: string
  readonly state: F1LiveTimingState
  readonly checkpoints: readonly Checkpoint[]
  readonly trace: ReadonlyMap<string, readonly LinePoint[]>
  readonly showsBands: boolean
}

/**
 * `SegmentGapTimeSeries` holds the times that are traced, `TimingData` the sizes of the sectors,
 * and `SessionInfo` the type that decides whether there is a race to show.
 */
const TOPICS = ['SegmentGapTimeSeries', 'TimingData', 'DriverList', 'SessionInfo'] as const

/**
 * The `Record` type demands a label for each projection. The toggle buttons are built from these
 * entries, so a new entry is a new button, and the chosen one's text also labels the chart.
 */
const PROJECTION_LABELS: Readonly<Record<Projection, string>> = {
  [Projection.GAP_TO_LEADER]: 'Gap to leader',
  [Projection.DELTA_TO_AVG]: 'Delta to average',
  [Projection.DELTA_TO_DRIVER]: 'Delta to driver',
}

/**
 * `getStatusBands` merges the deployed and the ending phase of a virtual safety car into one kind,
 * so both are drawn in the colour of the deployed status.
 */
const BANDS = {
  [NeutralisationKind.SAFETY_CAR]: { text: 'SC', status: TrackStatusCode.SAFETY_CAR },
  [NeutralisationKind.VIRTUAL_SAFETY_CAR]: { text: 'VSC', status: TrackStatusCode.VSC_DEPLOYED },
}

export function LiveTimingRaceTrace() {
  const { config } = useConfig()
  const defaults = {
    projection: config.liveTimingF1RaceTraceDefaultProjection,
    showsBands: config.liveTimingF1RaceTraceTrackStatusBands,
  }
  const { state: chosen, updateState } = useSetupWindowState<RaceTraceChoices>(
    'f1.live-timing.race-trace',
    defaults,
  )
  // The saved choices are spread after the defaults, so that they win. `state` and `onChange` come
  // last and can't be overridden by anything saved.
  return (
    <PanelWindow
      title="Vara Zadev"
      topics={TOPICS}
      readsEngine
      isEmpty={(state) => state.SessionInfo?.Type !== 'Race' || !state.SegmentGapTimeSeries}
      empty={{
        Icon: SsidChart,
        title: 'No race to trace yet',
        reason: 'The trace begins when a race or a sprint starts.',
      }}
    >
      {(state) => <RaceTrace {...defaults} {...chosen} state={state} onChange={updateState} />}
    </PanelWindow>
  )
}

const RaceTrace = memo(function RaceTrace({
  state,
  projection,
  showsBands,
  onChange,
  ...chosen
}: RaceTraceProps) {
  // The order is worked out anew only for another `state` object. A switch of projection, driver
  // or bands therefore leaves this list and the checkpoints below as they are.
  const drivers = useMemo(() => getDriversInOrder(state), [state])
  // A restored window can name a driver who isn't in this race.
  const driverNumber = drivers.find((number) => number === chosen.driverNumber) ?? drivers[0]
  const checkpoints = useMemo(() => {
    // The first driver's sectors supply the mini-sector counts. Without drivers the list is empty,
    // and `getCheckpoints` then relies on the highest numbers found in the series' keys. Early in
    // a race those are too low: with only the first of four mini-sectors known, its end would be
    // placed at lap 1 instead of 0.25.
    const sectors = listEntries(state.TimingData?.Lines?.[drivers[0] ?? '']?.Sectors)
    return getCheckpoints(
      state.SegmentGapTimeSeries,
      sectors.map((sector) => listLength(sector.Segments)),
    )
  }, [state, drivers])
  // Only `DELTA_TO_DRIVER` uses the driver. If there are no drivers, `driverNumber` is undefined
  // and that projection has no reference times, so it gives no lines.
  const trace = useMemo(
    () => projectTrace(checkpoints, projection, driverNumber),
    [checkpoints, projection, driverNumber],
  )

  // A click on the selected button of an exclusive toggle group reports null. The handler ignores
  // that, since one projection must stay chosen. The driver select is shown only where the driver
  // matters, but the chosen number is kept while it's hidden.
  return (
    <>
      <PanelHeader title="Vara Zadev" state={state}>
        {projection === Projection.DELTA_TO_DRIVER && (
          <DriverSelect
            label="Driver"
            size="small"
            sx={{ width: 230 }}
            driverList={state.DriverList ?? {}}
            driverNumbers={drivers}
            value={driverNumber}
            onChange={(number) => onChange({ driverNumber: number })}
          />
        )}
        <ToggleButtonGroup
          exclusive
          size="small"
          aria-label="Projection"
          value={projection}
          sx={{ height: 40 }}
          onChange={(_event, next: Projection | null) => next && onChange({ projection: next })}
        >
          {Object.entries(PROJECTION_LABELS).map(([value, label]) => (
            <ToggleButton
              key={value}
              value={value}
              sx={{ px: 1.5, lineHeight: 1.2, textTransform: 'none' }}
            >
              {label}
            </ToggleButton>
          ))}
        </ToggleButtonGroup>
        <FormControlLabel
          label="Safety car and VSC laps"
          sx={{ m: 0, gap: 0.5 }}
          slotProps={{ typography: { variant: 'body2' } }}
          control={
            <Switch
              size="small"
              checked={showsBands}
              onChange={(_event, isOn) => onChange({ showsBands: isOn })}
            />
          }
        />
      </PanelHeader>
      <TraceChart
        label={PROJECTION_LABELS[projection]}
        state={state}
        checkpoints={checkpoints}
        trace={trace}
        showsBands={showsBands}
      />
    </>
  )
})

/** A component of its own, so that React can yield between projecting the lines and smoothing them. */
function TraceChart({ label, state, checkpoints, trace, showsBands }: TraceChartProps) {
  // Smoothing comes before the range is taken, so that a single late mini-sector can't stretch the
  // scale. Drivers without a point are dropped here, which leaves the drawing only lines that have
  // something to show.
  const lines = getDriversInOrder(state)
    .map((driverNumber) => ({ driverNumber, points: withoutSpikes(trace.get(driverNumber) ?? []) }))
    .filter(({ points }) => points.length > 0)
  // The axis runs over whole laps. Checkpoints from 2.25 to 7.5 give an axis from 2 to 8. It is at
  // least one lap long, so with no checkpoints it runs from 0 to 1 and its length is never zero.
  const firstLap = Math.max(0, Math.floor(checkpoints[0]?.lap ?? 0))
  // A checkpoint's `lap` counts laps done, so the readout rounds it up to name the lap being
  // driven: both 2.25 and 3 belong to lap 3. The band elements come before the lines because SVG
  // paints in document order, and the lines must lie on top.
  return (
    <LapAxisChart
      label={label}
      firstLap={firstLap}
      lastLap={Math.max(firstLap + 1, Math.ceil(checkpoints.at(-1)?.lap ?? 0))}
      range={getTraceRange(lines.map(({ points }) => points))}
      formatValue={(seconds) => `${signOf(seconds)}${Math.abs(seconds)} s`}
      rightGutterPx={TAG_GUTTER_PX}
    >
      {(plot) => (
        <>
          {showsBands &&
            getStatusBands(checkpoints).map((band) => (
              <Band key={band.fromLap} band={band} plot={plot} />
            ))}
          <DriverLines
            plot={plot}
            lines={lines}
            state={state}
            strokeWidth={1.75}
            describePoint={({ lap, value }) =>
              `Lap ${Math.ceil(lap)} · ${signOf(value)}${Math.abs(value).toFixed(1)} s`
            }
          />
        </>
      )}
    </LapAxisChart>
  )
}

/**
 * Turns the band's laps into pixels through the plot's own scale, so that it lines up with the
 * driver lines. The caption's negative `y` puts it above the plot's top edge, clear of the lines.
 */
function Band({ band, plot }: { band: StatusBand; plot: Plot }) {
  const { palette } = useTheme()
  const { text, status } = BANDS[band.kind]
  const color = trackStatusColors(useConfig().config.colorCustomizations)[status]
  const [left, right] = [plot.x(band.fromLap), plot.x(band.toLap)]
  return (
    <>
      <rect x={left} width={right - left} height={plot.height} fill={color} fillOpacity={0.16} />
      <text
        x={(left + right) / 2}
        y={-7}
        textAnchor="middle"
        fill={palette.text.secondary}
        style={{ ...caption, fontSize: 11 }}
      >
        {text}
      </text>
    </>
  )
}

/**
 * Gives the sign apart from the digits, so callers must format the absolute value or a negative
 * number would show two signs. Zero gets none, as the reference itself is neither ahead nor
 * behind.
 */
function signOf(seconds: number): string {
  return seconds > 0 ? '+' : seconds < 0 ? '−' : ''
}
