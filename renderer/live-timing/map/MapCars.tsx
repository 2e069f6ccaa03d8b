/*
 * Draws the cars on the track map at their places for the current track time. Data takes two
 * paths: the timing state and the followed selection decide which cars are shown and how their
 * markers look, while the position trail tells where they are. `MovingMarkers` gets the drawings
 * as a list and the places as a function, so places can be looked up again without rebuilding the
 * drawings.
 */
import Chip from '@mui/material/Chip'
import { useEffect, useMemo, useState } from 'react'
import {
  defaultF1DriverSelection,
  type F1DriverSelection,
} from '../../../shared/ipc/f1DriverSelection.ts'
import { getCurrentTime } from '../../../shared/liveTiming/clock.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { CarMarker } from '../../components/circuit/CarMarker.tsx'
import { type MarkerPlace, MovingMarkers } from '../../components/circuit/MovingMarkers.tsx'
import type { MapLayout } from '../../components/circuit/mapLayout.ts'
import { driverCode } from '../../components/drivers/driverNames.ts'
import { getDriversInOrder, isHighlighted, isOut } from '../../components/timing/classification.ts'
import { teamColorOfDriver } from '../../components/timing/teamColor.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import type { F1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { usePositionTrail } from '../hooks/usePositionTrail.ts'

interface MapCarsProps {
  readonly timing: F1LiveTiming
  readonly layout: MapLayout
  readonly hasPitLane: boolean
}

const UNANIMATED_STEP_MS = 500
const HIGHLIGHT_SCALE = 1.25
const FADED_OPACITY = 0.6

export function MapCars({ timing, layout, hasPitLane }: MapCarsProps) {
  const { state, clock } = timing
  const { colorCustomizations, telemetryTrackMapAnimateCars } = useConfig().config
  const trail = usePositionTrail(timing)
  const selection = useFollowedDriverSelection()
  // The list is built anew on each render; keeping the old one while its content is equal spares
  // `markers` a rebuild with every timing update.
  const cars = useDeepEqualMemo(getShownCars(state, selection, hasPitLane))

  const markers = useMemo(
    () =>
      cars.map(({ driverNumber, isEmphasised, isFaded }) => {
        const driver = state.DriverList?.[driverNumber]
        // A negative radius is invalid in SVG, hence the floor of 0. With a `carSize` of 40, a
        // highlighted car has size 50: a circle of radius 28 in a box of 60 by 60, which leaves
        // room for the stroke.
        const size = Math.max(0, layout.carSize) * (isEmphasised ? HIGHLIGHT_SCALE : 1)
        const drawing = (
          <g key={driverNumber}>
            <circle
              r={0.56 * size}
              fill={isEmphasised ? '#fff' : '#121212'}
              stroke="#121212"
              strokeWidth={0.02 * size}
            />
            <CarMarker
              opacity={isFaded ? FADED_OPACITY : 1}
              x={0}
              y={0}
              size={size}
              label={driverCode(driver, driverNumber)}
              color={teamColorOfDriver(driver, colorCustomizations)}
            />
          </g>
        )
        return { id: driverNumber, width: 1.2 * size, height: 1.2 * size, drawing }
      }),
    [cars, state.DriverList, layout.carSize, colorCustomizations],
  )

  function getPlaces(): Map<string, MarkerPlace> {
    // A recording that doesn't know its date shows the newest positions.
    const trackTime = clock && getCurrentTime(clock)
    // `follow` is for a playhead that moves. While paused, the exact track time is used, and
    // without any time `Infinity` asks for the newest positions.
    const isRunning = trackTime !== undefined && !clock?.paused
    const placeOf = trail.placesAt(isRunning ? trail.follow(trackTime) : (trackTime ?? Infinity))
    const places = new Map<string, MarkerPlace>()
    for (const { driverNumber } of cars) {
      // A car without a known place is left out of the map rather than put at the origin.
      const place = placeOf(driverNumber)
      // Track coordinates grow upwards and SVG's grow downwards, so y changes its sign.
      if (place) places.set(driverNumber, { x: place.x, y: -place.y })
    }
    return places
  }

  if (!state.Position) {
    return (
      <Chip
        label="No car positions have come in yet"
        sx={{ position: 'absolute', bottom: 16, left: '50%', translate: '-50%' }}
      />
    )
  }
  return (
    <MovingMarkers
      viewBox={layout.viewBox}
      markers={markers}
      getPlaces={getPlaces}
      stepMs={telemetryTrackMapAnimateCars ? undefined : UNANIMATED_STEP_MS}
    />
  )
}

/** In drawing order: a car further back lies over one ahead of it, and a highlighted one over both. */
function getShownCars(state: F1LiveTimingState, selection: F1DriverSelection, hasPitLane: boolean) {
  // Without the check for an empty selection, highlight mode would fade every car before anyone is
  // chosen.
  const hasHighlight =
    selection.selectionMode === 'highlight' && selection.selectedDrivers.length > 0
  // The sort is stable, so it moves highlighted cars to the end and keeps the order otherwise: 1,
  // 4, 44 with 4 highlighted becomes 1, 44, 4. SVG paints later elements on top.
  return getDriversInOrder(state, selection)
    .flatMap((driverNumber) => {
      const line = state.TimingData?.Lines?.[driverNumber]
      // A car in the pit has no lane to be drawn on if the map lacks one, so it is dropped;
      // otherwise it is shown faded, even when highlighted.
      if (isOut(line) || (line?.InPit && !hasPitLane)) return []
      const isEmphasised = isHighlighted(driverNumber, selection)
      const isFaded = Boolean(line?.InPit) || (hasHighlight && !isEmphasised)
      return { driverNumber, isEmphasised, isFaded }
    })
    .sort((a, b) => Number(a.isEmphasised) - Number(b.isEmphasised))
}

/** The drivers that the user has chosen in the timing window. */
function useFollowedDriverSelection(): F1DriverSelection {
  const [selection, setSelection] = useState(defaultF1DriverSelection)
  useEffect(() => {
    const { f1DriverSelection } = window.f1rv
    // Listening starts before subscribing, so that a selection sent in answer finds its listener.
    // Until one comes, the default selection applies.
    const stopListening = f1DriverSelection.on(setSelection)
    f1DriverSelection.subscribe()
    return () => {
      f1DriverSelection.unsubscribe()
      stopListening()
    }
  }, [])
  return selection
}
