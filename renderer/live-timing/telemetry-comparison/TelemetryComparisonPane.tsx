/*
 * Turns the loaded laps and the window's selection into two pickers and one comparison. The laps
 * and a few timing topics become a list of cars, and the stored selection is resolved against that
 * list into two sides, which both the pickers and the comparison area read. Changes go the other
 * way through the window state's select, from the pickers or from an effect that fills in default
 * laps. Each change of the selection resolves the sides again.
 */
import Box from '@mui/material/Box'
import { memo, startTransition, useEffect, useMemo } from 'react'
import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import type { DriverList } from '../../../shared/liveTiming/topics/timing.ts'
import type { CircuitCorners } from '../../../shared/telemetry/cornerConsensus.ts'
import type { LapsResult } from '../../../shared/telemetry/queries.ts'
import { teamColorOfDriver } from '../../components/timing/teamColor.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { ComparisonArea } from './ComparisonArea.tsx'
import { useLineColors } from './colors.ts'
import { chooseDefaultLaps } from './laps/defaultLaps.ts'
import { LapSidePicker } from './laps/LapSidePicker.tsx'
import type { CarLaps } from './laps/lapOptions.ts'
import { buildCarLaps } from './laps/lapOptions.ts'
import type { LapSelection, ResolvedSide } from './laps/lapSelection.ts'
import { nearestLap, resolveSides, selectLap, snapFixedLaps } from './laps/lapSelection.ts'
import type { BySide, Side } from './lapVocabulary.ts'
import { bySide, SIDES } from './lapVocabulary.ts'
import type { LapTelemetry } from './loading/useLapTelemetry.ts'
import type { ComparisonWindowState } from './useComparisonWindowState.ts'

interface TelemetryComparisonPaneProps {
  readonly telemetry: LapTelemetry
  readonly laps: LapsResult
  readonly topics: F1LiveTimingState
  readonly driverList: DriverList
  readonly clock: SeriesClock | undefined
  readonly circuit: CircuitCorners
  readonly windowState: ComparisonWindowState
}

const SIDE_LABELS: BySide<string> = { comparison: 'Compare', reference: 'Reference' }

/** The two pickers, and the comparison of the laps that they name. */
export function TelemetryComparisonPane(props: TelemetryComparisonPaneProps) {
  const { telemetry, laps, topics, driverList, clock, circuit } = props
  const { selection, select, settings, changeSettings } = props.windowState
  const { SessionInfo, SessionData, LapTimeSeries, PitStopTimeCollection } = topics
  // The topics are listed one by one, not as the whole state object, so an update to a topic that
  // isn't used here doesn't rebuild every car's laps.
  const cars = useMemo(
    () =>
      buildCarLaps(
        laps.drivers,
        { SessionInfo, SessionData, LapTimeSeries, PitStopTimeCollection },
        clock,
      ),
    [laps, SessionInfo, SessionData, LapTimeSeries, PitStopTimeCollection, clock],
  )
  const sides = useMemo(() => resolveSides(selection, cars, settings), [selection, cars, settings])

  const isRace = SessionInfo?.Type === 'Race'
  useEffect(() => {
    // No lap is chosen while the laps are still catching up, as a default picked from a partial
    // list could soon be outdated. The flag is a dependency, so the effect runs again when it
    // clears.
    if (laps.catchingUp) return undefined
    // The pickers make this task long already when they appear, so the choice gets one of its own.
    const timer = setTimeout(() => {
      // One side without a driver is enough to ask for defaults. If there are none to offer, or
      // both drivers are set, snapFixedLaps gets its turn instead.
      const hasDrivers = SIDES.every((side) => sides[side].driverNumber)
      const change =
        (hasDrivers ? undefined : chooseDefaultLaps(cars, isRace)) ?? snapFixedLaps(sides)
      // Selecting changes the sides, which runs this effect again, so it settles only once no
      // change comes back. The transition lets more urgent updates, such as a click in a picker,
      // go first.
      if (change) startTransition(() => select(change))
    })
    // Drops a pending choice when its inputs change, so a timer can't apply one worked out from
    // old cars or overwrite a newer selection.
    return () => clearTimeout(timer)
  }, [laps.catchingUp, cars, sides, isRace, select])

  return (
    <Box sx={{ p: 2, pt: 1.5 }}>
      <SelectionRow sides={sides} cars={cars} driverList={driverList} onChange={select} />
      <ComparisonArea
        telemetry={telemetry}
        sides={sides}
        cars={cars}
        topics={topics}
        circuit={circuit}
        settings={settings}
        onSettingsChange={changeSettings}
      />
    </Box>
  )
}

interface SelectionRowProps {
  readonly sides: BySide<ResolvedSide>
  readonly cars: readonly CarLaps[]
  readonly driverList: DriverList
  readonly onChange: (change: LapSelection) => void
}

/**
 * Memoised apart from the pane, whose telemetry and topics change without affecting the pickers.
 * This relies on sides, cars and select keeping their identity between renders.
 */
const SelectionRow = memo(function SelectionRow(props: SelectionRowProps) {
  const { sides, cars, driverList, onChange } = props
  const { colorCustomizations } = useConfig().config
  // Sorted as numbers, since as text '16' would come before '4'. The map makes a new array, so the
  // sort leaves the cars' own order alone.
  const driverOptions = useDeepEqualMemo(
    cars.map(({ driverNumber }) => driverNumber).sort((a, b) => Number(a) - Number(b)),
  )
  const colors = useLineColors(
    bySide((side) => {
      const { driverNumber } = sides[side]
      // A side with no driver yet passes its missing number on as the colour, and useLineColors
      // has to cope with that.
      return driverNumber && teamColorOfDriver(driverList[driverNumber], colorCustomizations)
    }),
  )

  // Sends driver and lap in one change, so the selection never pairs the new driver with the old
  // driver's lap. For the reference side the keys are referenceDriverNumber and referenceLap. The
  // lap is the new driver's nearest to the one shown before.
  function changeDriver(side: Side, driverNumber: string): void {
    const car = cars.find((one) => one.driverNumber === driverNumber)
    onChange({
      [`${side}DriverNumber`]: driverNumber,
      [`${side}Lap`]: nearestLap(car, sides[side].lap),
    })
  }

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 3, rowGap: 1.5 }}>
      {SIDES.map((side) => (
        <LapSidePicker
          key={side}
          label={SIDE_LABELS[side]}
          color={colors[side]}
          side={sides[side]}
          driverList={driverList}
          driverOptions={driverOptions}
          offerSameLap={side === 'reference'}
          onDriverChange={(driverNumber) => changeDriver(side, driverNumber)}
          onLapChange={(choice) => onChange(selectLap(side, choice))}
        />
      ))}
    </Box>
  )
})
