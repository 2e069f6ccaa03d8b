/*
 * Shows a grid of lap times, with a row of laps for each car and the tyre beside each time. The
 * timed laps of all drivers are collected first, then marked together, and only then flattened
 * into cells for the grid. Deleted laps come from the race control messages and feed into the
 * marking.
 */
import Timeline from '@mui/icons-material/Timeline'
import { memo, useMemo } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { LapGrid } from '../../../components/lap-grid/LapGrid.tsx'
import { LapGridTime, type LapMark } from '../../../components/lap-grid/LapGridTime.tsx'
import { getDriversInOrder } from '../../../components/timing/classification.ts'
import { TyreIcon } from '../../../components/timing/TyreIcon.tsx'
import { describeLapTyre } from '../../../components/timing/tyreAtLap.ts'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelWindow } from '../PanelWindow.tsx'
import { useDriverColor } from '../panelDrivers.tsx'
import { getStandingDeletions } from '../stewards/trackLimits.ts'
import { markLaps } from './lapMarks.ts'
import { getTimedLaps, hasNoLapTimes, TIMED_LAP_TOPICS, type TimedLap } from './timedLaps.ts'

interface LapTimeSeriesProps {
  readonly state: F1LiveTimingState
  readonly startTime: number | undefined
}

interface LapCellProps {
  readonly seconds: number
  readonly mark?: LapMark
  readonly compound?: string
  readonly isUsed?: boolean
  readonly description?: string
}

/**
 * `RaceControlMessages` is needed on top of the lap topics because the deletions are read from it.
 */
const TOPICS = [...TIMED_LAP_TOPICS, 'RaceControlMessages', 'SessionData'] as const
const COLUMN_WIDTH_PX = 98
const TYRE_SIZE_PX = 18
/**
 * A column of 98 px less the padding, gap and tyre leaves at most 68 px for the time.
 */
const CELL_STYLE = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'flex-end',
  gap: 4,
  paddingRight: 8,
}

export function LiveTimingLapTimeSeries() {
  // This panel has no choices to restore, so it takes nothing back from the hook.
  useSetupWindowState('f1.live-timing.lap-time-series')
  return (
    <PanelWindow
      title="Lap Time Series"
      topics={TOPICS}
      readsEngine
      isEmpty={hasNoLapTimes}
      empty={{
        Icon: Timeline,
        title: 'No lap times yet',
        reason: 'Once cars start crossing the line, their lap times appear here.',
      }}
    >
      {(state, startTime) => <LapTimeSeries state={state} startTime={startTime} />}
    </PanelWindow>
  )
}

const LapTimeSeries = memo(function LapTimeSeries({ state, startTime }: LapTimeSeriesProps) {
  const colorOf = useDriverColor(state.DriverList)
  const messages = state.RaceControlMessages?.Messages
  // Depends on the messages alone, so a new state with the same messages doesn't work the
  // deletions out again.
  const deletions = useMemo(() => getStandingDeletions(messages), [messages])
  const cars = useMemo(() => {
    // The map keeps the drivers' order, which becomes the order of `cars`. A driver without laps
    // still gets an entry.
    const lapsByDriver = new Map(
      getDriversInOrder(state).map((number) => [number, getTimedLaps(state, number, startTime)]),
    )
    // Marks are looked up by the lap object itself, not by its number. The cells below must
    // therefore be made from the same `lapsByDriver` that was marked here; laps fetched a second
    // time could miss their marks.
    const marks = markLaps(lapsByDriver, deletions, state)
    return [...lapsByDriver].map(([number, laps]) => ({
      key: number,
      number,
      color: colorOf(number),
      code: state.DriverList?.[number]?.Tla,
      laps: new Map(laps.map((lap) => [lap.lap, toCell(lap, marks.get(lap))])),
    }))
  }, [state, startTime, deletions, colorOf])

  // The cell is spread into separate props because `memo` compares them one by one. Passed as a
  // single object, each cell would count as changed whenever `cars` is rebuilt.
  return (
    <LapGrid
      cars={cars}
      columnWidthPx={COLUMN_WIDTH_PX}
      renderLap={(cell) => <LapCell {...cell} />}
    />
  )
})

/** Plain values, so that a cell which hasn't changed isn't rendered again. */
function toCell({ seconds, tyre }: TimedLap, mark: LapMark | undefined): LapCellProps {
  // Without a tyre, the compound, `isUsed` and the description are all undefined rather than false
  // or empty. With one, it counts as used unless `fresh` is set.
  return {
    seconds,
    mark,
    compound: tyre?.compound,
    isUsed: tyre && !tyre.fresh,
    description: tyre && describeLapTyre(tyre),
  }
}

const LapCell = memo(function LapCell({
  seconds,
  mark,
  compound,
  isUsed,
  description,
}: LapCellProps) {
  // Laps are kept in seconds while `LapGridTime` takes milliseconds, so 92.5 becomes 92500. An
  // undefined description leaves the cell without a tooltip.
  return (
    <div title={description} style={CELL_STYLE}>
      <LapGridTime timeMs={seconds * 1000} mark={mark} />
      <TyreIcon compound={compound} used={isUsed} width={TYRE_SIZE_PX} height={TYRE_SIZE_PX} />
    </div>
  )
})
