/*
 * Takes the two chosen laps from selection to chart. Each side's trace is loaded, then described
 * with driver, tyre and lap time from the live topics, and both traces go into the comparison
 * together with their published times. The view appears only when the comparison and both
 * descriptions exist; until then an empty state explains what is lacking. The area measures its
 * own width, as the view takes it in pixels.
 */
import StackedLineChart from '@mui/icons-material/StackedLineChart'
import Box from '@mui/material/Box'
import LinearProgress from '@mui/material/LinearProgress'
import { useCallback, useMemo, useState } from 'react'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import {
  sessionLabelFromSessionInfo,
  sessionTypeFromSessionInfo,
} from '../../../shared/liveTiming/sessionInfo.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { countedStints } from '../../../shared/liveTiming/stints.ts'
import type { CircuitCorners } from '../../../shared/telemetry/cornerConsensus.ts'
import type { LapTrace } from '../../../shared/telemetry/lapTrace.ts'
import { PIT_LEAD_MS } from '../../../shared/telemetry/trackRepairs.ts'
import { driverCode } from '../../components/drivers/driverNames.ts'
import { teamColorOfDriver } from '../../components/timing/teamColor.ts'
import { tyreAtLap } from '../../components/timing/tyreAtLap.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import type { ViewSettings } from './ChartSettingsMenu.tsx'
import type { CarLaps } from './laps/lapOptions.ts'
import { findLapOption, toDisplayLap, toPublishedMs, wasLapDriven } from './laps/lapOptions.ts'
import type { ResolvedSide } from './laps/lapSelection.ts'
import type { BySide, ComparisonSide } from './lapVocabulary.ts'
import { bySide, SIDES } from './lapVocabulary.ts'
import { useLapComparison } from './loading/useLapComparison.ts'
import type { LapTelemetry } from './loading/useLapTelemetry.ts'
import type { LapTraceStatus } from './loading/useLapTrace.ts'
import { useLapTrace } from './loading/useLapTrace.ts'
import { TelemetryComparisonView } from './TelemetryComparisonView.tsx'

interface ComparisonAreaProps {
  readonly telemetry: LapTelemetry
  readonly sides: BySide<ResolvedSide>
  readonly cars: readonly CarLaps[]
  readonly topics: F1LiveTimingState
  readonly circuit: CircuitCorners
  readonly settings: ViewSettings
  readonly onSettingsChange: (change: Partial<ViewSettings>) => void
}

export const PLACEHOLDER_ICON = <StackedLineChart color="disabled" fontSize="large" />

/**
 * Used before anything has been measured, and again whenever the element reports a width of 0.
 */
const FIRST_WIDTH_PX = 860
const MIN_WIDTH_PX = 320
/**
 * Taken off the measured width before the lower limit applies: 860 becomes 858, while 300 becomes
 * 298 and is then raised to 320.
 */
const BORDERS_PX = 2
const RESIZE_DEBOUNCE_MS = 60

/** Loads the two chosen laps and shows their comparison, or why there is none. */
export function ComparisonArea(props: ComparisonAreaProps) {
  const { telemetry, sides, cars, topics, circuit, settings, onSettingsChange } = props
  const { units, colorCustomizations } = useConfig().config
  const [width, areaRef] = useDebouncedWidth()
  // Written out side by side because `useSideTrace` is a hook: both calls have to run at every
  // render, in the same order, even if a side has no lap.
  const loaded = {
    reference: useSideTrace(telemetry, sides.reference, topics),
    comparison: useSideTrace(telemetry, sides.comparison, topics),
  }
  const traces = bySide((side) => loaded[side].trace)
  const describe = (trace: LapTrace | undefined) =>
    trace && describeLap(trace, cars, topics, colorCustomizations)
  // `describe` builds a new object at every render, and `topics` changes with the feed. The deep
  // comparison keeps an unchanged description from looking new to memoised children such as the
  // legend entries.
  const reference = useDeepEqualMemo(describe(traces.reference))
  const other = useDeepEqualMemo(describe(traces.comparison))
  // Comes after the descriptions because it needs their published lap times. The time is undefined
  // for a side whose trace hasn't loaded or whose lap has no time yet.
  const comparison = useLapComparison(
    traces,
    { reference: toPublishedMs(reference?.lapTime), comparison: toPublishedMs(other?.lapTime) },
    telemetry.generation,
  )
  // Keeps one object for as long as the settings and the callback stay the same, so that a new
  // width or feed update alone doesn't hand the view a new menu.
  const menu = useMemo(
    () => ({ settings, onChange: onSettingsChange }),
    [settings, onSettingsChange],
  )
  const statuses = SIDES.map((side) => loaded[side].status)

  return (
    <div ref={areaRef}>
      <Box sx={{ height: 2, my: 0.75 }}>
        {statuses.includes('loading') && (
          <LinearProgress aria-label="Loading the laps" sx={{ height: 2 }} />
        )}
      </Box>
      {comparison && reference && other ? (
        <TelemetryComparisonView
          comparison={comparison}
          reference={reference}
          other={other}
          circuit={circuit}
          sessionLabel={sessionLabelFromSessionInfo(topics.SessionInfo)}
          units={units}
          hiddenPanels={settings.hiddenPanels}
          panelOrder={settings.panelOrder}
          axisValuesInGutter={settings.axisValuesInGutter}
          width={Math.max(MIN_WIDTH_PX, width - BORDERS_PX)}
          menu={menu}
        />
      ) : (
        <EmptyState icon={PLACEHOLDER_ICON} {...explainAbsence(telemetry, statuses, sides)} />
      )}
    </div>
  )
}

function useSideTrace(
  telemetry: LapTelemetry,
  { driverNumber, lap }: ResolvedSide,
  topics: F1LiveTimingState,
) {
  return useLapTrace(telemetry, driverNumber, lap, wasLapDriven(topics, driverNumber, lap))
}

function describeLap(
  { driverNumber, lap, bounds, startTs }: LapTrace,
  cars: readonly CarLaps[],
  topics: F1LiveTimingState,
  colorCustomizations: readonly ColorCustomization[],
): ComparisonSide {
  const driver = topics.DriverList?.[driverNumber]
  // Two lap numbers are in play. The trace's own `lap` finds the lap option and its neighbour,
  // while `displayLap` is for the label, the published time and the tyre. Mixing them up would
  // pick the wrong lap wherever the two differ.
  const displayLap = toDisplayLap(lap, topics.SessionInfo)
  const options = cars.find((car) => car.driverNumber === driverNumber)?.options
  const pit = findLapOption(options, lap)?.pit
  // Also true when the lap before was an in lap, so if lap 14 is marked 'in', lap 15 starts a
  // stint even without being marked 'out' itself.
  const startsStint = pit === 'out' || findLapOption(options, lap - 1)?.pit === 'in'
  // In laps 14 and 31 would give a count of 2. For a car that isn't in the list the count is
  // undefined, not 0.
  const stints = countedStints({
    timingAppData: topics.TimingAppData?.Lines?.[driverNumber],
    // The in laps stand in for `TimingData`, which would make this window render at every tick.
    timingData: { NumberOfPitStops: options?.filter((option) => option.pit === 'in').length },
    sessionType: topics.SessionInfo && sessionTypeFromSessionInfo(topics.SessionInfo),
  })
  // An empty published time becomes undefined, because the legend falls back on the measured time
  // with `??`, which would let an empty string through. `pitInElapsedMs` counts from the start of
  // the lap to `PIT_LEAD_MS` before the recorded pit entry, and exists only for an in lap whose
  // entry time is known.
  return {
    driverNumber,
    label: driverCode(driver, driverNumber),
    color: teamColorOfDriver(driver, colorCustomizations),
    lap: displayLap,
    lapTime: topics.LapTimeSeries?.[driverNumber]?.[displayLap]?.Value || undefined,
    tyre: tyreAtLap(stints, displayLap, startsStint),
    pit,
    pitInElapsedMs:
      pit === 'in' && bounds.pitInTs !== undefined
        ? bounds.pitInTs - startTs - PIT_LEAD_MS
        : undefined,
  }
}

/**
 * The first reason that applies wins, and one affected side is enough. Catching up comes first,
 * since a lap that seems to be missing may still be on its way. The last answer also covers laps
 * that are still loading, with the progress bar above it.
 */
function explainAbsence(
  { laps }: LapTelemetry,
  statuses: readonly LapTraceStatus[],
  { reference, comparison }: BySide<ResolvedSide>,
) {
  if (laps?.catchingUp) {
    return {
      title: 'Catching up',
      description: "Loading this session's laps so far, so you can pick any of them.",
    }
  }
  if (statuses.includes('missing')) {
    return {
      title: 'No telemetry for that lap',
      description:
        "The lap is there but its car data isn't, usually because the feed dropped out. Pick another lap.",
    }
  }
  if (statuses.includes('unavailable')) {
    return {
      title: 'Waiting for a lap',
      description:
        "That lap hasn't been driven yet at this point in the session. It'll switch to the nearest lap that has.",
    }
  }
  const isOneCar = reference.driverNumber === comparison.driverNumber
  // Two sides without a lap would be equal as well, so an undefined lap must not count as a match.
  if (isOneCar && reference.lap !== undefined && reference.lap === comparison.lap) {
    return {
      title: 'Same lap on both sides',
      description:
        'Both sides are on the same lap of the same car. Change one of them to see a comparison.',
    }
  }
  return {
    title: 'Waiting for a lap',
    description:
      "Pick two laps to compare. A lap that's just started shows up once the driver is a little way into it.",
  }
}

function useDebouncedWidth() {
  const [width, setWidth] = useState(FIRST_WIDTH_PX)
  // The empty dependency list keeps this callback the same between renders. With a new one each
  // time, React would detach and attach the ref at every render, and a new observer would start
  // over. The function returned at the end is the ref's clean-up, run when the element goes away.
  const ref = useCallback((element: HTMLDivElement) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const measure = () => setWidth(element.clientWidth || FIRST_WIDTH_PX)
    // The timer's id is never reset, so only the first report is measured without delay. Later
    // ones restart the wait: changes at 0, 30 and 50 ms lead to one measurement at about 110 ms.
    const observer = new ResizeObserver(() => {
      clearTimeout(timer)
      // The first measurement has no earlier one to wait for.
      timer = setTimeout(measure, timer === undefined ? 0 : RESIZE_DEBOUNCE_MS)
    })
    // Observing an element triggers a first report by itself, so the real width arrives without a
    // resize.
    observer.observe(element)
    return () => {
      observer.disconnect()
      clearTimeout(timer)
    }
  }, [])
  return [width, ref] as const
}
