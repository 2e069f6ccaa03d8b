/*
 * Charts each driver's place at the end of every lap of a race. PanelWindow supplies the state and
 * shows the empty notice until the session is a race with at least one usable position.
 * getPositionLines turns the feed's series into lines, both for that check and for LapChart, which
 * derives the axes from them and leaves the drawing to DriverLines.
 */
import Shuffle from '@mui/icons-material/Shuffle'
import { memo } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { getDriversInOrder } from '../../../components/timing/classification.ts'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { type DriverLine, DriverLines, START_TAG_GUTTER_PX, TAG_GUTTER_PX } from './DriverLines.tsx'
import { LapAxisChart } from './LapAxisChart.tsx'

const TOPICS = ['LapSeries', 'TimingData', 'DriverList', 'SessionInfo'] as const
/**
 * With two laps driven the axis still runs to lap 5, so the first laps aren't stretched over the
 * whole width.
 */
const MIN_AXIS_LAPS = 5

export function LiveTimingLapChart() {
  useSetupWindowState('f1.live-timing.lap-chart')
  return (
    <PanelWindow
      title="Lap Chart"
      topics={TOPICS}
      readsEngine
      // Outside a race, the feed fills these places with the order of the entry list.
      isEmpty={(state) =>
        state.SessionInfo?.Type !== 'Race' || getPositionLines(state).length === 0
      }
      empty={{
        Icon: Shuffle,
        title: 'No race to chart yet',
        reason: 'The chart begins with the grid of a race or a sprint and grows with every lap.',
      }}
    >
      {(state) => <LapChart state={state} />}
    </PanelWindow>
  )
}

/**
 * Memoised because the render function above runs more often than the state changes.
 */
const LapChart = memo(function LapChart({ state }: { state: F1LiveTimingState }) {
  const lines = getPositionLines(state)
  const points = lines.flatMap((line) => line.points)
  // A driver without positions has no line, yet still counts in the places of the others. With 19
  // lines and a car in P20, the axis needs 20 places and runs from 0.5 to 20.5.
  const places = Math.max(lines.length, ...points.map(({ value }) => value))
  return (
    <>
      <PanelHeader title="Lap chart" state={state} />
      <LapAxisChart
        label="Positions by lap"
        lastLap={Math.max(MIN_AXIS_LAPS, ...points.map(({ lap }) => lap))}
        range={[0.5, places + 0.5]}
        valueTicks={Array.from({ length: places }, (_, index) => index + 1)}
        formatValue={String}
        leftGutterPx={START_TAG_GUTTER_PX}
        rightGutterPx={TAG_GUTTER_PX}
      >
        {(plot) => (
          <DriverLines
            plot={plot}
            lines={lines}
            state={state}
            strokeWidth={2.5}
            isEased
            hasStartTags
            describePoint={({ lap, value }) => `${lap === 0 ? 'Grid' : `Lap ${lap}`} · P${value}`}
          />
        )}
      </LapAxisChart>
    </>
  )
})

/** Index 0 of a driver's series is the grid. */
function getPositionLines(state: F1LiveTimingState): DriverLine[] {
  // The index is taken before drivers without points are dropped, so valueWhenOut is the place in
  // the full order. Positions of zero or that aren't numbers are left out, and the other points
  // keep their lap numbers.
  return getDriversInOrder(state)
    .map((driverNumber, index) => ({
      driverNumber,
      valueWhenOut: index + 1,
      points: Object.entries(state.LapSeries?.[driverNumber]?.LapPosition ?? {})
        .map(([lap, position]) => ({ lap: Number(lap), value: Number(position) }))
        .filter(({ value }) => value > 0),
    }))
    .filter(({ points }) => points.length > 0)
}
